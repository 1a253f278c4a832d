#pragma once

#include "module/termination/fr_hizmet_suresi.form.h"
#include "platform/controls/frame.h"

class TXQuery;

// Edits six ranges of length of service. Each has a first and a last month, and the days that it gives.
class TFrHizmetSuresi : public TFrame, public TFrHizmetSuresiComponents {
    Q_OBJECT

public:
    using TFrame::TFrame;

    // Beginnings of the column names; the number of the band follows.
    struct ColumnPrefixes {
        QString basSure, bitSure, sure;
    };
    TXQuery* xqHesap = nullptr;
    ColumnPrefixes Columns;

    void DoPrepareDatasets();
};

// Create the frame with the bands for notice, and the one with the bands for severance days. Both edit the current row
// of `query`.
TFrHizmetSuresi* IhbarSureFrameOlustur(TXQuery& query, TComponent& owner, TWinControl& host);
TFrHizmetSuresi* KidemSureFrameOlustur(TXQuery& query, TComponent& owner, TWinControl& host);
