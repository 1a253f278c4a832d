/*
 * Edits one row of KODPRM together with two sets of monthly values that live in other tables. On
 * reading, CompleteValue mixes the support amounts of the month into the row, and
 * ShowMonthlySwitches fills unbound controls from glob. On saving, the handler before the post
 * checks the input and prepares the SQL assignments, and the handler after it writes both monthly
 * sets. GlobQ and SirketAyQ keep the values as they were shown, which the save compares with the
 * input to find what was changed.
 */
#include "module/records/ozelpar_form.h"

#include <QScopeGuard>
#include <QScopedValueRollback>

#include "framework/controls/zel_bit_button.h"
#include "framework/foundation/versions.h"
#include "module/common/payroll_session.h"
#include "module/engine/days/leave_days.h"
#include "module/records/company_month_row.h"
#include "module/shell/mir_main_form.h"
#include "module/shell/save_transaction.h"
#include "module/shell/table_editor_parts.h"
#include "platform/runtime/number_text.h"

#include "module/records/ozelpar_form.form.inc"

namespace {

const ProgramForm<TOzelparForm> registration;

// Shown when BEMORAN of the month is 0 or missing. The save compares with the stored amount, so a
// shown 3 over a stored 0 counts as a change and is written.
constexpr double UsualPensionRate = 3;

// The last two amounts have different names in the two tables, so a lookup must take the name that
// belongs to its query.
struct SupportColumn {
    QStringView shownIn;  // column of KODPRM
    QStringView keptIn;   // column of SIRKETAY
};
constexpr SupportColumn SupportColumns[] = {{u"ASGARIUCRETBAZYIL", u"ASGARIUCRETBAZYIL"},
                                            {u"ASGARIUCRETBAZAY", u"ASGARIUCRETBAZAY"},
                                            {u"YEDEK15", u"ASGARIUCRETBAZTUTAR"},
                                            {u"YEDEK16", u"ASGARIUCRETDESTEKTUTAR"}};

const TXQuery& Company() { return *MirMainForm->xqPerGenel; }

// A blank field counts as 0. Refuse must not return here, since the number is dereferenced right
// after it.
int WholeNumberIn(TZelEdit& edit) {
    const QString text = edit.Text().trimmed();
    const std::optional<qint64> number = text.isEmpty() ? 0 : ParseInt(text);
    if (!number) Refuse(edit, u"'%1' yerine bir tam sayı yazınız."_s.arg(text));
    return int(*number);
}

// Year 0 with month 0 means that nothing is specified, and passes. One of them alone doesn't: 2025
// with month 0 is refused, since there is no such date. Day 1 is used because every month has it.
void CheckYearAndMonth(int year, int month, TWinControl& control) {
    if ((year != 0 || month != 0) && !IsValidDate(year, month, 1))
        Refuse(control, u"Geçerli bir yıl ve ay giriniz. Belirtmeyecekseniz ikisini de 0 yapınız."_s);
}

}  // namespace

void TOzelparForm::FormCreate(TObject*) {
    SetItemCaptions(*PUANBASKY->Items(), {168, 169, 170, 171});
    SetItemCaptions(*HANGIYILSAY->Items(), {1496, 271});
    SetItemCaptions(*IZINHANGITARIH->Items(), {271, 265, 1496});
    SetItemCaptions(*IZINKOD->Items(), {584, 275, 276, 269, 277, 278, 285});

    CBAsgGec->SetVisible(IsYearAtLeast(Company(), 2008));
    for (TControl* remission : std::initializer_list<TControl*>{YEDEK12, YEDEK13_L, YEDEK13})
        remission->SetEnabled(IsApprovedVersionAtLeast(4, 0, 13));
    // Kept in a member because EnableSixthDay needs it again whenever the row or YEDEK6 changes.
    keepsLeaveItself_ = !IsHRLeaveModuleOn();
    for (TControl* leave :
         std::initializer_list<TControl*>{IZINKOD, IZINHANGITARIH, OtoHakedis, YEDEK6, YEDEK7, IZIN50YASKONTROL})
        leave->SetEnabled(keepsLeaveItself_);

    hasMonthRow_ = OpenCompanyMonthRow(*SirketAyQ, Company());
    Qu_OzPar->OnFieldExpression = [this](TField* field, Variant& value, bool fromDatabase) {
        if (fromDatabase) CompleteValue(*field, value);
    };
    // Comes last: reading the row calls CompleteValue, which relies on the month's row being open
    // and hasMonthRow_ being set.
    EditTable({.source = OzPar_ds,
               .select = Sql(u"Select * From KODPRM Where ISYERI = %1", CurrentCompany()),
               .newRow = {{u"ISYERI"_s, CurrentCompany()}, {u"IZINHANGITARIH"_s, u"B"_s}, {u"IZINKOD"_s, u"G"_s}},
               .addsRows = false});
}

