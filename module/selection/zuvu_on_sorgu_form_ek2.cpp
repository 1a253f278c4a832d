#include "module/selection/zuvu_on_sorgu_form_ek2.h"

#include "framework/controls/code_name.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/xquery.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/sql_text.h"
#include "module/common/employments.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/shell/range_end.h"
#include "platform/controls/standard.h"

#include "module/selection/zuvu_on_sorgu_form_ek2.form.inc"

namespace {

// Numbers of fields, which are their positions in the form's field query.
enum { EmployeeNumber = 0, Account = 3, EntryDate = 13, ExitDate = 14, Duty = 29, Year = 30 };

}  // namespace

void TZuvuOnSorguFormEk2::FormCreate(TObject* Sender) {
    TZuvuOnSorguForm::FormCreate(Sender);
    NameFields({580,  581,  582, 583,   584,  585,  586,  587,  588,  589,  590,  591, 592, 593,
                594,  595,  596, 597,   598,  599,  600,  601,  602,  603,  604,  465, 466, 150,
                1443, 1754, 204, 10243, 1968, 1969, 1970, 1971, 1972, 1973, 1974, 1975},
               u"select SICILNO, ADI, SOYADI, HESAPKODU, GRUPKODU, KOD_1, KOD_2, KOD_3, \n"
               "KOD_4, KOD_5, DETAY_KOD, UCRETI, UCRETTURU, GIRISTARIHI, CIKISTARIHI, \n"
               "SSKNO,SSKDURUM,SENDIKANO,TASARRUFNO,GOCMENMI,SAKATLIKDERECE,INDIRIMDILEK,\n"
               "EMEKLINO,DOGUMTARIHI,TASARRUFATABI,NETTENGIT,NETI,BANKAKODU,Isci_Memur,GOREVI,YIL,BUNYE_GIRTAR,"
               "KUL_NUMERIC_1,KUL_NUMERIC_2,KUL_NUMERIC_3,KUL_NUMERIC_4,KUL_STRING_1,KUL_STRING_2,KUL_STRING_3,"
               "KUL_STRING_4 from sicilayotr where isyeri is null"_s);
    OpenPeriod(*sirket);
    OnSorguPCont->SetActivePage(OnSorgu);

    const QString company = CurrentCompany();
    const QString employees = Sql(u"(isyeri = %1) and %2", company, HasNotLeftBefore(FirstDayOfPeriod(*sirket)));
    sicilno1_rehber->LURestriction = employees;
    sicilno2_rehber->LURestriction = employees;
    heskod_rehber->LURestriction = Sql(u" isyeri = %1 and yil = %2 and ay = %3 and ayici = 0", company,
                                       Count(*sirket, u"SIMDIKIYIL"), Count(*sirket, u"SIMDIKIAY"));
}

void TZuvuOnSorguFormEk2::OnSorguExit(TObject*) { Kolaykisitlar(); }

void TZuvuOnSorguFormEk2::RaporBtn1Click(TObject* Sender) {
    FinishActiveControl();
    // The last report has cleared the restrictions. They are made when the focus leaves the first page, which need not
    // have happened since.
    const TTabSheet* page = OnSorguPCont->ActivePage();
    if (page == OnSorgu || (page == genel_kisit && OnSorgu->TabVisible() && KisitLB->Items()->Count() == 0))
        Kolaykisitlar();
    TZuvuOnSorguForm::RaporBtn1Click(Sender);
    OnSorguPCont->SetActivePage(OnSorgu);
    sicilno1->SetFocus();
}

void TZuvuOnSorguFormEk2::sicilno1Exit(TObject*) {
    if (!sicilno1->Text().isEmpty()) FillRangeEnd(*sicilno1, *sicilno2);
}
void TZuvuOnSorguFormEk2::sicilno2Enter(TObject*) {
    if (sicilno2->Text().isEmpty()) sicilno2->SetText(sicilno1->Text());
}
void TZuvuOnSorguFormEk2::GorevRClick(TObject*) { PickDuty(*NEGorev); }

// The end of the leave month (IZINYIL, IZINAY) or of the current month, whichever is later. A company that gives no
// leave yet has no leave month. The leave month is later when an earlier month was opened again, and earlier when the
// company's work was moved to another month.
TDateTime TZuvuOnSorguFormEk2::LatestEntryDate() const {
    const int year = Count(*sirket, u"IZINYIL");
    const int month = Count(*sirket, u"IZINAY");
    const bool isMonth = year > 0 && month >= 1 && month <= 12;
    const TDateTime last = LastDayOfPeriod(*sirket);
    return isMonth ? std::max(last, LastDayOfMonth(year, month)) : last;
}

void TZuvuOnSorguFormEk2::Kolaykisitlar() {
    constexpr int sortFields[] = {EmployeeNumber, 2, 15, 18, 22};
    ClearRestrictions();
    RestrictRange(EmployeeNumber, 580, sicilno1->Text(), sicilno2->Text());
    RestrictCodes(Account, {heskod, grupkod, kod1, kod2, kod3, kod4, kod5, detaykodu});
    RestrictLike(Duty, 1754, *NEGorev);
    Restrict({Year, IsEqualOrEmpty, u"0"_s, 204, false});
    if (!AddReportRestrictions(ExitDate)) RestrictExit(ExitDate, DateToSQL(false, FirstDayOfPeriod(*sirket)));
    RestrictEntry(EntryDate, DateToSQL(false, LatestEntryDate()));
    RestoreUsersRestrictions();
    SortBy({sortFields[Siralama->ItemIndex()]});
}

#include "moc_zuvu_on_sorgu_form_ek2.cpp"
