#pragma once

#include "module/termination/fr_hizmet_suresi.form.h"
#include "platform/controls/frame.h"

class TXQuery;

// Six bands of service, from so many months to so many, each with its days.
class TFrHizmetSuresi : public TFrame, public TFrHizmetSuresiComponents {
    Q_OBJECT

public:
    using TFrame::TFrame;

    // Of the columns; the number of the band completes each.
    struct ColumnPrefixes {
        QString basSure, bitSure, sure;
    };
    TXQuery* xqHesap = nullptr;
    ColumnPrefixes Columns;

    void DoPrepareDatasets();
};

// The bands of notice, and those of severance days, over the query's row.
TFrHizmetSuresi* IhbarSureFrameOlustur(TXQuery& query, TComponent& owner, TWinControl& host);
TFrHizmetSuresi* KidemSureFrameOlustur(TXQuery& query, TComponent& owner, TWinControl& host);
