/*
 * Ties the controls of an item page to its query, so that typing a number finds an item or begins
 * a new one. Every new row passes through AfterInsert to FillKey, which takes company and owner
 * from the page and kind and number from next_. Open, ChooseKind and Begin therefore set next_
 * before they cause an insert. The handlers keep a pointer to the page, so it must live as long as
 * they can be called.
 */
#include "module/termination/severance_item_page.h"

#include <QScopeGuard>
#include <QScopedValueRollback>

#include "framework/data/unsaved_input.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/table_editor_parts.h"
#include "platform/controls/form.h"

SeveranceItemPage::SeveranceItemPage(const Controls& controls, int kind) : controls_(controls), next_{kind, 0} {
    // The form's own handler is copied before it is replaced, and runs after FillKey, so it finds
    // the key filled in.
    controls_.items.AfterInsert = [this, own = controls_.items.AfterInsert](TObject* sender) {
        FillKey();
        own(sender);
    };
    controls_.number.OnExit = [this](TObject*) { HandleNumberExit(); };
    controls_.lookup.OnClick = [this](TObject*) {
        PickInto(controls_.number, ItemLookup(ItemKey::OfRow(controls_.items).kind));
    };
    controls_.shadow.OnEnter = [this](TObject*) {
        // Runs even if Post throws. The focus returns to the number only if it is still on shadow,
        // so a refusal that moved it to a faulty field is respected.
        const auto leaves = qScopeGuard([this] {
            if (controls_.shadow.ParentForm()->ActiveControl() == &controls_.shadow) FocusNumber();
        });
        controls_.items.Post();
    };
    TZelvarGrid& list = controls_.list;
    list.OnDblClick = [this](TObject*) { FocusNumber(); };
    list.OnBeforeShowRecord = [this](bool& leads) { leads = MayLeaveRecord(controls_.items); };
    list.OnWriteData = [&list, column = controls_.nameColumn, own = list.OnWriteData](int row) {
        list.SetCells(column, row, ItemKey::OfRow(*list.GridQuery()).Name().value_or(QString()));
        own(row);
    };
}

bool SeveranceItemPage::IsNewRow() const { return controls_.items.State() == TDataSetState::Insert; }

QString SeveranceItemPage::OfOwner() const {
    // The second master field names the owner column, which lets the page serve tables with
    // different owners.
    return Sql(u"ISYERI=%1 AND %2=%3", CurrentCompany(), Raw((*controls_.items.MasterFields())[1]), owner_);
}

void SeveranceItemPage::Open(const QString& owner, bool bothKinds) {
    owner_ = owner;
    QString select = Sql(u"Select * from %1 where %2", Raw(controls_.items.TableName), Raw(OfOwner()));
    if (!bothKinds) select += Sql(u" AND TIP=%1", next_.kind);
    controls_.items.Close();
    controls_.items.SQL()->SetText(select);
    controls_.list.SQL()->SetText(select);
    // Must be set before Open: an owner without items starts with a new row at once.
    controls_.items.AfterOpenOpr = HasRow(select) ? aoFirst : aoInsert;
    // An employee without any item is offered earning 1, his wage.
    if (bothKinds) next_ = {Earning, 1};
    const auto forgets = qScopeGuard([this] { next_.number = 0; });
    controls_.items.Open();
}

void SeveranceItemPage::FillKey() const {
    const TXQuery& row = controls_.items;
    row.FieldByName(u"ISYERI")->SetAsString(CurrentCompany());
    row.FieldByName((*row.MasterFields())[1])->SetAsString(owner_);
    row.FieldByName(u"TIP")->SetAsInteger(next_.kind);
    if (next_.number != 0) row.FieldByName(u"SIRA_NO")->SetAsInteger(next_.number);
}

void SeveranceItemPage::FocusNumber() {
    if (!controls_.number.CanFocus()) return;
    // SetFocus can fire the number's own OnExit; the flag makes HandleNumberExit ignore it.
    const QScopedValueRollback moving(isMoving_, true);
    controls_.number.SetFocus();
}

void SeveranceItemPage::HandleNumberExit() {
    if (isMoving_ || !controls_.items.Active()) return;
    const ItemKey shown = ItemKey::OfRow(controls_.items);
    const ItemKey typed{shown.kind, int(ParseInt(controls_.number.TypedKey()).value_or(0))};
    // Unreadable text counts as 0 too. Moving forward is refused, moving back is not: from tab
    // order 2, a neighbour with 5 is refused and one with 1 is allowed.
    if (typed.number == 0) {  // a new row shows 0 until a number is typed
        const TWinControl* next = controls_.number.ParentForm()->ActiveControl();
        if (next && next->Parent() == controls_.number.Parent() && next->TabOrder() > controls_.number.TabOrder())
            RefuseQuietly(controls_.number, GetIdText(EmptyFieldText));
        return;
    }
    if (typed.number == shown.number) return;
    if (!typed.Name())
        RefuseQuietly(controls_.number, u"Bu numarada bir kalem tanımlı değil: "_s + controls_.number.TypedKey());
    // Asks the table and not the open row, so a number counts as existing only once it is stored.
    if (!HasRow(Sql(u"SELECT TIP FROM %1 WHERE %2 AND %3", Raw(controls_.items.TableName), Raw(OfOwner()),
                    typed.Condition())))
        return Begin(typed);
    if (!MayLeaveRecord(controls_.items)) Abort();
    controls_.items.FindKey({CurrentCompany(), owner_, typed.kind, typed.number});
}

void SeveranceItemPage::ChooseKind(int kind) {
    // Asks before next_ changes, so that a user who stays on the record keeps its kind.
    if (kind == ItemKey::OfRow(controls_.items).kind || !MayLeaveRecord(controls_.items)) return;
    next_.kind = kind;
    IsNewRow() ? controls_.items.Cancel() : controls_.items.Insert();
}

// A new row with unsaved input keeps that input and only gets the other number.
void SeveranceItemPage::Begin(ItemKey item) {
    // The number must last until the insert has called FillKey, and then go, or the next new row
    // would get it again.
    const auto forgets = qScopeGuard([this] { next_.number = 0; });
    next_ = item;
    if (IsNewRow() && HasUnsavedInput(controls_.items)) return FillKey();
    if (!MayLeaveRecord(controls_.items)) Abort();
    IsNewRow() ? controls_.items.Cancel() : controls_.items.Insert();
}

void SeveranceItemPage::CheckNumber() const {
    const int number = ItemKey::OfRow(controls_.items).number;
    if (number == 0) Refuse(controls_.number, EmptyFieldText);
    // While the number has the focus, HandleNumberExit has not run. If the row holds 3 and 7 is
    // typed, saving now would store the input under 3.
    if (controls_.number.Focused() && ParseInt(controls_.number.Text().trimmed()) != number)
        RefuseQuietly(controls_.number, u"Henüz kaydedilmedi: Tab'a basınız, sonra yeniden kaydediniz."_s);
}
