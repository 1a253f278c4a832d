#include "framework/forms/form_layout.h"

#include "framework/forms/basis_zel_form.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/debug_output.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/thread_session.h"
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

bool IsKept(const TBasisZelForm& form) { return ThreadSession && form.CanDoSaveFormLayout; }

void Apply(TBasisZelForm& form, const RegistryKey& layout) {
    const auto number = [&](QStringView name) { return int(TextToIntStrict(layout.ReadText(name))); };
    const bool isMaximized = number(u"Ws") == TForm::wsMaximized;
    if (form.FormNavigator() && number(u"DbNavMenu") != 0) form.SetEnableDbNavigationMenu(true);
    if (isMaximized) return form.SetWindowState(TForm::wsMaximized);
    form.SetBounds(number(u"Left"), number(u"Top"), number(u"Width"), number(u"Height"));
    const QRect desktop = Screen().DesktopRect();
    const bool isSeen = form.Left() <= desktop.right() && form.Left() + form.Width() >= desktop.left();
    form.Position = isSeen ? TForm::poDesigned : TForm::poScreenCenter;
}

}  // namespace

void SaveFormLayout(const TBasisZelForm& form) {
    if (!IsKept(form)) return;
    RegistryKey layout = RegistryKey::Create(RegistryRoot::User, LayoutKey(form));
    const auto write = [&](const QString& name, int value) { layout.WriteText(name, QString::number(value)); };
    write(u"Top"_s, form.Top());
    write(u"Left"_s, form.Left());
    write(u"Height"_s, form.Height());
    write(u"Width"_s, form.Width());
    write(u"Ws"_s, form.WindowState());
    write(u"DbNavMenu"_s, form.EnableDbNavigationMenu());
    layout.WriteText(u"ModulVer"_s, form.ModulVersion());
}

void LoadFormLayout(TBasisZelForm& form) {
    if (!IsKept(form) || HeldNow().ctrl) return;
    if (IsWebDesktopStyle() && form.BorderStyle() != TForm::bsNone) return;
    try {
        const auto layout = RegistryKey::Open(RegistryRoot::User, LayoutKey(form));
        if (layout && layout->ReadText(u"ModulVer") == form.ModulVersion()) Apply(form, *layout);
    } catch (const Exception& error) {
        WriteDebugInfo(u"LoadFormLayout  Read Registry Error"_s, error.Message());
    }
}
