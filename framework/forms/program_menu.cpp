#include "framework/forms/program_menu.h"

#include "framework/forms/menu_rights.h"
#include "framework/foundation/messages.h"
#include "platform/components/type_info.h"
#include "platform/controls/menu.h"

namespace {

TMenuItem* Find(const TMenuItem& parent, const ProgramNumbers& numbers) {
    for (TMenuItem* item : parent.Items()) {
        if (ParseProgramItemName(item->Name()) == numbers && IsMenuItemUsable(*item)) return item;
        if (TMenuItem* found = Find(*item, numbers)) return found;
    }
    return nullptr;
}

}  // namespace

ProgramNumbers ParseProgramItemName(QStringView name) {
    const qsizetype module = name.indexOf(u"__");
    if (module < 0 || name.indexOf(u"__", module + 2) < 0) return {};
    return {GetMenuItemModul(name), GetMenuItemProgram(name)};
}

bool IsMenuItemUsable(const TMenuItem& item) { return item.Visible() && item.Enabled(); }

TMenuItem* FindProgramMenuItem(const TMainMenu& menu, int module, int program) {
    return Find(*menu.Items(), {module, program});
}

void InvokeEventByName(TObject* object, QStringView eventName) {
    try {
        if (!FireEvent(object, eventName)) throw Exception(u" %1 is not implemented "_s.arg(eventName));
    } catch (const EAbort&) {
        // the event has already told the user why it stopped
    } catch (const Exception& error) {
        ShowMessageBox(error.Message(), ErrorMessage);
    }
}

void RunProgramMenuItem(const TMainMenu& menu, int module, int program) {
    if (TMenuItem* item = FindProgramMenuItem(menu, module, program)) return InvokeEventByName(item, u"OnClick");
    const QString owner = menu.Owner() ? menu.Owner()->Name() : QString();
    ShowMessageBox(
        u"%1.%2 üzerinde  __%3__%4 isimli MenuItem Bulunamadı ."_s.arg(owner, menu.Name()).arg(module).arg(program),
        InformationMessage);
}
