#pragma once

#include "platform/controls/combo_box.h"

// Its list shows those of its entries that hold what is typed.
class TSmartComboBox : public TComboBox {
    Q_OBJECT
    Q_PROPERTY(TNotifyEvent OnFind MEMBER OnFind)

public:
    using TComboBox::TComboBox;

    // From now on it filters, among the items that it has now.
    void InitSmartCombo();
    void SetStoredItems(const QStringList& Value);
    // The entry that the field names whole; -1 for none. Of several with one text it is the one that was picked.
    int StoredIndex() const;

    TNotifyEvent OnFind;  // Enter

protected:
    void Change() override;
    void KeyDown(quint16& key, TShiftState shift) override;
    bool WantsKey(quint16 key) const override { return key == Key::Return && dofilter && !Text().isEmpty(); }

private:
    void Filter();

    QStringList FStoredItems;
    QList<int> shown_;  // for each item, which of the stored ones it is
    bool dofilter = false;
};
