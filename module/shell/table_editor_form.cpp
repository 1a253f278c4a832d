/*
 * Ties the edits, the list and the query of one table together. EditTable takes the Table
 * description, wraps the handlers the form has bound, and opens the query last, so that every row
 * passes through the wrapped events. Leaving the last key edit leads from HandleKeyExit through
 * BuildKey and FindStoredKey either to a stored row or to BeginRow, whose key reaches the new row
 * through newKey_ in AfterInsert. Storing runs through BeforePost, where the key and the right for
 * the month are checked. While isMoving_ is set, changes of focus and row come from the form
 * itself, and the handlers for keys and focus do nothing.
 */
#include "module/shell/table_editor_form.h"

#include <QScopeGuard>
#include <QScopedValueRollback>

#include "framework/controls/key_edit.h"
#include "framework/data/sql.h"
#include "framework/data/unsaved_input.h"
#include "framework/forms/bas_gfrm_dm.h"
#include "framework/foundation/messages.h"
#include "framework/grids/zelvar_grid.h"
#include "module/common/months.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/shell/list_columns.h"
#include "module/shell/refusal.h"
#include "platform/runtime/number_text.h"
#include "platform/runtime/string_list.h"

namespace {

// Both sides are compared as text by CompareAsDatabase, so a key that is typed a little
// differently counts as the same wherever that comparison returns 0.
bool IsSame(const Variant& a, const Variant& b) { return CompareAsDatabase(a.ToText(), b.ToText()) == 0; }

void FillFields(const TXQuery& row, const TTableEditorForm::ColumnValues& values) {
    for (const auto& [column, value] : values) row.FieldByName(column)->SetValue(value);
}

bool IsDay(const TField& field) { return field.DataType == ftDate || field.DataType == ftDateTime; }

// The column decides the form of the SQL value, not the variant. Dates are tested first and become
// SqlDate, whatever IsNumber says about such a column.
SqlValue SqlValueOf(const TField& field, const Variant& value) {
    if (IsDay(field)) return SqlDate(value.Number());
    return field.IsNumber() ? SqlValue(value.ToDouble()) : SqlValue(value.ToText());
}

// Converts the typed key to the type of its column. RefuseQuietly must not return here, because
// the optional is dereferenced right after it.
Variant TypedValue(TKeyEdit& edit) {
    if (IsDay(*edit.Field())) {
        const std::optional<TDateTime> day = ParseDate(edit.TypedKey());
        if (!day) RefuseQuietly(edit, u"Bu alana bir tarih yazılmalı."_s);
        return Variant::Date(*day);
    }
    if (!edit.Field()->IsNumber()) return edit.TypedKey();
    // Thousand separators are removed before parsing: where the separator is a dot, 1.250 is read
    // as 1250.
    const std::optional<double> number = ParseFloat(QString(edit.TypedKey()).remove(ProcessFormat().thousandSeparator));
    if (!number) RefuseQuietly(edit, u"Bu alana bir sayı yazılmalı."_s);
    return *number;
}

// Abort leaves by an exception, so the post or delete whose handler calls this doesn't take place.
void CheckRightForMonth(ChangeKind kind) {
    const CompanyMonth month = CompanyMonth::Current();
    if (!CheckProgramRight(Session().Zelvar_Modul(), Session().Zelvar_Program(), kind, true, month.year, month.month))
        Abort();
}

// Runs `step` before the handler that the form has bound to the event.
void RunBefore(TNotifyEvent& event, std::function<void()> step) {
    // The bound handler is copied into the lambda before the event is overwritten, so the wrapper
    // calls the former handler and not itself. If the step throws, that handler is not reached.
    event = [own = event, step = std::move(step)](TObject* sender) {
        step();
        own(sender);
    };
}

void RunAfter(TNotifyEvent& event, std::function<void()> step) {
    // Here an exception from the form's handler skips the step.
    event = [own = event, step = std::move(step)](TObject* sender) {
        own(sender);
        step();
    };
}

}  // namespace

// Follows the state of the main query: the buttons are set anew when editing begins or ends, and
// companion input is dropped when the row changes.
class TTableEditorForm::Listener : public TDataLink {
public:
    explicit Listener(TTableEditorForm& form) : form_(form) { SetDataSource(form.table_.source); }

private:
    void EditingChanged() override { form_.ShowButtons(); }
    void DataChanged(TField* field) override {
        // A null field means that the whole row may have changed, not a single value. Input typed
        // for the former row must not stay in the companion then.
        if (!field) form_.DropCompanionInput();
    }

