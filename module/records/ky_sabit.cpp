/*
 * Edits, in a modal window, the rows of sabitkyk that belong to one employee of the current
 * company. A row is accepted if kykm_ad names its item and hesapdet lists it for the wage code in
 * the current month. ItemsOfWageCodeCondition states the second rule once for the lookup button,
 * the displayed names and CheckItem, which runs on leaving the number and again before posting.
 * TIP counts from 1 and the combo box from 0, hence the shifts by one.
 */
#include "module/records/ky_sabit.h"

#include <QScopeGuard>

#include "framework/foundation/amounts.h"
#include "module/common/payroll_items.h"
#include "module/shell/mir_main_form.h"
#include "module/shell/table_editor_parts.h"

#include "module/records/ky_sabit.form.inc"

void ShowKySabitForm(const QString& SicilNo, const QString& HesapKodu, int /*Yil*/, int /*Ay*/) {
    const std::unique_ptr<Tky_sabit> form(CreateComponent<Tky_sabit>(MirMainForm, SicilNo, HesapKodu));
    form->ShowModal();
}

Tky_sabit::Tky_sabit(TComponent* owner, QString employee, QString wageCode)
    : TTableEditorForm(owner, -1, -1), employee_(std::move(employee)), wageCode_(std::move(wageCode)) {}

void Tky_sabit::FormCreate(TObject*) {
    const Raw ofEmployee{Sql(u"isyeri = %1 and sicilno = %2", CurrentCompany(), employee_)};
    for (const TXQuery& card : Rows(Sql(u"select ADI, SOYADI from sicil where %1", ofEmployee)))
        adsoyad->SetText(NameOf(card));
    EditTable({.source = sabitkyk_ds,
               .select = Sql(u"select * from sabitkyk where %1", ofEmployee),
               .list = sabitkyk_grid,
               .newRow = {{u"ISYERI"_s, CurrentCompany()}, {u"SICILNO"_s, employee_}, {u"TIP"_s, Earning}},
               .firstField = sira_no});
}

void Tky_sabit::FormShow(TObject*) { sira_no->SetFocus(); }
// Hiding keeps the closed window alive, so that the unique_ptr in ShowKySabitForm is what destroys
// it.
void Tky_sabit::FormClose(TObject*, TCloseAction& Action) { Action = caHide; }

// --- Items ---

QString Tky_sabit::ItemsOfWageCodeCondition(int kind) const {
    // The kind is compared in both tables, because an item number identifies an item only together
    // with its kind.
    return Sql(u" tip = %1 and sira_no in (select sira_no from hesapdet where %2 and tip = %1 And hesapkodu = %3)",
               kind, CompanyMonth::Current().Condition(), wageCode_);
}

std::optional<QString> Tky_sabit::ItemName(int kind, int number) const {
    return ReadText(
        Sql(u"select kykm_adi from kykm_ad where sira_no = %1 and %2", number, Raw(ItemsOfWageCodeCondition(kind))));
}

void Tky_sabit::CheckItem(int number) const {
    constexpr int noSuchItem = 501;
    // The range comes first, so 0 or 256 gets the message about the range and no query is needed.
    if (number < 1 || number > 255) RefuseQuietly(*sira_no, u"Sıra numarası 1 ile 255 arasında olmalı."_s);
    if (!ItemName(Count(Row(), u"TIP"), number)) Refuse(*sira_no, noSuchItem);
}

void Tky_sabit::sira_noExit(TObject*) { CheckItem(TextToInt(sira_no->TypedKey())); }
void Tky_sabit::sabitkykBeforePost(TObject*) { CheckItem(Count(Row(), u"SIRA_NO")); }

// The kind is part of the row's key. Choosing another one shows another item, and never changes the current one.
void Tky_sabit::tipChange(TObject*) {
    // The guard runs on every way out, also when ChooseKeyPart throws, so the box ends up showing
    // the kind of the row that is then current.
    const auto showsRow = qScopeGuard([this] { tip->SetItemIndex(Count(Row(), u"TIP") - 1); });
    if (tip->ItemIndex() >= 0) ChooseKeyPart(u"TIP"_s, tip->ItemIndex() + 1);
}

void Tky_sabit::sabitkyk_dsDataChange(TObject*, TField*) {
    const int kind = Count(*sabitkyk, u"TIP");
    // A kind below 1 has no entry in the box, so the display stays as it was.
    if (kind < 1) return;
    tip->SetItemIndex(kind - 1);
    sira_no_rehber->LURestriction = ItemsOfWageCodeCondition(kind);
    scr_sira->SetText(ItemName(kind, Count(*sabitkyk, u"SIRA_NO")).value_or(QString()));
}

void Tky_sabit::sabitkyk_gridWriteData(int Row) {
    constexpr int kindColumn = 1, nameColumn = 3;
    const TXQuery& item = *sabitkyk_grid->GridQuery();
    const int kind = Count(item, u"TIP");
    sabitkyk_grid->SetCells(kindColumn, Row, tip->Items()->ToList().value(kind - 1));
    sabitkyk_grid->SetCells(nameColumn, Row, ItemName(kind, Count(item, u"SIRA_NO")).value_or(QString()));
}

// --- Buttons ---

void Tky_sabit::sabitkyk_dsStateChange(TObject*) {
    const bool isStored = sabitkyk->State() == TDataSetState::Browse;
    InsertBtn->SetEnabled(isStored);
    DeleteBtn->SetEnabled(isStored);
    PostBtn->SetEnabled(!isStored);
    CancelBtn->SetEnabled(!isStored);
}

void Tky_sabit::RowButtonClick(TObject* Sender) {
    if (Sender == KapatBtn) return Close();
    if (Sender == InsertBtn) return Row().Insert();
    if (Sender == DeleteBtn) return Row().Delete();
    if (Sender == CancelBtn) return Row().Cancel();
    // Any other sender posts the row. The focused field is finished first, so that its last input
    // can still reach the row.
    FinishActiveControl();
    Row().Post();
}

#include "moc_ky_sabit.cpp"
