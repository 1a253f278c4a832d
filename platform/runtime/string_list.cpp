#include "platform/runtime/string_list.h"

#include <algorithm>

#include "platform/runtime/exceptions.h"

namespace {
[[noreturn]] void RaiseIndex(int index) { throw EListError(u"List index out of bounds (%1)"_s.arg(index)); }
}  // namespace

void TStrings::Changed() {
    changed_ = true;
    if (updates_ > 0) return;
    changed_ = false;
    OnChange(this);
}

void TStrings::EndUpdate() {
    if (--updates_ == 0 && changed_) Changed();
}

const QString& TStrings::operator[](int index) const {
    if (index < 0 || index >= Count()) RaiseIndex(index);
    return lines_[size_t(index)].text;
}

void TStrings::Set(int index, const QString& line) {
    if (index < 0 || index >= Count()) RaiseIndex(index);
    lines_[size_t(index)].text = line;
    Changed();
}

TObject* TStrings::ObjectAt(int index) const {
    if (index < 0 || index >= Count()) RaiseIndex(index);
    return lines_[size_t(index)].object;
}

void TStrings::SetObjectAt(int index, TObject* object) {
    if (index < 0 || index >= Count()) RaiseIndex(index);
    lines_[size_t(index)].object = object;
    Changed();
}

int TStrings::Add(const QString& line, TObject* object) {
    int index = Count();
    if (Sorted) {
        const auto place = std::lower_bound(lines_.begin(), lines_.end(), line, [](const Line& a, const QString& b) {
            return CompareTurkishIgnoringCase(a.text, b) < 0;
        });
        index = int(place - lines_.begin());
        if (place != lines_.end() && CompareTurkishIgnoringCase(place->text, line) == 0) return index;
    }
    Insert(index, line, object);
    return index;
}

void TStrings::Append(const QStringList& lines) {
    BeginUpdate();
    for (const QString& line : lines) Add(line);
    EndUpdate();
}

void TStrings::Insert(int index, const QString& line, TObject* object) {
    if (index < 0 || index > Count()) RaiseIndex(index);
    lines_.insert(lines_.begin() + index, Line{line, object});
    Changed();
}

void TStrings::Delete(int index) {
    if (index < 0 || index >= Count()) RaiseIndex(index);
    lines_.erase(lines_.begin() + index);
    Changed();
}

void TStrings::Clear() {
    if (lines_.empty()) return;
    lines_.clear();
    Changed();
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
    return index < 0 ? QString() : lines_[size_t(index)].text.mid(lines_[size_t(index)].text.indexOf(u'=') + 1);
}

void TStrings::SetValue(const QString& name, const QString& value) {
    const int index = IndexOfName(name);
    if (value.isEmpty()) {
        if (index >= 0) Delete(index);
    } else if (index >= 0) {
        Set(index, name + u'=' + value);
    } else {
        Add(name + u'=' + value);
    }
}

QString TStrings::Text() const {
    QString text;
    for (const Line& line : lines_) text += line.text + u"\r\n"_s;
    return text;
}

void TStrings::SetText(const QString& text) {
    BeginUpdate();
    lines_.clear();
    for (qsizetype i = 0; i < text.size();) {
        qsizetype end = i;
        while (end < text.size() && text[end] != u'\r' && text[end] != u'\n') ++end;
        Add(text.sliced(i, end - i));
        if (text.sliced(end).startsWith(u"\r\n")) ++end;
        i = end + 1;
    }
    Changed();
    EndUpdate();
}

QString TStrings::DelimitedText() const {
    QStringList parts;
    for (const Line& line : lines_) {
        const QString& text = line.text;
        const bool quote = text.isEmpty() || text.contains(u'"') || text.contains(Delimiter) ||
                           (!StrictDelimiter && std::any_of(text.begin(), text.end(), [](QChar c) { return c <= u' '; }));
        parts.append(quote ? u'"' + QString(text).replace(u'"', u"\"\""_s) + u'"' : text);
    }
    return parts.join(Delimiter);
}

void TStrings::SetDelimitedText(const QString& text) {
    const auto isBlank = [this](QChar c) { return !StrictDelimiter && c <= u' '; };
    BeginUpdate();
    lines_.clear();
    qsizetype i = 0;
    const auto skipBlanks = [&] {
        while (i < text.size() && isBlank(text[i])) ++i;
    };
    skipBlanks();
    while (i < text.size()) {
        QString part;
        if (text[i] == u'"') {
            for (++i; i < text.size(); ++i) {
                if (text[i] == u'"') {
                    if (i + 1 >= text.size() || text[i + 1] != u'"') break;
                    ++i;
                }
                part += text[i];
            }
            ++i;
        }
        while (i < text.size() && text[i] != Delimiter && !isBlank(text[i])) part += text[i++];
        Add(part);
        skipBlanks();
        if (i < text.size() && text[i] == Delimiter) {
            ++i;
            skipBlanks();
            if (i >= text.size()) Add(QString());
        }
    }
    Changed();
    EndUpdate();
}

QString TStrings::CommaText() const {
    TStringList copy;
    for (const Line& line : lines_) copy.Add(line.text);
    return copy.DelimitedText();
}

void TStrings::Sort() {
    std::stable_sort(lines_.begin(), lines_.end(),
                     [](const Line& a, const Line& b) { return CompareTurkishIgnoringCase(a.text, b.text) < 0; });
    Changed();
}

void TStrings::Assign(TPersistent* source) {
    const auto* other = dynamic_cast<TStrings*>(source);
    if (!other) return TPersistent::Assign(source);
    if (other == this) return;
    lines_ = other->lines_;
    Changed();
}

QStringList TStrings::ToList() const {
    QStringList list;
    for (const Line& line : lines_) list.append(line.text);
    return list;
}

#include "moc_string_list.cpp"