// --- Showing ---

// When the row is read, puts in the support of the current month, and the first item of a leave list that has no choice
// yet. Put in here, they don't count as input of the user.
void TOzelparForm::CompleteValue(const TField& field, Variant& value) const {
    // Without a row of the month, the value from KODPRM stays as it was read.
    for (const SupportColumn& column : SupportColumns)
        if (hasMonthRow_ && field.FieldName == column.shownIn && SirketAyQ->Active())
            value = SirketAyQ->FieldByName(column.keptIn)->Value();
    // An index below 0 covers an empty value as well as a letter that the list doesn't offer.
    for (const TZelComboBox* list : {IZINHANGITARIH, IZINKOD})
        if (field.FieldName == list->DataField() && list->Values()->IndexOf(value.ToText()) < 0)
            value = (*list->Values())[0];
}

void TOzelparForm::OzPar_dsDataChange(TObject*, TField* Field) {
    // No field means that the row as a whole has changed. If the switches were read again on a
    // change of a single field, monthly input that isn't saved yet would be lost.
    if (!Field) ShowMonthlySwitches();
    EnableSixthDay();
}

// Used for showing as well as for storing, so the two can't drift apart. A column added here must
// also be added to the select in ShowMonthlySwitches, which reads the columns by name.
std::vector<std::pair<TCheckBox*, QString>> TOzelparForm::MonthlyBoxes() const {
    return {{IzinHesap, u"UCRIZINHESAP"_s},
            {CBSakMuaf, u"C_YEDEK1"_s},
            {CBAsgGec, u"C_YEDEK2"_s},
            {C_YEDEK3, u"C_YEDEK3"_s},
            {CBYilKumGelir, u"YILKUMGELIR"_s},
            {CBIlaveAgiAsgUcr, u"ILAVEAGIASGUCR"_s},
            {CBArgeliKismiAgi, u"ARGELIKISMIAGI"_s},
            {CBasgucrGvMuaf, u"ASGUCRGV_MUAF"_s},
            {CBasgucrDvMuaf, u"ASGUCRDV_MUAF"_s}};
}

void TOzelparForm::ShowMonthlySwitches() {
    // Filling the controls calls MonthlySwitchChange, which would take it for input and mark the
    // row as edited. The flag returns to its former value however the method is left.
    const QScopedValueRollback showing(isShowingSwitches_, true);
    const bool found = GlobQ->RecSQL(
        Sql(u"select UCRIZINHESAP,C_YEDEK1,C_YEDEK2,C_YEDEK3,BEMORAN,YILKUMGELIR,ILAVEAGIASGUCR,ILAVEAGIBASYIL,"
            "ILAVEAGIBASAY, ARGELIKISMIAGI, ASGUCRGV_MUAF, ASGUCRDV_MUAF from glob where %1",
            CompanyMonth::Current(Company()).ConditionOfAllParts()));
    for (const auto& [box, column] : MonthlyBoxes()) box->SetChecked(IsYes(*GlobQ, column));
    // Without a row in glob the fields are blank rather than 0.
    const auto show = [found](TZelEdit& edit, double value) { edit.SetText(found ? FloatToText(value) : QString()); };
    const double rate = Amount(*GlobQ, u"BEMORAN");
    show(*neBEMOran, rate > 0 ? rate : UsualPensionRate);
    show(*edtIlaveAgiBasYil, Count(*GlobQ, u"ILAVEAGIBASYIL"));
    show(*edtIlaveAgiBasAy, Count(*GlobQ, u"ILAVEAGIBASAY"));
}

