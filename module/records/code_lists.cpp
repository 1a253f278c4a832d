/*
 * Reads code lists from XML files and occupations from a workbook, and stores them in the
 * database. The two XML loaders share LoadList and only return the codes, which StoreCodeList then
 * writes in one transaction. ImportOccupations reads and writes row by row without a common
 * transaction.
 */
#include "module/records/code_lists.h"

#include <QScopeGuard>
#include <QSet>
#include <cmath>

#include "framework/data/conn_transactions.h"
#include "framework/data/sql.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"
#include "platform/runtime/number_text.h"
#include "platform/services/xml.h"
#include "platform/workbook/workbook_files.h"

namespace {

std::vector<ListedCode> LoadList(const QString& path, QStringView listName, QStringView itemName) {
    const XmlElement list = XmlDocument::Load(path).Root();
    // The name of the root tells the two kinds of list apart, so a file with the other list is
    // refused here.
    if (list.Name() != listName)
        throw EXmlError(
            u"Programın kod dosyası hatalı, sistem yöneticinize başvurunuz: %1 listesi yok."_s.arg(listName));
    std::vector<ListedCode> codes;
    for (const XmlElement& item : list.Children(itemName))
        codes.push_back({item.Child(u"KOD").Text(), item.Find(u"ACK").Text()});
    return codes;
}

// A spreadsheet turns the code 7512.10 into the number 7512.1, so this adds the lost digit again.
QString TextOfCell(const CellValue& value) {
    // Text counts as 0 and therefore takes the branch for whole numbers, which returns the cell's
    // text trimmed. The number 7512.1 has a fraction and becomes "7512.10"; the invariant format
    // keeps the point whatever the regional settings are.
    const double number = value.IsNumber() ? *value.AsNumber() : 0;
    return number == std::trunc(number) ? value.AsText().trimmed()
                                        : FormatFloat(u"0.00####"_s, number, FormatSettings::Invariant());
}

}  // namespace

std::vector<ListedCode> LoadExitReasonList(const QString& path) {
    return LoadList(path, u"CIKISNEDENLERI", u"CIKISNEDEN");
}

std::vector<ListedCode> LoadMissingDayReasonList(const QString& path) {
    return LoadList(path, u"EKSIKGUNNEDENLERI", u"EKSIKGUNNEDEN");
}

void StoreCodeList(const QString& table, const std::vector<ListedCode>& codes,
                   const std::function<bool(const QString& code)>& mayRename) {
    QStringList statements;
    // Codes for which an INSERT is already planned. The table does not have them yet, so HasRow
    // alone would plan a second INSERT for a code that the list repeats; the repeated code goes to
    // mayRename instead.
    QSet<QString> added;
    for (const auto& [code, name] : codes) {
        if (!added.contains(DatabaseKey(code)) &&
            !HasRow(Sql(u"SELECT * FROM %1 WHERE GRUP_KOD = %2", Raw(table), code))) {
            added.insert(DatabaseKey(code));
            statements.append(Sql(u"INSERT INTO %1 (GRUP_KOD, GRUP_ISIM) VALUES (%2, %3)", Raw(table), code, name));
        } else if (mayRename(code)) {
            statements.append(Sql(u"UPDATE %1 SET GRUP_ISIM = %3 WHERE GRUP_KOD = %2", Raw(table), code, name));
        }
    }
    // The transaction begins only after the last question. The statements run in list order, so
    // the UPDATE for a repeated code finds the row that its INSERT made.
    ConnTransaction transaction;
    for (const QString& statement : statements) ExecuteSql(statement);
    transaction.Commit();
}

void ImportOccupations(const QString& path) {
    Workbook book;
    ReadWorkbook(path, book);
    const auto cell = [&sheet = book.Sheet(0)](int row, int column) { return TextOfCell(sheet.Value({row, column})); };
    // Puts the session's setting back on every way out, also when a row raises an error.
    const auto restored =
        qScopeGuard([before = Session().AutoTranslateChar()] { Session().SetAutoTranslateChar(before); });
    Session().SetAutoTranslateChar(true);
    // Row 0 is the heading. An empty code ends the import, even if more rows follow.
    for (int row = 1; !cell(row, 0).isEmpty(); ++row) {
        const QString code = cell(row, 0);
        const QString name = cell(row, 1);
        try {
            ExecuteSql(HasRow(Sql(u"SELECT KOD FROM TBLMESLEK WHERE KOD = %1", code))
                           ? Sql(u"UPDATE TBLMESLEK SET ACIKLAMA = %2 WHERE KOD = %1", code, name)
                           : Sql(u"INSERT INTO TBLMESLEK (KOD, ACIKLAMA) VALUES (%1, %2)", code, name));
        } catch (Exception& error) {
            // Rows count from 0 here but from 1 in the spreadsheet, so an error at row 1 is
            // reported as "2. satır".
            error.SetMessage(u"%1. satır: "_s.arg(row + 1) + error.Message());
            throw;
        }
    }
}
