/*
 * Lets the user build the conditions of a report line by line, from restrictions on fields and
 * from brackets around them. A line of KisitLB and the entries with the same index in the
 * selection arrays belong together, so adding or removing a line has to change both. The field of
 * a new line is at first known only to addedFields_; ButtonTamamClick checks the input and stores
 * the restriction in the arrays. A click on a line loads it into the locked editor, a double click
 * unlocks the editor, and confirming or cancelling locks it again.
 */
#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/controls/zel_mask_edit.h"
#include "framework/data/filter_text.h"
#include "framework/foundation/lookups.h"
#include "framework/foundation/messages.h"
#include "framework/reports/on_sorgu_form.h"
#include "framework/reports/selection_sql.h"
#include "framework/reports/value_list_box.h"
#include "platform/controls/standard.h"

namespace {

constexpr int LookupText = -2389;

// For an unused restriction line these arrays have their initial value. The two others, SelectInfoNot and
// SelectInfoAndOr, are set to true instead.
constexpr ReportSelection::ArrayId ArrayIdsOfLines[] = {
    ReportSelection::SelectInfoId,  ReportSelection::SelectTypeInfoId, ReportSelection::SelectInfoDetailId,
    ReportSelection::ParantezlerId, ReportSelection::AddedByUserId,    ReportSelection::ChosenOnPageId};

// Sets the focus first, because RaiseWarning doesn't return. Callers rely on this and have no
// return statement after it.
[[noreturn]] void RefuseValue(TWinControl& editor, const QString& why) {
    editor.SetFocus();
    RaiseWarning(why);
}

// A hidden control is disabled as well, so callers can pass the state of the whole editor without
// looking at visibility.
void ShowControl(TControl& control, bool visible, bool enabled) {
    control.SetVisible(visible);
    control.SetEnabled(visible && enabled);
}

}  // namespace

// --- Restriction lines ---

void TOnSorguForm::ClearRestrictions() {
    // The copy is taken only if there are lines. A second call on the empty list therefore doesn't
    // replace the saved restrictions with nothing.
    if (KisitLB->Items()->Count() > 0) clearedSelection_ = *this;
    for (const ArrayId id : ArrayIdsOfLines) Data.ClearArray(id);
    for (int row = 0; row < RestrictionCount; ++row) {
        SetSelectInfoNot(row, true);
        SetSelectInfoAndOr(row, true);
    }
    KisitLB->Clear();
    // Row -1 stands for no line and puts the editor back to its initial values.
    LoadRestrictionIntoEditor(-1);
    ShowRestrictionEditor(false);
}

// Appends the saved lines of the user behind those that the form has made by now. If the form has
// made two lines, his first one gets index 2, whatever its index was before.
void TOnSorguForm::RestoreUsersRestrictions() {
    // The saved selection is taken out, so a second call adds nothing twice.
    const std::optional<ReportSelection> before = std::exchange(clearedSelection_, {});
    for (int old = 0; before && old < RestrictionCount; ++old) {
        if (!before->GetAddedByUser(old)) continue;
        int bracket = before->GetParantezler(old);
        // A line whose restriction was never confirmed has no stored field and is dropped.
        if (bracket == NoBracket && before->GetSelectInfo(old) == NoField) continue;
        if (bracket == PlainBracket && old == 0) bracket = AndBracket;  // the bracket isn't in the first line any more
        const int row = AddRestrictionLine(bracket == NoBracket ? GetColumnNames_Log(before->GetSelectInfo(old))
                                                                : CaptionOfBracket(bracket));
        // The bracket isn't in this list, because it may have been changed above and is set
        // separately.
        for (const ArrayId id :
             {SelectInfoId, SelectTypeInfoId, SelectInfoDetailId, SelectInfoAndOrId, SelectInfoNotId})
            Data.SetVal1(id, row, before->Data.GetVal1(id, old));
        // AndOrRG is disabled for the first line, so the link stored there was no choice of the
        // user.
        if (old == 0) SetSelectInfoAndOr(row, true);
        SetParantezler(row, bracket);
    }
    // AddRestrictionLine selects each line that it adds; this removes the selection again.
    KisitLB->SetItemIndex(-1);
}

