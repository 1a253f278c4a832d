/*
 * Fills the first page of the selection form, turns its fields into restrictions and explains
 * which companies a run left out. FormCreate() sets up the fields and opens `sirket`, whose
 * current month later serves as a fallback and for the account look-up. KolayKisitlar() rebuilds
 * the lines when the first page is left, or just before a run if that is still needed. The date
 * limits come from the current months of the selected companies, which may differ. The look-ups
 * use the same company range, so they offer what the selection can find.
 */
#include "module/selection/zuvu_on_sorgu_form_ek.h"

#include <set>

#include "framework/controls/code_name.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/forms/bas_gfrm_dm.h"
#include "framework/reports/selection_sql.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/sql_text.h"
#include "module/common/employments.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_text.h"
#include "module/common/running_rights.h"
#include "platform/controls/standard.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/range_end.h"

#include "module/selection/zuvu_on_sorgu_form_ek.form.inc"

namespace {

// Numbers of fields, which are their positions in the form's field query.
enum { Company = 0, EmployeeNumber = 1, Account = 4, Duty = 30, Year = 34, Status = 35 };

// Includes its SQL quotes, because it is stored as the value of a restriction line and compared
// with that value later.
const QString Active = u"'A'"_s;  // a company's status

// Returns the companies in which the selection finds an employee. `condition` restricts the rows of SIRKET.
QStringList CompaniesWithSelected(const QString& condition, const ReportSelection& selection) {
    // Runs one query for each company that meets `condition`, and adds the restrictions of
    // `selection` to it. The company range is not part of `condition`; it comes from the company
    // line that KolayKisitlar() puts into the selection.
    QStringList companies;
    for (const TXQuery& row : Rows(Sql(u"SELECT ISYERI FROM SIRKET WHERE %1 ORDER BY ISYERI", Raw(condition)))) {
        TXQuery employees(nullptr);
        employees.SQL()->SetText(Sql(u"SELECT SICILNO FROM SICILAYOTR WHERE ISYERI = %1", Text(row, u"ISYERI")));
        BuildWhereClauseFromArray(*employees.SQL(), selection);
        employees.Open();
        if (!employees.IsEmpty()) companies.append(Text(row, u"ISYERI"));
    }
    return companies;
}

}  // namespace

void TZuvuOnSorguFormEk::FormCreate(TObject* Sender) {
    TZuvuOnSorguForm::FormCreate(Sender);
    const TPG_VClass& session = PayrollSession();
    for (TControl* control :
         std::initializer_list<TControl*>{sirket1, sirket2, sirkum, sirket1_l, SirketReh1, SirketReh2})
        control->SetVisible(session.MerkezMi);
    // Also set when the fields are hidden, since IsyeriKisit() reads them in either case and would
    // otherwise place no limit on the companies.
    sirket1->SetText(session.IsYeri());
    sirket2->SetText(session.IsYeri());
    Siralama->Items()->Clear();
    // The six choices must stay in the order of `fields` in SortAsChosen(), which is indexed with
    // the chosen position.
    for (const int caption : {1700, 154, 1701, 244, 1702, 282}) Siralama->Items()->Add(PayrollText(caption));
    Siralama->SetItemIndex(0);
    // Captions and columns correspond by position, counted from 0, and the field enum relies on
    // it: caption 1754 and GOREVI are both at 30, which is Duty. A new column belongs at the end
    // of both lists, or the enum must change as well.
    NameFields({579,  580,  581, 582,   583,  584,  585,   586,  587,  588,  589,  590,  591,  592,  593,  594,
                595,  596,  597, 598,   599,  600,  601,   602,  603,  604,  465,  466,  150,  1443, 1754, 1630,
                1631, 1790, 204, 11025, 1597, 1632, 10243, 1968, 1969, 1970, 1971, 1972, 1973, 1974, 1975},
               u"select ISYERI, SICILNO, ADI, SOYADI, HESAPKODU, GRUPKODU, KOD_1, KOD_2, KOD_3, \n"
               "KOD_4, KOD_5, DETAY_KOD, UCRETI, UCRETTURU, GIRISTARIHI, CIKISTARIHI, \n"
               "SSKNO,SSKDURUM,SENDIKANO,TASARRUFNO,GOCMENMI,SAKATLIKDERECE,INDIRIMDILEK,\n"
               "EMEKLINO,DOGUMTARIHI,TASARRUFATABI,NETTENGIT,NETI,BANKAKODU,Isci_Memur,GOREVI,\n"
               "B_YEDEK1,I_YEDEK1,L_YEDEK1,YIL,DURUM,ISTIHDAMTIPI1,ISTIHDAMTIPI2,BUNYE_GIRTAR,KUL_NUMERIC_1,"
               "KUL_NUMERIC_2,KUL_NUMERIC_3,KUL_NUMERIC_4,KUL_STRING_1,KUL_STRING_2,KUL_STRING_3,KUL_STRING_4 "
               "from sicilayotr where isyeri is null"_s);
    OpenPeriod(*sirket);
    OnSorguPCont->SetActivePage(OnSorgu);
}

