/*
 * Fills the premium document one employee at a time and completes it after the last one. Add
 * calculates the employee's month, which also feeds the totals in buffers_, and then decides
 * whether he gets a line; the page totals take in only employees who have one. A full page is
 * totalled just before the next one is opened. Finish totals the last page and then writes the
 * rates, premiums and counts on the first page, so it must be called once, after the last Add.
 */
#include "module/sgk_forms/older_premium_pages.h"

#include "module/common/file_text.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/common/workplace_number.h"
#include "module/sgk_forms/form_texts.h"
#include "module/sgk_online/premium/aylik_prim_b_kolonlari.h"
#include "platform/runtime/rounding.h"

namespace {

const QString SecondPage = u"PAGE2"_s;

// Formats a number for a field of this width. A longer number is never cut; it makes the field wider.
QString FormatFigure(int width, double value, int decimals = 0) {
    return FormatAmountField(std::max(width, int(FloatToFixedText(value, decimals, false).size())), decimals, false,
                             value);
}
QString Money(int width, double amount) { return FormatFigure(width, amount, AmountDecimals()); }

void operator+=(DaysAndEarnings& sum, DaysAndEarnings part) {
    sum.days += part.days;
    sum.earnings += part.earnings;
}

}  // namespace

void OlderPremiumPages::Add(const TDataSet& employee) {
    // The constructor adds to buffers_, so it has to run before the returns below, even for an
    // employee who gets no line.
    const OlderPremiumMonth month(options_, payroll_, employee, buffers_);
    // Premium rates of apprentices must not be applied to the bases of other employees.
    if (const QString status = Text(employee, u"SSKDURUM"); status != u"C" || status_.isEmpty() || status_ == u"C") {
        // An apprentice (C) sets the status only while nobody else has: C, N, C ends as N.
        // Otherwise the latest employee wins. An empty status is stored as N, because an empty
        // status_ means that none has been set yet. kind_ changes together with it, so both
        // describe the same employee.
        status_ = status.isEmpty() ? u"N"_s : status;
        kind_ = Text(employee, u"BELGE");
    }
    if (month.BelongsToOtherDocument()) return;
    if (const std::optional<DaysAndEarnings> leave = month.LeaveForTotals()) {
        ++onLeave_.persons;
        onLeave_.leave += *leave;
    }
    // In a difference payroll, employees without positive earnings get a line only while fewer
    // than 7 lines exist.
    if (!month.HasLine() || (options_.isDifference && lines_ >= LinesOfFirstPage && month.Normal.earnings <= 0)) return;
    NextPrintLine(employee);
    PlacePrintRow(month);
    // WriteCounts subtracts these lines from the number of persons: 20 lines, 2 of them without
    // days, give 18.
    withoutDaysCount_ += month.HasNoDays() && !options_.isDifference && !options_.countsPersonsWithoutDays;
}

void OlderPremiumPages::Finish() {
    // Without a single line there is no page to complete. Otherwise the page totals go first,
    // because WriteCounts takes the days of all pages from earlierPages_, which lacks the last
    // page until then.
    if (PageCount() == 0) return;
    WritePageTotals();
    WriteBranchTotals(form_.PageAt(firstPage_));
    WriteCounts(form_.PageAt(firstPage_));
}

void OlderPremiumPages::NextPrintLine(const TDataSet& employee) {
    ++lines_;
    const int pages = PageCount();
    if (pages > 0 && page_.persons < (pages == 1 ? LinesOfFirstPage : LinesOfOtherPages)) return;
    // This has to happen before a page is added, since the totals are written on the last page.
    if (pages > 0) WritePageTotals();
    // The page is added while the arguments are evaluated, so PageCount() inside
    // WriteDocumentHeader already includes it. From the third page on, the second page is cloned.
    WriteDocumentHeader(pages < 2 ? form_.AddPage(pages == 0 ? u"Page1"_s : SecondPage, pages == 1)
                                  : form_.AddClone(u"PAGE"_s + QString::number(pages + 1), SecondPage),
                        employee);
}

