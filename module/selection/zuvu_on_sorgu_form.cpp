/*
 * Turns what a clerk and a report ask for into numbered restriction lines, sort levels and SQL
 * conditions, and runs the report on them. A derived form first names its fields with
 * NameFields(), then fills the lines through the Restrict functions, which all end in Restrict().
 * The lines for the exit and entry dates depend on each other: the entry condition contains the
 * text of the exit date, so the exit line has to exist first and a later change of it must be
 * carried over. Companies that the user has no right to are named after the run.
 */
#include "module/selection/zuvu_on_sorgu_form.h"

#include "framework/controls/control_text.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/employments.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/common/running_rights.h"
#include "module/shell/batch_window.h"
#include "module/shell/moved_period.h"
#include "module/shell/pzel_form.h"
#include "platform/controls/standard.h"
#include "module/shell/payroll_lookups.h"

#include "module/selection/zuvu_on_sorgu_form.form.inc"

namespace {

// AccountText is the first of a run of consecutive numbers: RestrictCodes() adds the place of a
// code to it. CompanyText also tells RestrictRange() that the range is that of the company.
enum CaptionText { CompanyText = 579, ExitDateText = 594, EntryDateText = 593, AccountText = 583 };

}  // namespace

TDateTime FirstDayOfPeriod(const TDataSet& company) {
    return FirstDayOfMonth(Count(company, u"SIMDIKIYIL"), Count(company, u"SIMDIKIAY"));
}
TDateTime LastDayOfPeriod(const TDataSet& company) {
    return LastDayOfMonth(Count(company, u"SIMDIKIYIL"), Count(company, u"SIMDIKIAY"));
}
QString CompaniesBetweenCondition(const QString& first, const QString& last) {
    // Each bound begins with a space, so joining with " AND" gives valid SQL. Without bounds the
    // result is 1=1, which callers can put after WHERE or beside an AND without a check for an
    // empty text.
    QStringList bounds;
    if (!first.isEmpty()) bounds.append(Sql(u" ISYERI >= %1", first));
    if (!last.isEmpty()) bounds.append(Sql(u" ISYERI <= %1", last));
    return bounds.isEmpty() ? u"1=1"_s : bounds.join(u" AND");
}

void TZuvuOnSorguForm::FormCreate(TObject* Sender) {
    TOnSorguForm::FormCreate(Sender);
    HeaderStr.clear();
    Genel_kisit_sifirla();
    OnSorguPCont->SetActivePageIndex(0);
}

// The company is added to the header only once, also when the form runs a second report.
void TZuvuOnSorguForm::RaporBtn1Click(TObject* Sender) {
    RefuseMovedPeriod();
    FinishActiveControl();  // after the button's key a field still has the focus, perhaps with an invalid date
    ShowStatus(*this, {});  // clears a refusal of the last try
    TOnSorguForm::RaporBtn1Click(Sender);
    // The call is virtual, so a derived form adds its own reasons, and one message shows them all,
    // a line for each.
    if (const QStringList notes = NotesOnLeftOutCompanies(); !notes.isEmpty())
        ShowMessageBox(notes.join(u"\r\n"), InformationMessage);
    if (!HeaderStr.contains(CompanyHeaderText)) HeaderStr += CompanyHeaderText;
    RaporBtn1->SetFocus();
}

QString TZuvuOnSorguForm::IsyeriKisit() const { return BuildWorkplaceFilter(); }

QString TZuvuOnSorguForm::PermittedRecordsCondition() const {
    return CompaniesOpenToUser(ZelPrgNo(), stquery->TableName + u".ISYERI"_s);
}

QStringList TZuvuOnSorguForm::NotesOnLeftOutCompanies() const {
    // An empty condition means that rights exclude nothing, so there is nothing to name and
    // nothing to negate below.
    const QString open = PermittedCondition();
    if (open.isEmpty()) return {};
    QStringList closed;
    // PermittedRecordsCondition() qualifies ISYERI with the table name of stquery. SIRKET
    // therefore gets that name as its alias, otherwise the condition would refer to a table that
    // the query does not read.
    for (const TXQuery& row : Rows(Sql(u"SELECT ISYERI FROM SIRKET %1 WHERE %2 AND NOT (%3) ORDER BY ISYERI",
                                       Raw(stquery->TableName), Raw(IsyeriKisit()), Raw(open))))
        closed.append(row.Field(0)->AsString());
    return NoteOnLeftOut(closed, u"Yetkiniz olmadığı için"_s);
}

