/*
 * Shows the stored payroll of an employee for a month, or a part of one, that the clerk types on
 * the first page. Going on to another page checks month and year and reopens Qu_SicilAy if the
 * typed period differs from period_. ShowEmployee then only moves this query to the employee's
 * row. SicilAy_dsDataChange reacts to the new row and fills the header, the four grids, the totals
 * and the premiums from it, so none of them has to be refreshed elsewhere.
 */
#include "module/inputs/month/gecmis_puantaj_form.h"

#include "module/common/employments.h"
#include "module/shell/table_editor_parts.h"
#include "module/inputs/input_windows.h"
#include "framework/foundation/amounts.h"
#include "module/common/payroll_session.h"
#include "module/engine/calculation/puantaj_record.h"
#include "module/shell/payroll_lookups.h"
#include "platform/controls/field_note.h"

#include "module/inputs/month/gecmis_puantaj_form.form.inc"

namespace {

const ProgramForm<TFrmGecPuantaj> registration;

}  // namespace

void TFrmGecPuantaj::FormCreate(TObject* Sender) {
    TPFormChild::FormCreate(Sender);
    // In any language but 0 the grids show the second name of the items. Grid_query_ata selects
    // both names, so only the column's field has to change.
    if (Session().Zelvar_Dil() != 0)
        for (TZelvarGrid* grid : {KazancGrid, YardimGrid, KesintiGrid, MuafiyetGrid})
            grid->StrColumns()->Item(1)->DataField = u"KYKM_ADI2"_s;
    // The month before the current one is proposed, as its last or only part.
    const YearMonth last = CompanyMonth::Current().Shifted(-1);
    Ayici->SetText(u"0"_s);
    ay->SetText(QString::number(last.month));
    Yil->SetText(QString::number(last.year));
    puantaj_sayfa->SetActivePage(yil_ay);
}

void TFrmGecPuantaj::FormActivate(TObject*) { PayrollSession().SetZelvar_Program(238); }
// Abort leaves the event with a silent exception, which stops the change without a message.
void TFrmGecPuantaj::RefuseChange(TObject*) { Abort(); }

// --- The period ---

bool TFrmGecPuantaj::CheckRange(TZelEdit& edit, const QString& name, int minimum, int maximum) {
    const bool fits = edit.AsInteger() >= minimum && edit.AsInteger() <= maximum;
    if (!fits) edit.SetFocus();
    if (!fits) ShowNoteAt(edit, u"%1 %2 ile %3 arasında olmalı."_s.arg(name).arg(minimum).arg(maximum));
    return fits;
}

bool TFrmGecPuantaj::CheckMonth() { return CheckRange(*ay, u"Ay"_s, 1, 12); }
// Only the year is limited by the current month. A later month of the same year passes the check
// and then has no rows to show unless some are stored.
bool TFrmGecPuantaj::CheckYear() { return CheckRange(*Yil, u"Yıl"_s, 1900, CompanyMonth::Current().year); }
void TFrmGecPuantaj::ayExit(TObject*) { CheckMonth(); }
void TFrmGecPuantaj::YilExit(TObject*) { CheckYear(); }

// The clerk numbers a month's parts from 0. In the database the last part is 0, and those before it are numbered from
// 1.
CompanyMonth TFrmGecPuantaj::TypedPeriod() const {
    const CompanyMonth month{{Yil->AsInteger(), ay->AsInteger()}, CurrentCompany()};
    const int earlierParts =
        int(ReadNumber(Sql(u"SELECT MAX(AYICI) FROM SICILAY WHERE %1", month.ConditionOfAllParts())));
    // In a month of three parts the stored numbers are 1, 2 and 0, so the maximum is 2. The
    // clerk's 0 becomes 1, his 1 becomes 2, and his 2 becomes 0. An undivided month has the
    // maximum 0, and then whatever he types leads to part 0.
    return month.Part(earlierParts == 0 || Ayici->AsInteger() == earlierParts ? 0 : Ayici->AsInteger() + 1);
}

void TFrmGecPuantaj::puantaj_sayfaChanging(TObject*, bool& AllowChange) { AllowChange = CheckMonth() && CheckYear(); }

void TFrmGecPuantaj::GolgeEnter(TObject*) { ShowLinesPage(); }

// Setting the page from code does not raise the page control's own events, so the checks and the
// change handler are called here.
void TFrmGecPuantaj::ShowLinesPage() {
    if (!CheckMonth() || !CheckYear()) return;
    puantaj_sayfa->SetActivePage(Kyk);
    puantaj_sayfaChange(this);
}

