/*
 * Lets entry controls find and switch their label by its name, move the focus with a posted
 * message and derive a date mask from the session's format.
 */
#include "framework/controls/entry_control.h"

#include "framework/controls/control_text.h"
#include "platform/controls/form.h"
#include "platform/controls/frame.h"
#include "platform/controls/group_box.h"

void TLastValue::Keep(const QString& text) { AssignLastValue(value_, text); }

void GoToNextControl(const TControl& control) {
    if (TForm* form = control.ParentForm()) form->Post(WM_NEXTDLGCTL);
}

TControl* FindLabelOf(const TControl& control) {
    const TWinControl* const parent = control.Parent();
    const bool isGroupButton = dynamic_cast<const TGroupButton*>(&control);
    QString name = isGroupButton && parent ? parent->Name() : control.Name();
    if (name.isEmpty()) return nullptr;
    constexpr int copyMark = 3;
    // Takes off two underscores and one digit: SICILNO__1 becomes SICILNO, whose label is
    // SICILNO_L.
    if (name.contains(u"__") && name.back().isDigit()) name.chop(copyMark);
    const TComponent* const owner = dynamic_cast<const TFrame*>(parent) ? parent : control.ParentForm();
    return owner ? dynamic_cast<TControl*>(owner->FindComponent(name + u"_L"_s)) : nullptr;
}

void EnableLabelOf(const TControl& control) {
    if (TControl* const label = FindLabelOf(control)) label->SetEnabled(control.Enabled());
}

QString BuildDateEditMask() {
    QString mask = u"!"_s;
    QChar before;
    for (const QChar c : ProcessFormat().shortDateFormat.toUpper()) {
        // The first D or M of a run becomes an optional digit and the others required ones:
        // dd.MM.yyyy gives !90/90/0000;1;_, so a day can be typed with one digit.
        const bool mayBeMissing = (c == u'D' || c == u'M') && c != before;
        mask += mayBeMissing ? u'9' : u"DMY"_s.contains(c) ? u'0' : u'/';
        before = c;
    }
    return mask + u";1;_"_s;
}
