/*
 * Lets a clerk put together a change of many rows from two lists: restrictions, and columns with
 * their new values. Each line of a list box has its entry at the same index in Restrictions or
 * Changes, so both are added to and removed from together. A double click opens a line in its
 * editor, OK turns the input into SQL text inside the entry, and cancelling leaves the entry as it
 * was. editedRestriction_ and editedChange_ hold the line being edited, or -1, and decide which
 * controls are enabled. FormShow has to read the columns before a line can be added.
 */
#include "module/selection/change_wizard_form.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/controls/zel_mask_edit.h"
#include "framework/data/xquery.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/reports/selection_sql.h"
#include "module/common/running_rights.h"
#include "module/selection/disp_data_form.h"
#include "module/selection/set_item.h"
#include "module/shell/batch_window.h"
#include "module/shell/entered_dates.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/refusal.h"
#include "platform/controls/standard.h"
#include "platform/runtime/number_text.h"

#include "module/selection/change_wizard_form.form.inc"

namespace {

// The texts of a list have descending numbers from its first one: "and" is -1216 and "or" is
// -1217, just as -1218 and -1219 are the two texts for negation.
enum { AndText = -1216, NotNegatedText = -1218, FirstOperatorText = -1230, LookupText = -2389 };
// A line of KisitTurCombo has the same index as its TKisitTuru value, and OKBtn1Click casts it
// back. A new operator therefore needs its text at the matching place.
constexpr int OperatorCount = IsLike + 1;
// With at least so many columns to change, no restriction can be added.
constexpr int ChangeCountThatBlocksRestrictions = 5;

void FillWithTexts(TStrings& items, int first, int count) {
    items.Clear();
    for (int i = 0; i < count; ++i) items.Add(GetTextById(first - i));
}

// Both lists are in the order of the query's fields, so one index finds the name, the type and the
// field. The captions in SahaLB1 and SahaLB2 must keep this order too. Clearing first keeps a
// second showing of the window from doubling the columns.
void ReadColumns(TXQuery& query, QStringList& names, QList<TFieldType>& types) {
    if (!query.Active()) query.Open();
    names.clear();
    types.clear();
    for (const TField* field : query.Fields()) {
        names.append(field->FieldName);
        types.append(field->DataType);
    }
}

// Makes the edit accept what the column can hold. Only the size of a text column limits the typed
// length; the other types get 0.
void AdaptEditToField(TZelEdit& edit, const TField& field) {
    const bool isWhole = field.DataType == ftSmallint || field.DataType == ftInteger || field.DataType == ftWord;
    edit.TypeOfField = isWhole ? TZelEdit::taInteger : field.IsNumber() ? TZelEdit::taDouble : TZelEdit::taString;
    edit.SetMaxLength(field.IsText() ? field.Size : 0);
}

QList<int> SelectedLines(const TListBox& list) {
    QList<int> lines;
    for (int i = 0; i < list.Items()->Count(); ++i)
        if (list.Selected(i)) lines.append(i);
    return lines;
}

void RemoveLine(TListBox& list, int line) {
    list.Items()->Delete(line);
    list.SetItemIndex(std::min(line, list.Items()->Count() - 1));
}

}  // namespace

// The combo boxes are filled before a line is selected in them, and ShowRestrictionValues comes
// after that because it reads the selected operator.
void TChangeWizardForm::FormCreate(TObject*) {
    FillWithTexts(*AndOrRadioGroup->Items(), AndText, 2);
    FillWithTexts(*NotRadioGroup->Items(), NotNegatedText, 2);
    FillWithTexts(*KisitTurCombo->Items(), FirstOperatorText, OperatorCount);
    AndOrRadioGroup->SetItemIndex(0);
    NotRadioGroup->SetItemIndex(0);
    KisitTurCombo->SetItemIndex(IsEqual);
    for (const QString& base : RoundingBases()) YuvarlaCombo->Items()->Add(base);
    HizDegPageControl->SetActivePageIndex(0);
    ShowRestrictionValues();
    SabitTarih->SetVisible(false);
    ShowEditors();
}

