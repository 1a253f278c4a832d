/*
 * Keeps the sort levels of the report in two places at once: line n of OrderLB shows the level
 * whose field, direction and sum flag are kept through SetBreakInfo, SetBreakOrderInfo and
 * SetOrderSum. Adding fills the first free level and appends a line; removing closes the gap in
 * the levels and deletes the line, so the two stay in step. A level's settings can be changed only
 * between ShowSortEditor(true) and CloseSortEditor, and they always concern the selected line.
 */
#include "framework/controls/zel_bit_button.h"
#include "framework/reports/on_sorgu_form.h"
#include "platform/controls/standard.h"

void TOnSorguForm::ClearSorting() {
    for (const ArrayId id : {BreakInfoId, OrderSumId}) Data.ClearArray(id);
    // An unused level holds true here, as ExcBtn2Click also leaves it.
    for (int level = 0; level < SortLevelCount; ++level) SetBreakOrderInfo(level, true);
    OrderLB->Clear();
}

void TOnSorguForm::IncBtn2Click(TObject*) {
    const int chosen = OrderSahaLB->ItemIndex();
    const int level = OrderLB->Items()->Count();
    if (chosen < 0 || level == SortLevelCount) return;
    // This list lacks the fields of the match table, so the position of a line may differ from the number of its field.
    const QString caption = (*OrderSahaLB->Items())[chosen];
    const int field = GetColumnNames_Log(chosen) == caption ? chosen : SahaLB->Items()->IndexOf(caption);
    if (field < 0) return;
    // A field can serve one level only; adding it again changes nothing.
    for (int above = 0; above < level; ++above)
        if (GetBreakInfo(above) == field) return;
    SetBreakInfo(level, field);
    SetBreakOrderInfo(level, true);
    OrderLB->SetItemIndex(OrderLB->Items()->Add(caption));
    ShowSortEditor(false);
    UpdateControlStates();
}

void TOnSorguForm::ExcBtn2Click(TObject*) {
    const int removed = OrderLB->ItemIndex();
    if (removed < 0) return;
    // Runs upwards, because each level copies its successor before that one is overwritten.
    // Removing level 0 of A, B, C gives B, C and an empty level.
    for (int level = removed; level < SortLevelCount; ++level) {
        const bool isLast = level == SortLevelCount - 1;
        SetBreakInfo(level, isLast ? NoField : GetBreakInfo(level + 1));
        SetBreakOrderInfo(level, isLast || GetBreakOrderInfo(level + 1));
        SetOrderSum(level, !isLast && GetOrderSum(level + 1));
    }
    OrderLB->Items()->Delete(removed);
    ShowSortEditor(false);
    UpdateControlStates();
}

void TOnSorguForm::OrderSahaLBKeyPress(TObject* Sender, QChar& Key) {
    if (Key != u' ') return;
    Key = {};
    IncBtn2Click(Sender);
}

void TOnSorguForm::OrderLBKeyPress(TObject* Sender, QChar& Key) {
    if (Key != u' ') return;
    Key = {};
    OrderLBDblClick(Sender);
}

void TOnSorguForm::OrderLBKeyDown(TObject* Sender, quint16& Key, TShiftState) {
    if (Key == Key::Delete && ExcBtn2->Enabled()) ExcBtn2Click(Sender);
}

void TOnSorguForm::OrderLBClick(TObject*) {
    if (Button_Panel->Enabled()) ShowSortEditor(false);
}

void TOnSorguForm::OrderLBDblClick(TObject*) {
    if (OrderLB->ItemIndex() < 0) return;
    ShowSortEditor(true);
    // The editor must be enabled first, since a disabled control can't take the focus.
    SiralamaRG->Button(SiralamaRG->ItemIndex())->SetFocus();
    SetEditing(true);
}

void TOnSorguForm::ShowSortEditor(bool enabled) {
    const int level = OrderLB->ItemIndex();
    // Button 0 stands for true and is also shown when no line is selected.
    SiralamaRG->SetItemIndex(level < 0 || GetBreakOrderInfo(level) ? 0 : 1);
    DegisTopCB->SetChecked(level >= 0 && GetOrderSum(level));
    for (TControl* control : std::initializer_list<TControl*>{SiralamaRG, DegisTopCB, SiraOKBtn, SiraCancelBtn})
        control->SetEnabled(enabled);
    for (TControl* control : std::initializer_list<TControl*>{BaslikSaha, BaslikSaha_L})
        control->SetEnabled(enabled && level == 0);
}

void TOnSorguForm::SiraOkBtnClick(TObject*) {
    SetBreakOrderInfo(OrderLB->ItemIndex(), SiralamaRG->ItemIndex() == 0);
    SetOrderSum(OrderLB->ItemIndex(), DegisTopCB->Checked());
    CloseSortEditor();
}

void TOnSorguForm::SiraCancelBtnClick(TObject*) { CloseSortEditor(); }

void TOnSorguForm::CloseSortEditor() {
    SetEditing(false);
    OrderLB->SetFocus();
    // Reloads the controls from the stored level, which discards the choices after a cancel.
    ShowSortEditor(false);
}
