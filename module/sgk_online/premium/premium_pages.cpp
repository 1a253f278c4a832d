/*
 * Lays out one printed premium document. Add turns an employee into lines, opens a page with its
 * own header when the last one is full, and sums persons, days and base. Finish must follow the
 * last Add and precede Print: it closes the last page's totals, reads the premium rates, and
 * writes premiums and counts on the first page. The totals move from page_ to earlierPages_
 * whenever a page is closed, so at the end earlierPages_ holds the whole document.
 */
#include "module/sgk_online/premium/premium_pages.h"

#include "module/common/file_text.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/engine/incentives/k5510m80.h"
#include "module/sgk_online/declarations.h"
#include "module/sgk_online/premium/aylik_prim_b_kolonlari.h"
#include "module/sgk_online/premium/premium_employees.h"
#include "platform/runtime/number_text.h"
#include "platform/runtime/rounding.h"

namespace {

constexpr int LinesOfFirstPage = 7, LinesOfOtherPages = 25;
const QString SecondPage = u"PAGE2"_s;

// Takes the column first, although TemplateCell has the row first. The named initializers keep the
// two from being swapped.
TemplateCell CellAt(int column, int row) { return {.row = row, .column = column}; }

// Formats a number for a field of this width. A longer number is never cut; it makes the field wider.
QString FormatFigure(int width, int decimals, double value) {
    return FormatAmountField(std::max(width, int(FloatToFixedText(value, decimals, false).size())), decimals, false,
                             value);
}
QString CountField(int width, double count) { return FormatFigure(width, 0, count); }
QString AmountField(double amount, int width = 15) { return FormatFigure(width, AmountDecimals(), amount); }

}  // namespace

// Both references must outlive this object. PremiumRun owns what they refer to, so the pages must
// not outlive the run. form_ chooses its template by separatesBonus_, which must therefore stay
// declared before form_ in the class.
PremiumPages::PremiumPages(const PremiumOptions& options, const DeclaredCompany& company)
    : options_(options),
      company_(company),
      code_(company.Month.company),
      separatesBonus_(TK5510M80::DoGetIsK5510M80After062010(options.month.year, options.month.month)),
      form_(separatesBonus_ ? u"aylikbilK5510M80_072010"_s : u"aylikbilK5510M80"_s, u"Aylık Prim ve Hizmet Belgesi"_s) {
}

void PremiumPages::Add(const DeclaredCompany& company, const TDataSet& employee) {
    // An employee can have several lines or none. Without a line he opens no page. The same
    // buffers_ serve the whole document, and the branch totals are read from them at the end.
    for (const InsuredLine& line : InsuredMonth(options_, company, employee).PrintedLines(buffers_)) {
        NextPrintLine();
        PlacePrintRow(employee, line);
        // Set within the loop, so an employee without lines leaves the data of the one before him
        // in place.
        insurance_ = {QString(QChar::fromLatin1(Letter(employee, u"SSKDURUM", 'N'))), Text(employee, u"BELGE"),
                      IsYes(employee, u"TERORLEMUCADELE")};
    }
}

bool PremiumPages::Finish() {
    // Without a page, LastPage would ask for page -1, so nothing may be written before this test.
    if (form_.PageCount() == 0) return false;
    ReadSGKPremiumRates(buffers_, company_.Results.Parameters(), EngineLetterOf(options_.work), insurance_.status,
                        insurance_.documentKind, insurance_.foughtTerror);
    // The order matters: this call moves the last page's sums into earlierPages_, where
    // WriteCounts looks for the totals of the whole document.
    WritePageTotals();
    WriteBranchTotals();
    WriteCounts();
    return true;
}

void PremiumPages::Print(TOnSorguForm& selection, bool isOneOfSeveral) {
    form_.Print(selection, nullptr,
                {.key = separatesBonus_ ? u"AylikPrimExcel_072010"_s : u"AylikPrimExcel"_s,
                 .rowsPerPage = 187,
                 .rowsPerOtherPage = 252,
                 .company = isOneOfSeveral ? code_ : QString()});
}

// --- Pages ---