// A field's text also changes when the field is entered and left, which is no input of the user.
void TOzelparForm::MonthlySwitchChange(TObject* Sender) {
    // For a check box this is null, and then a change counts as input whenever the switches aren't
    // just being filled.
    const auto* edit = dynamic_cast<TZelEdit*>(Sender);
    if (!isShowingSwitches_ && (!edit || edit->Modified())) MarkRowAsEdited();
}

void TOzelparForm::EnableSixthDay() { YEDEK7->SetEnabled(keepsLeaveItself_ && YEDEK6->Checked()); }

void TOzelparForm::YEDEK6Click(TObject*) {
    EnableSixthDay();
    // A tick in YEDEK7 means nothing without YEDEK6, and the user could no longer remove it once
    // the box is disabled.
    if (!YEDEK6->Checked() && YEDEK7->Checked()) Qu_OzPar->FieldByName(u"YEDEK7")->SetAsInteger(0);
}

// --- Storing ---

void TOzelparForm::Save() {
    // The monthly switches aren't columns of KODPRM. Marking the row makes the post run, and with
    // it the handlers that store them, even when nothing in the row itself was changed.
    MarkRowAsEdited();
    Qu_OzPar->Post();
}

// Reaching this control, for instance with Tab, saves and turns to the next page. After the last
// page comes the first: with 4 pages, index 3 leads to (3 + 1) % 4 = 0.
void TOzelparForm::GolgeTextEnter(TObject* Sender) {
    // If the save is refused by an exception, the focus could stay on this control, and the user
    // couldn't enter it again to retry. When the refusal has already moved the focus to a wrong
    // field, it is left there.
    const auto leaves = qScopeGuard([&] {
        if (ActiveControl() == Sender) GoToFirstField();
    });
    const int page = Sayfalar->ActivePageIndex();
    Save();
    Sayfalar->SetActivePageIndex((page + 1) % Sayfalar->PageCount());
    GoToFirstField();
}

void TOzelparForm::BtnTamamClick(TObject*) {
    // An exception from the save skips the closing, so the input stays on the screen.
    Save();
    Close();
}

void TOzelparForm::BtnIptalClick(TObject*) { Close(); }

// Returns the part of an update between "set" and "where", such as BEMORAN=3, C_YEDEK1='E', or an
// empty text if nothing differs from what GlobQ holds. Wrong input is refused before anything is
// put together.
QString TOzelparForm::CheckedMonthlyAssignments() {
    const std::optional<double> rate = ParseFloat(neBEMOran->Text());
    if (!rate) RefuseQuietly(*neBEMOran, u"Bu alana bir sayı yazılmalı."_s);
    const int year = WholeNumberIn(*edtIlaveAgiBasYil);
    const int month = WholeNumberIn(*edtIlaveAgiBasAy);
    CheckYearAndMonth(year, month, *edtIlaveAgiBasAy);

    // Writes only what was changed here, since another clerk may have changed the rest after it was shown.
    QStringList changes;
    // If glob had no row for the month, there is nothing to compare with, and every column is
    // written.
    const auto set = [&](const QString& column, bool isSame, const SqlValue& value) {
        if (!isSame || !GlobQ->Found()) changes.append(Sql(u"%1=%2", Raw(column), value));
    };
    set(u"BEMORAN"_s, *rate == Amount(*GlobQ, u"BEMORAN"), *rate);
    set(u"ILAVEAGIBASYIL"_s, year == Count(*GlobQ, u"ILAVEAGIBASYIL"), year);
    set(u"ILAVEAGIBASAY"_s, month == Count(*GlobQ, u"ILAVEAGIBASAY"), month);
    for (const auto& [box, column] : MonthlyBoxes())
        set(column, box->Checked() == IsYes(*GlobQ, column), box->Checked() ? 'E' : 'H');
    return changes.join(u", "_s);
}

