/*
 * Prints the declaration of entry for the selected employees, as a graphic form or, for older
 * databases, as a text form. FormCreate and RaporBtn1Click make the same version check, so the
 * controls shown fit the output produced. For the graphic form each employee gets a page of named
 * values and marks with positions; AddEntryDeclarationParams fills it through AddIdentity,
 * AddPersonalDetails and AddWorkplace. The pages are collected first and printed together at the
 * end.
 */
#include "module/sgk_forms/ise_gir.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "module/common/payroll_settings.h"
#include "module/common/workplace_number.h"
#include "module/payslips/list_reports.h"
#include "module/selection/graphic_form.h"
#include "module/selection/print_offsets.h"
#include "module/sgk_forms/company_payroll.h"
#include "module/sgk_forms/form_texts.h"
#include "module/sgk_forms/is_gir_b.h"
#include "module/sgk_forms/selected_employees.h"
#include "platform/controls/mask_edit.h"
#include "platform/controls/standard.h"
#include "platform/runtime/clock.h"

#include "module/sgk_forms/ise_gir.form.inc"

namespace {

const ProgramForm<TF_IseGir> registration;

void AddIdentity(FormPage page, const TDataSet& card) {
    const auto add = [&](const QString& name, QStringView column, int row) {
        page.Add(name, Text(card, column), {row, 47});
    };
    page.AddBoxes(u"tcKimlikNo"_s, IdentityNumberOf(card), 11, {26, 5}, 5);
    add(u"soyadi"_s, u"SOYADI", 44);
    add(u"ilksoyadi"_s, u"ILKSOYADI", 51);
    add(u"adi"_s, u"ADI", 37);
    add(u"babaadi"_s, u"BABAADI", 58);
    add(u"anaadi"_s, u"ANAADI", 65);
    add(u"dogyer"_s, u"DOG_YERI", 72);
    page.Add(u"dogtarih"_s, DateText(card, u"DOG_TARIH"), {79, 47});
    add(u"nufil"_s, u"NUFUS_IL", 107);
    add(u"nufilce"_s, u"NUFUS_ILCE", 112);
    page.Add(u"nufmah"_s, QuarterOrVillage(card), {117, 47});
    add(u"nufcilt"_s, u"CILT_NO", 122);
    add(u"nufaile"_s, u"KUTUK_NO", 127);
    add(u"nufsayfa"_s, u"SAYFA_NO", 132);
    // One mark of each pair is always set: a gender other than E marks kadin, and a marital status
    // other than B marks evli.
    const bool isMale = Letter(card, u"CINSIYET") == 'E', isSingle = Letter(card, u"MEDENIHAL") == 'B';
    page.Mark(u"erkek"_s, isMale, {88, 59});
    page.Mark(u"kadin"_s, !isMale, {88, 77});
    page.Mark(u"evli"_s, !isSingle, {95, 59});
    page.Mark(u"bekar"_s, isSingle, {95, 77});
    // Turkish citizens get a blank here; only another nationality is printed.
    page.Add(u"ULKE"_s, IsTurkishNational(Text(card, u"UYRUGU")) ? u" "_s : Text(card, u"UYRUGU"), {37, 125});
}

void AddPersonalDetails(FormPage page, const TDataSet& card) {
    const char school = Letter(card, u"TAHSILI", '-');
    page.Mark(u"okuryazar"_s, school == '-', {58, 138});
    page.Mark(u"orta"_s, school == 'I' || school == 'O', {48, 138});
    page.Mark(u"lise"_s, school == 'L', {48, 157});
    page.Mark(u"onlisans"_s, school == 'Y', {54, 138});
    page.Mark(u"lisans"_s, school == 'S', {54, 157});
    page.Mark(u"diger"_s, school == 'D' || school == 'U', {58, 157});
    // The address is cut after 24 characters, even within a word: one of 30 characters puts 24 on
    // the first line and 6 on the second.
    page.Add(u"ADRES1"_s, Text(card, u"ADRES").left(24), {97, 90});
    page.Add(u"ADRES2"_s, Text(card, u"ADRES").mid(24), {107, 90});
    page.Add(u"evtel"_s, Text(card, u"TEL"), {127, 114});
    if (!Text(card, u"EK_SICILNO").isEmpty()) page.Add(u"ceptel"_s, Text(card, u"CEPTEL"), {132, 114});
    page.Add(u"gorevi"_s, Text(card, u"GOREVI"), {122, 114});
    page.Mark(u"Sakat"_s, Count(card, u"SAKATLIK_DRC") >= 1, {154, 152});
    page.Mark(u"Hukumlu"_s, Count(card, u"HUKUMLU") >= 1, {146, 152});
    page.Mark(u"TerorleMucadele"_s, Count(card, u"TEROR") == 1, {162, 152});
}

void AddWorkplace(FormPage page, const TDataSet& company) {
    page.Add(u"IsyerUnvan"_s, Text(company, u"UNVAN"), {244, 11});
    page.Add(u"Iscadde"_s, Text(company, u"CADDE"), {244, 101});
    page.Add(u"Issokak"_s, Text(company, u"SOKAK"), {248, 101});
    page.Add(u"Iskapino"_s, Text(company, u"KAPINO"), {248, 140});
    page.Add(u"Isilce"_s, Text(company, u"ILCE"), {256, 101});
    page.Add(u"isSehir"_s, Text(company, u"IL"), {256, 140});
    page.Add(u"ispk"_s, Text(company, u"POSTAKODU"), {252, 107});
    page.AddBoxes(u"IsSsk"_s, WorkplaceNumber(company).TextForBoxes(), 26, {234, 11}, 4);
    page.AddBoxes(u"IsTicaretSicilNo"_s, Text(company, u"TICARETSICNO"), 11, {234, 122}, 3);
}

void AddEntryDeclarationParams(FormPage page, const TDataSet& card, const TDataSet& company, const QString& issueDate) {
    // Only status E can mark one of these two boxes, and only with document kind 01 or 02;
    // otherwise both stay open.
    if (Text(card, u"SSKDURUM").trimmed() == u"E") {
        const QString kind = Text(card, u"SSKBELGE").trimmed();
        if (kind == u"02") page.Mark(u"DestekPrim"_s, true, {189, 127});
        if (kind == u"01") page.Mark(u"TumSigorta"_s, true, {189, 157});
    }
    page.Add(u"Tar"_s, issueDate, {269, 71});
    page.Add(u"Tarih"_s, issueDate, {220, 65});
    page.Add(u"btar"_s, DateText(card, u"GIRISTAR"), {204, 64});
    // With the blanks trimmed, both an empty number and 0 fail this comparison and count as a
    // first entry.
    const bool entersAgain = Text(card, u"SSK_NO").trimmed() > u"0"_s;
    page.Mark(u"tekrar"_s, entersAgain, {26, 149});
    page.Mark(u"ilk"_s, !entersAgain, {21, 149});
    AddIdentity(page, card);
    AddPersonalDetails(page, card);
    AddWorkplace(page, company);
}

}  // namespace

