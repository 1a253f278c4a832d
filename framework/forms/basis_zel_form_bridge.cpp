// The functions through which scripts and the host's libraries use a form.

#include "framework/controls/control_text.h"
#include "framework/forms/basis_zel_form.h"
#include "framework/forms/host_messages.h"
#include "framework/forms/zelvar_schedule_task.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/versions.h"
#include "platform/components/messages.h"
#include "platform/controls/menu.h"
#include "platform/runtime/handles.h"

namespace {

// Lets scripts look up a form's components, builds the user's own submenu and hands planned tasks
// to the host. A script names a component and gets a wrapped object back, or an empty Variant if
// the form has none of that name. BuildCustomMenu and RemoveCustomMenu share customMenu_ and the
// submenu's caption, by which the submenu is found again.
constexpr int UserOperationsText = -16;

}  // namespace

Variant TBasisZelForm::GetChildComponentDispatch(const QString& name) {
    TComponent* component = FindFormComponent(name);
    return component ? GetComponentDispatch(component) : Variant();
}

Variant TBasisZelForm::GetComponentDispatch(TComponent* component) { return WrapForScripts(component); }

bool TBasisZelForm::InheritsFromClassOf(const TComponent& component, const TComponent& other) const {
    return ComponentInheritsFromClassName(&component, other.ClassName());
}

// --- The user's own operations ---

void TBasisZelForm::BuildCustomMenu(bool DontAttach, const QString& Lines) {
    if (!SupportCustomMenu()) return;
    RemoveCustomMenu();
    // Each line reads name=caption. "a=b=c" gives the name "a" and the caption "b=c", because only
    // the first equals sign divides. Blank text just removes the old submenu.
    const QStringList lines = Lines.trimmed().split(u'\n', Qt::SkipEmptyParts);
    if (lines.isEmpty()) return;
    const auto add = [this](TMenuItem& parent, const QString& name, const QString& caption) {
        auto* item = new TMenuItem(this);
        item->SetName(name);
        item->SetCaption(caption);
        parent.Add(item);
        return item;
    };
    customMenu_ = new TPopupMenu(this);
    customMenu_->SetName(u"pmCustomPerForm"_s);
    // The submenu joins the form's popup menu if it has one, unless DontAttach is set. Otherwise
    // it goes into customMenu_.
    TPopupMenu* const menu = !DontAttach && PopupMenu() ? PopupMenu() : customMenu_;
    TMenuItem* operations = add(*menu->Items(), u"mnKullaniciIslemleri"_s, GetIdText(UserOperationsText));
    for (const QString& line : lines)
        add(*operations, line.section(u'=', 0, 0).trimmed(), line.section(u'=', 1).trimmed());
    if (!DontAttach) SetPopupMenu(menu);
}

void TBasisZelForm::RemoveCustomMenu() {
    if (!SupportCustomMenu()) return;
    // The text must match the caption set in BuildCustomMenu. Without a match, nothing is deleted.
    if (PopupMenu()) delete PopupMenu()->Items()->Find(GetIdText(UserOperationsText));
    delete std::exchange(customMenu_, nullptr);
}

// --- Planned tasks ---

bool TBasisZelForm::isSchedulerForm() const {
    return dynamic_cast<const IZelvarScheduleTask*>(this) && IsApprovedVersionAtLeast(9, 0, 27);
}

void TBasisZelForm::GenerateSchedulerTask(TObject* ASchedulerTask) {
    if (!isSchedulerForm()) return;
    // The form closes only if the host answers 1.
    if (SendTo(hostWindow_, HostMessage::ScheduledTask, HandleOf(this), HandleOf(ASchedulerTask)) == 1) Close();
}