void TZuvuOnSorguFormEk::FormShow(TObject* Sender) {
    TOnSorguForm::FormShow(Sender);
    // A control on a hidden page cannot take the focus.
    if (OnSorgu->Visible()) sicilno1->SetFocus();
}

void TZuvuOnSorguFormEk::FormClose(TObject* Sender, TCloseAction& Action) {
    if (auto* module = dynamic_cast<TBasGFrmDM*>(Owner())) module->ResetDS();
    TOnSorguForm::FormClose(Sender, Action);
}

void TZuvuOnSorguFormEk::OnSorguExit(TObject*) { KolayKisitlar(); }

void TZuvuOnSorguFormEk::RaporBtn1Click(TObject* Sender) {
    // The base handler does this too, but KolayKisitlar() reads the fields before that, so a field
    // still being edited has to be finished here.
    FinishActiveControl();
    // The last report has cleared the restrictions. They are made when the focus leaves the first page, which need not
    // have happened since.
    const TTabSheet* page = OnSorguPCont->ActivePage();
    // On the first page the lines are always made anew. On the page of restrictions that happens
    // only if it has none, so that changes made there by the user survive.
    if (page == OnSorgu || (page == genel_kisit && OnSorgu->TabVisible() && KisitLB->Items()->Count() == 0))
        KolayKisitlar();
    TZuvuOnSorguForm::RaporBtn1Click(Sender);
    // The page comes first, since sicilno1 can take the focus only when its page is shown. This
    // also moves the focus away from the button, where the base handler left it.
    OnSorguPCont->SetActivePage(OnSorgu);
    sicilno1->SetFocus();
}

void TZuvuOnSorguFormEk::sicilno1Exit(TObject*) {
    // An empty start leaves the end as it is, so a range may have only an upper limit.
    if (!sicilno1->Text().isEmpty()) FillRangeEnd(*sicilno1, *sicilno2);
}
void TZuvuOnSorguFormEk::sirket1Exit(TObject*) {
    if (!sirket1->Text().isEmpty()) FillRangeEnd(*sirket1, *sirket2);
}

QString TZuvuOnSorguFormEk::IsyeriKisit() const {
    return CompaniesBetweenCondition(sirket1->Text().trimmed(), sirket2->Text().trimmed());
}

QStringList TZuvuOnSorguFormEk::NotesOnLeftOutCompanies() const {
    QStringList notes = TZuvuOnSorguForm::NotesOnLeftOutCompanies();
    const CompanyMonth month = CompanyMonth::Current();
    // A passive company is worth a note only if somebody still works there.
    const QString passive =
        Sql(u"CP_YEDEK2 <> %1 AND EXISTS (SELECT S.SICILNO FROM SICIL S WHERE S.ISYERI = SIRKET.ISYERI AND %2)",
            Raw(Active), WorksIn(u"S"_s, month));
    // Looks for the line that limits the status to active. If the user has removed or changed it,
    // passive companies are not left out for that reason and get no note.
    for (int line = 0; line < RestrictionCount; ++line) {
        if (GetSelectInfo(line) != Status || GetSelectInfoDetail(line) != Active) continue;
        // Works on a copy, so the form's own line keeps its meaning. With only this line negated,
        // the other restrictions still hold, and a company is named only if the selection would
        // otherwise have found somebody there.
        ReportSelection ofPassive = *this;
        ofPassive.SetSelectInfoNot(line, false);
        notes += NoteOnLeftOut(CompaniesWithSelected(passive, ofPassive), u"Pasif olduğu için"_s);
    }
    if (!needsSameMonth) return notes;
    // A difference in either part counts: if the current month is 3/2024, companies at 2/2024 and
    // at 3/2023 are both named.
    const QString inOtherMonth = Sql(u"(SIMDIKIYIL <> %1 OR SIMDIKIAY <> %2)", month.year, month.month);
    return notes + NoteOnLeftOut(CompaniesWithSelected(inOtherMonth, *this),
                                 u"Açık ayı %1 olmadığı için"_s.arg(month.Caption()));
}

// --- Quick filters ---

void TZuvuOnSorguFormEk::KolayKisitlar() {
    // The lines are rebuilt from nothing, so that a second call does not double them. Those of the
    // user are restored only after the form's own.
    ClearRestrictions();
    RestrictRange(Company, 579, sirket1->Text().trimmed(), sirket2->Text().trimmed());
    RestrictRange(EmployeeNumber, 580, sicilno1->Text(), sicilno2->Text());
    RestrictCodes(Account, {heskod, grupkod, kod1, kod2, kod3, kod4, kod5, detaykodu});
    RestrictLike(Duty, 1754, *NEGorev);
    // The line is negated: rows whose year is 0 or empty are excluded, which leaves employees who
    // have a month.
    if (needsEmployeeMonth && KisitTabSheet->TabVisible()) Restrict({Year, IsEqualOrEmpty, u"0"_s, 204, false});
    // An empty status passes as active.
    Restrict({Status, IsEqualOrEmpty, Active, 11025});
    if (GirCikKisitAt) {
        // A report's own exit date replaces the usual limit. Either way an exit line exists before
        // RestrictEntry() needs it, and earlier employments are searched back to that line's date.
        if (!AddReportRestrictions(CikisTarIndex)) RestrictExit(CikisTarIndex, FirstDay(stquery->TableName));
        if (!includesLaterEntries) RestrictEntry(GirisTarIndex, LastDay(stquery->TableName));
    }
    RestoreUsersRestrictions();
    SortAsChosen();
}