// Raises before anything has changed if all RestrictionCount lines are in use. Otherwise the new
// line is marked as the user's own and selected, so a following KisitLBClick works on it.
int TOnSorguForm::AddRestrictionLine(const QString& caption) {
    if (KisitLB->Items()->Count() == RestrictionCount)
        RaiseWarning(u"En çok %1 kısıt verilebilir."_s.arg(RestrictionCount));
    const int row = KisitLB->Items()->Add(caption);
    SetAddedByUser(row, true);
    KisitLB->SetItemIndex(row);
    return row;
}

void TOnSorguForm::IncBtn1Click(TObject* Sender) {
    const int field = SahaLB->ItemIndex();
    if (field < 0) return;
    // SelectInfo stays NoField until the user confirms a value, and until then
    // AreRestrictionsComplete returns false.
    addedFields_[size_t(AddRestrictionLine((*SahaLB->Items())[field]))] = field;
    KisitLBClick(Sender);
    UpdateControlStates();
}

void TOnSorguForm::ExcBtn1Click(TObject* Sender) {
    const int removed = KisitLB->ItemIndex();
    if (removed < 0) return;
    for (int row = removed; row < KisitLB->Items()->Count(); ++row) {
        const bool isLast = row == RestrictionCount - 1;
        for (const ArrayId id : ArrayIdsOfLines) Data.SetVal1(id, row, Data.GetVal1(id, row + 1));
        // The last possible line has no successor, so its two flags get true, their value for an
        // unused line.
        SetSelectInfoNot(row, isLast || GetSelectInfoNot(row + 1));
        SetSelectInfoAndOr(row, isLast || GetSelectInfoAndOr(row + 1));
    }
    // Lines below that aren't confirmed yet have their field only here, so it has to move up with
    // them.
    std::shift_left(addedFields_.begin() + removed, addedFields_.end(), 1);
    KisitLB->Items()->Delete(removed);
    KisitLBClick(Sender);
    UpdateControlStates();
}

// The stored field takes precedence; addedFields_ only serves a line that isn't confirmed yet.
// Without a selected line, row is -1 and the result is NoField.
int TOnSorguForm::FieldOfLine(int row) const {
    if (row < 0) return NoField;
    return GetSelectInfo(row) != NoField ? GetSelectInfo(row) : addedFields_.at(size_t(row));
}

// The space bar works like the button. The key is cleared so that the list box doesn't handle it
// as well.
void TOnSorguForm::SahaLBKeyPress(TObject* Sender, QChar& Key) {
    if (Key != u' ') return;
    Key = {};
    IncBtn1Click(Sender);
}

void TOnSorguForm::KisitLBKeyPress(TObject* Sender, QChar& Key) {
    if (Key != u' ') return;
    Key = {};
    KisitLBDblClick(Sender);
}

void TOnSorguForm::KisitLBKeyDown(TObject* Sender, quint16& Key, TShiftState) {
    // The Delete key follows the state of ExcBtn1, so it can't remove a line while the button is
    // disabled.
    if (Key == Key::Delete && ExcBtn1->Enabled()) ExcBtn1Click(Sender);
}

// --- Brackets ---

QString TOnSorguForm::CaptionOfBracket(int bracket) {
    switch (bracket) {
        case PlainBracket: return u"("_s;
        case AndBracket: return u"And ("_s;
        case OrBracket: return u"Or ("_s;
        case NotBracket: return u"Not ("_s;
        default: return u")"_s;
    }
}

void TOnSorguForm::AddBracket(int bracket) {
    SetParantezler(AddRestrictionLine(CaptionOfBracket(bracket)), bracket);
    KisitLBClick(this);
    UpdateControlStates();
}

