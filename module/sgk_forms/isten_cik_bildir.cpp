/*
 * Prints a declaration page for each selected employee whose employment ended in the payroll
 * month. The report button validates the issue date, opens the employee cards and asks
 * ExitDeclarations for an exit on each one; only cards with an exit get a page. A page combines
 * the identity, the exit, the workplace and up to two lines of earnings, for the current month and
 * the month before. Values are added by name for the graphic design, many of them also with a row
 * and column for a template.
 */
#include "module/sgk_forms/isten_cik_bildir.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "module/common/payroll_settings.h"
#include "module/common/workplace_number.h"
#include "module/engine/incentives/k5510m80.h"
#include "module/payslips/list_reports.h"
#include "module/selection/graphic_form.h"
#include "module/selection/print_offsets.h"
#include "module/sgk_forms/company_payroll.h"
#include "module/sgk_forms/form_texts.h"
#include "module/sgk_forms/selected_employees.h"
#include "module/sgk_online/employment/premium_months.h"
#include "module/shell/refusal.h"
#include "platform/controls/mask_edit.h"
#include "platform/controls/standard.h"
#include "platform/runtime/clock.h"
#include "platform/runtime/rounding.h"

#include "module/sgk_forms/isten_cik_bildir.form.inc"

namespace {

const ProgramForm<TIstenCikBildir> registration;

// Fills the personal part of the page. The pair in braces is the row and column in the template; a
// value without one, such as the "tc" mark, is only added by name.
void AddIdentity(FormPage page, const TDataSet& card) {
    const auto add = [&](const QString& name, QStringView column, TemplateCell cell) {
        page.Add(name, Text(card, column), cell);
    };
    page.AddBoxes(u"tcKimlikNo"_s, IdentityNumberOf(card), 11, {26, 55}, 5);
    add(u"soyadi"_s, u"SOYADI", {45, 47});
    add(u"ilksoyadi"_s, u"ILKSOYADI", {52, 47});
    add(u"adi"_s, u"ADI", {38, 47});
    add(u"babaadi"_s, u"BABAADI", {59, 47});
    add(u"anaadi"_s, u"ANAADI", {66, 47});
    add(u"dogyer"_s, u"DOG_YERI", {73, 47});
    page.Add(u"dogtarih"_s, DateText(card, u"DOG_TARIH"), {80, 47});
    add(u"nufil"_s, u"NUFUS_IL", {43, 121});
    add(u"nufilce"_s, u"NUFUS_ILCE", {48, 121});
    page.Add(u"nufmah"_s, QuarterOrVillage(card), {53, 121});
    add(u"nufcilt"_s, u"CILT_NO", {58, 121});
    add(u"nufaile"_s, u"KUTUK_NO", {63, 121});
    add(u"nufsayfa"_s, u"SAYFA_NO", {68, 121});
    // Only one letter of each pair is tested: whatever isn't 'E' marks "kadin", and whatever isn't
    // 'B' marks "evli".
    const bool isMale = Letter(card, u"CINSIYET") == 'E', isSingle = Letter(card, u"MEDENIHAL") == 'B';
    page.Mark(u"erkek"_s, isMale, {89, 59});
    page.Mark(u"kadin"_s, !isMale, {89, 77});
    page.Mark(u"evli"_s, !isSingle, {96, 59});
    page.Mark(u"bekar"_s, isSingle, {96, 77});
    const bool isTurkish = IsTurkishNational(Text(card, u"UYRUGU"));
    page.Mark(u"tc"_s, isTurkish);
    page.Add(u"ULKE"_s, isTurkish ? u" "_s : Text(card, u"UYRUGU"), {101, 47});
    // The address is cut after 24 characters to fit two lines, without regard to words. One of 30
    // characters puts 24 on the first line and 6 on the second; a shorter one leaves the second
    // empty.
    page.Add(u"ADRES1"_s, Text(card, u"ADRES").left(24), {81, 90});
    page.Add(u"ADRES2"_s, Text(card, u"ADRES").mid(24), {89, 90});
    add(u"evtel"_s, u"TEL", {97, 100});
    if (!Text(card, u"EK_SICILNO").isEmpty()) add(u"ceptel"_s, u"CEPTEL", {97, 134});
    add(u"eposta"_s, u"EMAIL", {103, 99});
    // The occupation fields depend on the version, so a field that belongs on every form must be
    // added above this return.
    if (!IsVersionAtLeast5012()) return;
    add(u"meslekkodu"_s, u"MESLEGI", {130, 112});
    if (const QString name = Text(card, u"MESLEKADI"); !name.isEmpty())
        page.Add(u"meslekadi"_s, name.left(30), {130, 67});
}

void AddWorkplace(FormPage page, const TDataSet& company) {
    const QString file = Text(company, u"BOLGE_SSK").left(14);
    page.AddBoxes(u"IsKolu"_s, Text(company, u"ISKODU"), 2, {179, 41}, 6);
    // The number of boxes follows the length of the text, at most 14, unlike the fixed 2, 26 and
    // 11 boxes of the other numbers.
    page.AddBoxes(u"IsSskDosyaNo"_s, file, int(file.size()), {180, 105}, 4);
    page.AddBoxes(u"IsSsk"_s, WorkplaceNumber(company).TextForBoxes(), 26, {189, 56}, 4);
    page.AddBoxes(u"IsVergiNo"_s, Text(company, u"V_HESAPNO"), 11, {193, 118}, 4);
    page.Add(u"IsyerUnvan"_s, Text(company, u"UNVAN"), {213, 11});
    page.Add(u"Iscadde"_s, Text(company, u"CADDE"), {213, 137});
    page.Add(u"Issokak"_s, Text(company, u"SOKAK"), {217, 102});
    page.Add(u"Iskapino"_s, Text(company, u"KAPINO"), {217, 152});
    page.Add(u"ispk"_s, Text(company, u"POSTAKODU"), {221, 146});
    page.Add(u"Isilce"_s, Text(company, u"ILCE"), {225, 99});
    page.Add(u"isSehir"_s, Text(company, u"IL"), {225, 135});
}

// Keeps what is the same for all pages of a run: the current company's payroll, the choice of
// design and the order of the two earnings lines. One object serves all cards.
class ExitDeclarations {
public:
    // Since July 2010 the form has a different design, which shows wage and bonus separately.
    QString DesignSuffix() const { return isAfterJune2010_ ? u"_072010"_s : QString(); }

