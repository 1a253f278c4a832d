#pragma once

#include "platform/charts/chart.h"
#include "platform/controls/win_control.h"

class TBitmap;

// Shows a chart, or a notice while the chart is empty.
class TChartView : public TWinControl {
    Q_OBJECT

public:
    explicit TChartView(TComponent* owner = nullptr);

    const Chart& Shown() const { return chart_; }
    void SetChart(Chart chart);
    const QString& Notice() const { return notice_; }
    void SetNotice(const QString& notice);  // shown instead of an empty chart

protected:
    void Paint(TCanvas& canvas) override;

private:
    Chart chart_;
    QString notice_;
};

// Returns a picture of the control, below a title if `title` isn't empty.
TBitmap PictureWithTitle(const TControl& control, const QString& title);