void OlderPremiumPages::WriteDocumentHeader(FormPage page, const TDataSet& employee) const {
    constexpr int longestTitle = 40, firstLineOfTitle = 35;
    const TDataSet& company = payroll_.Row();
    const auto indexed = [](const QString& name, qsizetype index) {
        return name + u'[' + QString::number(index + 1) + u']';
    };
    const QString number = WorkplaceNumber(company).TextForBoxes();
    for (qsizetype i = 0; i < number.size(); ++i) page.Add(indexed(u"SBT_ISSICILNO"_s, i), number.mid(i, 1));
    page.Add(u"SBT_YIL"_s, QString::number(options_.month.year));
    page.Add(u"SBT_AY"_s, QString::number(options_.month.month));
    page.Mark(indexed(u"SBT_Mahiyet"_s, int(options_.nature)), true);
    // For ordinary work, the kind is that of the employee whose line opens the page, or 01 if he
    // has none.
    const QString kind = options_.work == 'I' ? u"03"_s : options_.work == 'E' ? u"05"_s : Text(employee, u"BELGE");
    page.Add(u"SBT_BelgeTuru"_s, kind.isEmpty() ? u"01"_s : kind);
    page.Add(u"SBT_DuzKanunNo"_s, options_.KanunNo);
    // A longer title is split by position, not at a space: 41 characters become 35 and 6.
    if (const QString title = Text(company, u"UNVAN"); title.size() <= longestTitle) {
        page.Add(u"SBT_UNVAN"_s, title);
    } else {
        page.Add(u"unvan"_s, title.left(firstLineOfTitle));
        page.Add(u"unvan2"_s, title.mid(firstLineOfTitle));
    }
    page.Add(u"SBT_SEHIR"_s, Text(company, u"IL"));
    page.Add(u"SBT_ADRES"_s, StreetOf(company));
    page.Add(u"SBT_ilce"_s, Text(company, u"ILCE"));
    page.Add(u"SBT_PK"_s, Text(company, u"POSTAKODU"));
    page.Add(u"SBT_telefon"_s, Text(company, u"TELEFON"));
    page.Add(u"TCKimlikNo"_s, options_.ownerIdentityNumber);
    page.Add(u"SBT_VergiNo"_s, Text(company, u"V_HESAPNO"));
    if (PageCount() == 1) return page.Add(u"Sayfa"_s, u"1"_s);
    // Later pages have one field per digit, padded with spaces on the left: page 12 gives a space,
    // 1 and 2.
    const QString digits = QString::number(PageCount()).rightJustified(3);
    page.Add(u"SayfaNo1"_s, digits.chopped(2));
    page.Add(u"SayfaNo2"_s, digits.right(2).left(1));
    page.Add(u"SayfaNo3"_s, digits.right(1));
}

void OlderPremiumPages::PlacePrintRow(const OlderPremiumMonth& month) {
    const FormPage page = LastPage();
    // The raised count is the line's position on this page, starting at 1. The columns also depend
    // on whether it is the first page.
    const TAylikPrimBKolonlari columns(PageCount() == 1, ++page_.persons);
    page.Add(columns.SicilNo(), Text(month.Row, u"SSKNO"));
    page.Add(columns.TCKimlikNo(), Text(month.Row, u"TCKIMLIK"));
    page.Add(columns.Adi(), Text(month.Row, u"ADI"));
    page.Add(columns.Soyadi(), Text(month.Row, u"SOYADI"));
    page.Add(columns.IlkSoyadi(), Text(month.Row, u"ILKSOYADI"));
    page.Add(columns.PrimEsasKazanc(), Money(13, month.Normal.earnings));
    page_.premium += month.Normal;
    const bool showsLeave = month.HasPaidLeave() && options_.work == 'H';
    if (showsLeave) page_.leave += month.PrintedLeave();
    if (month.MissingReason && options_.work != 'I') {
        ++absent_;
        missingDays_ += month.MissingDays;
    }
    // A difference payroll shows no days, entries or exits. Its days are still summed in
    // page_.premium above, but WritePageTotals doesn't print them.
    if (options_.isDifference) return;

    page.Add(columns.GunSayisi(), FloatToText(month.Normal.days));
    if (showsLeave) {
        page.Add(columns.UcretliIzinGunu(), FloatToText(month.PrintedLeave().days));
        page.Add(columns.UcretliIzinUcreti(), Money(10, month.PrintedLeave().earnings));
    }
    const auto addDay = [&](const QString& dayName, const QString& monthName, TDateTime date, int& count) {
        page.Add(dayName, QString::number(DecodeDate(date).day));
        page.Add(monthName, QString::number(DecodeDate(date).month));
        ++count;
    };
    if (month.Entry) addDay(columns.GirisTarihiGunu(), columns.GirisTarihiAyi(), month.Entry->entry, entries_);
    if (month.Exit) addDay(columns.CikisTarihiGunu(), columns.CikisTarihiAyi(), month.Exit->exit, exits_);
    page.Add(columns.EksikGunNedeni(), month.EgunNeden());
    page.Add(columns.CikisNedeni(), month.Exit ? month.Exit->reasonCode : QString());
}

