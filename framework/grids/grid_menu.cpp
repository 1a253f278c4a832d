#include "framework/grids/grid_menu.h"

#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"

QString GridMenuText(int textNo, const QString& withoutSession) {
    return ThreadSession ? GetTextById(textNo) : withoutSession;
}

TMenuItem* AddGridMenuItem(TMenuItem& parent, const QString& name, const QString& caption, int tag,
                           TNotifyEvent onClick) {
    auto* item = new TMenuItem(&parent);
    item->SetName(name);
    item->SetCaption(caption);
    item->Tag = tag;
    item->OnClick = std::move(onClick);
    parent.Add(item);
    return item;
}

bool AppendToMenu(TPopupMenu& menu, TMenuItem* item) {
    TMenuItem& items = *menu.Items();
    if (item->Parent() == &items) return false;
    if (item->Parent()) item->Parent()->Remove(item);
    if (TMenuItem* const same = items.Find(item->Caption())) {
        if (same->Name() != item->Name()) return false;
        items.Insert(items.IndexOf(same), item);
        items.Remove(same);
        return false;
    }
    if (items.Count() > 0) {
        auto* line = new TMenuItem(&items);
        line->SetCaption(u"-"_s);
        items.Add(line);
    }
    items.Add(item);
    return true;
}
