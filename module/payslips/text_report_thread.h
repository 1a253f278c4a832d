#pragma once

#include "framework/reports/rapor_thread.h"

// A report of fixed forms: lines of text for a line printer, one in each row of the first column. Its BuildReport puts
// them together with PadRightBlanks and FormatAmountField.
class TTextReportThread : public TRaporThread {
public:
    using TRaporThread::TRaporThread;

protected:
    // Before the first line, where the lines draw frames with Ú Ä ¿ ³ À Ù Ã ´ Â Á Å. Names go among them by ToOem;
    // FillTextForm does that itself.
    void UseFrames();
    void WriteLines(QStringList lines);
    void BreakPage();

    void FinishReport() override;

    int SatirNo = 1;  // the next row; for steps in the window thread
};
