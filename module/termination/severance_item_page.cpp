#include "module/termination/severance_item_page.h"

#include <QScopeGuard>
#include <QScopedValueRollback>

#include "framework/data/unsaved_input.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/table_editor_parts.h"
#include "platform/controls/form.h"

SeveranceItemPage::SeveranceItemPage(const Parts& parts, int kind) : parts_(parts), next_{kind, 0} {
    parts_.items.AfterInsert = [this, own = parts_.items.AfterInsert](TObject* sender) {
        FillKey();
        own(sender);
    };
    parts_.number.OnExit = [this](TObject*) { NumberLeft(); };
    parts_.lookup.OnClick = [this](TObject*) {
        PickInto(parts_.number, ItemLookup(ItemKey::OfRow(parts_.items).kind));
    };
    parts_.shadow.OnEnter = [this](TObject*) {
        const auto leaves = qScopeGuard([this] {
            if (parts_.shadow.ParentForm()->ActiveControl() == &parts_.shadow) GoToNumber();
        });
        parts_.items.Post();
    };
    TZelvarGrid& list = parts_.list;
    list.OnDblClick = [this](TObject*) { GoToNumber(); };
    list.OnLeadsToRecord = [this](bool& leads) { leads = MayLeaveRecord(parts_.items); };
    list.OnWriteData = [&list, column = parts_.nameColumn, own = list.OnWriteData](int row) {
        list.SetCells(column, row, ItemKey::OfRow(*list.GridQuery()).Name().value_or(QString()));
        own(row);
    };
}

bool SeveranceItemPage::IsNewRow() const { return parts_.items.State() == TDataSetState::Insert; }

QString SeveranceItemPage::OfOwner() const {
    return Sql(u"ISYERI=%1 AND %2=%3", CurrentCompany(), Raw((*parts_.items.MasterFields())[1]), owner_);
}

void SeveranceItemPage::Open(const QString& owner, bool bothKinds) {
    owner_ = owner;
    QString select = Sql(u"Select * from %1 where %2", Raw(parts_.items.TableName), Raw(OfOwner()));
    if (!bothKinds) select += Sql(u" AND TIP=%1", next_.kind);
    parts_.items.Close();
    parts_.items.SQL()->SetText(select);
    parts_.list.SQL()->SetText(select);
    parts_.items.AfterOpenOpr = HasRow(select) ? aoFirst : aoInsert;
    // An employee without any item is offered his wage.
    if (bothKinds) next_ = {Earning, 1};
    const auto forgets = qScopeGuard([this] { next_.number = 0; });
    parts_.items.Open();
}

void SeveranceItemPage::FillKey() const {
    const TXQuery& row = parts_.items;
    row.FieldByName(u"ISYERI")->SetAsString(CurrentCompany());
    row.FieldByName((*row.MasterFields())[1])->SetAsString(owner_);
    row.FieldByName(u"TIP")->SetAsInteger(next_.kind);
    if (next_.number != 0) row.FieldByName(u"SIRA_NO")->SetAsInteger(next_.number);
}

void SeveranceItemPage::GoToNumber() {
    if (!parts_.number.CanFocus()) return;
    const QScopedValueRollback moving(isMoving_, true);
    parts_.number.SetFocus();
}

void SeveranceItemPage::NumberLeft() {
    if (isMoving_ || !parts_.items.Active()) return;
    const ItemKey shown = ItemKey::OfRow(parts_.items);
    const ItemKey typed{shown.kind, int(ParseInt(parts_.number.Typed()).value_or(0))};
    if (typed.number == 0) {  // a new row shows it until one is typed
        const TWinControl* next = parts_.number.ParentForm()->ActiveControl();
        if (next && next->Parent() == parts_.number.Parent() && next->TabOrder() > parts_.number.TabOrder())
            RefuseQuietly(parts_.number, GetIdText(EmptyFieldText));
        return;
    }
    if (typed.number == shown.number) return;
    if (!typed.Name()) RefuseQuietly(parts_.number, u"Bu numarada bir kalem tanımlı değil: "_s + parts_.number.Typed());
    if (!HasRow(
            Sql(u"SELECT TIP FROM %1 WHERE %2 AND %3", Raw(parts_.items.TableName), Raw(OfOwner()), typed.Condition())))
        return Begin(typed);
    if (!MayLeaveRecord(parts_.items)) Abort();
    parts_.items.FindKey({CurrentCompany(), owner_, typed.kind, typed.number});
}

void SeveranceItemPage::ChooseKind(int kind) {
    if (kind == ItemKey::OfRow(parts_.items).kind || !MayLeaveRecord(parts_.items)) return;
    next_.kind = kind;
    IsNewRow() ? parts_.items.Cancel() : parts_.items.Insert();
}

// A new row that is being filled in keeps its input and takes the other number.
void SeveranceItemPage::Begin(ItemKey item) {
    const auto forgets = qScopeGuard([this] { next_.number = 0; });
    next_ = item;
    if (IsNewRow() && HasUnsavedInput(parts_.items)) return FillKey();
    if (!MayLeaveRecord(parts_.items)) Abort();
    IsNewRow() ? parts_.items.Cancel() : parts_.items.Insert();
}

void SeveranceItemPage::CheckNumber() const {
    const int number = ItemKey::OfRow(parts_.items).number;
    if (number == 0) Refuse(parts_.number, EmptyFieldText);
    if (parts_.number.Focused() && ParseInt(parts_.number.Text().trimmed()) != number)
        RefuseQuietly(parts_.number, u"Tab'a basınız, sonra kaydediniz."_s);
}