// By now a derived class must have set HizliDeg_TName and given both queries their columns.
// Without a restriction table of its own, the changed table is also the one that is restricted.
void TChangeWizardForm::FormShow(TObject*) {
    ReadColumns(*Kisit_Query, Kisit_Fields, Kisit_Field_Types);
    ReadColumns(*HizliDeg_Query, Degisecek_Fields, Degisecek_Field_Types);
    if (Kisit_TName.isEmpty()) Kisit_TName = HizliDeg_TName;
}

void TChangeWizardForm::HizDegPageControlChanging(TObject*, bool& AllowChange) { AllowChange = !IsEditing(); }
void TChangeWizardForm::CancelButton1Click(TObject*) { Close(); }

// The space bar does the same as a double click. The key is cleared so that the list box doesn't
// handle it as well.
void TChangeWizardForm::ListKeyPress(TObject* Sender, QChar& Key) {
    if (Key != u' ') return;
    Key = {};
    static_cast<TListBox*>(Sender)->OnDblClick(Sender);
}

// While an entry of one of the lists is being edited, the clerk can only confirm or cancel it.
void TChangeWizardForm::ShowEditors() {
    // The editor's panel is enabled before the lists are disabled, and a panel that closes is
    // disabled only after the lists are enabled again. This way the focus can always move to an
    // enabled control.
    if (editedRestriction_ >= 0) KisitPanel->SetEnabled(true);
    if (editedChange_ >= 0) ChangePanel->SetEnabled(true);
    for (TControl* control :
         std::initializer_list<TControl*>{SahaLB1, KisitLB, IncBtn1, ExcBtn1, EditBtn1, BrowseBtn1, SahaLB2, ChangeLB,
                                          IncBtn2, ExcBtn2, EditBtn2, BrowseBtn2})
        control->SetEnabled(!IsEditing());
    ShowButtons();
    KisitPanel->SetEnabled(editedRestriction_ >= 0);
    ChangePanel->SetEnabled(editedChange_ >= 0);
    // Escape belongs to one button at a time: to the cancel button of the open editor or, when
    // nothing is being edited, to the button that closes the window.
    CancelBtn1->SetCancel(editedRestriction_ >= 0);
    CancelBtn2->SetCancel(editedChange_ >= 0);
    CancelButton1->SetCancel(!IsEditing());
}

void TChangeWizardForm::ShowButtons() {
    for (TControl* button : Dugmeler->Controls()) button->SetEnabled(!IsEditing());
}

int TChangeWizardForm::GetFirstSelection(const TListBox& list) { return SelectedLines(list).value(0, -1); }

// Without a selected line nothing happens. A restriction knows its column by index, a change also
// by name, hence the two ways to get it.
void TChangeWizardForm::BrowseData(const TListBox& list) {
    const int line = GetFirstSelection(list);
    if (line < 0) return;
    const QString caption = (*list.Items())[line];
    if (&list == KisitLB)
        TDispDataForm::ShowValues(this, Kisit_TName, Kisit_Fields[Restrictions[line].field], caption,
                                  PermittedRowsCondition());
    else
        TDispDataForm::ShowValues(this, HizliDeg_TName, Changes[line].ChangedField, caption, PermittedRowsCondition());
}

// An empty condition becomes 1=1, so that callers can place the result in a WHERE without checking
// it.
QString TChangeWizardForm::PermittedRowsCondition() const {
    const QString open = CompaniesOpenToUser(ZelPrgNo(), u"ISYERI"_s);
    return open.isEmpty() ? u"1=1"_s : open;
}

void TChangeWizardForm::BrowseBtn1Click(TObject*) { BrowseData(*KisitLB); }
void TChangeWizardForm::BrowseBtn2Click(TObject*) { BrowseData(*ChangeLB); }

// The new entry has default values and an empty KisitText; it has no SQL until it is edited and
// confirmed.
void TChangeWizardForm::AddRestriction(const RestrictionEntry& entry) {
    if (Restrictions.size() >= MaxEntryCount) RefuseQuietly(*KisitLB, u"Listeye daha fazla kısıt eklenemez."_s);
    Restrictions.append(entry);
    KisitLB->SetItemIndex(KisitLB->Items()->Add((*SahaLB1->Items())[entry.field]));
}

void TChangeWizardForm::ClearRestrictions() {
    Restrictions.clear();
    KisitLB->Clear();
}

