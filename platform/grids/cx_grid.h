#pragma once

#include "platform/controls/win_control.h"
#include "platform/grids/cx_grid_table_view.h"

// A grid that sorts, groups, filters and lets the user arrange its columns. All of that is its view's.
class TcxGrid : public TWinControl {
    Q_OBJECT

public:
    explicit TcxGrid(TComponent* owner = nullptr);
    ~TcxGrid() override;

    TcxGridTableView* View() const { return view_; }
    std::vector<TComponent*> ChildComponents() const override { return {}; }

protected:
    QWidget* ClientWidget() const override;  // what lies in the grid lies over its cells
    QSize PreferredSize() const override;

private:
    TcxGridTableView* view_;
};

// Write all rows that the view shows, those of closed groups as well: numbers as numbers and dates as dates, so that a
// spreadsheet can go on with them. Raise EStreamError when the file cannot be written.
void ExportGridToXlsx(const TcxGridTableView& view, const QString& fileName);
void ExportGridToHtml(const TcxGridTableView& view, const QString& fileName);
void ExportGridToText(const TcxGridTableView& view, const QString& fileName);
