/*
 * Enables or disables menu items by the user's rights, taking the module and program numbers from
 * the items' names. The tree is walked from the bottom up: an item without children is judged by
 * its own name, and a parent only by its children. The kind of a name must be determined before
 * its numbers are read, since the readers expect the separators to be there.
 */
#include "framework/forms/menu_rights.h"

#include "framework/data/user_rights.h"
#include "platform/controls/menu.h"
#include "platform/runtime/number_text.h"

namespace {

constexpr QStringView Separator = u"__";

bool IsInIslemlerMenu(const TMenuItem& item) {
    for (const TMenuItem* parent = item.Parent(); parent; parent = parent->Parent())
        if (parent->Name().contains(u"Islemler_Mi")) return true;
    return false;
}

// Plain items are always open, and a module is asked for as program -1. Rights are flags, so
// equality with ViewRight means that the user has no other right; this closes a program only below
// an Islemler_Mi menu, at any depth.
bool MayOpen(const TMenuItem& item) {
    const MenuItemKind kind = GetMenuItemKind(item.Name());
    if (kind == PlainItem) return true;
    const int program = kind == ProgramItem ? GetMenuItemProgram(item.Name()) : -1;
    const quint8 rights = GetProgramRightFlags(GetMenuItemModul(item.Name()), program);
    return rights != 0 && !(kind == ProgramItem && rights == ViewRight && IsInIslemlerMenu(item));
}

}  // namespace

MenuItemKind GetMenuItemKind(QStringView name) {
    const qsizetype module = name.indexOf(Separator);
    if (module < 0 || name.startsWith(u"S3RRAPOR")) return PlainItem;
    return name.indexOf(Separator, module + Separator.size()) < 0 ? ModuleItem : ProgramItem;
}

// In WORD__301__24 the text after the first separator is "301__24", and the next separator ends
// the number at 301. GetMenuItemProgram reads 24 after the last "_".
int GetMenuItemModul(QStringView name) {
    const QStringView numbers = name.sliced(name.indexOf(Separator) + Separator.size());
    const qsizetype end = numbers.indexOf(Separator);
    return int(TextToIntStrict(end < 0 ? numbers : numbers.first(end)));
}

int GetMenuItemProgram(QStringView name) { return int(TextToIntStrict(name.sliced(name.lastIndexOf(u'_') + 1))); }

void ApplyMenuItemRights(TMenuItem& item) {
    if (item.Count() == 0) return item.SetEnabled(MayOpen(item));
    bool anything = false;
    for (TMenuItem* child : item.Items()) {
        // Each child is processed before its state is read, and none is skipped once an open one
        // is found. Separators don't count, so they alone can't keep a submenu enabled.
        ApplyMenuItemRights(*child);
        anything = anything || (child->Enabled() && !child->IsSeparator());
    }
    item.SetEnabled(anything);
}