void TOnSorguForm::mnParAcClick(TObject* Sender) {
    // The bracket follows from the position in the menu: the first item gives PlainBracket, the
    // third PlainBracket - 2. The items must therefore stay in the descending order of the codes.
    AddBracket(PlainBracket - pmParantez->Items()->IndexOf(dynamic_cast<TMenuItem*>(Sender)));
}

void TOnSorguForm::tbParBaslaClick(TObject*) { (mnParAc->Enabled() ? mnParAc : mnAndParAc)->Click(); }
void TOnSorguForm::tbParBitirClick(TObject*) { AddBracket(ClosingBracket); }

// Accepts row -1, so callers can ask for the line before the first one.
int TOnSorguForm::ParenthesisCodeAt(int row) const { return row < 0 ? NoBracket : GetParantezler(row); }

// Counting stops once a bracket closes that was never opened. Thus ")" followed by "(" gives -1
// and not 0, and 0 means that the brackets match in their order, too.
int TOnSorguForm::OpenBracketCount() const {
    int open = 0;
    for (int row = 0; row < KisitLB->Items()->Count() && open >= 0; ++row)
        open += IsOpeningBracket(GetParantezler(row)) - (GetParantezler(row) == ClosingBracket);
    return open;
}

bool TOnSorguForm::AreRestrictionsComplete() const {
    for (int row = 0; row < KisitLB->Items()->Count(); ++row) {
        if (GetParantezler(row) == NoBracket && GetSelectInfo(row) == NoField) return false;
        // An empty pair of brackets would leave a condition without content.
        if (GetParantezler(row) == ClosingBracket && IsOpeningBracket(ParenthesisCodeAt(row - 1))) return false;
    }
    return OpenBracketCount() == 0;
}

// --- Editor of a restriction line ---

void TOnSorguForm::KisitLBClick(TObject*) {
    // While Button_Panel is disabled, a click on another line must not overwrite what is in the
    // editor.
    if (!Button_Panel->Enabled()) return;
    LoadRestrictionIntoEditor(KisitLB->ItemIndex());
    ShowRestrictionEditor(false);
}

void TOnSorguForm::KisitLBDblClick(TObject*) {
    const int row = KisitLB->ItemIndex();
    // A bracket has no value to edit.
    if (row < 0 || GetParantezler(row) != NoBracket) return;
    LoadRestrictionIntoEditor(row);
    ShowRestrictionEditor(true);
    // KisitTurCombo is disabled for a tag line, where only the text can be entered.
    if (KisitTurCombo->Enabled())
        KisitTurCombo->SetFocus();
    else
        Value1Edit->SetFocus();
    SetEditing(true);
}

// Values entered for the previous kind are discarded, since another kind can use other editors and
// another number of values.
void TOnSorguForm::KisitTurComboChange(TObject*) {
    ClearValueEditors();
    ShowRestrictionEditor(true);
}

// Dates have their own editors, except in a list, which is shown as text in Value1Edit. The result
// depends on the selected line and on KisitTurCombo, so both must be set before the call.
TCustomEdit& TOnSorguForm::ValueEditor(bool second) const {
    if (IsDayFieldType(TypeOfLine(KisitLB->ItemIndex())) && KisitTurCombo->ItemIndex() != IsOneOf)
        return second ? *Tarih2 : *Tarih1;
    return second ? *Value2Edit : *Value1Edit;
}

void TOnSorguForm::ClearValueEditors() {
    listValues_.clear();
    for (TCustomEdit* edit : std::initializer_list<TCustomEdit*>{Value1Edit, Value2Edit, Tarih1, Tarih2})
        edit->SetText({});
}

// Value1Edit merely displays the list. The values are kept in listValues_, because a value that
// itself contains "; " couldn't be recovered from the text.
void TOnSorguForm::ShowListValues(const QStringList& values) {
    listValues_ = values;
    Value1Edit->SetText(values.join(u"; "_s));
}

