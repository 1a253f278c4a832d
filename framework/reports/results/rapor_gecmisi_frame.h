#pragma once

#include <optional>

#include "framework/reports/results/rapor_gecmisi_frame.form.h"
#include "framework/reports/results/rapor_sonuc_eng.h"
#include "platform/controls/frame.h"

class TOnSorguForm;

// The list of saved results on the history page of the selection form that owns this frame.
class TRaporGecmisiFrame : public TFrame, public TRaporGecmisiFrameComponents {
    Q_OBJECT

public:
    using TFrame::TFrame;
    void ShowResults();

    void SonuclarChange(TObject* Sender);
    void btnRGSecAcClick(TObject* Sender);
    void btnRGSecClick(TObject* Sender);
    void btnRGSecSilClick(TObject* Sender);

private:
    TOnSorguForm& Form() const;
    std::vector<TRaporSonuc> ChosenResults() const;

    std::optional<TRaporSonucEng> results_;
};