    TTableEditorForm& form_;
};

// Passes edits in the companion on to the main row. Otherwise the main row would count as
// unchanged, and its save, which takes the companion along, would not begin.
class TTableEditorForm::CompanionListener : public TDataLink {
public:
    explicit CompanionListener(TTableEditorForm& form) : form_(form) { SetDataSource(form.table_.companion); }

private:
    void EditingChanged() override {
        if (DataSource()->State() == TDataSetState::Edit) form_.MarkRowAsEdited();
    }
    // Input into a new row doesn't change the state of the row, so it is noticed here.
    void DataChanged(TField* field) override {
        if (field) form_.MarkRowAsEdited();
    }

    TTableEditorForm& form_;
};

TTableEditorForm::~TTableEditorForm() = default;

// The order matters: query_ must be set before the controls and events are bound, and the events
// must be wrapped before Open, which can already cause them.
void TTableEditorForm::EditTable(Table table) {
    TPFormChild::FormCreate(this);
    SetEnableDbNavigationMenu(true);  // before the window is measured
    table_ = std::move(table);
    query_ = &dynamic_cast<TXQuery&>(*table_.source->DataSet());
    BindControls();
    BindQuery();
    listener_ = std::make_unique<Listener>(*this);
    if (table_.companion) companionListener_ = std::make_unique<CompanionListener>(*this);
    if (TZelvarGrid* list = table_.list) {
        list->SetSourceQuery(query_);
        list->IntegratedWithQuery = true;
        // A list that has a select of its own keeps it; the others list the rows of the form's
        // query.
        if (list->SQL()->Count() == 0) list->SQL()->SetText(table_.select);
        CompleteColumns(*list, *table_.source);
        RunAfter(list->OnDblClick, [this] { GoToFirstField(); });
    }
    query_->SQL()->SetText(table_.select);
    query_->Open();
}

// newRow is replaced before the query opens, because a row that begins from then on is filled from
// it. isMoving_ keeps GoToFirstField from taking the focus meanwhile.
void TTableEditorForm::ShowRows(const QString& select, ColumnValues newRow) {
    const QScopedValueRollback moving(isMoving_, true);
    table_.newRow = std::move(newRow);
    query_->Close();
    if (table_.list) table_.list->SQL()->SetText(select);
    query_->SQL()->SetText(select);
    query_->Open();
}

// TabControls gives the order of keys_, so keys_.back() is the part that is entered last and
// starts the search.
void TTableEditorForm::BindControls() {
    for (TWinControl* control : TabControls()) {
        if (auto* key = dynamic_cast<TKeyEdit*>(control); key && key->DataSource() == table_.source) {
            keys_.push_back(key);
            // The form's own OnExit is kept as `check` and is called from HandleKeyExit at the
            // right moment, not directly by the control.
            key->OnExit = [this, key, check = key->OnExit](TObject*) { HandleKeyExit(*key, check); };
        } else if (dynamic_cast<TCustomEdit*>(control) && control->IsInvisibleTabStop() && !control->OnEnter) {
            control->OnEnter = {this, &TTableEditorForm::ShadowEntered};
        }
    }
}

void TTableEditorForm::BindQuery() {
    if (keys_.empty()) {
        query_->AfterOpenOpr = aoFirst;
        query_->AfterInsertOpr = aiFirst;
        query_->AfterUpdateOpr = auFirst;
    }
    // newKey_ is written after the initial values, so the sought key wins where both name the same
    // column. The form's own handler then finds both filled in.
    RunBefore(query_->AfterInsert, [this] {
        FillFields(*query_, table_.newRow);
        FillFields(*query_, newKey_);
    });
    RunBefore(query_->BeforePost, [this] {
        // Controls hand over their input with UpdateRecord, so text still being typed in the
        // companion is part of this save.
        if (table_.companion && table_.companion->DataSet()->Active()) table_.companion->DataSet()->UpdateRecord();
        CheckBeforePost();
    });
    // An empty number in a key is shown as 0. If it were stored as NULL, the row could never be found again. This runs
    // after the window's own check, which may test whether anything was typed at all.
    RunAfter(query_->BeforePost, [this] {
        for (TKeyEdit* key : keys_)
            if (IsNewRow() && key->Field()->IsNumber() && key->Field()->AsFloat() == 0) key->Field()->SetAsInteger(0);
    });
    RunBefore(query_->BeforeDelete, [this] {
        // This precedes the form's handler, so a window that can't delete doesn't ask or change
        // anything first.
        if (!table_.addsRows) Abort();
        if (table_.needsRightForMonth) CheckRightForMonth(ChangeKind::Delete);
    });
    for (TNotifyEvent* step : {&query_->AfterInsert, &query_->AfterPost, &query_->AfterCancel, &query_->AfterDelete})
        RunAfter(*step, [this] { GoToFirstField(); });
}