void TFrmGecPuantaj::puantaj_sayfaChange(TObject*) {
    const bool showsEmployee = puantaj_sayfa->ActivePage() != yil_ay;
    // The visible header tells that an employee page was already shown. Moving between such pages
    // therefore loads nothing and leaves the focus alone. Only coming from the period page goes
    // further.
    const bool wasShown = Baslik->Visible();
    Baslik->SetVisible(showsEmployee);
    if (!showsEmployee || wasShown) return;
    // Going back to the first page and returning with the same period keeps the open query and its
    // row.
    if (const CompanyMonth typed = TypedPeriod(); typed != period_) {
        // The number has to be read before the query is closed. It lets the same employee be shown
        // again in the new period, if he has a row there.
        const QString number = Qu_SicilAy->Active() ? Text(*Qu_SicilAy, u"SICILNO") : QString();
        period_ = typed;
        Donem->SetText(period_.Caption());
        Qu_SicilAy->Close();
        Qu_SicilAy->SQL()->SetText(Sql(u"Select * from SICILAY Where %1", period_.Condition()));
        Qu_SicilAy->Open();
        ShowEmployee(number);
    }
    NESicNo->SetFocus();
}

// --- The employee ---

bool TFrmGecPuantaj::ShowEmployee(const QString& number) {
    // The database is asked first, so the query is moved only for a number that has a row in this
    // period. The values for FindKey follow the order of the key, from the company down to the
    // employee.
    return HasRow(Sql(u"SELECT SICILNO FROM SICILAY WHERE %1", period_.Employee(number).Condition())) &&
           Qu_SicilAy->FindKey({period_.company, period_.year, period_.month, period_.part, number});
}

bool TFrmGecPuantaj::ShowEmployeeNumbered(const QString& number) {
    // The lines page must be opened first, because that loads the typed period in which the number
    // is then looked up.
    if (!Baslik->Visible()) ShowLinesPage();
    return TPFormChild::ShowEmployeeNumbered(number);
}

void TFrmGecPuantaj::NESicNoExit(TObject*) {
    const QString number = NESicNo->TypedKey();
    // Without a number, the clerk may still go back and choose another period.
    if (number.isEmpty() || !Qu_SicilAy->Active()) return;
    if (!ShowEmployee(number))
        RefuseQuietly(*NESicNo, u"%1 sicil numaralı personelin bu dönemde puantajı yok."_s.arg(number));
}

void TFrmGecPuantaj::SicNo_RehClick(TObject*) {
    TLookup employees = EmployeeLookup();
    // Offers also people who have left since, as long as they had not left before the shown period
    // began.
    employees.restriction += Sql(u" AND %1", HasNotLeftBefore(period_.FirstDay()));
    PickInto(*NESicNo, employees);
}

void TFrmGecPuantaj::SicilAy_dsDataChange(TObject*, TField* Field) {
    // A field is passed when only that field has changed. Everything is loaded again only without
    // one, as when the query opens or moves to another row.
    if (Field || !Qu_SicilAy->Active()) return;
    const QString number = Text(*Qu_SicilAy, u"SICILNO");
    TXQuery card(nullptr);
    // The card may be missing. Name and hiring date are then emptied, while the figures of the
    // month are still shown.
    const bool hasCard = card.RecSQL(
        Sql(u"SELECT ADI, SOYADI, GIRISTAR FROM SICIL WHERE %1", period_.Employee(number).ConditionOfEmployee()));
    AdSoyad->SetText(hasCard ? NameOf(card) : QString());
    GirisTarihi->SetText(hasCard ? Text(card, u"GIRISTAR") : QString());
    HesapKodu->SetText(Text(*Qu_SicilAy, u"HESAPKODU"));
    int tip = 0;
    // The order of the grids gives the type of their lines: KazancGrid gets 1, YardimGrid 2,
    // KesintiGrid 3 and MuafiyetGrid 4. Another order would put lines into the wrong grid.
    for (TZelvarGrid* grid : {KazancGrid, YardimGrid, KesintiGrid, MuafiyetGrid}) Grid_query_ata(++tip, *grid, number);
    puantaj_record pj;
    LoadPuanTotals(pj, number, period_.company, period_.part, period_.month, period_.year);
    ShowTotals(pj);
    ShowPremiums(pj);
}

// The grid is closed while its SQL is replaced. Because of the inner join, a line whose item has
// no row in KYKM_AD is not listed.
void TFrmGecPuantaj::Grid_query_ata(int Tip, TZelvarGrid& Grid, const QString& number) {
    Grid.SetActive(false);
    Grid.SQL()->SetText(
        Sql(u"SELECT PUANTAJ.SIRA_NO, DEGER, TUTAR, NETI, KYKM_ADI, KYKM_ADI2 FROM PUANTAJ INNER JOIN KYKM_AD ON "
            "(KYKM_AD.TIP = PUANTAJ.TIP AND KYKM_AD.SIRA_NO = PUANTAJ.SIRA_NO) Where %1 And PUANTAJ.TIP = %2 "
            "Order by PUANTAJ.SIRA_NO",
            period_.Employee(number).Condition(), Tip));
    Grid.SetActive(true);
}

// --- The employee's totals ---