    // Returns nothing if no employment ended in the payroll month. Callers use this to decide
    // whether the employee gets a page at all.
    std::optional<Employment> ExitOf(const TDataSet& card) {
        return payroll_.EmploymentsOf(Text(card, u"SICILNO")).LastExitIn(payroll_.month);
    }

    void AddExitDeclarationParams(FormPage page, const TDataSet& card, TDateTime issueDate) {
        // The exit is used unchecked, so this may only be called for a card for which ExitOf
        // returns an employment.
        const Employment work = *ExitOf(card);
        page.AddDateParts(u"Tarih"_s, issueDate);
        page.Add(u"TarihExcel"_s, DateText(issueDate), {230, 91});
        AddIdentity(page, card);
        page.AddDateParts(u"cikistar"_s, work.exit);
        page.Add(u"cikistarihiExcel"_s, DateText(work.exit), {141, 59});
        page.Add(u"ayrilisKodu"_s, work.reasonCode, {141, 134});
        AddWorkplace(page, payroll_.Row());

        const QString employee = Text(card, u"SICILNO");
        const std::optional<PremiumMonth> current = CalculatePremiumMonth(payroll_, employee, WageRule::OfService);
        // Without earnings for the current month, the page keeps its identity, exit and workplace,
        // but the month before isn't printed either.
        if (!current) return;
        AddLine(page, card, payroll_.month, *current, isNewestFirst_ ? 1 : 2);
        const EmployeeMonth before = payroll_.month.Shifted(-1).Employee(employee);
        // The month before is read from its closed result instead of being calculated again. If
        // there is none, its line stays blank.
        if (const auto earned = ReadClosedPremiumMonth(before))
            AddLine(page, card, before, *earned, isNewestFirst_ ? 2 : 1);
    }

private:
    void AddLine(FormPage page, const TDataSet& card, YearMonth month, const PremiumMonth& earned, int line) {
        constexpr int width = 13;
        const QString employee = Text(card, u"SICILNO");
        const auto add = [&](const QString& name, const QString& value, int column, int columnBeforeJuly2010) {
            page.Add(name + QString::number(line), value,
                     {line == 2 ? 155 : 159, isAfterJune2010_ ? column : columnBeforeJuly2010});
        };
        add(u"CalismaYil"_s, QString::number(month.year), 10, 10);
        add(u"CalismaAy"_s, QString::number(month.month), 26, 26);
        add(u"BelgeTur"_s, DocumentKindOf(CompanyMonth{month, payroll_.month.company}.Employee(employee)), 33, 33);
        add(u"CalismaGun"_s, QString::number(RoundHalfEven(earned.days)), 50, 50);
        if (isAfterJune2010_) {
            add(u"UcretTutar"_s, PaddedAmount(width, earned.wage), 68, 0);
            // The bonus is what the total holds beyond the wage: a total of 3500 with a wage of
            // 3000 gives 500. Rounding before the comparison keeps a tiny remainder of the
            // subtraction from printing as a bonus.
            if (const double bonus = RoundAmount(earned.total - earned.wage); bonus > 0)
                add(u"IkramiyeTutar"_s, PaddedAmount(width, bonus), 87, 0);
        } else {
            add(u"KazancTutar"_s, PaddedAmount(width, earned.total), 0, 68);
        }
        // Entry and exit are looked up for the month of this line, so a hire in the previous month
        // shows on that month's line only. This is also why the month number can be printed for
        // both.
        const Employments& works = payroll_.EmploymentsOf(employee);
        if (const auto work = works.LastEntryIn(month)) {
            add(u"IseGirisGun"_s, QString::number(DecodeDate(work->entry).day), 106, 98);
            add(u"IseGirisAy"_s, QString::number(month.month), 115, 110);
        }
        if (const auto work = works.LastExitIn(month)) {
            add(u"IstenCikisGun"_s, QString::number(DecodeDate(work->exit).day), 125, 122);
            add(u"IstenCikisAy"_s, QString::number(month.month), 135, 134);
        }
        // Leaves the missing-day fields blank when there are no missing days. Fields that every
        // line needs must be added before this.
        if (earned.missing.days <= 0) return;
        if (isAfterJune2010_) add(u"EksikGunSay"_s, FloatToText(earned.missing.days), 146, 0);
        add(u"EksikGunNeden"_s, earned.missing.reason, 154, 146);
    }

