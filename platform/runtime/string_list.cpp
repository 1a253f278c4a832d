/*
 * Holds lines, with their objects and states, in one vector and converts them to and from plain
 * and delimited text. Methods that alter the lines report it to HandleChange, which calls DoChange
 * at once or, while an update is open, leaves it to the last EndUpdate. SetText, SetDelimitedText
 * and Assign empty the vector and refill it through Add, so a sorted list orders the new lines and
 * drops repeats there too.
 */
#include "platform/runtime/string_list.h"

#include <algorithm>

#include "platform/runtime/exceptions.h"

namespace {

bool SortsBefore(const QString& a, const QString& b) { return CompareTurkishIgnoringCase(a, b) < 0; }

QString JoinWithQuotes(const QStringList& lines, QChar delimiter, bool strict) {
    // A single empty line needs the quotes, because an empty text would be read back as no lines
    // at all. Among several lines an empty one stays bare: "a", "" and "b" give a,,b.
    if (lines.size() == 1 && lines[0].isEmpty()) return u"\"\""_s;
    const auto needsQuotes = [&](QChar c) { return c == delimiter || c == u'"' || (!strict && c <= u' '); };
    QStringList written;
    for (const QString& line : lines)
        written.append(std::any_of(line.begin(), line.end(), needsQuotes)
                           ? u'"' + QString(line).replace(u'"', u"\"\""_s) + u'"'
                           : line);
    return written.join(delimiter);
}

// Reads the text between quotes. `i` is at the opening quote and moves behind the closing one.
QString ReadQuotedText(const QString& text, qsizetype& i) {
    QString part;
    for (++i; i < text.size(); ++i) {
        // Of two quotes in a row the second is kept as text, so "a""b" gives a"b. A single quote
        // ends the part, and without a closing quote the part runs to the end of the text.
        if (text[i] == u'"') {
            ++i;
            if (i >= text.size() || text[i] != u'"') break;
        }
        part += text[i];
    }
    return part;
}

}  // namespace

void TStrings::HandleChange() {
    hasChanged_ = true;
    if (openUpdates_ > 0) return;
    // Cleared before the call: if a handler opened and closed an update of its own, EndUpdate
    // would otherwise find the flag still set and notify again without end.
    hasChanged_ = false;
    DoChange();
}

void TStrings::EndUpdate() {
    // Updates may be nested, and only the outermost EndUpdate notifies, provided something has
    // changed. Each BeginUpdate needs its EndUpdate, or the list stays silent.
    if (--openUpdates_ == 0 && hasChanged_) HandleChange();
}

void TStrings::RequireIndex(int index) const {
    if (index < 0 || index >= Count()) throw EListError(u"List index out of bounds (%1)"_s.arg(index));
}

void TStrings::RequireUnsorted() const {
    if (sorted_) throw EListError(u"Operation not allowed on sorted list"_s);
}

const QString& TStrings::operator[](int index) const {
    RequireIndex(index);
    return lines_[size_t(index)].text;
}

void TStrings::Set(int index, const QString& line) {
    RequireIndex(index);
    RequireUnsorted();
    // Only the text is replaced; the line keeps its object and state.
    lines_[size_t(index)].text = line;
    HandleChange();
}

TObject* TStrings::ObjectAt(int index) const {
    RequireIndex(index);
    return lines_[size_t(index)].object;
}

void TStrings::SetObjectAt(int index, TObject* object) {
    RequireIndex(index);
    lines_[size_t(index)].object = object;
    HandleChange();
}

int TStrings::StateAt(int index) const {
    RequireIndex(index);
    return lines_[size_t(index)].state;
}

void TStrings::SetStateAt(int index, int state) {
    RequireIndex(index);
    lines_[size_t(index)].state = state;
    HandleChange();
}

int TStrings::Add(const QString& line, TObject* object) {
    auto place = lines_.end();
    if (sorted_) {
        place = std::lower_bound(lines_.begin(), lines_.end(), line,
                                 [](const Line& a, const QString& b) { return SortsBefore(a.text, b); });
        // lower_bound gives the first line that doesn't sort before the new one. If the new one
        // doesn't sort before it either, the two are equal: the old index is returned, `object` is
        // ignored and no change is reported.
        if (place != lines_.end() && !SortsBefore(line, place->text)) return int(place - lines_.begin());
    }
    place = lines_.insert(place, Line{line, object});
    // Worked out before HandleChange, because a handler may change the list and invalidate
    // `place`.
    const int index = int(place - lines_.begin());
    HandleChange();
    return index;
}

void TStrings::Append(const QStringList& lines) {
    BeginUpdate();
    for (const QString& line : lines) Add(line);
    EndUpdate();
}

void TStrings::Insert(int index, const QString& line, TObject* object) {
    // An index equal to Count() is allowed and appends the line.
    if (index != Count()) RequireIndex(index);
    RequireUnsorted();
    lines_.insert(lines_.begin() + index, Line{line, object});
    HandleChange();
}

void TStrings::Delete(int index) {
    RequireIndex(index);
    lines_.erase(lines_.begin() + index);
    HandleChange();
}

void TStrings::Clear() {
    if (lines_.empty()) return;
    lines_.clear();
    HandleChange();
}