// For a stored restriction, row must be the selected line, because ValueEditor looks at the
// selection and not at row.
void TOnSorguForm::LoadRestrictionIntoEditor(int row) {
    ClearValueEditors();
    const bool isStored = row >= 0 && GetSelectInfo(row) != NoField;
    // A stored kind above IsOneOf is shown as IsEqual. ButtonTamamClick sets the kind of a tag
    // line itself, so this display doesn't change it.
    const int kind = isStored && GetSelectTypeInfo(row) <= IsOneOf ? GetSelectTypeInfo(row) : IsEqual;
    KisitTurCombo->SetItemIndex(kind);
    AndOrRG->SetItemIndex(!isStored || GetSelectInfoAndOr(row) ? 0 : 1);
    NotRG->SetItemIndex(!isStored || GetSelectInfoNot(row) ? 0 : 1);
    if (!isStored) return;
    const QStringList values = ReadRestrictionValues(TypeOfLine(row), GetSelectInfoDetail(row));
    if (kind == IsOneOf) return ShowListValues(values);
    ValueEditor(false).SetText(values.value(0));
    // With a single value, value(1) is an empty string and the second editor stays empty.
    ValueEditor(true).SetText(values.value(1));
}

void TOnSorguForm::ShowRestrictionEditor(bool enabled) {
    const int row = KisitLB->ItemIndex();
    const int kind = KisitTurCombo->ItemIndex();
    const bool hasFirst = kind != IsEqualOrEmpty, hasSecond = kind == IsBetween;
    const bool isDay = &ValueEditor(false) == Tarih1;
    // A tag line has a fixed kind and no look-up.
    const bool looksUp = enabled && !IsTagLine(row);
    KisitTurCombo->SetEnabled(looksUp);
    // A list is filled through RehBtn1 only, so its text can't be typed.
    ShowControl(*Value1Edit, hasFirst && !isDay, enabled && kind != IsOneOf);
    ShowControl(*Tarih1, hasFirst && isDay, enabled);
    ShowControl(*RehBtn1, hasFirst, looksUp);
    ShowControl(*VeLabel, hasSecond, enabled);
    ShowControl(*Value2Edit, hasSecond && !isDay, enabled);
    ShowControl(*Tarih2, hasSecond && isDay, enabled);
    ShowControl(*RehBtn2, hasSecond, looksUp);
    // The first line and a line right after an opening bracket have nothing before them to be
    // linked with.
    AndOrRG->SetEnabled(enabled && row > 0 && !IsOpeningBracket(ParenthesisCodeAt(row - 1)));
    for (TControl* control : std::initializer_list<TControl*>{NotRG, ButtonTamam, ButtonIpt})
        control->SetEnabled(enabled);
}

QString TOnSorguForm::EditedValue(bool second) {
    TCustomEdit& editor = ValueEditor(second);
    const int type = TypeOfLine(KisitLB->ItemIndex());
    if (IsDayFieldType(type) && !ParseDate(editor.Text())) RefuseValue(editor, u"Geçerli bir tarih giriniz."_s);
    // A text that doesn't fit the type of the field becomes a warning, with the focus on the
    // editor concerned.
    try {
        return FormatRestrictionValue(type, editor.Text());
    } catch (const EConvertError& error) {
        RefuseValue(editor, error.Message());
    }
}

