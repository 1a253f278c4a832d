#pragma once

#include "platform/controls/win_control.h"
#include "platform/grids/cx_grid_export.h"
#include "platform/grids/cx_grid_table_view.h"

// A grid that sorts, groups, filters and lets the user arrange its columns. All of that is its view's.
class TcxGrid : public TWinControl {
    Q_OBJECT
    Q_PROPERTY(QString SkinName MEMBER SkinName)
    Q_PROPERTY(bool NativeStyle MEMBER NativeStyle)

public:
    explicit TcxGrid(TComponent* owner = nullptr);
    ~TcxGrid() override;

    TcxGridTableView* View() const { return view_.get(); }
    // A second view under the first, for what belongs to the focused record. There is one at most.
    TcxGridTableView* AddDetailView();
    TcxGridTableView* DetailView() const { return detailView_.get(); }

    // Of no effect, since every skin is the program's one look; kept for those who read them back.
    QString SkinName;
    bool NativeStyle = true;

    std::vector<TComponent*> ChildComponents() const override { return {}; }

protected:
    QWidget* ClientWidget() const override;  // what lies in the grid lies over its cells
    QSize PreferredSize() const override;

private:
    std::unique_ptr<TcxGridTableView> view_;
    std::unique_ptr<TcxGridTableView> detailView_;
};
