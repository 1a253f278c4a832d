/*
 * Puts a text on a QLabel and keeps it in step with the control that the text belongs to. The
 * caption is stored as it was given, while the widget shows a version that depends on whether a
 * focus control is set. So the setters of both end in the same display step.
 */
#include "platform/controls/label.h"

#include <QLabel>

#include "platform/controls/win_control.h"

namespace {

const ClassRegistration<TLabel> registration;

// The cast holds because the constructor below hands a QLabel to the base class.
QLabel& WidgetOf(const TControl& label) { return static_cast<QLabel&>(*label.Widget()); }

// Removes the "&" marks. They underline letters, which is useful only if the key leads to a control.
QString RemoveKeyMarks(QString text) {
    // The search goes on behind the removed mark, so a doubled mark leaves one: "&File" becomes
    // "File", and "A && B" becomes "A & B".
    for (qsizetype i = text.indexOf(u'&'); i >= 0; i = text.indexOf(u'&', i + 1)) text.remove(i, 1);
    return text;
}

}  // namespace

TCustomLabel::TCustomLabel(TComponent* owner) : TControl(owner, new QLabel) {
    WidgetOf(*this).setTextFormat(Qt::PlainText);
    WidgetOf(*this).setContentsMargins(0, 1, 0, 1);  // room for the dots of Ü and İ, which are higher than the font
}

void TCustomLabel::SetCaption(const QString& caption) {
    caption_ = caption;
    ShowCaption();
}

void TCustomLabel::ShowCaption() { WidgetOf(*this).setText(focusControl_ ? caption_ : RemoveKeyMarks(caption_)); }

void TCustomLabel::SetAlignment(TAlignment alignment) {
    alignment_ = alignment;
    WidgetOf(*this).setAlignment(Qt::AlignVCenter | (alignment == taCenter         ? Qt::AlignHCenter
                                                     : alignment == taRightJustify ? Qt::AlignRight
                                                                                   : Qt::AlignLeft));
}

bool TCustomLabel::WordWrap() const { return WidgetOf(*this).wordWrap(); }
void TCustomLabel::SetWordWrap(bool wrap) { WidgetOf(*this).setWordWrap(wrap); }

void TCustomLabel::SetFocusControl(TWinControl* control) {
    if (control == focusControl_) return;
    focusControl_ = control;
    FreeNotification(control);
    WidgetOf(*this).setBuddy(control ? control->Widget() : nullptr);
    ShowCaption();
}

void TCustomLabel::Notification(TComponent* component, Operation operation) {
    TControl::Notification(component, operation);
    // Without this reset the pointer would outlive its control.
    if (operation == Operation::Remove && component == focusControl_) focusControl_ = nullptr;
}

#include "moc_label.cpp"