QString TOnSorguForm::EditedValues() {
    const int row = KisitLB->ItemIndex();
    if (IsTagLine(row) && Value1Edit->Text().isEmpty()) RefuseValue(*Value1Edit, u"Etiketi giriniz."_s);
    switch (KisitTurCombo->ItemIndex()) {
        case IsBetween: {
            // The first value is checked in a statement of its own. Within one expression the
            // order isn't fixed, and the warning could concern the second editor first.
            const QString first = EditedValue(false);
            return first + u" And "_s + EditedValue(true);
        }
        // A restriction that a page of the form made can mean "this value or empty", so its value is kept.
        case IsEqualOrEmpty:
            return FormatRestrictionValue(TypeOfLine(row),
                                          IsDayFieldType(TypeOfLine(row)) ? QString() : Value1Edit->Text());
        case IsOneOf: {
            if (listValues_.isEmpty())
                RefuseValue(*KisitTurCombo, u"Kısıt için değer seçilmedi. Değerleri rehberden (F2) seçiniz."_s);
            QStringList values;
            for (const QString& value : listValues_) values.append(FormatRestrictionValue(TypeOfLine(row), value));
            return MarkParenLines(values.join(u','));
        }
        default: return EditedValue(false);
    }
}

void TOnSorguForm::ButtonTamamClick(TObject*) {
    const int row = KisitLB->ItemIndex();
    // This raises on invalid input, so it comes before the first change: the old restriction stays
    // stored and the editor stays open.
    const QString value = EditedValues();
    int kind = IsTagLine(row) ? IsTagged : KisitTurCombo->ItemIndex();
    bool holds = NotRG->ItemIndex() == 0;
    // The SQL turns both a negated "=" and a negated "<>" into "<>", so a negated "<>" is stored as "=".
    if (kind == IsNotEqual && !holds) {
        kind = IsEqual;
        holds = true;
    }
    // For a new line, this moves the field from addedFields_ to the selection, and from now on the
    // line counts as stored.
    SetSelectInfo(row, FieldOfLine(row));
    SetSelectTypeInfo(row, kind);
    SetSelectInfoDetail(row, value);
    SetSelectInfoAndOr(row, AndOrRG->ItemIndex() == 0);
    SetSelectInfoNot(row, holds);
    CloseRestrictionEditor();
}

// Nothing is written, so a stored restriction shows its old values again, while a new line stays
// in the list unconfirmed.
void TOnSorguForm::ButtonIptClick(TObject*) {
    ClearValueEditors();
    CloseRestrictionEditor();
}

// Editing has to end first, because KisitLBClick does nothing while Button_Panel is disabled. It
// then loads the line from the arrays and locks the editor.
void TOnSorguForm::CloseRestrictionEditor() {
    SetEditing(false);
    KisitLB->SetFocus();
    KisitLBClick(this);
}

// --- Look-ups ---

void TOnSorguForm::RehBtn1Click(TObject*) { LookupRestrictionValue(false); }
void TOnSorguForm::RehBtn2Click(TObject*) { LookupRestrictionValue(true); }

void TOnSorguForm::LookupRestrictionValue(bool second) {
    const int field = FieldOfLine(KisitLB->ItemIndex());
    const QString caption = GetColumnNames_Log(field);
    const auto type = TFieldType(GetColumnDataTypes(field));
    const bool isOfMatchTable = GetColumnFieldSourceType(field) == fstFieldTableMatch;
    // A field of the match table is looked up in that table, without PermittedCondition. DISTINCT
    // offers each value once.
    const TLookup lookup{.table = isOfMatchTable ? MatchTableName() : StQueryViewName(),
                         .columns = {{u"DISTINCT "_s + ColumnOf(field), caption, type}},
                         .title = caption + u' ' + GetTextById(LookupText),
                         .restriction = isOfMatchTable ? QString() : PermittedCondition()};
    if (KisitTurCombo->ItemIndex() == IsOneOf) {
        // If PickValues returns nothing, the previous list stays.
        if (const auto values = PickValues(lookup, {ColumnOf(field), caption, type}, listValues_))
            ShowListValues(*values);
        return;
    }
    // Without this, a value left from an earlier look-up would be taken over when the user closes
    // this one without a choice.
    ThreadLastValue.clear();
    ShowLookup(lookup);
    if (!ThreadLastValue.isEmpty()) ValueEditor(second).SetText(TypedValueOf(type, ThreadLastValue));
}
