#pragma once

#include "platform/controls/win_control.h"
#include "platform/grids/cx_grid_export.h"
#include "platform/grids/cx_grid_table_view.h"

// A grid that sorts, groups and filters, and whose columns the user can arrange. Its view does all of this.
class TcxGrid : public TWinControl {
    Q_OBJECT
    Q_PROPERTY(QString SkinName MEMBER SkinName)
    Q_PROPERTY(bool NativeStyle MEMBER NativeStyle)

public:
    explicit TcxGrid(TComponent* owner = nullptr);
    ~TcxGrid() override;

    TcxGridTableView* View() const { return view_.get(); }
    // Adds a second view under the first one, for the records that belong to the focused record. Later calls return the
    // same view.
    TcxGridTableView* AddDetailView();
    TcxGridTableView* DetailView() const { return detailView_.get(); }

    // These have no effect, because the program has only one look. They are stored for code that reads them back.
    QString SkinName;
    bool NativeStyle = true;

    std::vector<TComponent*> ChildComponents() const override { return {}; }

protected:
    QWidget* ClientWidget() const override;  // controls inside the grid lie over its cells
    QSize PreferredSize() const override;

private:
    std::unique_ptr<TcxGridTableView> view_;
    std::unique_ptr<TcxGridTableView> detailView_;
};
