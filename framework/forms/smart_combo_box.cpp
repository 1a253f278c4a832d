#include "framework/forms/smart_combo_box.h"

#include "framework/foundation/sql_dialect.h"

namespace {

const ClassRegistration<TSmartComboBox> registration;

// Treats i with and without a dot as the same letter, because users don't care about it when they search.
QString NormalizeForSearch(const QString& text) { return UpperCaseForDB(text).replace(u'ı', u'i').replace(u'İ', u'I'); }

}  // namespace

void TSmartComboBox::InitSmartCombo() {
    SetAutoComplete(false);
    dofilter = true;
    SetStoredItems(Items()->ToList());
}

void TSmartComboBox::SetStoredItems(const QStringList& Value) {
    FStoredItems = Value;
    if (dofilter) Filter();
}

int TSmartComboBox::StoredIndex() const {
    const int picked = shown_.value(ItemIndex(), -1);
    return picked >= 0 && FStoredItems[picked] == Text() ? picked : int(FStoredItems.indexOf(Text()));
}

void TSmartComboBox::Filter() {
    const QString part = NormalizeForSearch(Text());
    QStringList found;
    shown_.clear();
    for (int i = 0; i < FStoredItems.size(); ++i) {
        if (!NormalizeForSearch(FStoredItems[i]).contains(part)) continue;
        found.append(FStoredItems[i]);
        shown_.append(i);
    }
    Items()->SetText(found.join(u'\n'));
}

// Picking an item does not filter the list again.
void TSmartComboBox::Change() {
    TComboBox::Change();
    if (!dofilter || (ItemIndex() >= 0 && (*Items())[ItemIndex()] == Text())) return;
    Filter();
    if (Items()->Count() > 0 && !DroppedDown()) SetDroppedDown(true);
}

void TSmartComboBox::KeyDown(quint16& key, TShiftState shift) {
    TComboBox::KeyDown(key, shift);
    if (!WantsKey(key)) return;
    key = Key::None;
    OnFind(this);
}

#include "moc_smart_combo_box.cpp"
