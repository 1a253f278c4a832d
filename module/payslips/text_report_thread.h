#pragma once

#include "framework/reports/rapor_thread.h"

// A report of fixed forms, which are lines of text for a line printer. Each line is a row of the first column.
// BuildReport puts the lines together with PadRightBlanks and FormatAmountField.
class TTextReportThread : public TRaporThread {
public:
    using TRaporThread::TRaporThread;

protected:
    // Must be called before the first line if the lines draw frames with Ú Ä ¿ ³ À Ù Ã ´ Â Á Å. Names in such lines
    // must be converted by ToOem, which FillTextForm does by itself.
    void UseFrames();
    void WriteLines(QStringList lines);
    void BreakPage();

    void FinishReport() override;

    int SatirNo = 1;  // the next row, for code that runs in the window thread
};