void OlderPremiumPages::WritePageTotals() {
    const FormPage page = LastPage();
    // `names` lists the form's fields for persons, earnings, days, days of leave and earnings of leave, in this order.
    const auto write = [&](const Totals& totals, const QString& names, int personsWidth, int daysWidth,
                           int leaveWidth) {
        const QStringList name = names.split(u' ');
        page.Add(name[0], FormatFigure(personsWidth, totals.persons));
        page.Add(name[1], Money(15, totals.premium.earnings));
        if (options_.isDifference) return;
        page.Add(name[2], FormatFigure(daysWidth, totals.premium.days));
        page.Add(name[3], FormatFigure(daysWidth, totals.leave.days));
        page.Add(name[4], Money(leaveWidth, totals.leave.earnings));
    };
    // The sum before this page is kept for the carried-over fields. With 7 persons on the first
    // page and 25 on the second, the second shows 25 of its own, 7 from before and 32 together.
    const Totals before = earlierPages_;
    earlierPages_.persons += page_.persons;
    earlierPages_.premium += page_.premium;
    earlierPages_.leave += page_.leave;
    if (PageCount() == 1) {
        write(page_, u"IlkSTop IlkPekTop IlkGTop IlkIGunTop IlkIUcrTop"_s, 3, 3, 13);
    } else {
        write(page_, u"CurSSayi CurrPek Cgun CIGun CIUcr"_s, 3, 5, 11);
        write(before, u"PrevSSayi PrevPek PGun PIGun PIUcr"_s, 5, 5, 11);
        write(earlierPages_, u"TopSSayi TopPek TGun TIGun TIUcr"_s, 5, 5, 11);
    }
    // NextPrintLine compares page_.persons with the capacity of a page, so the count must start
    // again at 0.
    page_ = {};
}

void OlderPremiumPages::WriteBranchTotals(FormPage page) {
    constexpr size_t support = 6;
    // The rates are read this late because status_ and kind_ can change with each employee added.
    ReadSGKPremiumRates(buffers_, payroll_.queries.Parameters(), options_.work, status_, kind_, false);
    const auto rate = [](double percent) { return u'%' + FormatFigure(5, percent, PayrollSession().ZDSVal[zdstOran]); };
    // Rate and base share one index, but the premium may have another: Issizlik reads its rate and
    // base at 5 and its premium at 6.
    const struct {
        QString name;
        size_t branch, premium;
    } branches[] = {
        {u"iskaz"_s, 0, 0}, {u"Analik"_s, 1, 1}, {u"Hast"_s, 2, 2}, {u"Malul"_s, 4, 4}, {u"Issizlik"_s, 5, 6}};
    double total = 0;
    for (const auto& [name, branch, premium] : branches) {
        page.Add(name + u"Oran"_s, rate(buffers_.sskora[branch]));
        page.Add(name + u"Mat"_s, Money(15, buffers_.sskmat[branch]));
        page.Add(name, Money(15, buffers_.sskpri[premium]));
        total += buffers_.sskpri[premium];
    }
    // This premium is calculated here, since index 6 of sskpri was already used for Issizlik. The
    // rate is a percentage, so the product is in hundredths and is rounded as such: 1000.10 at 7.5
    // gives 7500.75, then 7501, then 75.01.
    const double supportPremium = double(RoundHalfEven(buffers_.sskmat[support] * buffers_.sskora[support])) / 100;
    page.Add(u"SgdpOran"_s, rate(buffers_.sskora[support]));
    page.Add(u"SgdpMat"_s, Money(17, buffers_.sskmat[support]));
    page.Add(u"Sgdp"_s, Money(16, supportPremium));
    page.Add(u"GenTop"_s, Money(15, total + supportPremium));
}

void OlderPremiumPages::WriteCounts(FormPage page) const {
    constexpr size_t everybody = 5;
    const bool isOrdinary = options_.documentKind.isEmpty() || options_.documentKind == u"01";
    // For all kinds or kind 01, the figures come from the totals that the employees' months left
    // in buffers_. For another kind, they are counted from the printed lines.
    const rap_rec counted =
        isOrdinary ? buffers_.mats[everybody]
                   : rap_rec{.giren = double(entries_), .cikan = double(exits_), .topgun = earlierPages_.premium.days};
    page.Add(u"SigortaliSayi"_s, FormatFigure(4, lines_ - withoutDaysCount_));
    if (!options_.isDifference) page.Add(u"PrimOdeSayi"_s, FormatFigure(5, counted.topgun));
    page.Add(u"AyiciGiren"_s, FormatFigure(4, counted.giren));
    page.Add(u"AyiciCikan"_s, FormatFigure(4, counted.cikan));
    if (options_.work == 'H') {
        page.Add(u"UcrIzin"_s, FormatFigure(5, onLeave_.persons));
        page.Add(u"UcrGun"_s, FormatFigure(5, onLeave_.leave.days));
        page.Add(u"UcrUcret"_s, Money(15, onLeave_.leave.earnings));
    }
    page.Add(u"SBT_TSayfaSay"_s, QString::number(PageCount()));
    page.Add(u"UcrsizIzin"_s, QString::number(absent_));
    page.Add(u"UcrsizGun"_s, QString::number(missingDays_));
}
