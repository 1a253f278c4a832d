/*
 * Writes the data of each workplace for a month to a spreadsheet or text file and then stores the
 * same data in MUHTABEY. Columns drives both: it sets the layout, the cells of each line and
 * columns of the INSERT. ExportWorkplaceInformation runs its query once and goes through the rows
 * twice, first for the file and, once that is saved, for the table.
 */
#include "module/tax/declaration/workplace_information.h"

#include "framework/data/conn_transactions.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/reports/excel_writer.h"
#include "module/common/file_text.h"
#include "module/common/parameter_row.h"

namespace {

struct Column {
    QStringView name;
    int width = 15;
    ExcelAlignment alignment = xlRight;
};
// Each name is a field of the query and also a column of MUHTABEY. The order is that of the sheet,
// and the export fits columns 4 and 6, TIC_SIC_MUD and UNVAN, by number.
constexpr Column Columns[] = {{u"ISYERI_TURU"}, {u"ISYERI_SUBE_KODU"},  {u"TICARETSICNO"},    {u"TIC_SIC_MUD", 30},
                              {u"NACE_KODU"},   {u"UNVAN", 30, xlLeft}, {u"ISYERI_ADRES_NO"}, {u"MULKIYET_DURUMU"}};

void LayOut(TExcelWriter& writer) {
    writer.ChangeSheetName(1, u"Muhtasar"_s);
    writer.SetRowsHeight(12);
    int col = 0;
    for (const Column& column : Columns) {
        writer.SetColumnWidth(++col, column.width);
        // The text format keeps Excel from reading codes as numbers, which would turn 0012 into
        // 12.
        writer.SetColumnDataType(GetExcelColumnName(col), u"@"_s);
        writer.SetColumnAlignment(GetExcelColumnName(col), column.alignment, xlCenter);
    }
}

void WriteLine(TExcelWriter& writer, int row, const TDataSet& workplace) {
    int col = 0;
    for (const Column& column : Columns) writer.WriteToCell(row, ++col, Text(workplace, column.name));
    // After the loop col is 8, so row 3 gets a border from A3 to H3.
    writer.DrawBorder(u"A"_s + QString::number(row), GetExcelColumnName(col) + QString::number(row));
}

void Store(const CompanyMonth& month, const TDataSet& workplace) {
    QString names, values;
    for (const Column& column : Columns) {
        names += u", "_s + column.name.toString();
        values += Sql(u", %1", Text(workplace, column.name));
    }
    // Deleting first lets an export be repeated without a second row. Both statements belong in
    // the caller's transaction, or a failed INSERT would lose the old row.
    ExecuteSql(Sql(u"DELETE FROM MUHTABEY WHERE %1", month.ConditionOfAllParts()));
    ExecuteSql(Sql(u"INSERT INTO MUHTABEY (ISYERI, YIL, AY, ISLETME_KODU%1) VALUES (%2, %3, %4, %5%6)", Raw(names),
                   month.company, month.year, month.month, Count(workplace, u"ISLETME_KODU"), Raw(values)));
}

}  // namespace

QString ExportWorkplaceInformation(YearMonth month, const QString& file, bool asText) {
    TXQuery workplaces(nullptr);
    workplaces.RecSQL(
        Sql(u"SELECT S.ISYERI, S.ISLETME_KODU, SA.ISYERI_TURU, SA.ISYERI_SUBE_KODU, SA.TIC_SIC_MUD, SA.NACE_KODU, "
            "SA.ISYERI_ADRES_NO, SA.MULKIYET_DURUMU, S.UNVAN, S.TICARETSICNO FROM SIRKET S INNER JOIN SIRKETAY SA ON "
            "S.ISYERI = SA.ISYERI WHERE (SA.ISYERI_TURU IS NOT NULL OR SA.ISYERI_SUBE_KODU IS NOT NULL OR "
            "SA.TIC_SIC_MUD IS NOT NULL OR SA.NACE_KODU IS NOT NULL OR SA.ISYERI_ADRES_NO IS NOT NULL OR "
            "SA.MULKIYET_DURUMU IS NOT NULL OR S.UNVAN IS NOT NULL OR S.TICARETSICNO IS NOT NULL) AND SA.YIL = %1 AND "
            "SA.AY = %2 AND SA.AYICI = 0 ORDER BY S.ISYERI",
            month.year, month.month));
    TExcelWriter writer(false);
    writer.SaveFormat = FormatOfFile(file, asText ? xlTextWindows : xlOpenXMLWorkbook);
    LayOut(writer);
    int row = 0;
    for (const TXQuery& workplace : Rows(workplaces)) WriteLine(writer, ++row, workplace);
    writer.SetColumnAutoFit(4);
    writer.SetColumnAutoFit(6);
    // The file is saved before the transaction begins. Saving may ask the user a question, and rows that are locked
    // meanwhile would block others.
    if (!writer.SaveAs(file))
        RaiseWarning(u"Dosya yazılamadı. Başka bir programda açıksa kapatıp yeniden deneyiniz: "_s + file);

    ConnTransaction transaction;
    // Writing the file has read the query to its end.
    workplaces.First();
    for (const TXQuery& workplace : Rows(workplaces)) Store({month, Text(workplace, u"ISYERI")}, workplace);
    transaction.Commit();
    return writer.SavedPath();
}
