/*
 * Lets a separate program decode the file and builds the book from its output. ReadEntries returns
 * that output only after the program has ended normally, so half a result never reaches the book.
 * ReadXls then walks the entries, which end with a null character and begin with a letter for
 * their kind. A sheet's entry must come before those of its cells, since cells go to the latest
 * sheet.
 */
#include <QCoreApplication>
#include <QDateTime>
#include <QDeadlineTimer>
#include <QProcess>
#include <QScopeGuard>

#include "platform/runtime/number_text.h"
#include "platform/workbook/workbook_readers.h"

namespace {

[[noreturn]] void RefuseDamaged() { throw EStreamError(u"Dosya bozuk."_s); }

// Runs the separate program xls_cells, which writes out the cells of the file. tools/xls_cells.cpp describes the
// output.
QByteArray ReadEntries(const QString& fileName) {
    constexpr int patience = 60'000;
    constexpr qsizetype most = 128 << 20;
    QProcess reader;
    // Ends the program on every way out of this function, exceptions included.
    const auto end = qScopeGuard([&] {
        reader.kill();
        reader.waitForFinished();
    });
    reader.setStandardErrorFile(QProcess::nullDevice());
    reader.start(QCoreApplication::applicationDirPath() + u"/xls_cells"_s, {fileName}, QProcess::ReadOnly);
    if (!reader.waitForStarted())
        throw EStreamError(
            u"Eski Excel dosyaları (.xls) okunamıyor. Dosyayı Excel'de .xlsx olarak kaydedip yeniden deneyiniz."_s);
    QByteArray entries;
    // One deadline covers the whole output, so a program that keeps writing a little can't go on
    // forever. Once it has passed, the program is still running, and the check after the loop
    // refuses the file.
    const QDeadlineTimer deadline(patience);
    while (reader.waitForReadyRead(int(deadline.remainingTime()))) {
        entries += reader.readAll();
        if (entries.size() > most) throw EStreamError(u"Dosya çok büyük."_s);
    }
    entries += reader.readAll();  // output that arrived together with the program's end
    if (reader.state() != QProcess::NotRunning || reader.exitStatus() != QProcess::NormalExit || reader.exitCode() != 0)
        RefuseDamaged();
    return entries;
}

// Stores a date, a time or both. The library returns them as texts.
void SetDateTime(Worksheet& sheet, CellPosition at, const QString& text) {
    constexpr double millisecondsPerDay = 86'400'000;
    const QDate date = QDate::fromString(text.left(10), Qt::ISODate);
    const QTime time = QTime::fromString(text.right(8), Qt::ISODate);
    if (!date.isValid() && !time.isValid()) return sheet.SetValue(at, text);
    QStringList format;
    if (date.isValid()) format += ProcessFormat().shortDateFormat;
    if (time.isValid()) format += u"hh:mm:ss"_s;
    // Whole days count from 30 December 1899, and the time is a fraction of a day: 1900-01-02
    // 12:00:00 gives 3 + 0.5. A missing date or time adds 0.
    sheet.SetNumber(at, double(QDate(1899, 12, 30).daysTo(date)) + time.msecsSinceStartOfDay() / millisecondsPerDay,
                    format.join(u' '));
}

void ReadCell(Worksheet& sheet, char kind, const QByteArray& entry) {
    // In "4 2 17.5", the column begins at 2 and the value at 4. If a space is missing, indexOf
    // returns -1 and the position becomes 0.
    const qsizetype columnAt = entry.indexOf(' ') + 1;
    const qsizetype valueAt = entry.indexOf(' ', columnAt) + 1;
    if (columnAt == 0 || valueAt == 0) RefuseDamaged();
    bool hasRow = false, hasColumn = false, isNumber = false;
    const CellPosition at{entry.first(columnAt - 1).toInt(&hasRow),
                          entry.sliced(columnAt, valueAt - columnAt - 1).toInt(&hasColumn)};
    const QByteArray value = entry.sliced(valueAt);
    const double number = value.toDouble(&isNumber);
    if (!hasRow || !hasColumn) RefuseDamaged();
    if (kind == 'N' && isNumber) return sheet.SetValue(at, number);
    if (kind == 'T') return sheet.SetValue(at, QString::fromUtf8(value));
    if (kind == 'D') return SetDateTime(sheet, at, QString::fromUtf8(value));
    RefuseDamaged();
}

}  // namespace

void ReadXls(const QString& fileName, Workbook& book) {
    const QByteArray entries = ReadEntries(fileName);
    Worksheet* sheet = nullptr;
    for (qsizetype start = 0, end = 0; (end = entries.indexOf('\0', start)) >= 0; start = end + 1) {
        const char kind = entries[start];
        // Leaves out the letter and the character after it. If there is nothing more, mid gives an
        // empty entry.
        const QByteArray entry = entries.sliced(start, end - start).mid(2);
        if (kind == 'P') throw EStreamError(u"Dosya şifreli. Excel'de şifresini kaldırıp yeniden deneyiniz."_s);
        if (kind == 'S')
            sheet = &AddSheetNamed(book, QString::fromUtf8(entry));
        else if (sheet)
            ReadCell(*sheet, kind, entry);
        else
            RefuseDamaged();
    }
}