int TStrings::IndexOf(QStringView line) const {
    for (int i = 0; i < Count(); ++i)
        if (SameName(lines_[size_t(i)].text, line)) return i;
    return -1;
}

int TStrings::IndexOfName(QStringView name) const {
    for (int i = 0; i < Count(); ++i) {
        const QStringView line = lines_[size_t(i)].text;
        const qsizetype equals = line.indexOf(u'=');
        if (equals >= 0 && SameName(line.first(equals), name)) return i;
    }
    return -1;
}

QString TStrings::NameAt(int index) const {
    const QString& line = (*this)[index];
    const qsizetype equals = line.indexOf(u'=');
    return equals < 0 ? QString() : line.first(equals);
}

QString TStrings::Value(QStringView name) const {
    const int index = IndexOfName(name);
    // Takes everything behind the first "=", so "a=b=c" has the value "b=c". A missing name and a
    // line "a=" both give an empty text.
    return index < 0 ? QString() : lines_[size_t(index)].text.mid(lines_[size_t(index)].text.indexOf(u'=') + 1);
}

void TStrings::SetValue(const QString& name, const QString& value) {
    const int index = IndexOfName(name);
    if (value.isEmpty()) {
        if (index >= 0) Delete(index);
    } else if (index >= 0) {
        // On a sorted list Set raises EListError, so there a name that already exists can be
        // removed but not given another value.
        Set(index, name + u'=' + value);
    } else {
        Add(name + u'=' + value);
    }
}

QString TStrings::Text() const {
    QString text;
    qsizetype size = 0;
    for (const Line& line : lines_) size += line.text.size() + 2;
    text.reserve(size);
    for (const Line& line : lines_) text.append(line.text).append(u"\r\n");
    return text;
}

void TStrings::SetText(const QString& text) {
    BeginUpdate();
    lines_.clear();
    const auto next = [&text](QChar c, qsizetype from) {
        const qsizetype found = text.indexOf(c, from);
        return found < 0 ? text.size() : found;
    };
    for (qsizetype i = 0, carriage = -1, feed = -1; i < text.size();) {
        // Each position is searched again only after `i` has passed it. Otherwise a text with LF
        // alone would be scanned to its end for a CR at every line.
        if (carriage < i) carriage = next(u'\r', i);
        if (feed < i) feed = next(u'\n', i);
        qsizetype end = std::min(carriage, feed);
        Add(text.mid(i, end - i));
        // Counts CR LF as one line end. In "a\r\nb" `end` moves from 1 to 2 and the next line
        // starts at 3. A line end at the very end of the text adds no empty line.
        if (end + 1 < text.size() && text[end] == u'\r' && text[end + 1] == u'\n') ++end;
        i = end + 1;
    }
    // Needed for an empty text, where no Add reports that the old lines are gone.
    HandleChange();
    EndUpdate();
}

QString TStrings::DelimitedText() const { return JoinWithQuotes(ToList(), Delimiter, StrictDelimiter); }

QString TStrings::CommaText() const { return JoinWithQuotes(ToList(), u',', false); }

void TStrings::SetDelimitedText(const QString& text) {
    BeginUpdate();
    lines_.clear();
    const auto isBlank = [this](QChar c) { return !StrictDelimiter && c <= u' '; };
    qsizetype i = 0;
    const auto skipBlanks = [&] {
        while (i < text.size() && isBlank(text[i])) ++i;
    };
    skipBlanks();
    while (i < text.size()) {
        if (text[i] == u'"') {
            Add(ReadQuotedText(text, i));
        } else {
            const qsizetype start = i;
            while (i < text.size() && text[i] != Delimiter && !isBlank(text[i])) ++i;
            Add(text.sliced(start, i - start));
        }
        skipBlanks();
        if (i < text.size() && text[i] == Delimiter) {
            ++i;
            // A delimiter as the last character stands for one more empty line: a b,"c d", gives
            // a, b, c d and an empty line. If blanks that separate lines follow it, none is added.
            if (i == text.size()) Add(QString());
            skipBlanks();
        }
    }
    HandleChange();
    EndUpdate();
}

void TStrings::SetSorted(bool sorted) {
    // Lines that are already there twice stay; only later calls of Add drop repeats.
    if (sorted && !sorted_) Sort();
    sorted_ = sorted;
}

void TStrings::Sort() {
    // Whole Line records move, so objects and states stay with their texts, and equal lines keep
    // their order.
    std::stable_sort(lines_.begin(), lines_.end(),
                     [](const Line& a, const Line& b) { return SortsBefore(a.text, b.text); });
    HandleChange();
}

void TStrings::Assign(TPersistent* source) {
    const auto* other = dynamic_cast<TStrings*>(source);
    if (!other) return TPersistent::Assign(source);
    // Without this the clear below would empty the source as well.
    if (other == this) return;
    BeginUpdate();
    lines_.clear();
    // States aren't copied and start at 0. The target keeps its own sorting and delimiter
    // settings.
    for (const Line& line : other->lines_) Add(line.text, line.object);
    HandleChange();
    EndUpdate();
}

QStringList TStrings::ToList() const {
    QStringList list;
    for (const Line& line : lines_) list.append(line.text);
    return list;
}

#include "moc_string_list.cpp"