QStringList TZuvuOnSorguForm::NoteOnLeftOut(const QStringList& companies, const QString& reason) {
    // No companies give no line, so callers can append the result without a check.
    if (companies.isEmpty()) return {};
    return {reason + u" şu işyerleri işleme alınmadı: "_s + companies.join(u", ")};
}

void TZuvuOnSorguForm::Genel_kisit_sifirla() {
    for (TRaporBazindaKisit& asked : Rapor_bazinda_kisitlar) {
        // Zero marks the end of the used entries, for genel_kisit_varmi() as for
        // AddReportRestrictions(). VeVeya, Ise and MetinNo keep their values, so a report that
        // fills an entry again has to set them too.
        asked.SahaNo = 0;
        asked.KisitTuru = 0;
        asked.Deger.clear();
    }
}

void TZuvuOnSorguForm::FarkYilAyKisitAyar(int yil, int ay) {
    const int exit = FindExitDateLine();
    // Without a valid month or an exit date line, the selection stays as it is. For 2024 and 3,
    // the exit date becomes at least 1 March 2024.
    if (yil < 1900 || yil > 2079 || ay < 1 || ay > 12 || exit < 0) return;
    // Must be read before the exit line changes, because the text contains that line's value. It
    // serves below to recognize the entry line, so a line with other text, such as a plain entry
    // date, is left alone.
    const QString entryBefore = EntryOrEarlierEmployment();
    SetSelectTypeInfo(exit, IsAtLeast);
    SetSelectInfoDetail(exit, DateToSQL(false, FirstDayOfMonth(yil, ay)));
    for (int i = 0; i < RestrictionCount; ++i)
        if (GetSelectInfoDetail(i) == entryBefore) SetSelectInfoDetail(i, EntryOrEarlierEmployment());
}

int TZuvuOnSorguForm::FindExitDateLine() const {
    // The lines are filled without gaps, so the first one without a field ends the search. Going
    // by the column name makes it independent of the field numbers of the derived form.
    for (int i = 0; i < RestrictionCount && GetSelectInfo(i) != NoField; ++i)
        if (SameName(ColumnOf(GetSelectInfo(i)), u"CIKISTARIHI")) return i;
    return -1;
}

void TZuvuOnSorguForm::NameFields(std::initializer_list<int> captions, const QString& statement) {
    QStringList names;
    for (const int caption : captions) names.append(PayrollText(caption));
    // Both lists get the same names in the same order, so a position in either is a field number.
    // The captions must follow the order of the columns in `statement`, otherwise a restriction
    // would show the name of another field.
    for (TListBox* list : {SahaLB, OrderSahaLB}) {
        list->Clear();
        list->Items()->Append(names);
    }
    stquery->SQL()->SetText(statement);
}

void TZuvuOnSorguForm::OpenPeriod(TXQuery& company) {
    company.SQL()->SetText(u"SELECT * FROM SIRKETAYOTR WHERE "_s + BuildWorkplaceFilter());
    company.Open();
}

// --- Quick filters ---

void TZuvuOnSorguForm::Restrict(const QuickFilter& filter) {
    // The position of the caption in KisitLB is also the number of the line that stores the
    // details, so both must be filled and cleared together.
    const int index = KisitLB->Items()->Add(PayrollText(filter.caption));
    SetSelectInfo(index, filter.field);
    SetSelectTypeInfo(index, filter.kind);
    SetSelectInfoDetail(index, filter.value);
    SetSelectInfoNot(index, filter.appliesAsWritten);
    SetSelectInfoAndOr(index, filter.isAnd);
    SetChosenOnPage(index, filter.isChosen);
}

void TZuvuOnSorguForm::RestrictRange(int field, int caption, const QString& first, const QString& last) {
    // Blanks count as empty, but only for this test: the bounds go into the condition untrimmed.
    const bool hasFirst = !first.trimmed().isEmpty();
    const bool hasLast = !last.trimmed().isEmpty();
    // A company range is not marked as chosen by the clerk, since a form may fill in those fields
    // itself.
    const bool isChosen = caption != CompanyText;
    if (hasFirst && hasLast)
        Restrict({field, IsBetween, Sql(u"%1 AND %2", first, last), caption, true, true, isChosen});
    else if (hasFirst)
        Restrict({field, IsAtLeast, QuotedSQLStr(first), caption, true, true, isChosen});
    else if (hasLast)
        Restrict({field, IsAtMost, QuotedSQLStr(last), caption, true, true, isChosen});
}

