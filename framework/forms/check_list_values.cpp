#include "framework/forms/check_list_values.h"

#include "platform/controls/list_box.h"

qint32 GetCheckListBits(TCheckListBox& list) {
    quint32 bits = 0;
    for (int i = 0; i < std::min(list.Items()->Count(), std::numeric_limits<quint32>::digits); ++i)
        if (list.Checked(i)) bits |= quint32(1) << i;
    return qint32(bits);
}

void SetCheckListByCommaText(TCheckListBox& list, const QString& text) {
    if (text.isEmpty()) return;
    TStringList wanted;
    wanted.SetDelimitedText(text);
    for (int i = 0; i < list.Items()->Count(); ++i) {
        const QString item = (*list.Items())[i];
        list.SetChecked(i, !item.isEmpty() && wanted.IndexOf(item) >= 0);
    }
}