void TChangeWizardForm::IncBtn1Click(TObject*) {
    // Four changes still let a restriction be added, five don't.
    if (Changes.size() >= ChangeCountThatBlocksRestrictions)
        RefuseQuietly(*SahaLB1,
                      u"Kısıt eklenemez, çünkü \"Değiştirilecek Sahalar\" listesinde dörtten çok satır var. Fazlasını "
                      "listeden çıkarınız."_s);
    // Each selected column gets its own line. If the list fills up on the way, the lines added
    // before the refusal stay.
    for (const int field : SelectedLines(*SahaLB1)) AddRestriction({.field = field});
}

void TChangeWizardForm::ExcBtn1Click(TObject*) {
    const int line = GetFirstSelection(*KisitLB);
    if (line < 0) return;
    Restrictions.removeAt(line);
    RemoveLine(*KisitLB, line);
}

void TChangeWizardForm::KisitLBDblClick(TObject*) {
    // Set before anything else, because RestrictionEdit looks at this entry's column to choose
    // between the date edits and the plain ones.
    editedRestriction_ = GetFirstSelection(*KisitLB);
    if (editedRestriction_ < 0) return;
    const RestrictionEntry& entry = Restrictions[editedRestriction_];
    for (TZelEdit* edit : {Value1, Value2}) AdaptEditToField(*edit, *Kisit_Query->Field(entry.field));
    RestrictionEdit(false).SetText(entry.Value1s);
    RestrictionEdit(true).SetText(entry.Value2s);
    KisitTurCombo->SetItemIndex(entry.KisitTur);
    AndOrRadioGroup->SetItemIndex(entry.AndOrs ? 0 : 1);
    NotRadioGroup->SetItemIndex(entry.Nots ? 0 : 1);
    ShowRestrictionValues();
    ShowEditors();
    // The first restriction has no predecessor to be joined to, so the choice between and and or
    // is open only from the second line on.
    AndOrRadioGroup->SetEnabled(editedRestriction_ > 0);
    KisitTurCombo->SetFocus();
}

// Day columns are typed into the masked edits Tarih1 and Tarih2, all others into Value1 and
// Value2. While no restriction is being edited the plain edits are returned, which FormCreate
// relies on.
TCustomMaskEdit& TChangeWizardForm::RestrictionEdit(bool second) const {
    if (editedRestriction_ >= 0 && IsDayFieldType(Kisit_Field_Types[Restrictions[editedRestriction_].field]))
        return second ? *Tarih2 : *Tarih1;
    return second ? *Value2 : *Value1;
}

// Of the four edits, one stays visible, or two for a range. The second value's lookup button and
// the label between them appear only with a range.
void TChangeWizardForm::ShowRestrictionValues() {
    const bool isRange = KisitTurCombo->ItemIndex() == IsBetween;
    for (TCustomMaskEdit* edit : std::initializer_list<TCustomMaskEdit*>{Value1, Tarih1, Value2, Tarih2})
        edit->SetVisible(edit == &RestrictionEdit(false) || (isRange && edit == &RestrictionEdit(true)));
    VeLabel->SetVisible(isRange);
    rehBtn2->SetVisible(isRange);
}

void TChangeWizardForm::KisitTurComboChange(TObject*) { ShowRestrictionValues(); }

// Offers the values that occur in the column. DISTINCT is put in front of the column name so that
// each value is listed once. Needs a restriction that is being edited, as its index is used
// unchecked.
void TChangeWizardForm::RehBtnClick(TObject* Sender) {
    const int field = Restrictions[editedRestriction_].field;
    const QString caption = (*SahaLB1->Items())[field];
    PickInto(RestrictionEdit(Sender == rehBtn2),
             {.table = Kisit_TName,
              .columns = {{u"DISTINCT "_s + Kisit_Fields[field], caption, Kisit_Field_Types[field]}},
              .title = caption + u' ' + GetTextById(LookupText),
              .restriction = PermittedRowsCondition()});
}

// Reads one value for OKBtn1Click. An empty plain edit is refused; otherwise the text is returned
// as typed, with any blanks around it.
QString TChangeWizardForm::RestrictionValue(bool second) const {
    TCustomMaskEdit& edit = RestrictionEdit(second);
    if (edit.IsMasked()) return DateToText(EnteredDate(edit));
    if (edit.Text().trimmed().isEmpty()) RefuseQuietly(edit, GetIdText(EmptyFieldText));
    return edit.Text();
}