void TFrmGecPuantaj::ShowTotals(const puantaj_record& pj) {
    // The figures come from two sources: the employee's row in SICILAY, through this function, and
    // the totals that LoadPuanTotals has put into `pj`. The cumulative fields add both: a stored
    // GV_MAT of 10000 and a base of 2000 for the period show 12000.
    const auto stored = [this](QStringView column) { return Amount(*Qu_SicilAy, column); };
    const std::pair<TZelEdit*, double> values[] = {{Ucreti, stored(u"UCRETI")},
                                                   {Borcu, stored(u"BORCU")},
                                                   {BorcTaksiti, stored(u"BORCTAK")},
                                                   {BorcFaizi, stored(u"BORCFAIZ")},

                                                   {normal_kazanc, pj.normal_kazanc},
                                                   {ek_kazanc, pj.top_ek_kazanc},
                                                   {yardim, pj.top_yardim},
                                                   {toplam_kazanc, pj.top_kazanc},
                                                   {ssk_kesinti, pj.ssk_isci},
                                                   {gv_kesinti, pj.gv_tut},
                                                   {dv_kesinti, pj.dv_tut},
                                                   {toplam_kesinti, pj.top_yasal_kes},
                                                   {istihkak, pj.istihkak},
                                                   {ozel_kesinti, pj.top_ozel_kes},
                                                   {ters_bakiye, stored(u"TERSBAKIYE")},
                                                   {yuvarlama, pj.yuv_miktari},
                                                   {odenecek, pj.net_ucret},

                                                   {isci_oran, pj.ssk_isci_oran},
                                                   {isveren_oran, pj.ssk_isvr_oran},

                                                   {gayri_safi, pj.gayri_safi_kazanc},
                                                   {toplam_indirim, pj.top_gv_indirim},
                                                   {diger_muafiyet, pj.top_gv_muaf},
                                                   {net_gv_mat, pj.gv_mat_hes},
                                                   {dev_gv_mat, stored(u"GV_MAT")},
                                                   {kum_gv_mat, stored(u"GV_MAT") + pj.gv_mat_hes},
                                                   {gv_kesinti2, pj.gv_tut},
                                                   {dev_gv_tutar, stored(u"GV_KUM")},
                                                   {kum_gv_tutar, stored(u"GV_KUM") + pj.gv_tut},
                                                   {g_iade, pj.vi_mat},
                                                   {g_iade_dv, pj.vidvtut},
                                                   {kal_gv, pj.gv_tut - pj.vi_mat},
                                                   {dv_matrah, pj.dv_mat_hes},
                                                   {dv_kesinti2, pj.dv_tut}};
    // Each figure is rounded by itself after any addition, so a shown sum can differ slightly from
    // the sum of the shown parts.
    for (const auto& [edit, value] : values) edit->SetText(FloatToText(RoundAmount(value)));
}

void TFrmGecPuantaj::ShowPremiums(const puantaj_record& pj) {
    struct Figures {
        QString caption;
        QStringView earlierNormal, earlierLeave;  // columns with the figures of the month's earlier parts
        double total, ofLeave;
        int decimals = AmountDecimals();
    };
    // The days are added up here because `pj` has normal days and leave days apart. In the other
    // rows the first figure already includes the leave, which is why ShowPremiums takes it off
    // again for the normal column. The days pass -1 as their decimals instead of those of an
    // amount.
    const Figures rows[] = {
        {u"Gün"_s, u"DEV_NORMAL_GUN", u"DEV_IZIN_GUN", pj.ssk_norm_gun + pj.ssk_izin_gun, pj.ssk_izin_gun, -1},
        {u"İşçi Matrahı"_s, u"DEV_NORMAL_MAT", u"DEV_IZIN_MAT", pj.ssk_isci_mat_hes, pj.ssk_isci_izin_hes},
        {u"İşveren Matrahı"_s, u"DEV_NORMAL_IMA", u"DEV_IZIN_IMA", pj.ssk_isvr_mat_hes, pj.ssk_isvr_izin_hes},
        {u"İşçi Primi"_s, u"DEV_SSK_ISCI_NORM", u"DEV_SSK_ISCI_IZIN", pj.ssk_isci, pj.ssk_isci_izin},
        {u"İşveren Primi"_s, u"DEV_SSK_ISVR_NORM", u"DEV_SSK_ISVR_IZIN", pj.ssk_isvr, pj.ssk_isvr_izin}};
    // The longest caption, with some blanks behind it, sets the width of the first column.
    SgkGrid->SetFixedColWidth(u"İşveren Matrahı    "_s);
    for (int row = 0; const Figures& figures : rows) {
        const double normal = Amount(*Qu_SicilAy, figures.earlierNormal),
                     leave = Amount(*Qu_SicilAy, figures.earlierLeave);
        SgkGrid->SetCells(0, ++row, figures.caption);
        int col = 0;
        // With 10 normal and 2 leave days in earlier parts, and a total of 18 of which 3 are
        // leave, the row reads 10, 2, 15, 3 and 30.
        for (const double value :
             {normal, leave, figures.total - figures.ofLeave, figures.ofLeave, normal + leave + figures.total})
            SgkGrid->SetCells(++col, row, FormatFloatText(value, figures.decimals));
    }
}

#include "moc_gecmis_puantaj_form.cpp"
