/*
 * Prints a certificate for each selected employee: a table of his details, then a sentence with
 * his working dates and the closing text typed on the form. RaporBtn1Click walks the employee
 * cards, finds each one's latest employment and hands both to AddCertificate, which puts the
 * values into template cells. One set of company payrolls lives for the whole run, so employees of
 * the same company share it. The print template is chosen after the last page, because it depends
 * on whether anyone on the pages has left.
 */
#include "module/sgk_forms/calisma_belgesi_form.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "module/common/file_text.h"
#include "module/common/payroll_settings.h"
#include "module/selection/graphic_form.h"
#include "module/selection/print_offsets.h"
#include "module/sgk_forms/company_payroll.h"
#include "module/sgk_forms/form_texts.h"
#include "module/sgk_forms/selected_employees.h"
#include "platform/controls/date_time_picker.h"
#include "platform/controls/memo.h"
#include "platform/controls/standard.h"
#include "platform/runtime/clock.h"

#include "module/sgk_forms/calisma_belgesi_form.form.inc"

namespace {

const ProgramForm<TCalismaBelgesiForm> registration;

// Gives an empty text for a date of zero or less, which is how a missing entry or exit is printed.
// The quotes keep the slashes literal; unquoted they would stand for the system's date separator.
QString FormatDateWithSlashes(TDateTime date) {
    return date > 0 ? FormatDateTime(u"dd'/'mm'/'yyyy"_s, date) : QString();
}

// Returns how many letters of the text fit on a line of that width without splitting a word.
qsizetype LengthThatFitsLine(const QString& text, int width) {
    // A blank exactly at position `width` counts, as the letters before it just fill the line.
    // With "iyi dilekler" and a width of 5 the last blank is at 3, so 3 is returned. If there is
    // no blank that early, lastIndexOf gives -1 and the result is 0: the whole text moves to the
    // next line.
    return text.size() <= width ? text.size() : std::max<qsizetype>(text.lastIndexOf(u' ', width), 0);
}

// Returns the year's tax base in the employee's last month. An exit before the current month is in a closed month,
// whose ledger card has the amount.
double GetCumulativeTaxBase(const CompanyPayroll& payroll, const QString& employee, const Employment& work) {
    if (work.HasEndedBy(payroll.month.FirstDay() - 1)) {
        const CompanyMonth left{YearMonth::Of(work.exit), payroll.month.company};
        return ReadNumber(Sql(u"SELECT KUMGVMAT FROM KARTX WHERE %1", left.Employee(employee).ConditionOfAllParts()));
    }
    // Otherwise the amount is the sum of two fields of the payroll record, not a value from KARTX.
    const puantaj_record Pj = payroll.OpenPart(employee);
    return Pj.gv_mat + Pj.gv_mat_hes;
}

}  // namespace

void TCalismaBelgesiForm::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormCreate(Sender);
    ShowGraphicOutputOnly(*this, true);
    GirCikKisitAt = false;
    dtDuzenlemeTarihi->SetDate(Today());
}

