#pragma once

#include "framework/forms/zel_form.h"
#include "framework/visuals/chart_window.form.h"
#include "platform/charts/chart.h"

// The suite's chart library: draws the figures of a report, a grid or the clipboard in the way that the user picks.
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