    // Must stay above isAfterJune2010_, whose initializer reads its month; members are initialized
    // in the order of their declaration.
    CompanyPayroll payroll_{CurrentCompany()};
    const bool isAfterJune2010_ = TK5510M80::DoGetIsK5510M80After062010(payroll_.month.year, payroll_.month.month);
    const bool isNewestFirst_ = MirvalenFlag("ISTENCIKISBUYUKTENKUCUGE");
};

}  // namespace

void TIstenCikBildir::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk2::FormCreate(Sender);
    ShowGraphicOutputOnly(*this, true);
    Duzenleme_tarihi->SetText(DateToText(Today()));
}

void TIstenCikBildir::RaporBtn1Click(TObject* Sender) {
    constexpr int rowsPerPage = 235;
    const std::optional<TDateTime> issueDate = ParseDate(Duzenleme_tarihi->Text());
    // The date is dereferenced further down, so this relies on Refuse not returning. Checking
    // first also avoids running the base handler and the query for an invalid date.
    if (!issueDate) Refuse(*Duzenleme_tarihi, u"Geçerli bir düzenleme tarihi giriniz."_s);
    TZuvuOnSorguFormEk2::RaporBtn1Click(Sender);
    ExitDeclarations declarations;
    GraphicForm form(u"IstenAyrilisBildirgesi"_s + declarations.DesignSuffix(),
                     u"Sigortali İşten Ayrılış Bildirgesi"_s);
    SelectionOf(*this).Open(*stquery, EmployeeCardsSql());
    for (const TXQuery& card : Rows(*stquery))
        if (declarations.ExitOf(card)) declarations.AddExitDeclarationParams(form.AddPage(), card, *issueDate);
    // If nobody left in the month, an empty form is printed.
    if (form.PageCount() == 0) form.AddPage();
    // The template takes the same suffix as the graphic design, so that both belong to the same
    // period. The template rows used above end at 230, within the 235 of a page.
    form.Print(*this, Koordinat, {u"IstenAyrilma"_s + declarations.DesignSuffix(), rowsPerPage});
}

#include "moc_isten_cik_bildir.cpp"