// Fills the table in rows 4 to 22 and the sentence from row 26 on. The field names must match
// those of both templates that RaporBtn1Click can choose.
void TCalismaBelgesiForm::AddCertificate(FormPage page, CompanyPayroll& payroll, const TDataSet& card,
                                         const Employment& work) const {
    const TDataSet& company = payroll.Row();
    const TDateTime birth = DateOf(card, u"DOG_TARIH");
    const auto add = [&](const QString& name, const QString& value, int row) { page.Add(name, value, {row, 5}); };
    add(u"AdSoyad"_s, NameOf(card), 4);
    add(u"BabaAdi"_s, Text(card, u"BABAADI"), 5);
    // Without a birth date the place is still printed, followed by the slash alone.
    add(u"DogumYeriVeYili"_s,
        Text(card, u"DOG_YERI") + u" / "_s + (birth > 0 ? QString::number(DecodeDate(birth).year) : QString()), 6);
    add(u"SigortaSicilNo"_s, Text(card, u"SSK_NO").trimmed(), 7);
    add(u"TCKimlikNo"_s, IdentityNumberOf(card), 8);
    add(u"IsyeriUnvani"_s, Text(company, u"UNVAN"), 12);
    add(u"IsyeriAdresi"_s, AddressOf(company), 13);
    add(u"IsyeriYetkili"_s, txtIsyeriYetkili->Text(), 14);
    add(u"IsyeriSSKSicilNo"_s, WorkplaceNumberAsStored(company), 15);
    add(u"IsyerindeYapilanIs"_s, JoinedColumns(company, {u"YAPILAN_IS", u"SSK_MESLEK"}, u" / "), 17);
    add(u"IscininGorevi"_s, Text(card, u"GOREVI"), 18);
    // The check box puts the card's BUNYE_GIRTAR in this row in place of the entry date of the
    // employment.
    add(u"IseBaslamaTarihi"_s,
        FormatDateWithSlashes(cbBunyeGirisBasilsin->Checked() ? DateOf(card, u"BUNYE_GIRTAR") : work.entry), 19);
    add(u"IstenAyrilisTarihi"_s, FormatDateWithSlashes(work.exit), 20);
    add(u"IstenAyrilisNedeni"_s, work.reason, 21);
    // The amount is formatted to a width of 30, and the trim takes that padding off again.
    add(u"KumulatifVergiMatrahi"_s,
        FormatAmountField(30, AmountDecimals(), true, GetCumulativeTaxBase(payroll, Text(card, u"SICILNO"), work))
            .trimmed(),
        22);

    const bool hasLeft = work.exit > 0;
    // The memo's own line breaks are dropped because the text is divided anew over Cumle1 and
    // Cumle2.
    const QString closing = aciklamaMemo->Text().remove(u'\r').remove(u'\n');
    // If he has left, the exit date and "ile" take up part of the line, so only 26 letters of the
    // closing text fit instead of 47. A text of 40 letters thus stays whole for a present
    // employee, but is split at a blank for one who has left. The rest goes to Cumle2, which is
    // not divided further.
    const qsizetype head = LengthThatFitsLine(closing, hasLeft ? 26 : 47);
    const QString statement =
        hasLeft ? u"tarihleri arasında işyerimizde çalışmıştır. "_s : u"tarihinden beri işyerimizde çalışmaktadır. "_s;
    page.Add(u"AdSoyad2"_s, NameOf(card), {26, 7});
    page.Add(u"IseBaslamaTarihi2"_s, FormatDateWithSlashes(work.entry), {27, 1});
    if (hasLeft) page.Add(u"IstenAyrilisTarihi2"_s, FormatDateWithSlashes(work.exit), {27, 3});
    if (hasLeft) page.Add(u"Ile"_s, u"ile"_s, {27, 2});
    page.Add(u"Cumle1"_s, statement + closing.left(head).trimmed(), {27, hasLeft ? 5 : 3});
    page.Add(u"Cumle2"_s, closing.mid(head).trimmed(), {28, 1});
    page.Add(u"DuzenlenmeTarihi"_s, FormatDateWithSlashes(dtDuzenlemeTarihi->Date()), {29, 7});
    page.Add(u"IsverenAdSoyad"_s, txtIsverenVekili->Text(), {35, 7});
}

void TCalismaBelgesiForm::RaporBtn1Click(TObject* Sender) {
    TZuvuOnSorguFormEk::RaporBtn1Click(Sender);
    IncludeFormerEmployees(*this);
    CompanyPayrolls payrolls;
    GraphicForm form(u"CalismaBelgesi"_s, u"Çalışma Belgesi"_s);
    bool anyHasLeft = false;
    SelectionOf(*this).Open(*stquery, EmployeeCardsOfAllCompaniesSql());
    for (const TXQuery& card : Rows(*stquery)) {
        CompanyPayroll& payroll = payrolls.Of(card);
        const TDateTime monthEnd = payroll.month.LastDay();
        // An empty Employment stands in when none has begun by the end of the month, so the code
        // below needs no separate case for it.
        const Employment work =
            payroll.EmploymentsOf(Text(card, u"SICILNO")).LatestBegunBy(monthEnd).value_or(Employment());
        // Unless the check box is set, an employee whose exit lies after the end of the payroll
        // month gets no page yet.
        if (!cbCalisanAlabilsin->Checked() && !work.HasEndedBy(monthEnd)) continue;
        AddCertificate(form.AddPage(), payroll, card, work);
        anyHasLeft |= work.exit > 0;
    }
    // The template holds for the whole run: a single page with an exit date is enough to choose
    // CalismaBelgesi over CalismaBelgesi2.
    form.Print(*this, Koordinat, {anyHasLeft ? u"CalismaBelgesi"_s : u"CalismaBelgesi2"_s, 46});
}

#include "moc_calisma_belgesi_form.cpp"
