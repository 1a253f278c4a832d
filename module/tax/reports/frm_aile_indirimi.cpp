/*
 * Prints the family declaration of one employee as a graphic form. Leaving the number field, or
 * picking from the lookup, shows the name or refuses an unknown number. The report button reads
 * the number again, fetches the employee with the month's family data, and fills a page with the
 * employee, the spouse and the counted children. Positions on the page are pairs of row and
 * column.
 */
#include "module/tax/reports/frm_aile_indirimi.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/foundation/sql_dialect.h"
#include "module/selection/graphic_form.h"
#include "module/selection/print_offsets.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/refusal.h"
#include "module/common/row_texts.h"
#include "platform/controls/standard.h"

#include "module/tax/reports/frm_aile_indirimi.form.inc"

namespace {

const ProgramForm<TfrmAileIndirimi> registration;

// Dependants are numbered from 1, so the first one stands in row 17.
constexpr int Spouse = 1, RowAboveDependants = 16;

// An unknown letter gives an empty text, so the kind stays blank on the form.
QString KindOfChild(char kind) {
    switch (kind) {
        case 'E': return u"Evlat Edinilmiş"_s;
        case 'N': return u"Nafakası Sağlanılan Çocuk"_s;
        case 'O': return u"Öz"_s;
        case 'T': return u"Ana Babasını Kaybetmiş Torun"_s;
        case 'U': return u"Üvey"_s;
        default: return {};
    }
}

QString NameOfRelative(const TDataSet& relative) { return JoinedColumns(relative, {u"ADI", u"SADI"}, u" "_s); }

void AddEmployee(const FormPage& page, const TDataSet& employee) {
    page.Add(u"TCKimlikNo"_s, Text(employee, u"TCKIMLIK"), {5, 5});
    page.Add(u"SosGuvNo"_s, Text(employee, u"SSKNO"), {5, 20});
    page.Add(u"Gorevi"_s, Text(employee, u"GOREVI"), {6, 5});
    page.Add(u"AdiSoyadi"_s, NameOf(employee), {7, 5});
    // One box at most is marked. With another letter, all three stay empty.
    switch (Letter(employee, u"MEDENIHAL")) {
        case 'E': return page.Mark(u"MedeniHaliEvli"_s, true, {9, 11});
        case 'B': return page.Mark(u"MedeniHaliBekar"_s, true, {9, 5});
        case 'D': return page.Mark(u"MedeniHaliDiger"_s, true, {9, 18});
        default: return;
    }
}

// The number becomes part of the field names and sets the row: for n = 2, the name goes to
// DigerAdSoyad2 in row 18.
void AddDependant(const FormPage& page, int n, const TDataSet& child, const QString& father, const QString& mother) {
    const auto add = [&](const QString& name, const QString& value, int column) {
        page.Add(name + QString::number(n), value, {RowAboveDependants + n, column});
    };
    const TDateTime birth = child.FieldByName(u"DTAR")->AsDateTime();
    add(u"DigerAdSoyad"_s, NameOfRelative(child), 1);
    add(u"DigerTCKimlikNo"_s, Text(child, u"MERNISNO"), 3);
    // A date of 0 stands for no date and would otherwise be printed as a day in 1899.
    add(u"DigerDogumTar"_s, birth > 0 ? FormatDateTime(u"dd/mm/yyyy"_s, birth) : QString(), 4);
    add(u"DigerCinsiyet"_s, Text(child, u"CINSIYET"), 6);
    add(u"DigerBabaAdi"_s, father, 7);
    add(u"DigerAnaAdi"_s, mother, 9);
    add(u"DigerTipi"_s, KindOfChild(Letter(child, u"EVLATDURUMU")), 10);
    add(u"DigerKayitTar"_s, DateToDBStr(child.FieldByName(u"OKULKAYITTAR")->AsDateTime()), 15);
    add(u"DigerOkul"_s, Text(child, u"OKULADI"), 16);
    add(u"DigerSinif"_s, Text(child, u"SINIFI"), 17);
}

// Adds the spouse and the children. The employee's month tells whether the spouse counts for the allowance, and how
// many children do.
void AddFamily(const FormPage& page, const EmployeeMonth& month, const TDataSet& employee) {
    // Sorting by TUR brings the spouse, type 1, before the children, so both names are known when
    // the first child is added. Without a spouse's row they stay empty.
    QString father, mother;
    int listed = 0;
    for (const TXQuery& relative :
         Rows(Sql(u"SELECT * FROM ES_COCUK WHERE %1 AND TUR IN (1, 4, 5, 6, 7, 8, 9) ORDER BY TUR, ASGDAHIL",
                  month.ConditionOfEmployee()))) {
        if (Count(relative, u"TUR") != Spouse) {
            // Two limits apply: the child must be marked in ASGDAHIL, and no more than COCUKSAYISI
            // are listed. If that is 2 and three children are marked, the third is left out.
            if (listed < Count(employee, u"COCUKSAYISI") && IsYes(relative, u"ASGDAHIL"))
                AddDependant(page, ++listed, relative, father, mother);
            continue;
        }
        father = Text(relative, u"ADI");
        mother = Text(employee, u"ADI");
        // The spouse is first taken as the father and the employee as the mother. A female spouse
        // reverses this.
        if (Letter(relative, u"CINSIYET") == 'K') std::swap(father, mother);
        // The parents' names are set before this check, so children still get them if the employee
        // isn't married. The spouse's own fields are for married employees.
        if (Letter(employee, u"MEDENIHAL") != 'E') continue;
        page.Add(u"EsAdSoyad"_s, NameOfRelative(relative), {12, 1});
        // A spouse who counts for the allowance is marked as having no income.
        if (IsYes(employee, u"ESASGDAHIL"))
            page.Mark(u"EsIsGeliriOlmayan"_s, true, {13, 12});
        else
            page.Mark(u"EsIsGeliriOlan"_s, true, {13, 8});
    }
}

}  // namespace

