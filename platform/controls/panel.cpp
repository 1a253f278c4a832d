/*
 * Draws a panel: a flat frame, if the bevel asks for one, and a caption over it. The setters only
 * store a value and call Invalidate; Paint then works from the stored values.
 */
#include "platform/controls/panel.h"

#include <QWidget>

#include "platform/controls/canvas.h"

namespace {
const ClassRegistration<TPanel> registration;
}

TCustomPanel::TCustomPanel(TComponent* owner) : TWinControl(owner, new QWidget) {
    Widget()->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Preferred);
    EnableOwnPainting();
}

void TCustomPanel::SetCaption(const QString& caption) {
    caption_ = caption;
    Invalidate();
}

void TCustomPanel::SetAlignment(TAlignment alignment) {
    alignment_ = alignment;
    Invalidate();
}

void TCustomPanel::SetBevelOuter(TBevelCut bevel) {
    bevel_ = bevel;
    Invalidate();
}

void TCustomPanel::Paint(TCanvas& canvas) {
    const QRect place = ClientRect();
    // Lowered and raised look the same here; bvNone and bvSpace get no frame.
    if (bevel_ == bvLowered || bevel_ == bvRaised) {
        canvas.Brush()->Color = clBtnShadow;
        canvas.FrameRect(place);
    }
    if (caption_.isEmpty()) return;
    const auto side = alignment_ == taCenter         ? TCanvas::tfCenter
                      : alignment_ == taRightJustify ? TCanvas::tfRight
                                                     : TCanvas::tfLeft;
    // Keeps the text 4 pixels off both sides, so a panel 100 wide leaves it 92.
    canvas.DrawText(place.adjusted(4, 0, -4, 0), caption_, side | TCanvas::tfVerticalCenter);
}

#include "moc_panel.cpp"
