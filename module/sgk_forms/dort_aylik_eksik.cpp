/*
 * Reports employees with missing days for a range of months within one year. The button checks the
 * range, sets the restrictions and then takes one of two ways: below the version that
 * IsVersionAtLeast301 tests, TdortaylikEksikThread writes a text form; otherwise a graphic form is
 * filled here. In the graphic way each list of a company and month is cut into pages of 20 lines,
 * each with the workplace, the lines and their totals. Leaving the first month's field updates the
 * exit date restriction, and the button repeats that step.
 */
#include "module/sgk_forms/dort_aylik_eksik.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "module/common/file_text.h"
#include "module/common/payroll_settings.h"
#include "module/common/workplace_number.h"
#include "module/payslips/list_reports.h"
#include "module/payslips/text_report_thread.h"
#include "module/selection/graphic_form.h"
#include "module/sgk_forms/company_payroll.h"
#include "module/sgk_forms/dort_aylik_eksik_thread.h"
#include "module/sgk_forms/form_texts.h"
#include "module/sgk_forms/selected_employees.h"
#include "module/shell/refusal.h"
#include "platform/controls/standard.h"
#include "platform/runtime/clock.h"

#include "module/sgk_forms/dort_aylik_eksik.form.inc"

namespace {

const ProgramForm<TDortAylikEksik> registration;

constexpr int LinesOfPage = 20, AmountWidth = 15;

// Ay__1Exit uses these checks to ignore unfinished input, RaporBtn1Click to refuse it with a
// message.
bool IsMonth(int month) { return month >= 1 && month <= 12; }
bool IsYear(int year) { return year >= 1900 && year <= 2078; }

// Fills the workplace part of a page. With `withCaptions` the address values carry their own
// captions, which is what the spreadsheet output asks for.
void AddWorkplace(FormPage page, const TDataSet& company, bool withCaptions) {
    constexpr int titleWidth = 35, taxNumberWidth = 11;
    page.Add(u"isyerisube"_s, Text(company, u"SSK_SUBE_ADI"));
    page.Add(u"Adres1"_s, Text(company, u"CADDE"), {36, 3});
    page.Add(u"Adres2"_s, JoinedColumns(company, {u"SOKAK", u"KAPINO"}), {37, 3});
    page.Add(u"Adres3"_s, JoinedColumns(company, {u"ILCE", u"IL"}), {38, 3});
    page.Add(u"Adres4"_s, Text(company, u"POSTAKODU"), {39, 3});
    const QString title = Text(company, u"UNVAN");
    // A title of up to 35 letters stands in row 32. A longer one starts a row higher: of 50
    // letters, 35 go to row 31 and 15 to row 32.
    page.Add(u"unvan"_s, title.left(titleWidth), {title.size() > titleWidth ? 31 : 32, 3});
    if (title.size() > titleWidth) page.Add(u"unvan2"_s, title.mid(titleWidth), {32, 3});
    // The number is padded on the left to 11 places, so a shorter one leaves the first boxes empty
    // and ends in the last.
    page.AddBoxes(u"isverenNo"_s, Text(company, u"V_HESAPNO").rightJustified(taxNumberWidth), taxNumberWidth, {27, 5},
                  3);
    page.AddBoxes(u"issskno"_s, WorkplaceNumber(company).TextForBoxes(), 26, {27, 44}, 3);
    // `name` is both the template field and the company column, so neither can be renamed alone.
    const auto add = [&](const QString& name, const QString& caption, TemplateCell cell) {
        page.Add(name, (withCaptions ? caption : QString()) + Text(company, name), cell);
    };
    add(u"cadde"_s, u"Cadde: "_s, {37, 107});
    add(u"sokak"_s, u"Sokak: "_s, {38, 40});
    add(u"kapino"_s, u"Dış Kapı No: "_s, {38, 78});
    add(u"ilce"_s, u"İlçe: "_s, {39, 94});
    add(u"il"_s, u"İl: "_s, {39, 107});
    add(u"postakodu"_s, u"Posta Kodu: "_s, {38, 107});
}

// Takes at most LinesOfPage lines. They fill rows 48 to 67, and the totals stand in row 68, which
// a 21st line would share. The totals cover only this page.
void AddLines(FormPage page, std::span<const MissingDayLine> lines) {
    double earnings = 0;
    int days = 0, number = 0;
    for (const MissingDayLine& line : lines) {
        ++number;
        const auto add = [&](const QString& name, const QString& value, int column) {
            // Field names carry the line number: the first line fills ssicno1, Adsoy1 and so on in
            // row 48.
            page.Add(name + QString::number(number), value, {47 + number, column});
        };
        add(u"ssicno"_s, line.identityNumber, 9);
        add(u"Adsoy"_s, line.name, 28);
        add(u"gpek"_s, PaddedAmount(AmountWidth, line.dailyEarnings), 61);
        add(u"gsay"_s, PadRightBlanks(QString::number(line.days), 9), 78);
        add(u"EksikN"_s, line.code, 90);
        add(u"eksikgun"_s, line.reason, 105);
        // Amounts are rounded before they are added, so the total is a sum of rounded amounts and
        // not a rounded sum.
        earnings += RoundAmount(line.dailyEarnings);
        days += line.days;
    }
    page.Add(u"TopPek"_s, PaddedAmount(AmountWidth, earnings), {68, 61});
    page.Add(u"TopGunSay"_s, FormatAmountField(AmountWidth, 0, false, days), {68, 78});
}

void AddPages(GraphicForm& form, const MissingDayList& list, const TDataSet& company, bool forSpreadsheet) {
    // Rounds up: 41 lines give (41 + 19) / 20 = 3 pages. An empty list still gets one page, with
    // its heading and zero totals.
    const size_t pages = std::max<size_t>((list.lines.size() + LinesOfPage - 1) / LinesOfPage, 1);
    for (size_t i = 0; i < pages; ++i) {
        const FormPage page = form.AddPage();
        AddWorkplace(page, company, forSpreadsheet);
        page.Add(u"yil"_s, QString::number(list.month.year), {5, 110});
        page.Add(u"ay"_s, QString::number(list.month.month), {10, 110});
        // The page number is added twice, here in boxes and below as one value in a cell. The date
        // is handled in the same two ways.
        page.AddBoxes(u"sno"_s, QString::number(i + 1), 3);
        page.Add(u"SayfaNoExcel"_s, QString::number(i + 1), {12, 110});
        page.Add(u"TopSayfa"_s, QString::number(pages));
        page.AddDateParts(u"Tar"_s, Today());
        page.Add(u"TarihExcel"_s, DateToText(Today()), {72, 95});
        // The start never passes the end of the list: with 41 lines the third page starts at 40
        // and has one line left. For an empty list it is 0.
        const std::span<const MissingDayLine> rest = std::span(list.lines).subspan(i * LinesOfPage);
        AddLines(page, rest.first(std::min<size_t>(rest.size(), LinesOfPage)));
    }
}

}  // namespace

