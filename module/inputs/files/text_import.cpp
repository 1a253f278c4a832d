/*
 * Turns a foreign text file into lines and fields and keeps account of what became of each line.
 * The TextImport constructor reads, decodes and splits the whole file, so a file that is no text
 * is refused before any line is imported. ForEachLine then applies a LineLayout, hands the fields
 * to the caller's function and records its outcome by line number. Reject can replace an outcome
 * later. Summary and Reasons report from these records, so they are meant for the time after
 * ForEachLine.
 */
#include "module/inputs/files/text_import.h"

#include <QElapsedTimer>
#include <QFileInfo>
#include <QSet>
#include <QStringDecoder>

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "platform/runtime/code_page.h"
#include "platform/runtime/grouped_number.h"
#include "platform/runtime/number_text.h"
#include "platform/services/folders.h"
#include "platform/services/whole_file.h"

namespace {

enum TextNo { NoSuchFileText = 1312, LineNumberText = 1509 };

constexpr QChar EndOfFileMark(0x1A);  // old terminals still write it
constexpr int MillisecondsBetweenNumbers = 100;

// Text in the Turkish code page is almost never valid UTF-8 if it has Turkish letters, so it is recognised by that.
QString DecodeText(const QByteArray& bytes) {
    const auto marked = QStringConverter::encodingForData(bytes);
    // Stateless makes a character that is cut off at the end of the file count as an error too.
    QStringDecoder unicode(marked.value_or(QStringConverter::Utf8), QStringConverter::Flag::Stateless);
    // The conversion happens when the result is assigned to the QString, so hasError may only be
    // asked after this line. A file with a byte order mark keeps its Unicode reading even with
    // errors.
    const QString text = unicode(bytes);
    return marked || !unicode.hasError() ? text : Decode(bytes);
}

// Tabs and line ends pass as spaces; other control characters, such as a zero byte, mark the file
// as binary.
bool IsText(const QString& text) {
    return std::ranges::none_of(text, [](QChar letter) { return letter < u' ' && !letter.isSpace(); });
}

QByteArray ReadFileBytes(const QString& path) {
    if (!QFileInfo(NativePath(path)).isFile()) RaiseWarning(GetIdText(NoSuchFileText));
    try {
        return ReadWholeFile(path);
    } catch (const EStreamError& error) {
        RaiseWarning(u"TEXT DOSYA AÇILAMIYOR !...\r\n"_s + error.Message());
    }
}

QString LineCaption(int number) { return GetIdText(LineNumberText) + u" : "_s + QString::number(number); }

}  // namespace

LineLayout FixedColumnLayout(std::vector<FileColumn> columns) {
    return [columns = std::move(columns)](const QString& line) {
        QStringList fields;
        // Start 3 and length 2 take "CD" from "ABCDEF". A column without a place still adds an
        // empty field, so the indexes of the fields behind it don't shift.
        for (const auto [start, length] : columns)
            fields.append(start > 0 && length > 0 ? line.mid(start - 1, length) : QString());
        return fields;
    };
}

LineLayout DelimitedLayout(QChar separator, int count) {
    return [=](QString rest) {
        QStringList fields;
        while (fields.size() < count - 1) {
            // With three fields and ';', "A;B;C;D" gives "A", "B" and "C;D". For "5;x" the second
            // search finds nothing, so an empty field is added, mid(0) keeps the text, and the
            // result is "5", "" and "x".
            const qsizetype end = rest.indexOf(separator);
            fields.append(end < 0 ? QString() : rest.left(end));
            rest = rest.mid(end + 1).trimmed();
        }
        return fields << rest;
    };
}

std::optional<double> ParseFileNumber(const QString& text) {
    constexpr double beyondAnyAmount = 1e13;
    QString number = text.trimmed();
    if (number.isEmpty()) return 0;
    // The grouping is checked before the separators are removed, because "12.5" would otherwise
    // turn into 125.
    if (!IsGroupedByThousands(number)) return std::nullopt;
    const std::optional<double> value = ParseFloat(number.remove(ProcessFormat().thousandSeparator));
    // The limit is exclusive and applies to both signs; a larger number is treated like a text
    // that is no number.
    return value && std::fabs(*value) < beyondAnyAmount ? value : std::nullopt;
}

