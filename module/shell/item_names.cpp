#include "module/shell/item_names.h"

#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "module/common/payroll_session.h"
#include "platform/controls/standard.h"

std::optional<QString> ShownName(ItemKey item) {
    return ReadText(Sql(u"SELECT %1 FROM KYKM_AD WHERE %2",
                        Raw(Session().Zelvar_Dil() == 0 ? u"KYKM_ADI"_s : u"KYKM_ADI2"_s), item.Condition()));
}

void NameItem(TZelEdit& name, TZelEdit& number, const std::function<int()>& kind, TRadioGroup* kinds) {
    const auto show = [&name, &number, kind] {
        name.SetText(ShownName(ItemKey{kind(), number.AsInteger()}).value_or(QString()));
    };
    for (TNotifyEvent* event : {&number.OnChange, kinds ? &kinds->OnClick : nullptr})
        if (event)
            *event = [own = *event, show](TObject* sender) {
                own(sender);
                show();
            };
    show();
}

void NameItem(TZelEdit& name, TZelEdit& number, int kind) {
    NameItem(name, number, [kind] { return kind; });
}

void NameItem(TZelEdit& name, TZelEdit& number, TRadioGroup& kinds) {
    NameItem(
        name, number, [&kinds] { return kinds.ItemIndex() + 1; }, &kinds);
}
