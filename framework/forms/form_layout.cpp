#include "framework/forms/form_layout.h"

#include "framework/forms/basis_zel_form.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/debug_output.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/zel_profiler.h"
#include "platform/controls/screen.h"
#include "platform/runtime/number_text.h"
#include "platform/services/settings_registry.h"

namespace {

QString LayoutKey(const TBasisZelForm& form) {
    return u"%1\\%2.%3_%4_FormLayout"_s.arg(Session().FormInfoKey())
        .arg(form.ZelMdlNo())
        .arg(form.ZelPrgNo())
        .arg(form.ClassName());
}

bool CanSaveLayout(const TBasisZelForm& form) { return ThreadSession && form.CanDoSaveFormLayout; }

void Keep(const TBasisZelForm& form, RegistryKey& layout) {
    const auto write = [&](const QString& name, int value) { layout.WriteText(name, QString::number(value)); };
    write(u"Top"_s, form.Top());
    write(u"Left"_s, form.Left());
    write(u"Height"_s, form.Height());
    write(u"Width"_s, form.Width());
    write(u"Ws"_s, form.WindowState());
    write(u"DbNavMenu"_s, form.IsNavigatorVisible());
    layout.WriteText(u"ModulVer"_s, form.ModulVersion());
}

// Centres the form if it would lie out of reach, for example on a screen that no longer exists.
void MoveIntoReach(TBasisZelForm& form) {
    constexpr int title = 30, grip = 100;  // part of the title bar that the mouse must be able to reach
    const QRect titles = Screen().DesktopRect().adjusted(grip, -title / 2, -grip, -grip);
    const bool isInReach = titles.intersects(QRect(form.Left(), form.Top(), form.Width(), 1));
    form.Position = isInReach ? TForm::poDesigned : TForm::poScreenCenter;
}

void Apply(TBasisZelForm& form, const RegistryKey& layout) {
    const auto number = [&](QStringView name) { return int(TextToIntStrict(layout.ReadText(name))); };
    const bool isMaximized = number(u"Ws") == TForm::wsMaximized;
    form.SetNavigatorVisible(number(u"DbNavMenu") != 0);
    if (isMaximized) return form.SetWindowState(TForm::wsMaximized);
    form.SetTop(number(u"Top"));
    form.SetLeft(number(u"Left"));
    form.SetHeight(number(u"Height"));
    form.SetWidth(number(u"Width"));
    MoveIntoReach(form);
}

}  // namespace

void SaveFormLayout(const TBasisZelForm& form) {
    const ProfiledSection section(u"TBasisZelForm.SaveFormLayout");
    if (!CanSaveLayout(form)) return;
    try {
        RegistryKey layout = RegistryKey::Create(RegistryRoot::User, LayoutKey(form));
        Keep(form, layout);
    } catch (const ERegistryException&) {
        // No message, because it would appear at each closing. The form then opens as it was designed.
    }
}

void LoadFormLayout(TBasisZelForm& form) {
    if (!CanSaveLayout(form) || CurrentShiftState().ctrl) return;
    if (IsWebDesktopStyle() && form.BorderStyle() != TForm::bsNone) return;
    try {
        const auto layout = RegistryKey::Open(RegistryRoot::User, LayoutKey(form));
        if (layout && layout->ReadText(u"ModulVer") == form.ModulVersion()) Apply(form, *layout);
    } catch (const Exception& error) {
        WriteDebugInfo(u"LoadFormLayout  Read Registry Error"_s, error.Message());
    }
}