void TfrmAileIndirimi::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormCreate(Sender);
    ShowGraphicOutputOnly(*this, true);
    // The other page is made active before the tab of OnSorgu is hidden, so the hidden page isn't
    // left as the current one.
    OnSorguPCont->SetActivePage(genel_kisit);
    OnSorgu->SetTabVisible(false);
}

void TfrmAileIndirimi::FormShow(TObject* Sender) {
    TOnSorguForm::FormShow(Sender);
    Sicilno->SetFocus();
}

void TfrmAileIndirimi::RehberBtn1Click(TObject*) {
    // A pick runs the same check as leaving the field, which also shows the name. A cancelled
    // lookup changes nothing.
    if (PickInto(*Sicilno, EmployeeLookup())) SicilnoExit(Sicilno);
}

void TfrmAileIndirimi::SicilnoExit(TObject*) {
    const EmployeeMonth month = CompanyMonth::Current().Employee(Sicilno->Text().trimmed());
    TXQuery card(nullptr);
    const bool isKnown = card.RecSQL(Sql(u"SELECT ADI, SOYADI FROM SICIL WHERE %1", month.ConditionOfEmployee()));
    adsoyad->SetText(isKnown ? NameOf(card) : QString());
    // An empty number clears the name but isn't refused, so the user can leave the field without
    // entering one.
    if (!isKnown && !month.employee.isEmpty())
        RefuseQuietly(*Sicilno, u"%1 sicil numaralı personel yok."_s.arg(month.employee));
}

void TfrmAileIndirimi::RaporBtn1Click(TObject*) {
    const EmployeeMonth month = CompanyMonth::Current().Employee(Sicilno->Text().trimmed());
    GraphicForm form(u"AileIndirimi"_s, u"Aile İndirimi"_s);
    // The left join keeps an employee without a SICILAY row for the month. The aliases ESASGDAHIL
    // and COCUKSAYISI are the names by which AddFamily reads these columns.
    for (const TXQuery& employee :
         Rows(Sql(u"SELECT O.ADI, O.SOYADI, O.TCKIMLIK, O.SSKNO, O.GOREVI, O.YIL, M.MEDENIHAL, M.C_YEDEK2 ESASGDAHIL, "
                  "M.B_YEDEK1 COCUKSAYISI FROM SICILAYOTR O LEFT JOIN SICILAY M ON %1 WHERE %2",
                  month.Condition(u"M"), month.ConditionOfEmployee(u"O")))) {
        const FormPage page = form.AddPage(u"Page1"_s, false);
        AddEmployee(page, employee);
        // With a YIL of 0, the page shows the employee without the family.
        if (Count(employee, u"YIL") != 0) AddFamily(page, month, employee);
    }
    form.Print(*this, Koordinat, {u"AileDurumuBildirimi"_s, 31});
}

#include "moc_frm_aile_indirimi.cpp"