void PremiumPages::NextPrintLine() {
    const int pages = form_.PageCount();
    if (pages > 0 && ++line_ <= (pages == 1 ? LinesOfFirstPage : LinesOfOtherPages)) return;
    // Must come before a page is added, because the totals are written on the last page and page_
    // is then cleared for the next one.
    if (pages > 0) WritePageTotals();
    line_ = 1;
    // The form has two page layouts. From the third page on, the second is cloned under a new
    // name, such as PAGE3.
    if (pages < 2)
        form_.AddPage(pages == 0 ? u"Page1"_s : SecondPage, pages == 1);
    else
        form_.AddClone(u"PAGE"_s + QString::number(pages + 1), SecondPage);
    WriteDocumentHeader();
}

void PremiumPages::WriteDocumentHeader() {
    TReportParams& page = LastPage();
    const QString tick = u"X"_s;
    WriteWorkplace();
    page.AddParam(u"SBT_YIL"_s, QString::number(options_.month.year), CellAt(213, 8));
    page.AddParam(u"SBT_AY"_s, QString::number(options_.month.month), CellAt(213, 12));
    const int nature = int(options_.nature);
    // The enum's number selects both the box and its column: 1 ticks SBT_Mahiyet[2] in column 229.
    // The order of DocumentNature must therefore match the boxes on the form.
    page.AddParam(u"SBT_Mahiyet[%1]"_s.arg(nature + 1), tick, CellAt(213 + 16 * nature, 18));
    const std::pair<QString, int> employers[] = {
        {u"SBT_Isveren"_s, 78}, {u"SBT_Araci"_s, 120}, {u"SBT_SigDevir"_s, 169}};
    // The clamp keeps the index within the array: 5 is treated as 2, and -1 as 0.
    const auto& [employer, column] = employers[std::clamp(options_.employerKind, 0, 2)];
    page.AddParam(employer, tick, CellAt(column, 19));

    // Underground work is printed as kind 05 whatever kind was chosen. For other work an empty
    // choice is printed as 01.
    const QString kind = options_.work == WorkKind::Underground ? u"05"_s : options_.documentKind;
    page.AddParam(u"SBT_BelgeTuru"_s, kind.isEmpty() ? u"01"_s : kind, CellAt(213, 27));
    page.AddParam(u"SBT_DuzKanunNo"_s, options_.KanunNo, CellAt(213, 32));
    page.AddParam(u"TCKimlikNo"_s, options_.ownerIdentityNumber, CellAt(49, 47));
    if (form_.PageCount() == 1) return page.AddParam(u"Sayfa"_s, u"1"_s, CellAt(213, 46));

    const QString number = QString::number(form_.PageCount());
    // Later pages have a box for each of three digits. Page 12 becomes " 12", which gives a blank,
    // 1 and 2.
    const QString digits = number.rightJustified(3);
    page.AddParam(u"SayfaNo1"_s, digits.chopped(2));
    page.AddParam(u"SayfaNo2"_s, digits.right(2).left(1));
    page.AddParam(u"SayfaNo3"_s, digits.right(1));
    page.AddParam(u"SayfaNoExcel3"_s, number, CellAt(213, 46));
}

void PremiumPages::WriteWorkplace() {
    TReportParams& page = LastPage();
    const TDataSet& company = company_.Row();
    const QString boxes = WorkplaceNumber(company).TextForBoxes();
    // One character for each box, four columns apart: the third character goes to SBT_ISSICILNO[3]
    // in column 77.
    for (int i = 0; i < boxes.size(); ++i)
        page.AddParam(u"SBT_ISSICILNO[%1]"_s.arg(i + 1), boxes[i], CellAt(69 + 4 * i, 13));

    const QString title = Text(company, u"UNVAN");
    // A title of up to 40 characters stays on one line. A longer one is cut after 35 characters,
    // even within a word: 41 characters become 35 and 6.
    if (title.size() <= 40) {
        page.AddParam(u"SBT_UNVAN"_s, title, CellAt(49, 23));
    } else {
        page.AddParam(u"unvan"_s, title.left(35), CellAt(49, 23));
        page.AddParam(u"unvan2"_s, title.mid(35), CellAt(49, 26));
    }
    page.AddParam(u"SBT_SEHIR"_s, Text(company, u"IL"), CellAt(78, 37));
    page.AddParam(u"SBT_ADRES"_s,
                  Text(company, u"CADDE") + u' ' + Text(company, u"SOKAK") + u' ' + Text(company, u"KAPINO"),
                  CellAt(49, 29));
    page.AddParam(u"SBT_ilce"_s, Text(company, u"ILCE"), CellAt(78, 34));
    page.AddParam(u"SBT_PK"_s, Text(company, u"POSTAKODU"), CellAt(87, 40));
    page.AddParam(u"SBT_Telefon"_s, Text(company, u"TELEFON"), CellAt(49, 43));
    page.AddParam(u"SBT_EPosta"_s, Text(company, u"EPOSTA"), CellAt(72, 43));
    page.AddParam(u"SBT_VergiNo"_s, Text(company, u"V_HESAPNO"), CellAt(72, 47));
}

