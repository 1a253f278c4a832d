/*
 * Packs the headers, footers and row breaks of all sheets into a JSON array, encoded as Base64.
 * Its objects carry no sheet names and are matched by order alone, so the book must already have
 * its sheets when they are decoded.
 */
#include "platform/workbook/whole_setup.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

QByteArray EncodeWholeSetup(const Workbook& book) {
    QJsonArray sheets;
    for (int i = 0; i < book.SheetCount(); ++i) {
        const Worksheet& sheet = book.Sheet(i);
        QJsonArray breaks;
        for (const int row : sheet.RowBreaks) breaks.append(row);
        sheets.append(
            QJsonObject{{u"header"_s, sheet.Setup.header}, {u"footer"_s, sheet.Setup.footer}, {u"breaks"_s, breaks}});
    }
    return QJsonDocument(sheets).toJson(QJsonDocument::Compact).toBase64();
}

bool DecodeWholeSetup(const QByteArray& letters, Workbook& book) {
    // Letters that aren't valid JSON give an empty array, which the comparison of the counts then
    // refuses for a book with sheets.
    const QJsonArray sheets = QJsonDocument::fromJson(QByteArray::fromBase64(letters)).array();
    if (sheets.size() != book.SheetCount()) return false;
    for (int i = 0; i < book.SheetCount(); ++i) {
        const QJsonObject kept = sheets[i].toObject();
        Worksheet& sheet = book.Sheet(i);
        sheet.Setup.header = kept[u"header"].toString();
        sheet.Setup.footer = kept[u"footer"].toString();
        // Breaks are added to those that the sheet already has, while header and footer are
        // replaced.
        for (const QJsonValue row : kept[u"breaks"].toArray())
            sheet.RowBreaks.insert(std::clamp(row.toInt(), 0, WholeSheet.last.row));
    }
    return true;
}