bool TTableEditorForm::IsNewRow() const { return query_->State() == TDataSetState::Insert; }

// Writes ISYERI back unchanged, which marks the row as edited. Any other column may have been changed by someone else
// since the row was read.
void TTableEditorForm::MarkRowAsEdited() {
    // A row that is already marked, a closed query or a running transaction needs no mark. Writing
    // the field causes events itself, so this test also ends the repetition.
    if (!query_->Active() || query_->ZelTransac || (query_->AnyFieldEdited() && query_->Modified())) return;
    TField& marked = *query_->FieldByName(u"ISYERI");
    marked.SetValue(marked.Value());
}

// A new companion row without input is left alone; one that is being edited, or is new and
// modified, is cancelled.
void TTableEditorForm::DropCompanionInput() const {
    TDataSet* const companion = table_.companion ? table_.companion->DataSet() : nullptr;
    if (!companion) return;
    const TDataSetState state = companion->State();
    if (state == TDataSetState::Edit || (state == TDataSetState::Insert && companion->Modified())) companion->Cancel();
}

// --- Navigator and focus ---

void TTableEditorForm::Activate() {
    TPFormChild::Activate();
    // The window can become active before EditTable has run, when there is no query yet.
    if (!query_) return;
    PayrollSession().SetZelvar_Program(ZelPrgNo());
    GetMainForm()->SetDS(table_.source);
    ShowButtons();
}

void TTableEditorForm::ShowButtons() const {
    TBasGFrmDM* module = GetMainForm();
    // The navigator is shared, so its buttons are touched only while it works on this window's
    // query.
    if (!module || module->GlobInQ() != query_) return;
    table_.addsRows ? module->ZelButonSet() : module->ZelButonSetNotInsert();
}

// Moving the focus makes a key edit run its OnExit. With isMoving_ set, HandleKeyExit returns
// early and no search begins.
void TTableEditorForm::GoToFirstField() {
    if (isMoving_ || !Showing()) return;
    const QScopedValueRollback moving(isMoving_, true);
    if (table_.firstField) return table_.firstField->SetFocus();
    for (TWinControl* control : TabControls())
        if (control->IsTabStop() && !control->IsInvisibleTabStop() && control->ControlCount() == 0)
            return control->SetFocus();
}

void TTableEditorForm::ShadowEntered(TObject* Sender) {
    // The guard also runs when Post throws, so the focus doesn't stay on the shadow edit. If a
    // refusal has put it on the faulty field, it stays there.
    const auto leaves = qScopeGuard([&] {
        if (ActiveControl() == Sender) GoToFirstField();
    });
    query_->Post();
}

// --- Finding a row ---

void TTableEditorForm::HandleKeyExit(TKeyEdit& edit, const TNotifyEvent& check) {
    const std::vector<TWinControl*> order = TabControls();
    // A control that isn't in the tab order is found at the end, so moving to it counts as going
    // forward.
    const bool goesBack = std::ranges::find(order, ActiveControl()) < std::ranges::find(order, &edit);
    // A click into the list chooses a row there, so an unfinished key must not hold the user back.
    if (isMoving_ || (table_.list && table_.list->ContainsControl(ActiveControl()))) return;
    if (goesBack && (edit.TypedKey().isEmpty() || edit.TypedKey() == edit.Text())) return;
    check(&edit);
    if (edit.TypedKey().isEmpty()) RefuseQuietly(edit, GetIdText(EmptyFieldText));

    const Variant value = TypedValue(edit);
    // Earlier parts of a key only prepare the row. The search waits for the last part.
    if (&edit != keys_.back()) return ChooseKeyPart(edit.DataField(), value);
    // The same key was typed again: the row keeps its input, even if a colleague has deleted it since.
    if (!IsNewRow() && IsSame(edit.Field()->Value(), value) && ::HasUnsavedInput(*query_)) return;
    const ColumnValues key = BuildKey(edit.DataField(), value);
    if (!table_.addsRows && !FindStoredKey(key)) RefuseQuietly(edit, u"Böyle bir kayıt yok: "_s + edit.TypedKey());
    ShowRow(key);
}