// --- Lines ---

void PremiumPages::PlacePrintRow(const TDataSet& employee, const InsuredLine& line) {
    // The field names depend on the page and on line_, so NextPrintLine must have run for this
    // line.
    const TAylikPrimBKolonlari names(form_.PageCount() == 1, line_);
    const auto put = [&](const QString& name, int column, const QString& value) {
        LastPage().AddParam(name, value, CellAt(column, 96 + 5 * line_), CellAt(column, 59 + 5 * line_));
    };
    constexpr int amountWidth = 13;
    put(names.SicilNo(), 9, Text(employee, options_.printsIdentityNumbers ? u"TCKIMLIK"_s : u"SSKNO"_s));
    put(names.Adi(), 42, Text(employee, u"ADI"));
    put(names.Soyadi(), 66, Text(employee, u"SOYADI"));
    put(names.IlkSoyadi(), 90, Text(employee, u"ILKSOYADI"));
    if (separatesBonus_) {
        // The bonus is what remains of the base after the rounded wage, so the two printed figures
        // add up to the rounded base. With two decimals, a base of 1500.006 and a wage of 1000.004
        // give 1000.00 and 500.01, together 1500.01. Rounding 500.002 by itself would lose a
        // hundredth.
        const double wage = RoundAmount(line.Kazanc_Ucret);
        put(names.PrimEsasKazanc_Ucret(), 114, AmountField(wage, amountWidth));
        if (const double bonus = RoundAmount(line.Kazanc - wage); bonus > 0)
            put(names.PrimEsasKazanc_Ikramiye(), 143, AmountField(bonus, amountWidth));
    } else {
        put(names.PrimEsasKazanc(), 114, AmountField(line.Kazanc, amountWidth));
    }
    // A line adds its days and base even if countsPerson adds nothing, so someone with several
    // lines need not be counted more than once.
    page_.persons += line.countsPerson;
    page_.days += line.Gun;
    page_.base += line.Kazanc;
    // A difference payroll prints only the person and the base. The sums above must be made before
    // this return, or its totals would stay zero.
    if (options_.isDifference) return;

    put(names.GunSayisi(), 107, FloatToText(line.Gun));
    const QString month = QString::number(options_.month.month);
    // Day 0 means that there is no entry on this line; the same holds for the exit below.
    if (line.GirGun > 0) {
        put(names.GirisTarihiGunu(), 173, QString::number(line.GirGun));
        put(names.GirisTarihiAyi(), 184, month);
        ++entries_;
    }
    if (line.CikGun > 0) {
        put(names.CikisTarihiGunu(), 195, QString::number(line.CikGun));
        put(names.CikisTarihiAyi(), 206, month);
        ++exits_;
    }
    // The older form has no field for the number of missing days and gets the reason by itself.
    // The newer one shows number and reason together, and only if days are missing.
    if (!separatesBonus_) {
        put(names.EksikGunNedeni(), 217, line.missing.reason);
    } else if (line.missing.days > 0) {
        put(names.EksikGunSayisi(), 217, FloatToText(line.missing.days));
        put(names.EksikGunNedeni(), 225, line.missing.reason);
    }
    put(names.CikisNedeni(), 234, line.CikNeden);
}

// --- Totals ---

void PremiumPages::WritePageTotals() {
    TReportParams& page = LastPage();
    // The names must come in the order persons, days, base. The days are left out for a difference
    // payroll.
    const auto put = [&](const Totals& totals, const QStringList& names, int row, int personsWidth, int daysWidth) {
        page.AddParam(names[0], CountField(personsWidth, totals.persons), CellAt(78, row));
        if (!options_.isDifference) page.AddParam(names[1], CountField(daysWidth, totals.days), CellAt(96, row));
        page.AddParam(names[2], AmountField(totals.base), CellAt(114, row));
    };
    const Totals all{earlierPages_.persons + page_.persons, earlierPages_.days + page_.days,
                     earlierPages_.base + page_.base};
    // The first page has one row of totals. Others have three: this page, the pages before it, and
    // both together. With 7 persons on page 1 and 25 on page 2, page 2 shows 25, 7 and 32.
    if (form_.PageCount() == 1) {
        put(page_, {u"IlkSTop"_s, u"IlkGTop"_s, u"IlkPekTop"_s}, 141, 3, 3);
    } else {
        put(page_, {u"CurSSayi"_s, u"Cgun"_s, u"CurrPek"_s}, 195, 3, 5);
        put(earlierPages_, {u"PrevSSayi"_s, u"PGun"_s, u"PrevPek"_s}, 199, 5, 5);
        put(all, {u"TopSSayi"_s, u"TGun"_s, u"TopPek"_s}, 203, 5, 5);
    }
    earlierPages_ = all;
    page_ = {};
}

