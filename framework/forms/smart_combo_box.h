#pragma once

#include "platform/controls/combo_box.h"

// A combo box whose list shows only the entries that contain the typed text.
class TSmartComboBox : public TComboBox {
    Q_OBJECT
    Q_PROPERTY(TNotifyEvent OnFind MEMBER OnFind)

public:
    using TComboBox::TComboBox;

    // Starts the filtering. The current items become the stored entries.
    void InitSmartCombo();
    void SetStoredItems(const QStringList& Value);
    // Returns the index of the stored entry that equals the whole text, or -1 for none. If several entries are equal,
    // the picked one counts.
    int StoredIndex() const;

    TNotifyEvent OnFind;  // called when the user presses Enter

protected:
    void Change() override;
    void KeyDown(quint16& key, TShiftState shift) override;
    bool WantsKey(quint16 key) const override { return key == Key::Return && dofilter && !Text().isEmpty(); }

private:
    void Filter();

    QStringList FStoredItems;
    QList<int> shown_;  // for each item of the list, its index in the stored entries
    bool dofilter = false;
};