void TOzelparForm::Qu_OzParBeforePost(TObject*) {
    // The checks come before the save begins, so a refusal leaves the tables untouched. The text
    // is kept in a member because it is executed after the post.
    monthlyAssignments_ = CheckedMonthlyAssignments();
    CheckYearAndMonth(Count(*Qu_OzPar, u"ASGARIUCRETBAZYIL"), Count(*Qu_OzPar, u"ASGARIUCRETBAZAY"), *ASGARIUCRETBAZAY);
    const CompanyMonth month = CompanyMonth::Current(Company());
    // Without the right for this month just the monthly switches are dropped; the rest of the save
    // goes on.
    if (!CheckProgramRight(Session().Zelvar_Modul(), Session().Zelvar_Program(), ChangeKind::Change, true, month.year,
                           month.month))
        monthlyAssignments_.clear();

    // The values that CompleteValue put in are stored as they are shown.
    const auto keep = [this](QStringView column) {
        TField& field = *Qu_OzPar->FieldByName(column);
        field.SetValue(field.Value());
    };
    for (const SupportColumn& column : SupportColumns) keep(column.shownIn);
    for (const TZelComboBox* list : {IZINHANGITARIH, IZINKOD}) keep(list->DataField());
    BeginSave(*Qu_OzPar);
}

void TOzelparForm::StoreMonthlySwitches() {
    if (monthlyAssignments_.isEmpty()) return;
    const CompanyMonth month = CompanyMonth::Current(Company());
    // A missing row is first inserted with its key alone, so that one update serves both cases.
    if (!HasRow(Sql(u"select AY from glob where %1", month.ConditionOfAllParts())))
        ExecuteSql(
            Sql(u"insert into glob (ISYERI, YIL, AY) values (%1, %2, %3)", month.company, month.year, month.month));
    ExecuteSql(Sql(u"update glob set %1 where %2", Raw(monthlyAssignments_), month.ConditionOfAllParts()));
}

void TOzelparForm::Qu_OzParAfterPost(TObject*) {
    const auto readMonthRow = [this] { hasMonthRow_ = OpenCompanyMonthRow(*SirketAyQ, Company()); };
    const auto store = [this] {
        StoreMonthlySwitches();
        // The changes are gathered before EditCompanyMonthRow is called, so the input is compared
        // with the row as it was shown. Without a row of the month, all four amounts count as
        // changed.
        std::vector<std::pair<QStringView, Variant>> changes;
        for (const SupportColumn& column : SupportColumns)
            if (const Variant entered = Qu_OzPar->FieldByName(column.shownIn)->Value();
                !hasMonthRow_ || entered.ToText() != SirketAyQ->FieldByName(column.keptIn)->Value().ToText())
                changes.emplace_back(column.keptIn, entered);
        EditCompanyMonthRow(*SirketAyQ, Company());
        for (const auto& [column, entered] : changes) SirketAyQ->FieldByName(column)->SetValue(entered);
        SirketAyQ->Post();
    };
    CompleteSave(*Qu_OzPar, store, readMonthRow);
    // The save may have created the month's row, so hasMonthRow_ and SirketAyQ must be renewed, or
    // the next reading would pass over it.
    readMonthRow();
    MirMainForm->ReadParametersAgain();
    // Must follow ReadParametersAgain, since the letter is taken from the company's parameters
    // held in memory.
    Session().SetLog_Tutulacak(QLatin1Char(Letter(Company(), u"LOGTUT")));
}

#include "moc_ozelpar_form.cpp"
