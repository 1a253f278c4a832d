/*
 * Shows the label as a link while the mouse is over it and follows the link on a double click,
 * both only while ZelFormLinkEnabled is set.
 */
#include "framework/controls/zel_label.h"

#include "platform/controls/font.h"

namespace {
const ClassRegistration<TZelLabel> registration;
}

void TZelLabel::LookLikeLink(bool link) {
    if (!ZelFormLinkEnabled) return;
    SetCursor(link ? crHandPoint : crDefault);
    Font()->SetUnderline(link);
}

void TZelLabel::MouseEnter() {
    LookLikeLink(true);
    TLabel::MouseEnter();
}

void TZelLabel::MouseLeave() {
    LookLikeLink(false);
    TLabel::MouseLeave();
}

void TZelLabel::DblClick() {
    TLabel::DblClick();
    if (!ZelFormLinkEnabled || !OnZellinkExecute) return;
    // Runs first, so the handler can still change the link.
    OnZellinkExecute(this);
    link_.LinkExecute();
}

#include "moc_zel_label.cpp"