TextImport::TextImport(const QString& path) {
    // The end marks must go before IsText, which would reject them as control characters.
    QString text = DecodeText(ReadFileBytes(path));
    while (text.endsWith(EndOfFileMark)) text.chop(1);
    if (!IsText(text)) RaiseWarning(u"Seçilen dosya bir metin dosyası değil. Hiçbir satır aktarılmadı."_s);
    // The pair is replaced before the single carriage return, or every Windows line end would
    // count as two lines.
    lines_ = text.replace(u"\r\n"_s, u"\n"_s).replace(u'\r', u'\n').split(u'\n');
    // split returns at least one element, so last() is valid even for an empty file, which ends up
    // with no lines. "A\nB\n" counts as two lines.
    if (lines_.last().isEmpty()) lines_.removeLast();  // the last line end begins no new line
}

void TextImport::ForEachLine(const BatchRun& run, const LineLayout& layout,
                             const std::function<LineOutcome(const Line&)>& importLine) {
    QElapsedTimer sinceShown;
    for (int number = 1; number <= LineCount(); ++number) {
        const QString& text = lines_[number - 1];
        // A blank line gets no outcome, which is how Summary counts it later, but it still uses up
        // a number.
        if (QStringView(text).trimmed().isEmpty()) continue;
        try {
            outcomes_[number] = importLine({number, layout(text)});
        } catch (Exception& error) {
            // The message gets the line's number in front and the same exception goes on, which
            // ends the import at this line.
            error.SetMessage(LineCaption(number) + u"\r\n"_s + error.Message());
            throw;
        }
        // The first line is shown at once, later ones at most every 100 milliseconds, so that the
        // display doesn't slow down a long file.
        if (sinceShown.isValid() && !sinceShown.hasExpired(MillisecondsBetweenNumbers)) continue;
        run.Show(u"SATIR : "_s + text + (outcomes_[number].isImported ? u"  AKTARILDI."_s : u"  AKTARILAMADI."_s));
        sinceShown.start();
    }
}

QStringList TextImport::Companies(const LineLayout& layout) const {
    QSet<QString> named;
    for (const QString& text : lines_) named.insert(DatabaseKey(layout(text).front().trimmed()));
    QStringList companies;
    // Codes are compared by DatabaseKey but returned as TBLSIRKET spells them. A company named on
    // many lines appears once per table row, and names without a row are dropped.
    for (const TXQuery& company : Rows(u"SELECT ISYERI FROM TBLSIRKET"_s))
        if (const QString code = company.Field(0)->AsString(); named.contains(DatabaseKey(code)))
            companies.append(code);
    return companies;
}

// Replaces the whole outcome, including reasons that the line had before.
void TextImport::Reject(int number, const QString& reason) { outcomes_[number] = LineOutcome::Rejected(reason); }

QString TextImport::Summary() const {
    int whole = 0, partly = 0, rejected = 0;
    for (const auto& [number, outcome] : outcomes_)
        ++(!outcome.isImported ? rejected : outcome.reasons.isEmpty() ? whole : partly);
    QStringList counts{u"%1 aktarıldı"_s.arg(whole)};
    if (partly > 0) counts.append(u"%1 kısmen aktarıldı"_s.arg(partly));
    counts.append(u"%1 aktarılamadı"_s.arg(rejected));
    if (const int empty = LineCount() - int(outcomes_.size())) counts.append(u"%1 boş"_s.arg(empty));
    const QString nothing = whole + partly == 0 && rejected > 0 ? u"Hiçbir satır aktarılmadı. "_s : QString();
    return nothing + u"%1 satır okundu: %2."_s.arg(LineCount()).arg(counts.join(u", "));
}

QStringList TextImport::Reasons() const {
    QStringList reasons;
    // The map is sorted by line number, so the reasons come in the order of the file. A line with
    // several reasons gets an entry for each.
    for (const auto& [number, outcome] : outcomes_)
        for (const QString& reason : outcome.reasons) reasons.append(LineCaption(number) + u'\t' + reason);
    return reasons;
}