void TZuvuOnSorguForm::RestrictLike(int field, int caption, const TZelEdit& code) {
    if (const QString text = code.Text().trimmed(); !text.isEmpty())
        Restrict({field, IsLike, QuotedSQLStr(text), caption, true, true, true});
}

void TZuvuOnSorguForm::RestrictCodes(int firstField, std::initializer_list<const TZelEdit*> codes) {
    int place = 0;
    for (const TZelEdit* code : codes) {
        RestrictLike(firstField + place, AccountText + place, *code);
        // Counts empty codes too, so that field and caption stay in step. With 4 as the first
        // field, the third code belongs to field 6 and caption 585, even if the first two are
        // empty.
        ++place;
    }
}

bool TZuvuOnSorguForm::AddReportRestrictions(int exitDate) {
    bool hasExitDate = false;
    for (const TRaporBazindaKisit& asked : Rapor_bazinda_kisitlar) {
        // The first unused entry ends the list; entries after a gap are not read.
        if (asked.SahaNo == 0) break;
        Restrict({asked.SahaNo, asked.KisitTuru, asked.Deger, asked.MetinNo, asked.Ise, asked.VeVeya});
        hasExitDate |= asked.SahaNo == exitDate;
    }
    return hasExitDate;
}

void TZuvuOnSorguForm::RestrictExit(int exitDate, const QString& earliest) {
    Restrict({exitDate, IsAtLeast, earliest, ExitDateText});
}

// A report about entries goes by the entry dates on the cards, without earlier employments.
void TZuvuOnSorguForm::RestrictEntry(int entryDate, const QString& latest) {
    // Stored first, because EntryOrEarlierEmployment() reads it, now and again when
    // FarkYilAyKisitAyar() moves the exit date.
    latestEntry_ = latest;
    const bool isAboutEntries = std::ranges::count(Rapor_bazinda_kisitlar, entryDate, &TRaporBazindaKisit::SahaNo) > 0;
    Restrict({entryDate, IsAtMost, isAboutEntries ? latest : EntryOrEarlierEmployment(), EntryDateText});
}

// The card of an employee who was hired again has only his new entry date. He must still be selected for a month of his
// earlier employment that is opened again or gets a difference payroll, as long as the restriction of the exit date
// reaches back to it.
QString TZuvuOnSorguForm::EntryOrEarlierEmployment() const {
    // The text is the value of an "at most" line: its first part is the latest entry date, and the
    // part after OR lets in employees with an earlier employment between the two dates. It needs
    // an exit date line, as FindExitDateLine() would otherwise return -1.
    return Sql(
        u"%1 OR %2", Raw(latestEntry_),
        HadEmploymentCondition(u"sicilayotr"_s, Raw(GetSelectInfoDetail(FindExitDateLine())), Raw(latestEntry_)));
}

void TZuvuOnSorguForm::SortBy(const std::vector<int>& fields) {
    // The new fields are stored in any case and compared with the former ones. The same fields
    // again change nothing, unless the list has been emptied; then the levels are built anew.
    if (std::exchange(sortedBy_, fields) == fields && OrderLB->Items()->Count() > 0) return;
    ClearSorting();
    for (const int field : fields) {
        const int level = OrderLB->Items()->Add((*OrderSahaLB->Items())[field]);
        SetBreakInfo(level, field);
        SetBreakOrderInfo(level, true);
    }
}

// --- Look-ups ---

void TZuvuOnSorguForm::PickDuty(TZelEdit& target) {
    // DISTINCT is written into the column so that a duty shared by many employees is listed once.
    // That works only while it is the first column.
    PickInto(target, {.table = u"SICIL"_s,
                      .columns = {{u"DISTINCT GOREVI"_s, u"Görev"_s, ftString}},
                      .title = u"Görev Rehberi"_s,
                      .restriction = Sql(u"(isyeri = %1)", CurrentCompany())});
}

void TZuvuOnSorguForm::KeyDown(quint16& key, TShiftState shift) {
    // In the panel of a restriction, the key opens the look-up of the restriction's field.
    if (!KisitPanel->ContainsControl(ActiveControl())) PickEmployeeByKey(*this, key, shift);
    TOnSorguForm::KeyDown(key, shift);
}

#include "moc_zuvu_on_sorgu_form.cpp"