// For a range both values are joined into one text, such as 10.0 AND 20.0, before ColumnCondition
// gets it. The brackets are there with and without NOT, so joining several conditions with and or
// or can't split one of them.
QString TChangeWizardForm::ConditionOf(const RestrictionEntry& entry) const {
    const TFieldType type = Kisit_Field_Types[entry.field];
    QString values = FormatRestrictionValue(type, entry.Value1s);
    if (entry.KisitTur == IsBetween) values += u" AND "_s + FormatRestrictionValue(type, entry.Value2s);
    return (entry.Nots ? u"("_s : u"NOT("_s) + ColumnCondition(Kisit_Fields[entry.field], entry.KisitTur, values) +
           u')';
}

void TChangeWizardForm::OKBtn1Click(TObject* Sender) {
    // Built as a separate entry and stored only once all values are read and the condition is
    // formed. A refusal or a conversion error on the way leaves the old restriction untouched and
    // the editor open. With no operator selected, the index -1 becomes 0, the first operator.
    RestrictionEntry entry{.field = Restrictions[editedRestriction_].field,
                           .KisitTur = TKisitTuru(std::max(KisitTurCombo->ItemIndex(), 0)),
                           .Value1s = RestrictionValue(false),
                           .AndOrs = AndOrRadioGroup->ItemIndex() == 0,
                           .Nots = NotRadioGroup->ItemIndex() == 0};
    if (entry.KisitTur == IsBetween) entry.Value2s = RestrictionValue(true);
    entry.KisitText = ConditionOf(entry);
    Restrictions[editedRestriction_] = entry;
    // Closing the editor is the same after OK as after cancelling; the entry has already been
    // stored.
    CancelBtn1Click(Sender);
}

void TChangeWizardForm::CancelBtn1Click(TObject*) {
    editedRestriction_ = -1;
    ShowEditors();
    ShowStatus(*this, {});
    KisitLB->SetFocus();
}

void TChangeWizardForm::IncBtn2Click(TObject*) {
    for (const int field : SelectedLines(*SahaLB2)) {
        if (Changes.size() >= MaxEntryCount) RefuseQuietly(*ChangeLB, u"Listeye daha fazla saha eklenemez."_s);
        // The expression stays empty until the line is edited and confirmed, so a column that was
        // merely added changes nothing.
        Changes.append({.ChangedField = Degisecek_Fields[field], .field = field});
        ChangeLB->SetItemIndex(ChangeLB->Items()->Add((*SahaLB2->Items())[field]));
    }
}

void TChangeWizardForm::ExcBtn2Click(TObject*) {
    const int line = GetFirstSelection(*ChangeLB);
    if (line < 0) return;
    Changes.removeAt(line);
    RemoveLine(*ChangeLB, line);
}

// Opens a change with empty edits, even if it was confirmed before: the old value isn't loaded,
// and confirming replaces the old expression.
void TChangeWizardForm::ChangeLBDblClick(TObject*) {
    editedChange_ = GetFirstSelection(*ChangeLB);
    if (editedChange_ < 0) return;
    const TField& field = *HizliDeg_Query->Field(Changes[editedChange_].field);
    const bool isDate = IsDayFieldType(field.DataType);
    const bool isCalculated = IsCalculated(field.DataType);
    AdaptEditToField(*ConstValueEdit, field);
    ConstValueEdit->SetText({});
    SabitTarih->SetText({});
    ConstValueEdit->SetVisible(!isDate);
    SabitTarih->SetVisible(isDate);

    sources_.clear();
    AccordingCombo->Clear();
    for (int i = 0; isCalculated && i < Degisecek_Fields.size(); ++i) {
        if (!IsCalculated(Degisecek_Field_Types[i])) continue;
        sources_.append(Degisecek_Fields[i]);
        AccordingCombo->Items()->Add((*SahaLB2->Items())[i]);
    }
    for (TComboBox* choice : {AccordingCombo, HesapTipiCombo, YuvarlaCombo}) choice->SetItemIndex(-1);
    YuvarlaCombo->SetText({});
    YuvarTip->SetItemIndex(int(RoundingDirection::Nearest));

    ShowEditors();
    // Comes after ShowEditors, which has enabled the panel: only now can an edit in it take the
    // focus.
    for (TControl* control : std::initializer_list<TControl*>{AccordingCombo, HesapTipiCombo, YuvarlaCombo, YuvarTip})
        control->SetEnabled(isCalculated);
    if (isDate)
        SabitTarih->SetFocus();
    else
        ConstValueEdit->SetFocus();
}