// An existing row is left only if MayLeaveRecord agrees; otherwise Abort keeps the row and its
// input on screen.
void TTableEditorForm::ShowRow(const ColumnValues& key) {
    const std::optional<std::vector<Variant>> stored = FindStoredKey(key);
    if (!stored) return BeginRow(key);
    if (!MayLeaveRecord(*query_)) Abort();
    query_->FindKey(*stored);
}

// If the key is ISYERI, YIL and AY, choosing another YIL begins a row with the current ISYERI and
// the new YIL. AY is removed because its old value belonged to the other year.
void TTableEditorForm::ChooseKeyPart(const QString& column, const Variant& value) {
    if (IsSame(query_->FieldByName(column)->Value(), value)) return;
    ColumnValues key = BuildKey(column, value);
    const QString last = keys_.back()->DataField();
    std::erase_if(key, [&](const auto& part) { return SameName(part.first, last); });
    BeginRow(key);
}

void TTableEditorForm::ShowStoredRowOfKey() {
    // Once something has been typed into the new row, it is not exchanged for the stored one.
    if (isMoving_ || !IsNewRow() || ::HasUnsavedInput(*query_)) return;
    const TField& last = *keys_.back()->Field();
    if (const auto stored = FindStoredKey(BuildKey(last.FieldName, last.Value()))) query_->FindKey(*stored);
}

// Where the database assigns the number that is the row's key, the user finds the row by what he types, such as its
// name.
TTableEditorForm::ColumnValues TTableEditorForm::BuildKey(const QString& column, const Variant& value) const {
    const QStringList master = query_->MasterFields()->ToList();
    // A column outside the master fields is sought alone. Otherwise the other parts are taken from
    // the current row, so they must be filled in already.
    if (!master.contains(column, Qt::CaseInsensitive)) return {{column, value}};
    ColumnValues key;
    for (const QString& part : master)
        key.emplace_back(part, SameName(part, column) ? value : query_->FieldByName(part)->Value());
    return key;
}

// Searches with a query of its own, so the shown row and its input stay untouched. The result
// holds the master fields in their order, as FindKey is given them, even if the search was by
// another column such as a name.
std::optional<std::vector<Variant>> TTableEditorForm::FindStoredKey(const ColumnValues& sought) const {
    QStringList conditions;
    for (const auto& [column, value] : sought)
        conditions.append(Sql(u"%1=%2", Raw(column), SqlValueOf(*query_->FieldByName(column), value)));
    TXQuery found(nullptr);
    if (!found.RecSQL(
            TXQuery::SQLWithNoLock(Sql(u"Select %1 From %2 Where %3", Raw(query_->MasterFields()->ToList().join(u',')),
                                       Raw(query_->TableName), Raw(conditions.join(u" And "))))))
        return std::nullopt;
    std::vector<Variant> key;
    for (const TField* field : found.Fields()) key.push_back(field->Value());
    return key;
}

// A new row that is already being filled in keeps its input and gets the other key. A new row that has only a key may
// be dropped, since the key was only searched for.
void TTableEditorForm::BeginRow(const ColumnValues& key) {
    if (IsNewRow() && ::HasUnsavedInput(*query_)) return FillFields(*query_, key);
    if (!MayLeaveRecord(*query_)) Abort();
    const QScopedValueRollback moving(isMoving_, true);
    // newKey_ holds the key just for this call. The AfterInsert step reads it, and later new rows
    // begin without it.
    const QScopedValueRollback beginning(newKey_, key);
    IsNewRow() ? query_->Cancel() : query_->Insert();
}

// --- Storing ---

void TTableEditorForm::CheckBeforePost() const {
    for (TKeyEdit* key : keys_) {
        // A key that was typed but not yet left hasn't been searched for. Storing now would write
        // the input under the key that the field still has.
        if (key == ActiveControl() && key->Modified() && key->Text().trimmed() != key->Field()->AsString())
            RefuseQuietly(*key, u"Henüz kaydedilmedi: Tab'a basınız, sonra yeniden kaydediniz."_s);
        // Where no rows may be added, a new row is refused even with a complete key. A window
        // without keys skips this loop and can store its row.
        if (key->Field()->AsString().trimmed().isEmpty() || (IsNewRow() && !table_.addsRows))
            RefuseQuietly(*key, GetIdText(EmptyFieldText));
    }
    if (table_.needsRightForMonth) CheckRightForMonth(ChangeKind::Insert);
}

#include "moc_table_editor_form.cpp"
