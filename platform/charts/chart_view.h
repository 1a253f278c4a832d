#pragma once

#include "platform/charts/chart.h"
#include "platform/controls/win_control.h"

class TBitmap;

// Shows one chart, or says why there is none.
class TChartView : public TWinControl {
    Q_OBJECT

public:
    explicit TChartView(TComponent* owner = nullptr);

    const Chart& Shown() const { return chart_; }
    void SetChart(Chart chart);
    const QString& Notice() const { return notice_; }
    void SetNotice(const QString& notice);  // in the place of an empty chart

protected:
    void Paint(TCanvas& canvas) override;

private:
    Chart chart_;
    QString notice_;
};

// The control as it looks, below a title if there is one.
TBitmap PictureWithTitle(const TControl& control, const QString& title);
