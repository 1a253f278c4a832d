#pragma once

#include "framework/forms/zel_form.h"
#include "framework/visuals/chart_window.form.h"
#include "platform/charts/chart.h"

// The window that draws the numbers of a report, a grid or the clipboard as a chart. The user chooses its kind.
class TChartWindow : public TZelForm, public TChartWindowComponents {
    Q_OBJECT

public:
    explicit TChartWindow(Chart chart) : chart_(std::move(chart)) {}

    void FormCreate(TObject* Sender);
    void ChoiceChange(TObject* Sender);
    void btnKaydetClick(TObject* Sender);

private:
    const Chart chart_;
};
