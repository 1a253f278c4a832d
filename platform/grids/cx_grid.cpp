#include "platform/grids/cx_grid.h"

#include "platform/grids/cx_grid_widget.h"

namespace {
const ClassRegistration<TcxGrid> registration;
CxGridWidget& Grid(const TControl& control) { return static_cast<CxGridWidget&>(*control.Widget()); }
}  // namespace

TcxGrid::TcxGrid(TComponent* owner)
    : TWinControl(owner, new CxGridWidget, true), view_(new TcxGridTableView(nullptr, Grid(*this))) {
    Grid(*this).SetView(*view_);
    SetSurface(Grid(*this).Viewport());
    Watch(Grid(*this).Table());
}

TcxGrid::~TcxGrid() {
    Grid(*this).Release();
    delete view_;
}

QWidget* TcxGrid::ClientWidget() const { return Grid(*this).Viewport(); }
QSize TcxGrid::PreferredSize() const { return QSize(480, 240); }

#include "moc_cx_grid.cpp"
