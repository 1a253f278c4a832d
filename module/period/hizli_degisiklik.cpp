/*
 * Adapts the form for quick changes to the employee cards. FormCreate names the columns of SICIL,
 * first those that restrict which employees are changed and then those that receive a value.
 * ObjectionTo looks up group codes in their own tables and leaves other columns to the base form.
 * Change passes the change on to ChangeEmployeeCards.
 */
#include "module/period/hizli_degisiklik.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/data/sql.h"
#include "framework/forms/program_forms.h"
#include "module/common/payroll_session.h"
#include "platform/controls/standard.h"

#include "module/period/hizli_degisiklik.form.inc"

namespace {

const ProgramForm<THizliDegisiklik> registration;

}  // namespace

void THizliDegisiklik::FormCreate(TObject* Sender) {
    // The same text number can stand beside different column names in the two lists below: 598
    // belongs to tasarrufno as a restriction and to tas_hesno as a change. A name therefore can't
    // simply be copied from one list to the other.
    TPHizliDegForm::FormCreate(Sender);
    // Only the remissions in this list can be changed for many employees at once. Law 5921, and remissions with a start
    // and a length, are ticked on the card.
    // clang-format off
    NameColumns(u"SICIL"_s,
        {{u"tasarrufno", 598}, {u"gocmenmi", 599}, {u"sakatlikderece", 600}, {u"indirimdilek", 601},
         {u"emeklino", 602}, {u"dogumtarihi", 603}, {u"tasarrufatabi", 604}, {u"sskkanun", 0, u"SGK Kanun No"},
         {u"sskbelge", 0, u"SGK Belge Tipi"}, {u"gecindoran", 0, u"Gider İnd Oran"}, {u"MESLEGI", 14274},
         {u"BUNYE_GIRTAR", 10243}},
        {{u"adi", 581}, {u"soyadi", 582}, {u"grup", 584}, {u"kod1", 585}, {u"kod2", 586}, {u"kod3", 587},
         {u"kod4", 588}, {u"kod5", 589}, {u"detay_kod", 590}, {u"carimuhkod", 270}, {u"ssk_durum", 596},
         {u"ssk_no", 595}, {u"tas_hesno", 598}, {u"emek_no", 602}, {u"cinsiyet", 306}, {u"medenihal", 311},
         {u"cocuk_adedi", 298}, {u"okul_oncesi_cocuk", 299}, {u"ilkokul_cocuk", 300}, {u"orta_cocuk", 301},
         {u"lise_cocuk", 302}, {u"yuksek_cocuk", 303}, {u"tahsili", 297}, {u"Gorev_kodu", 268}, {u"gorevi", 274},
         {u"sakatlik_drc", 600}, {u"gocmen", 295}, {u"seri_no", 319}, {u"dog_tarih", 603}, {u"dog_yeri", 318},
         {u"uyrugu", 316}, {u"babaadi", 310}, {u"anaadi", 309}, {u"esadi", 315}, {u"nufus_il", 703},
         {u"nufus_ilce", 704}, {u"nufus_mah", 705}, {u"nufus_koy", 706}, {u"cilt_no", 320}, {u"sayfa_no", 322},
         {u"kutuk_no", 321}, {u"nufus_dairesi", 324}, {u"kayit_no", 325}, {u"verilistar", 326}, {u"adres", 327},
         {u"tel", 328}, {u"kangrubu", 279}, {u"sicsskkanun", 0, u"SGK Kanun No"},
         {u"sicsskbelge", 0, u"SGK Belge Tipi"}, {u"gecindoran", 0, u"Asgari Geçim İndirim Oranı"},
         {u"K5763_M20_TERKIN", 771}, {u"K5763_M24_TERKIN", 772}, {u"YEDEK1_TERKIN", 774}, {u"GV_TERKIN", 1800},
         {u"ISVR_TERKIN", 1801}, {u"YEDEK2_TERKIN", 755}, {u"MESLEGI", 14274}, {u"K6486_TERKIN", 14324},
         {u"K6322_TERKIN_ISVEREN", 14363}, {u"K6322_TERKIN_ISCI", 14364}, {u"K6322_GV_TERKIN", 14366},
         {u"ARGE_DAMGAMUAF_ORAN", 14334}, {u"K6645_TERKIN", 781}, {u"KHK687_SGK_TERKIN", 787},
         {u"KHK687_GV_TERKIN", 788}, {u"KHK687_DV_TERKIN", 789}});
    // clang-format on
}

void THizliDegisiklik::FormActivate(TObject*) { PayrollSession().SetZelvar_Program(133); }

QString THizliDegisiklik::ObjectionTo(const QString& column, const QString& value) {
    // Empty values go to the base form, since they name no code to look up. For a filled GRUP or
    // KOD column the base form isn't asked, and the lookup below decides alone. Both tests are
    // case-sensitive, so the column has to arrive in upper case, although FormCreate lists these
    // names in lower case.
    if (value.isEmpty() || (column != u"GRUP" && !column.startsWith(u"KOD")))
        return TPHizliDegForm::ObjectionTo(column, value);
    // The table's name is made from the column: GRUP is looked up in PERGRUP and KOD3 in PERKOD3.
    // Raw inserts the column as plain SQL text because it forms part of a name, while the entered
    // value is passed as a value. A new column that begins with KOD therefore needs a PER table
    // with a grup_kod column.
    const bool exists = Check_Query->RecSQL(
        TXQuery::SQLWithNoLock(Sql(u"SELECT grup_kod from PER%1 where grup_kod = %2", Raw(column), value)));
    return exists ? QString() : u"Böyle bir kod tanımlı değil."_s;
}

void THizliDegisiklik::Change(BatchRun& run, QuickChange change) { ChangeEmployeeCards(run, change); }

#include "moc_hizli_degisiklik.cpp"
