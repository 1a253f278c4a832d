/*
 * Paints a status bar as one simple text or as a row of panels. Setters of the bar invalidate it
 * directly, while a changed panel reports to its collection, whose Update finds the bar through
 * Owner().
 */
#include "platform/controls/status_bar.h"

#include <QWidget>

#include "platform/controls/canvas.h"
#include "platform/controls/look.h"

namespace {
const ClassRegistration<TStatusBar> registration;
}

void TStatusPanel::SetText(const QString& text) {
    text_ = text;
    Changed();
}

void TStatusPanel::SetWidth(int width) {
    width_ = width;
    Changed();
}

void TStatusPanels::Update(TCollectionItem*) {
    // A collection can also exist without a bar as its owner, and then there is nothing to
    // repaint.
    if (auto* bar = dynamic_cast<TStatusBar*>(Owner())) bar->Invalidate();
}

TStatusBar::TStatusBar(TComponent* owner) : TWinControl(owner, new QWidget) {
    SetAlign(alBottom);
    EnableOwnPainting();
}

void TStatusBar::SetSimplePanel(bool simple) {
    simplePanel_ = simple;
    Invalidate();
}

void TStatusBar::SetSimpleText(const QString& text) {
    simpleText_ = text;
    Invalidate();
}

QSize TStatusBar::PreferredSize() const { return QSize(0, Look::FieldHeight); }

void TStatusBar::Paint(TCanvas& canvas) {
    canvas.Font()->Assign(Font());
    canvas.Pen()->Color = clBtnShadow;
    canvas.MoveTo(0, 0);
    canvas.LineTo(Width(), 0);
    const auto text = [&](int left, int right, const QString& shown) {
        const QRect place(left + Look::CaptionGap, 1, right - left - 2 * Look::CaptionGap, Height() - 1);
        canvas.DrawText(place, shown, TCanvas::tfVerticalCenter | TCanvas::tfEndEllipsis | TCanvas::tfNoPrefix);
    };
    // The simple text also appears when there are no panels.
    if (simplePanel_ || panels_.Count() == 0) return text(0, Width(), simpleText_);
    int left = 0;
    for (int i = 0; i < panels_.Count(); ++i) {
        const bool isLast = i + 1 == panels_.Count();
        if (!isLast && panels_.Item(i)->Width() == 0) continue;
        // In a bar 300 wide, panels of 100, 50 and 50 cover 0 to 100, 100 to 150 and 150 to 300.
        // The last one ignores its own width.
        const int right = isLast ? Width() : left + panels_.Item(i)->Width();
        text(left, right, panels_.Item(i)->Text());
        // An empty panel gets no separator, nor does a panel at the left edge.
        if (left > 0 && !panels_.Item(i)->Text().isEmpty()) {
            canvas.MoveTo(left, 5);
            canvas.LineTo(left, Height() - 5);
        }
        left = right;
    }
}

#include "moc_status_bar.cpp"