void PremiumPages::WriteBranchTotals() {
    TReportParams& page = Page(0);
    const int rateDecimals = PayrollSession().ZDSVal[zdstOran];
    double total = 0;
    const auto put = [&](const QString& name, int row, size_t branch, double premium, int baseWidth = 15,
                         int premiumWidth = 15) {
        page.AddParam(name + u"Oran"_s, u'%' + FormatFigure(5, rateDecimals, buffers_.sskora[branch]),
                      CellAt(196, row));
        page.AddParam(name + u"Mat"_s, AmountField(buffers_.sskmat[branch], baseWidth), CellAt(143, row));
        page.AddParam(name, AmountField(premium, premiumWidth), CellAt(220, row));
        // Adds the rounded premiums, so the grand total equals the sum of the printed figures.
        // With two decimals, two premiums of 10.004 give 20.00, not 20.01.
        total += RoundAmount(premium);
    };
    // The values are indexes into sskmat, sskora and sskpri, so they can't be renumbered here
    // alone.
    enum Branch : size_t { ShortTerm = 0, Health = 2, OldAge = 4, Unemployment = 5, Support = 6 };
    // The rates are percentages, so base times rate is a hundred times the premium: 2000 at 2
    // percent gives 4000, for a premium of 40.
    const auto hundredfold = [&](Branch branch) { return buffers_.sskmat[branch] * buffers_.sskora[branch]; };
    put(u"KisaVadSig"_s, 65, ShortTerm, buffers_.sskpri[ShortTerm]);
    put(u"Malul"_s, 69, OldAge, buffers_.sskpri[OldAge]);
    put(u"GenSagSig"_s, 73, Health, buffers_.sskpri[Health]);
    // Rounded to a whole number before the division, which leaves two decimals: 1234.56 at 7.5
    // percent gives 9259.2, then 9259, then 92.59. The unemployment premium below is only divided.
    put(u"Sgdp"_s, 77, Support, double(RoundHalfEven(hundredfold(Support))) / 100, 17, 16);
    put(u"Issizlik"_s, 81, Unemployment, hundredfold(Unemployment) / 100);
    page.AddParam(u"GenTop"_s, AmountField(total), CellAt(220, 85));
}

void PremiumPages::WriteCounts() {
    TReportParams& first = Page(0);
    const rap_rec& everybody = buffers_.mats[5];
    // For kind 01 or no chosen kind, the counts come from the engine's buffers. For another kind
    // they come from the lines printed here.
    const bool isOrdinary = options_.documentKind.isEmpty() || options_.documentKind == u"01";
    first.AddParam(u"SigortaliSayi"_s, CountField(4, isOrdinary ? everybody.buay : earlierPages_.persons),
                   CellAt(50, 61));
    if (!options_.isDifference) first.AddParam(u"PrimOdeSayi"_s, CountField(5, earlierPages_.days), CellAt(50, 65));
    first.AddParam(u"AyiciGiren"_s, CountField(4, isOrdinary ? everybody.giren : entries_), CellAt(50, 69));
    first.AddParam(u"AyiciCikan"_s, CountField(4, isOrdinary ? everybody.cikan : exits_), CellAt(50, 73));

    const QString pages = QString::number(form_.PageCount());
    first.AddParam(u"SBT_TSayfaSay"_s, pages, CellAt(213, 40));
    first.AddParam(u"TSayfaSayExcel"_s, pages, CellAt(13, 141));
    // The number of pages is known only now, so it is added to the finished pages afterwards.
    for (int i = 0; i < form_.PageCount(); ++i)
        Page(i).AddParam(u"SBT_TSayfaSay"_s, pages, CellAt(3, 146), CellAt(3, 211));
}
