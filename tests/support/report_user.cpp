/*
 * Starts a report from its selection form, waits until its threads have ended and reads the sheets
 * back as text.
 */
#include "tests/support/report_user.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/reports/rapor_thread.h"
#include "platform/components/messages.h"

void AwaitReports() {
    WaitUntil([] { return RunningRaporThreads() == 0; }, Serving::Everything);
    Settle();
}

TRaporForm& RunReport(TOnSorguForm& form) {
    const TRaporForm* before = form.ActiveRaporForm();
    ClickOn(*form.RaporBtn1);
    AwaitReports();
    TRaporForm* report = form.ActiveRaporForm();
    // Comparing with the form from before the click keeps an older report from being taken for the
    // new one.
    if (!report || report == before) throw Exception(u"No report has come onto the screen"_s);
    return *report;
}

QStringList RowsOf(TRaporForm& report) {
    IRaporBook& book = *report.RaporBook;
    // Reading moves the book from sheet to sheet, so the sheet that was selected is put back at
    // the end.
    const int current = book.Sheet();
    QStringList rows;
    for (int sheet = 1; sheet <= book.NumSheets(); ++sheet) {
        book.SetSheet(sheet);
        for (int row = 1; row <= book.LastRow(); ++row) {
            QStringList cells;
            for (int col = 1; col <= book.LastCol(); ++col) cells.append(book.GetFormatedTextRC(row, col));
            while (!cells.isEmpty() && cells.last().isEmpty()) cells.removeLast();
            rows.append(cells.join(u'|'));
        }
    }
    book.SetSheet(current);
    return rows;
}
