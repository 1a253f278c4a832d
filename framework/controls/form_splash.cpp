#include "framework/controls/form_splash.h"

#include "platform/controls/label.h"

namespace {
constexpr int EdgeLength = 128;
}

TFormSplash::TFormSplash(TComponent* owner) : TForm(owner) {
    SetCaption(u"Yükleniyor..."_s);
    SetBorderStyle(bsNone);
    SetWidth(EdgeLength);
    SetHeight(EdgeLength);
    auto* const text = new TLabel(this);
    text->SetParent(this);
    text->SetAlign(alClient);
    text->SetAlignment(taCenter);
    text->SetCaption(Caption());
    // The user can drag the window away by any point of it.
    text->OnMouseDown = [this](TObject*, TMouseButton, TShiftState, int x, int y) { grip_ = QPoint(x, y); };
    text->OnMouseMove = [this](TObject*, TShiftState held, int x, int y) {
        if (held.left) SetBounds(Left() + x - grip_.x(), Top() + y - grip_.y(), Width(), Height());
    };
}

void TFormSplash::SetLocation(const TControl& control) {
    const QPoint origin = control.ClientToScreen(QPoint(0, 0));
    SetLeft(origin.x() + (control.Width() - EdgeLength) / 2);
    SetTop(origin.y() + (control.Height() - EdgeLength) / 2);
}

void TFormSplash::DoClose(TCloseAction& action) {
    TForm::DoClose(action);
    action = caFree;
}

#include "moc_form_splash.cpp"