QString TZuvuOnSorguFormEk::DayOfMonth(TDateTime (YearMonth::*day)() const, const QString& cards) const {
    // A set, so that companies with the same day count once, and its size tells whether one date
    // is enough.
    std::set<TDateTime> days;
    QString ofEach;
    for (const TXQuery& company :
         Rows(Sql(u"SELECT ISYERI, SIMDIKIYIL, SIMDIKIAY FROM SIRKET WHERE %1", Raw(IsyeriKisit())))) {
        const CompanyMonth month = CompanyMonth::Current(company);
        days.insert((month.*day)());
        ofEach += Sql(u" WHEN %1 THEN %2", month.company, SqlDate((month.*day)()));
    }
    // With company 01 in March 2024 and 02 in April 2024, the first day becomes a CASE that gives
    // 1 March for 01 and 1 April for 02. `cards` must be a table of the statement that receives
    // the text, as its ISYERI picks the branch.
    if (days.size() > 1) return Sql(u"CASE %1.ISYERI%2 END", Raw(cards), Raw(ofEach));
    // If no company is in the range, the month of `sirket` is used, so the result is still a date.
    return DateToSQL(false, days.empty() ? (CompanyMonth::Current(*sirket).*day)() : *days.begin());
}

void TZuvuOnSorguFormEk::SortAsChosen() {
    // The plain numbers are positions in the field query: 3 is SOYADI, 16 SSKNO, 19 TASARRUFNO and
    // 23 EMEKLINO.
    constexpr int fields[] = {EmployeeNumber, EmployeeNumber, 3, 16, 19, 23};
    const int chosen = Siralama->ItemIndex();
    // Choices 0 and 1 both sort by employee number, but 0 keeps the company first even when sirkum
    // is checked. Choice 3 gives field 16 alone if it is checked, otherwise fields 0 and 16.
    if (sirkum->Checked() && chosen != 0)
        SortBy({fields[chosen]});
    else
        SortBy({Company, fields[chosen]});
}

// --- Look-ups ---

QString TZuvuOnSorguFormEk::OfCompanies() const {
    // Outside the head office, only the session's own company is offered, whatever the company
    // fields hold.
    if (!PayrollSession().MerkezMi) return Sql(u"isyeri = %1", PayrollSession().IsYeri());
    const QString open = CompaniesOpenToUser(ZelPrgNo(), u"ISYERI"_s);
    return open.isEmpty() ? IsyeriKisit() : IsyeriKisit() + u" AND "_s + open;
}

void TZuvuOnSorguFormEk::PickEmployee(TZelEdit& target) {
    QString restriction = u'(' + OfCompanies() + u')';
    // The look-up reads SICIL, not the table of the report, so the first day is made for that
    // name; a CASE on another table would not fit this query.
    if (GirCikKisitAt) restriction += u" and "_s + HasNotLeftBefore(Raw(FirstDay(u"SICIL"_s))).text;
    PickInto(target, {.table = u"SICIL"_s,
                      .columns = {{u"SICILNO"_s, PayrollText(154), ftString},
                                  {u"ADI"_s, PayrollText(164), ftString},
                                  {u"SOYADI"_s, PayrollText(280), ftString},
                                  {u"ISYERI"_s, u"İşyeri"_s}},
                      .title = PayrollText(387),
                      .restriction = restriction});
}

void TZuvuOnSorguFormEk::sicilno1_rehberClick(TObject*) { PickEmployee(*sicilno1); }
void TZuvuOnSorguFormEk::sicilno2_rehberClick(TObject*) { PickEmployee(*sicilno2); }

void TZuvuOnSorguFormEk::heskod_rehberClick(TObject*) {
    TLookup lookup{
        .table = u"HESAP"_s,
        .columns = {{u"HESAPKODU"_s, PayrollText(154), ftString}, {u"HESAPACIK"_s, PayrollText(164), ftString}},
        .title = PayrollText(286),
        .restriction = Sql(u"%1 and yil = %2 and ay = %3 and ayici = 0", Raw(OfCompanies()),
                           Count(*sirket, u"SIMDIKIYIL"), Count(*sirket, u"SIMDIKIAY"))};
    // Only here can accounts of several companies appear together, so the company is shown to tell
    // equal codes apart.
    if (PayrollSession().MerkezMi) lookup.columns.push_back({u"ISYERI"_s, u"İşyeri"_s});
    PickInto(*heskod, lookup);
}

void TZuvuOnSorguFormEk::GorevRClick(TObject*) { PickDuty(*NEGorev); }

#include "moc_zuvu_on_sorgu_form_ek.cpp"
