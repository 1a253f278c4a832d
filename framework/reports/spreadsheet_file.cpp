/*
 * Saves the workbook first and only then, if the format loses page set-up details, lists them all
 * in a single notice.
 */
#include "framework/reports/spreadsheet_file.h"

#include "framework/foundation/messages.h"

void WriteSpreadsheetFile(const Workbook& book, const QString& fileName, const WriteOptions& options) {
    WriteXlsx(book, fileName, options);
    const QStringList lost = DescribeXlsxLosses(book);
    if (lost.isEmpty()) return;
    ShowMessageBox(
        u"Dosya kaydedildi, bütün bilgiler içinde. Yalnız sayfa düzeni tam saklanamadı:\r\n"_s + lost.join(u"\r\n"_s),
        NoticeMessage);
}