// Asks the derived class through ObjectionTo, which gets the column name in capitals whatever its
// spelling in the query.
void TChangeWizardForm::CheckChangeValue() {
    const QString value = ConstValueEdit->Text();
    const QString objection = ObjectionTo(UpperAscii(Changes[editedChange_].ChangedField), value);
    if (!objection.isEmpty()) RefuseQuietly(*ConstValueEdit, objection);
}

// Leaving the edit for CancelBtn2 is not checked, or a clerk with a refused value could not get
// out of the editor. An empty edit is left to OKBtn2Click.
void TChangeWizardForm::ConstValueEditExit(TObject*) {
    if (editedChange_ >= 0 && ActiveControl() != CancelBtn2 && !ConstValueEdit->Text().isEmpty()) CheckChangeValue();
}

void TChangeWizardForm::Calculate(ChangeEntry& entry) {
    // A forgotten value is refused: as 0 it could wipe out the column.
    if (!ParseFloat(ConstValueEdit->Text().remove(u' ').remove(ProcessFormat().thousandSeparator)))
        RefuseQuietly(*ConstValueEdit, u"Bu alana bir sayı yazılmalı."_s);
    // The refusals have to come before the entry is written and before sources_ is indexed: with
    // nothing selected the index would be -1.
    if (AccordingCombo->ItemIndex() < 0)
        RefuseQuietly(*AccordingCombo, u"\"Hangi Sahaya Göre\" alanında bir seçim yapınız."_s);
    if (HesapTipiCombo->ItemIndex() < 0) RefuseQuietly(*HesapTipiCombo, u"Hesap tipi seçilmeli."_s);
    entry.AccordingField = AccordingCombo->Text();
    entry.HesapTipi = HesapTipiCombo->ItemIndex();
    entry.Yuvarla = YuvarlaCombo->ItemIndex();
    entry.expression = ExpressionOf({.source = sources_[AccordingCombo->ItemIndex()],
                                     .calculation = Calculation(entry.HesapTipi),
                                     .value = TextToFloat(ConstValueEdit->Text().remove(u' ')),
                                     .rounding = YuvarlaCombo->Text(),
                                     .direction = RoundingDirection(YuvarTip->ItemIndex())});
}

void TChangeWizardForm::OKBtn2Click(TObject* Sender) {
    CheckChangeValue();
    ChangeEntry& entry = Changes[editedChange_];
    const TFieldType type = Degisecek_Field_Types[entry.field];
    // Day columns take their value from the masked edit, columns to calculate with get a formula
    // from Calculate, and the rest store the typed text as a quoted constant.
    if (IsDayFieldType(type))
        entry.expression = QuotedSQLStr(DateToDBStr(EnteredDate(*SabitTarih)));
    else if (IsCalculated(type))
        Calculate(entry);
    else
        entry.expression = QuotedSQLStr(ConstValueEdit->Text());
    entry.ConstValue = IsDayFieldType(type) ? SabitTarih->Text() : ConstValueEdit->Text();
    CancelBtn2Click(Sender);
}

void TChangeWizardForm::CancelBtn2Click(TObject*) {
    // Reset first, so that ConstValueEditExit finds no change to check if the edit loses the focus
    // while the panel is being disabled.
    editedChange_ = -1;
    ConstValueEdit->SetText({});
    SabitTarih->SetText({});
    ShowEditors();
    ShowStatus(*this, {});
    ChangeLB->SetFocus();
}

// Filters a copy. Changes keeps its unconfirmed entries, since its indexes must go on matching the
// lines of ChangeLB.
QList<ChangeEntry> TChangeWizardForm::ConfirmedChanges() const {
    QList<ChangeEntry> confirmed = Changes;
    confirmed.removeIf([](const ChangeEntry& entry) { return entry.expression.isEmpty(); });
    return confirmed;
}

QStringList TChangeWizardForm::ConfirmedAssignments() const {
    QStringList items;
    for (const ChangeEntry& entry : ConfirmedChanges()) items.append(entry.ChangedText());
    return items;
}

#include "moc_change_wizard_form.cpp"