void TDortAylikEksik::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormCreate(Sender);
    for (TControl* control : std::initializer_list<TControl*>{sirkum, LandScape, HeaderFooter}) control->Hide();
    if (IsVersionAtLeast301()) ShowGraphicOutputOnly(*this, true);
    const CompanyMonth month = CompanyMonth::Current();
    for (TZelEdit* edit : {Ay__1, Ay__2}) edit->SetText(QString::number(month.month));
    yil->SetText(QString::number(month.year));
    // Called directly so that the restriction is there even if the user never enters the month
    // field.
    Ay__1Exit(nullptr);
}

// Keeps out employees who left before the first month of the range. If the year or month is not
// valid, the former restriction stays as it is.
void TDortAylikEksik::Ay__1Exit(TObject*) {
    constexpr int exitDateText = 594;
    const YearMonth first{yil->AsInteger(), Ay__1->AsInteger()};
    if (!IsYear(first.year) || !IsMonth(first.month)) return;
    Rapor_bazinda_kisitlar[0] = {quint8(CikisTarIndex), IsAtLeast, Sql(u"%1", SqlDate(first.FirstDay())), true, true,
                                 exitDateText};
}

void TDortAylikEksik::genel_kisitExit(TObject*) { KolayKisitlar(); }

// The checks come first because the restrictions and both reports below count on a valid range.
void TDortAylikEksik::RaporBtn1Click(TObject* Sender) {
    const MonthRange range{yil->AsInteger(), Ay__1->AsInteger(), Ay__2->AsInteger()};
    if (!IsYear(range.year)) Refuse(*yil, u"Geçerli bir yıl giriniz."_s);
    if (!IsMonth(range.first)) Refuse(*Ay__1, u"Ay 1 ile 12 arasında olmalıdır."_s);
    // Both months share one year, so a range from November to February is refused and has to be
    // run as two.
    if (!IsMonth(range.last) || range.last < range.first) Refuse(*Ay__2, u"Son ay, ilk ay ile 12 arasında olmalı."_s);
    // Brings the restriction in line with the fields as they are now, before the base class
    // handles the click.
    Ay__1Exit(nullptr);
    if (OnSorguPCont->ActivePage() == genel_kisit) KolayKisitlar();
    TZuvuOnSorguFormEk::RaporBtn1Click(Sender);
    FarkYilAyKisitAyar(range.year, range.first);
    IncludeFormerEmployees(*this);
    if (!IsVersionAtLeast301()) {
        TRaporForm& report = CreateTextFormReport(*this);
        return TRaporThread::Run<TdortaylikEksikThread>(report, range);
    }
    CompanyPayrolls payrolls;
    GraphicForm form(u"EksikGun"_s, u"Aylık Eksik Gün Bildirimi"_s);
    // The lists and the page headings use the same payrolls. Every list starts its own page
    // numbering, and captions are added only when an Excel file is chosen.
    for (const MissingDayList& list :
         ListMissingDays(payrolls, SelectionOf(*this), range, DocumentTypeLetter(CBMaden->ItemIndex())))
        AddPages(form, list, payrolls.Of(list.month.company).Row(), !ChosenFile(*ExcelDosya).isEmpty());
    form.Print(*this, nullptr, {u"EksikGunBildirimExcel"_s, 83});
}

#include "moc_dort_aylik_eksik.cpp"
