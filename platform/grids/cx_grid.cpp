/*
 * Sets up the grid control: its widget, the main view that works on it and, on request, a detail
 * view linked to the main one.
 */
#include "platform/grids/cx_grid.h"

#include "platform/grids/cx_grid_widget.h"

namespace {
const ClassRegistration<TcxGrid> registration;
CxGridWidget& Grid(const TControl& control) { return static_cast<CxGridWidget&>(*control.Widget()); }
}  // namespace

TcxGrid::TcxGrid(TComponent* owner)
    : TWinControl(owner, new CxGridWidget, true), view_(std::make_unique<TcxGridTableView>(nullptr, Grid(*this))) {
    SetSurface(Grid(*this).Viewport());
    Watch(Grid(*this).Table());
}

// detailView_ is declared after view_ and so destroyed before it. Cutting the link first keeps
// view_ from pointing to a destroyed view.
TcxGrid::~TcxGrid() { view_->detail_ = nullptr; }

TcxGridTableView* TcxGrid::AddDetailView() {
    if (detailView_) return DetailView();
    detailView_ = std::make_unique<TcxGridTableView>(nullptr, Grid(*this).AddDetailWidget());
    detailView_->master_ = View();
    view_->detail_ = DetailView();
    return DetailView();
}

QWidget* TcxGrid::ClientWidget() const { return Grid(*this).Viewport(); }
QSize TcxGrid::PreferredSize() const { return QSize(480, 240); }

#include "moc_cx_grid.cpp"