void TF_IseGir::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk2::FormCreate(Sender);
    Duzenleme_tarihi->SetText(DateToText(Today()));
    for (TControl* control : std::initializer_list<TControl*>{LandScape, HeaderFooter}) control->Hide();
    // Older databases keep the fields for the earlier workplace, because RaporBtn1Click passes
    // their texts to TIsGirB.
    if (!IsVersionAtLeast301()) return;
    ShowGraphicOutputOnly(*this, true);
    OncekiGrup->Hide();  // earlier workplace, which only the text form shows
}

void TF_IseGir::FormShow(TObject* Sender) {
    constexpr int entryDate = 13, entryDateText = 593;
    TZuvuOnSorguFormEk2::FormShow(Sender);
    Baslik->SetText({});
    // Presets the first restriction to entry dates from the first to the last day of the current
    // period, the employees for whom a declaration is normally due.
    const QString month = Sql(u"%1 AND %2", SqlDate(FirstDayOfPeriod(*sirket)), SqlDate(LastDayOfPeriod(*sirket)));
    Rapor_bazinda_kisitlar[0] = {entryDate, IsBetween, month, true, true, entryDateText};
}

void TF_IseGir::RaporBtn1Click(TObject* Sender) {
    TZuvuOnSorguFormEk2::RaporBtn1Click(Sender);
    // The text form runs in a report thread that opens the selection itself, so this branch
    // returns before the cards are opened here.
    if (!IsVersionAtLeast301()) {
        TRaporForm& report = CreateTextFormReport(*this);
        return TRaporThread::Run<TIsGirB>(report, EarlierWorkplace{Eil->Text(), Eunvan->Text(), Eadres->Text()});
    }
    const CompanyPayroll payroll(CurrentCompany());
    GraphicForm form(u"isegiris"_s, u"Sigortali İşe Giriş Bildirgesi"_s);
    SelectionOf(*this).Open(*stquery, EmployeeCardsSql());
    for (const TXQuery& card : Rows(*stquery))
        AddEntryDeclarationParams(form.AddPage(), card, payroll.Row(), Duzenleme_tarihi->Text());
    // Without selected employees one page without values is added, so that there is still a form
    // to print.
    if (form.PageCount() == 0) form.AddPage();
    form.Print(*this, Koordinat, {u"IseGirisExcel"_s, 288});
}

#include "moc_ise_gir.cpp"
