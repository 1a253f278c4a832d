/*
 * Keeps an edit showing the name of the item given by a kind and a number, by adding one refresh
 * function to the events of the controls that supply them.
 */
#include "module/shell/item_names.h"

#include "framework/controls/zel_edit.h"
#include "platform/controls/standard.h"

ItemKey EnteredItem(const TRadioGroup& kinds, const TZelEdit& number) {
    // Buttons count from 0 and kinds from 1: the first button with number 12 gives the key {1,
    // 12}.
    return {kinds.ItemIndex() + 1, number.AsInteger()};
}

void BindItemName(TZelEdit& name, TZelEdit& number, const std::function<int()>& kind, TRadioGroup* kinds) {
    const auto show = [&name, &number, kind] {
        name.SetText(ItemKey{kind(), number.AsInteger()}.Name().value_or(QString()));
    };
    // The former handler is kept and runs first. The handlers hold references, so the controls
    // must outlive them.
    for (TNotifyEvent* event : {&number.OnChange, kinds ? &kinds->OnClick : nullptr})
        if (event)
            *event = [own = *event, show](TObject* sender) {
                own(sender);
                show();
            };
    show();
}

void BindItemName(TZelEdit& name, TZelEdit& number, int kind) {
    BindItemName(name, number, [kind] { return kind; });
}

void BindItemName(TZelEdit& name, TZelEdit& number, TRadioGroup& kinds) {
    BindItemName(
        name, number, [&kinds] { return kinds.ItemIndex() + 1; }, &kinds);
}
