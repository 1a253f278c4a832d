#pragma once

#include "platform/charts/page_call.h"
#include "platform/controls/group_box.h"

class TBitmap;
class TButton;
class TChartView;

// The kinds of widget, with the numbers that the calls to a dashboard page use for them.
enum WidgetType {
    NoWidget = 0,
    PieWidget = 1,
    BarWidget = 2,
    HorizontalBarWidget = 3,
    DonutWidget = 4,
    TableWidget = 5,
    FigureWidget = 6,
    LineWidget = 8,
    BarAndLineWidget = 9,
    GaugeWidget = 10,
    GroupedBarWidget = 11,
};

// One widget of a dashboard page: its title, a chart or a table, and its buttons.
class TDashboardCard : public TGroupBox {
public:
    TDashboardCard(TComponent* owner, const QString& title, const QString& noDataText);

    void SetLoading(bool loading);
    void SetAxisTitles(const QString& labels, const QString& values);
    void SetColumns(const PageValue& definitions);
    void SetData(int type, const PageValue& data);
    TBitmap Picture() const;
    int TableRowCount() const;

    TChartView* const View;
    TButton* SaveImageButton = nullptr;
    TButton* ExportButton = nullptr;
    TButton* RemoveButton = nullptr;

private:
    class Table;

    Table* const table_;
    const QString title_;
    const QString noDataText_;
    QString labelsTitle_, valuesTitle_;
    QStringList columns_;
};
