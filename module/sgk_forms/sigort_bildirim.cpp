/*
 * Prints one page for each selected employee, with his identity, address and workplace.
 * RaporBtn1Click() first lets the base class handle the click, then reads the current company,
 * opens the cards of the user's selection and has two functions fill a page from each card. These
 * share no state but the page that they are given. A value goes to the page as a field name
 * together with a template cell.
 */
#include "module/sgk_forms/sigort_bildirim.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "module/common/payroll_settings.h"
#include "module/common/workplace_number.h"
#include "module/selection/graphic_form.h"
#include "module/selection/print_offsets.h"
#include "module/sgk_forms/company_payroll.h"
#include "module/sgk_forms/form_texts.h"
#include "module/sgk_forms/selected_employees.h"
#include "platform/controls/standard.h"

#include "module/sgk_forms/sigort_bildirim.form.inc"

namespace {

const ProgramForm<TfrmSigortBildirim> registration;

// Prints a text on two lines without splitting a word.
void AddLines(FormPage page, const QString& name, const QString& text, int width, TemplateCell first,
              TemplateCell second) {
    // Breaks after the last space at or before index `width`. With width 15, "DENEME GIDA VE
    // İHTİYAÇ" breaks after the space at index 14, so the first line gets "DENEME GIDA VE " and
    // the second begins with "İHTİYAÇ". Without such a space lastIndexOf() gives -1, so `head` is
    // 0 and the whole text goes to the second line.
    const qsizetype head = text.size() <= width ? text.size() : text.lastIndexOf(u' ', width) + 1;
    page.Add(name + u'1', text.left(head), first);
    page.Add(name + u'2', text.mid(head), second);
}

void WritePersonParams(FormPage page, const TDataSet& card) {
    const auto add = [&](const QString& name, QStringView column, TemplateCell cell) {
        page.Add(name, Text(card, column), cell);
    };
    page.AddBoxes(u"Tc"_s, IdentityNumberOf(card), 11, {14, 2}, 2);
    add(u"adi"_s, u"ADI", {20, 16});
    add(u"soyadi"_s, u"SOYADI", {23, 16});
    add(u"ilksoyadi"_s, u"ILKSOYADI", {26, 16});
    add(u"babaadi"_s, u"BABAADI", {29, 16});
    add(u"anaadi"_s, u"ANAADI", {32, 16});
    add(u"dogumyeri"_s, u"DOG_YERI", {35, 16});
    page.Add(u"DogTar"_s, DateText(card, u"DOG_TARIH"), {38, 16});
    // Any other letter leaves both boxes unmarked.
    if (Letter(card, u"CINSIYET") == 'E') page.Mark(u"erkek"_s, true, {42, 19});
    if (Letter(card, u"CINSIYET") == 'K') page.Mark(u"Kadin"_s, true, {42, 24});
    if (Text(card, u"UYRUGU") != u"T.C.") add(u"ulke"_s, u"UYRUGU", {40, 40});
    add(u"nufil"_s, u"NUFUS_IL", {22, 40});
    add(u"nufilce"_s, u"NUFUS_ILCE", {25, 40});
    page.Add(u"nufmah"_s, QuarterOrVillage(card), {28, 40});
    add(u"nufcilt"_s, u"CILT_NO", {31, 40});
    add(u"nufaile"_s, u"KUTUK_NO", {34, 40});
    add(u"nufsira"_s, u"SAYFA_NO", {37, 40});
    AddLines(page, u"Adres"_s, Text(card, u"ADRES"), 50, {52, 4}, {54, 4});
    add(u"evtel"_s, u"TEL", {57, 8});
    add(u"ceptel"_s, u"CEPTEL", {57, 20});
}

void WriteWorkplaceParams(FormPage page, const TDataSet& company) {
    page.Add(u"IsAdres"_s, StreetOf(company), {62, 2});
    AddLines(page, u"unvan"_s, Text(company, u"UNVAN"), 15, {62, 15}, {64, 2});
    page.Add(u"IsPk"_s, Text(company, u"POSTAKODU"), {74, 7});
    page.Add(u"ilce"_s, Text(company, u"ILCE"), {74, 12});
    page.Add(u"Sehir"_s, Text(company, u"IL"), {74, 18});
    page.AddBoxes(u"sskno"_s, WorkplaceNumber(company).TextForBoxes(), 26, {73, 23}, 1);
}

}  // namespace

void TfrmSigortBildirim::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk2::FormCreate(Sender);
    ShowGraphicOutputOnly(*this, true);
}

void TfrmSigortBildirim::RaporBtn1Click(TObject* Sender) {
    TZuvuOnSorguFormEk2::RaporBtn1Click(Sender);
    const CompanyPayroll payroll(CurrentCompany());
    GraphicForm form(u"SigBildirim"_s, u"Sigortalı Bildirim Belgesi"_s);
    SelectionOf(*this).Open(*stquery, EmployeeCardsSql());
    for (const TXQuery& card : Rows(*stquery)) {
        const FormPage page = form.AddPage();
        WritePersonParams(page, card);
        // EmployeeCardsSql() is limited to the current company, so the same company row fits each
        // card.
        WriteWorkplaceParams(page, payroll.Row());
    }
    // An empty selection still prints one page, without values.
    if (form.PageCount() == 0) form.AddPage();
    form.Print(*this, Koordinat, {u"SigortaliBildirimBelgesi"_s, 108});
}

#include "moc_sigort_bildirim.cpp"
