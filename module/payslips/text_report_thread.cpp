#include "module/payslips/text_report_thread.h"

#include "framework/foundation/messages.h"
#include "framework/reports/rapor_form.h"
#include "module/common/payroll_text.h"

void TTextReportThread::UseFrames() {
    constexpr int oemCharSet = 255;
    RunLater([this] { RapFrm->RaporBook->SetDefaultFontCharSet(oemCharSet); });
}

void TTextReportThread::WriteLines(QStringList lines) {
    RunLater([this, lines = std::move(lines)] {
        // The first line must not be repeated as a heading on later pages.
        if (SatirNo == 1) RapFrm->RaporBook->SetPrintTitles({});
        for (const QString& line : lines) {
            RapFrm->Write({.value = line}, SatirNo);
            RapFrm->NewSheetControl(SatirNo, true);
        }
    });
}

void TTextReportThread::BreakPage() {
    RunLater([this] {
        if (SatirNo > 1) RapFrm->RaporBook->AddRowPageBreak(SatirNo);
    });
}

void TTextReportThread::FinishReport() {
    constexpr int doneText = 488;
    RapFrm->ShowStatus(PayrollText(doneText));
    RapFrm->RapFormat_Draft(1, 1, SatirNo, 2);
    // Long lines get letters of 6 points, which are readable on paper but not on a screen, so the view is enlarged.
    constexpr int smallLetters = 7, zoom = 140, rowTwips = 150;
    IRaporBook& book = *RapFrm->RaporBook;
    for (int sheet = 1; book.IsClassic() && sheet <= book.NumSheets(); ++sheet) {
        book.SetSheet(sheet);
        book.SetSelection(1, 1, 1, 1);
        if (book.FontSize() > smallLetters) continue;
        book.SetViewScale(zoom);
        if (!RapFrm->Taslak && !book.PrintLandscape()) book.SetRowHeight(1, book.LastRow(), rowTwips, false);
    }
    RapFrm->RapFormat_Duzenlemesiz();
}
