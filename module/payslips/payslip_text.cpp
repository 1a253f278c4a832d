/*
 * Turns a payslip or a summary into lines of text with fixed columns, either for the envelope form
 * (pre-printed or plain) or for the A4 sheet. `EnvelopeLines` and `A4Lines` each build a
 * short-lived object that keeps references to the slip and the options, and return what its
 * `Lines()` gives. Both layouts join cells of exact widths, so an empty cell must be filled with
 * as many blanks as a full one, or everything to its right moves. The formatting of amounts, the
 * item cells, the company lines and the overtime note are shared, so a change to them alters both
 * layouts. `ExpandFooterNote` fills in the placeholders of the clerk's own footer text, which
 * replaces the standard last line of an A4 payslip.
 */
#include "module/payslips/payslip_text.h"

#include "framework/foundation/messages.h"
#include "framework/foundation/custom_prm.h"
#include "module/common/file_text.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/common/row_dates.h"
#include "module/payslips/report_texts.h"
#include "platform/printing/frame_characters.h"

namespace {

constexpr int FirstYearOfAllowance = 2008;  // before 2008, expenses were refunded instead
// Label of the wage if `isNetPaid` is set; both layouts use it.
constexpr int NetWageText = 1584;
constexpr int NoOvertimeText = 1636;

QString Pad(const QString& text, int width) { return PadRightBlanks(text, width); }
QString Pad(const char16_t* text, int width) { return Pad(QString::fromUtf16(text), width); }
// Here the number selects a text of `PayrollText`; it isn't printed itself. A count must go
// through `QString::number` first, as `personel` does, or an unrelated text would appear.
QString Pad(int text, int width) { return Pad(PayrollText(text), width); }
QString Blanks(int width) { return QString(width, u' '); }
// In the DOS code pages, the Latin-1 code of this letter (0xC4) is the horizontal frame line, just
// as that of `³` (0xB3) is the vertical one.
QString Rule(int width) { return QString(width, u'Ä'); }

// An amount that is too long isn't cut, since that would change it. It shifts the rest of its line instead.
QString Num(int width, int decimals, double value) {
    // A value that would round to zero is made exactly zero, so that it can't come out as a
    // negative zero. With 2 decimals the limit is 0.005: -0.004 becomes 0, while -0.006 is kept.
    if (std::abs(value) < 0.5 * std::pow(10, -decimals)) value = 0;
    // The length is measured without thousand separators. For example, 123456.78 with 2 decimals
    // needs 9 characters; in a field of 7 it is returned whole, and the rest of the line moves 2
    // characters to the right.
    const QString whole =
        FormatAmountField(30, decimals, false, value).trimmed().remove(ProcessFormat().thousandSeparator);
    return whole.size() > width ? whole : FormatAmountField(width, decimals, false, value);
}
QString Num(int width, double value) { return Num(width, AmountDecimals(), value); }

QString MonthAndYear(const Payslip& slip) { return GetMonthName(slip.period.month) + u"-%1"_s.arg(slip.period.year); }
// Month 3 of 2024 gives "03/2024", which fills the 7 characters exactly; the leading zero keeps
// the months before October just as wide.
QString ShortPeriod(const Payslip& slip) {
    return Pad(u"%1/%2"_s.arg(slip.period.month, 2, 10, QChar(u'0')).arg(slip.period.year), 7);
}

// Returns null if there is no such item, if it is hidden, or if it is an exemption of 0. The cell
// functions turn null into blanks, so a hidden item leaves a gap in its column and the items after
// it don't move up. The pointer refers into the slip.
const PayslipItem* ItemAt(const Payslip& slip, ItemKind kind, int index) {
    const std::vector<PayslipItem>& items = slip.items[kind];
    if (index < 0 || index >= int(items.size())) return nullptr;
    const PayslipItem& item = items[size_t(index)];
    return item.IsHidden() || (kind == Exemption && item.amount == 0) ? nullptr : &item;
}

// Both branches are `nameWidth + amountWidth + 2` wide, the 2 being the blanks after the name and
// after the amount: widths of 14 and 11 make 27 characters.
QString ItemCell(const PayslipItem* item, int nameWidth, int amountWidth) {
    return item ? Pad(item->name, nameWidth) + u' ' + Num(amountWidth, item->amount) + u' '
                : Blanks(nameWidth + amountWidth + 2);
}

// Like `ItemCell`, but with a quantity between name and amount. The fixed part is 14 + 1 + 7 + 1 +
// 1 = 24 characters, which the empty cell must match.
QString EarningCell(const PayslipItem* item, int amountWidth) {
    return item ? Pad(item->name, 14) + u' ' + Num(7, 2, item->quantity) + u' ' + Num(amountWidth, item->amount) + u' '
                : Blanks(24 + amountWidth);
}

// Hidden items are counted too, because `ItemAt` is called by position and leaves their places
// blank.
int MaxItemCount(const Payslip& slip, std::initializer_list<ItemKind> kinds) {
    size_t most = 0;
    for (const ItemKind kind : kinds) most = std::max(most, slip.items[kind].size());
    return int(most);
}

// Gives three lines. The first one names the MERSİS number, or the trade register number if the
// company has none. Only the width of this number varies, because the plain envelope form appends
// the signature label to that line.
QStringList CompanyLines(const PayslipCompany& company, int registerWidth) {
    return {company.mersisNumber.isEmpty() ? Pad(u"TİCARET SİCİL NO", 20) + Pad(company.tradeNumber, registerWidth)
                                           : Pad(u"MERSİS NO", 20) + Pad(company.mersisNumber, registerWidth),
            Pad(u"İŞYERİNİN MERKEZİ", 20) + Pad(company.headquarters, 100),
            Pad(u"WEB ADRESİ", 20) + Pad(company.web, 100)};
}

// Whether the payslip must say that there was no overtime. The company's setting BRDMESAI may list its overtime items.
bool HadNoOvertime(const Payslip& slip, const PayslipOptions& options) {
    // The note is for single payslips of program 141 only, and the setting must be switched on.
    if (options.prgno != 141 || slip.isSummary || !MirvalenFlag("BRDMESAI")) return false;
    std::vector<int> listed;
    // The setting is a list such as "12;15", of which the parts that aren't numbers are skipped.
    // If no number is left, `listed` stays empty and the loop below adds up all earnings instead
    // of the listed ones.
    for (const QString& number : MirvalenText("BRDMESAI").split(u';'))
        if (const auto item = ParseInt(number.trimmed())) listed.push_back(int(*item));
    double sum = 0;
    for (const PayslipItem& item : slip.items[Earning])
        if (listed.empty() || std::ranges::count(listed, item.number) > 0) sum += item.amount;
    // Without a matching item the sum is still 0, so a payslip with no such earnings gets the note
    // as well.
    return sum == 0;
}

// Returns the captions and the values of the codes by which a summary is grouped or selected, with 36 characters each.
std::pair<QString, QString> SummaryCaption(const Payslip& slip) {
    // Each field takes 15 + 2 = 17 characters, so two fields make 34 and the final padding adds
    // the last 2 of the 36.
    const auto cell = [](const QString& text) { return Pad(text, 15) + Blanks(2); };
    const auto described = [](const Payslip::GroupField& field) {
        return field.value + u' ' + (field.description.isEmpty() ? QString() : u'(' + field.description + u')');
    };
    QString titles, values;
    // The grouping fields take precedence; the restrictions are shown only if the summary isn't
    // grouped. With neither, both texts are 36 blanks.
    for (const Payslip::GroupField& field : slip.groupedBy.empty() ? slip.restrictions : slip.groupedBy) {
        titles += cell(field.caption);
        values += cell(described(field));
    }
    return {Pad(titles, 36), Pad(values, 36)};
}

// Lays out the envelope form. A line of the body consists of 88 characters of items (35 for
// earnings, 27 for allowances, 26 for deductions or exemptions), followed by the totals that
// belong to that row number. On pre-printed paper the amounts must meet printed labels, so neither
// a width nor the number of lines above a row can change without moving them off their places.
class Envelope {
public:
    Envelope(const Payslip& slip, const PayslipOptions& options)
        : s(slip), o(options), isPlain_(options.Basimtip == PayslipFormat::Plain) {}

    QStringList Lines() const {
        QStringList lines = s.isSummary ? SummaryHeader() : Header();
        const QString titles =
            s.isSummary
                ? u" EK KAZANÇLAR  GÜN/SAA    TUTAR    SOS.YARDIMLAR     TUTAR      KESiNTiLER      TUTAR    "_s
                : u" EK KAZANÇLAR  GÜN/SAA    TUTAR    SOS.YARDIMLAR     TUTAR      KESİNTİLER      TUTAR    "_s;
        // On pre-printed paper blanks replace the column titles, but the cumulated tax base and
        // tax keep their labels there, hence the two `true`.
        lines << (isPlain_ ? Pad(titles, 88) : Blanks(s.isSummary ? 88 : 89)) +
                     Pair(u"KGV.Mat", s.kumGvMat, u"KGV", s.kumGv, true, true);
        if (!isPlain_ && !s.isSummary) lines << QString();

        // Exemptions begin below their heading in row 18, so 5 of them need 18 + 5 = 23 rows,
        // which the minimum of 26 covers; 30 earnings extend the table to 30 rows.
        const int rows = std::max({MinRows, MaxItemCount(s, {Earning, Allowance, Deduction}),
                                   ExemptionTitleRow + MaxItemCount(s, {Exemption})});
        for (int row = 1; row <= rows; ++row)
            lines << EarningCell(ItemAt(s, Earning, row - 1), 11) + ItemCell(ItemAt(s, Allowance, row - 1), 14, 11) +
                         DeductionOrExemptionCell(row) + TotalsCell(row);

        // Removes the last row to make room for the following lines, unless it contains an item.
        const auto overLastRow = [&lines] {
            // `TotalsCell` is empty from row 26 on, so with the minimum number of rows the last
            // one is blank unless an item stands in it.
            if (lines.last().trimmed().isEmpty()) lines.removeLast();
        };
        // The note takes the place of the blank last row, and on pre-printed paper an empty line
        // follows it. Without a note, the plain form still gives up that row, so its footer moves
        // up by one line, while the pre-printed form keeps all rows.
        const bool hasNote = HadNoOvertime(s, o);
        if (hasNote || isPlain_) overLastRow();
        if (hasNote) lines << Blanks(100) + PayrollText(NoOvertimeText);
        if (hasNote && !isPlain_) lines << QString();
        QStringList footer = CompanyLines(s.company, 90);
        // The signature label follows the 20 + 90 characters of the first company line, which is
        // why the envelope asks for a narrower register number than the A4 sheet.
        if (isPlain_) footer.first() += Pad(u"İMZA", 13);
        return lines + footer;
    }

private:
    // Rows 1 to 17 hold deductions, row 18 the heading of the exemptions, and rows 19 to 21 the
    // exemptions.
    static constexpr int MinRows = 26, ExemptionTitleRow = 18, MaxExemptionRows = 3;

    // The plain form draws its own left frame line; on pre-printed paper a blank of the same width
    // keeps the columns in place.
    QString FirstCharacter() const { return isPlain_ ? u"³"_s : u" "_s; }

    // The titles and the values below them have the same cell widths, so they must be changed
    // together. The name cell, for instance, is 28 wide in both: a name of 10 + 1 + 10, a blank, 5
    // characters of the title and the frame line. `UnvOnce` only swaps the two parts.
    QStringList Header() const {
        const PayslipEmployee& e = s.employee;
        const QString name = Pad(e.firstName.left(10) + u' ' + e.lastName.left(10), 21);
        return {FirstCharacter() + Pad(u" İŞ YERİ ÜNVANI ³", 17) + Pad(u"İşyeri SGK No       ³", 22) +
                    Pad(u"SİCİL NO³", 9) + Pad(u" ADI SOYADI                ³", 28) + Pad(u" TC.Kim.No ³", 12) +
                    Pad(u"HES.KOD.³", 9) + Pad(u"GRUP KOD³", 9) + Pad(u"    SGK NO     ³", 16) + Pad(u" TARİH ³", 8),
                FirstCharacter() + u' ' + Pad(s.company.title, 15) + u'³' + Pad(s.company.sskNumber + u'³', 22) +
                    Pad(e.number, 8) + u'³' +
                    (o.UnvOnce ? Pad(e.title, 5) + u' ' + name : name + u' ' + Pad(e.title, 5)) + u'³' +
                    Pad(e.identityNumber + u'³', 12) + Pad(e.wageCode, 8) + u'³' + Pad(e.group, 8) + u'³' +
                    Pad(e.sskNumber, 15) + u'³' + ShortPeriod(s) + u'³'};
    }

    // The middle part is 36 characters wide in each case: four empty code cells of 9, two grouping
    // fields of 18, or the result of `SummaryCaption`. The cells for wage and date after it rely
    // on that.
    QStringList SummaryHeader() const {
        QString titles = Pad(u"HES.KOD ³", 9) + Pad(u"GRUP KOD³", 9) + Pad(u"KOD-1   ³", 9) + Pad(u"KOD-2   ³", 9);
        QString values = (Blanks(8) + u'³').repeated(4);
        if (o.x_toplamal) {
            titles = values = {};
            for (size_t level = 0; level < 2; ++level) {
                // A summary may have fewer than two grouping fields; an empty field then fills the
                // cell.
                const auto field = level < s.groupedBy.size() ? s.groupedBy[level] : Payslip::GroupField();
                titles += Pad(field.caption.trimmed() + u'³', 18);
                values += Pad(field.value + u" ³"_s, 18);
            }
        } else if (o.HasOnlySummaries()) {
            std::tie(titles, values) = SummaryCaption(s);
        }
        return {FirstCharacter() + Pad(o.HasOnlySummaries() ? u" İŞ YERİ ÜNVANI ³" : u" İŞYERİ ÜNVANI  ³", 17) +
                    Pad(u" İŞYERİ SİCİLNO            ³", 28) + Pad(u" İCMAL RAPORU        ³", 22) + titles +
                    Pad(u" ÜCRETİ        ³", 16) + Pad(u" TARİH ³", 8),
                FirstCharacter() + Pad(u' ' + s.company.title.left(15), 16) + u'³' +
                    Pad(s.company.sskNumber + u"       ³"_s, 28) + Pad(u" KİŞİ SAYISI : ", 15) +
                    Pad(QString::number(s.personel), 6) + u'³' + values + Num(15, s.Ucreti) + u'³' + ShortPeriod(s) +
                    u'³'};
    }

    // Deductions are in the upper rows, exemptions below them.
    QString DeductionOrExemptionCell(int row) const {
        if (row < ExemptionTitleRow) return ItemCell(ItemAt(s, Deduction, row - 1), 13, 11);
        if (row == ExemptionTitleRow) return Pad(u"G.V. MUAFİYETİ   TUTAR   ", 26);
        // Row 19 shows the first exemption (index 0) and row 21 the third. As in the branches
        // above, the result is 26 characters wide even if it is blank, so that the totals stay in
        // their column.
        const int index = row - ExemptionTitleRow - 1;
        return ItemCell(index < MaxExemptionRows ? ItemAt(s, Exemption, index) : nullptr, 13, 11);
    }

    // Pre-printed forms already have most labels on the paper, so only those with `show1` or `show2` are written.
    QString Pair(QStringView label1, double amount1, QStringView label2 = {}, double amount2 = 0, bool show1 = false,
                 bool show2 = false) const {
        // The plain form writes both labels. In the other form, blanks hold the place of a label
        // that isn't shown, so that the amount still lands beside the printed one.
        if (isPlain_)
            return Pad(label1.toString(), 7) + u' ' + Num(13, amount1) + u' ' + Pad(label2.toString(), 7) + u' ' +
                   Num(13, amount2);
        return (show1 ? Pad(label1.toString(), 12) : Blanks(12)) + u' ' + Num(12, amount1) + u' ' +
               (show2 ? Pad(label2.toString(), 7) : Blanks(8)) + u' ' + Num(12, amount2);
    }

    // The row number alone decides which amounts are shown. Rows 8, 15, 19 and 23 and those from
    // 26 on have none. On pre-printed paper a case can't be renumbered, since its amounts would
    // then stand beside the wrong labels.
    QString TotalsCell(int row) const {
        const puantaj_record& p = s.tpj;
        // The month of payment counts, not the month of the payslip: wages for December 2007 that
        // are paid in January 2008 already get the new label.
        const bool refunds = s.paidIn.year < FirstYearOfAllowance;
        // Only summaries of programs other than 141 subtract this in row 24. With `gv_tut` 1000,
        // `ToplamGvTerkinTutari` 200 and `vi_mat` 150, such a summary shows 650, and a payslip
        // 850.
        const double remitted = s.isSummary && o.prgno != 141 ? p.ToplamGvTerkinTutari : 0;
        switch (row) {
            case 1: return Pair(u"NORM.KZ.", p.normal_kazanc, u"G.SAFİ", p.gayri_safi_kazanc);
            case 2: return Pair(u"DİĞ.KZ.", p.top_ek_kazanc, u"ÖZEL İND", p.ozel_indirim);
            case 3: return Pair(u"SOS.YRD.", p.top_yardim, u"GÖÇMEN", p.goc_indirim);
            case 4: return Pair(u"TOP.KZ.", p.top_kazanc, u"SAKAT", p.sak_indirim);
            case 5: return Pair({}, 0, u"DİĞ.İND.", p.top_gv_muaf);
            case 6: return Pair(u"İŞSZ.İSÇ", p.isz_isci, u"TOP.İND.", p.top_gv_indirim);
            case 7: return Pair(u"İŞSZ.İSV", p.isz_isvr, u"VER.MAT.", p.gv_mat_hes);
            // `isz_isci` has its own place in row 6, so it is taken out of the premium here. Row
            // 17 does the same with the employer's `isz_isvr`.
            case 9: return Pair(u"SGK MAT.", p.ssk_isvr_mat_hes, u"SGK PRİM", p.ssk_isci - p.isz_isci);
            case 10: return Pair(u"GV.MAT.", p.gv_mat_hes, u"GELİR V.", p.gv_tut);
            case 11: return Pair(u"DV.MAT.", p.dv_mat_hes, u"DAMGA V.", p.dv_tut);
            case 12: return Pair({}, 0);
            case 13: return Pair(u"SGK NOR.", p.ssk_norm_gun);
            case 14: return Pair(u"SGK İZN.", p.ssk_izin_gun, u"TOP.KES.", p.top_yasal_kes);
            case 16:
                // A summary has its wage total in the header already. On a payslip the wage label
                // depends on the employee, so it is written on pre-printed paper, too.
                if (s.isSummary) return Pair(u"NET KZ.", p.istihkak);
                return Pair(u"NET KZ.", p.istihkak, s.employee.isNetPaid ? PayrollText(NetWageText) : u"ÜCRETİ"_s,
                            s.Ucreti, false, true);
            case 17: return Pair(u"DİĞ.KES.", p.top_ozel_kes, u"SSK.İŞVR", p.ssk_isvr - p.isz_isvr);
            case 18: return Pair(u"TERS BAK.", s.tersBakiye);
            case 20:
                // On a payslip, the carried balance and the private deductions reduce this amount,
                // but not below 0: 1000 - 300 - 900 gives 0. A summary shows `istihkak` unreduced.
                return Pair(u"İSTİHKAK",
                            s.isSummary ? p.istihkak : std::max(p.istihkak - s.tersBakiye - p.top_ozel_kes, 0.0));
            case 21: return Pair(u"YUV.FARK", p.yuv_miktari, refunds ? u"GİD.İND." : u"ASG.GEC.İND.", p.vi_mat);
            case 22: return Pair(u"YUV.KAL.", p.yuv_borcu, refunds ? u"G.İND.DV" : u"", refunds ? p.vidvtut : 0, true);
            case 24: return Pair(u"NET ÖDE.", p.net_ucret, u"KALAN GV.", p.gv_tut - remitted - p.vi_mat);
            case 25: return Pair(u"GEL.TER.", p.gv_terkin, u"İŞV.TER.", p.isvr_terkin);
            default: return {};
        }
    }

    const Payslip& s;
    const PayslipOptions& o;
    const bool isPlain_;
};

// Lays out the A4 sheet. The `Write` methods append to `lines_`, so the order of their calls in
// `Lines()` is the order on the paper, and an object can serve only one call: a second one would
// append the sheet again.
class A4Sheet {
public:
    A4Sheet(const Payslip& slip, const PayslipOptions& options) : s(slip), p(slip.tpj), o(options) {}

    QStringList Lines() {
        lines_ << QString();
        if (s.isSummary)
            WriteSummaryHeader();
        else
            WriteHeader();
        WriteItems();
        WritePremiums();
        WriteNet();
        WriteTaxes();
        lines_ << FullRule;
        if (!s.isSummary) WriteClosing();
        return lines_;
    }

private:
    // As wide as the item table: nine columns with 120 characters together, and the 8 blanks
    // between them.
    static inline const QString FullRule = Rule(128);

    // A long company title is cut, so that there is room for the SGK number.
    QString CompanyLine() const {
        // A number of 26 characters takes 30 with its brackets and blanks, which leaves 70 for the
        // title.
        const QString number = u" ("_s + s.company.sskNumber + u") "_s;
        return Pad(s.company.title.left(100 - number.size()) + number, 100);
    }

    void WriteHeader() {
        const PayslipEmployee& e = s.employee;
        lines_ << CompanyLine() + Pad(MonthAndYear(s) + u' ' + PayrollText(649), 30) << CompanyLines(s.company, 100)
               << FullRule;
        // This empty line stands in for the line with the entry and exit dates, so the header has
        // the same height with and without them.
        if (!o.FGirCikBas) lines_ << QString();
        const QString title = Pad(u"Ünvanı", 8) + Pad(e.title, 21);
        const QString lastName = Pad(280, 8) + Pad(e.lastName, 27);
        const auto label = [](int text, int width) { return Pad(u' ' + PayrollText(text), width); };
        lines_ << (o.UnvOnce ? title + lastName : lastName + title) + label(650, 11) +
                      Pad(e.group.left(8) + e.code1.left(5), 25) + label(244, 12) +
                      Pad(TrimLeadingBlanks(e.sskNumber), 26);
        // If the title comes first, 29 blanks (8 + 21, the width of `title`) put the first name
        // below the last name.
        lines_ << (o.UnvOnce
                       ? Blanks(29) + Pad(164, 8) + Pad(e.firstName, 27) + label(154, 11) + Pad(e.number, 25) +
                             Pad(u" TC Kimlik", 12)
                       : Pad(164, 8) + Pad(e.firstName, 26) + label(154, 11) + Pad(e.number, 19) + label(1477, 14)) +
                      Pad(e.identityNumber, 26);
        // An exit date of 0 means that the employee hasn't left, and is shown as a dash.
        if (o.FGirCikBas)
            lines_ << Pad(12243, 13) + Pad(DateText(e.entry), 22) + Pad(266, 13) +
                          Pad(e.exit > 0 ? DateToText(e.exit) : u"-"_s, 21);
        lines_ << QString();
    }

    // Shows the codes of the group and the number of people where a payslip names the employee.
    void WriteSummaryHeader() {
        QStringList values;
        for (const Payslip::GroupField& field : s.groupedBy) values << field.value;
        // The title must not be padded with blanks, or the line would be so long that the whole run is printed in
        // landscape.
        lines_ << CompanyLine() + MonthAndYear(s) + u" İcmal Pusulası"_s << CompanyLines(s.company, 100) << FullRule
               << Pad(1288, 11) + Pad(o.x_toplamal ? values.join(u' ') : SummaryCaption(s).second, 60)
               << Pad(u"KİŞİ SAY. ", 11) + Pad(QString::number(s.personel), 75) << QString() << QString();
    }

    void WriteItems() {
        QStringList titles, ruler;
        // Each pair is the number of a title's text and the width of its column. The cells below
        // are built from the same widths: the earnings take 14, 7 and 15, and each other kind 14
        // and 14.
        for (const auto& [text, width] : {std::pair{357, 14},
                                          {653, 7},
                                          {491, 15},
                                          {369, 14},
                                          {491, 14},
                                          {370, 14},
                                          {491, 14},
                                          {495, 14},
                                          {491, 14}}) {
            titles << Pad(text, width);
            ruler << Rule(width);
        }
        lines_ << titles.join(u' ') << ruler.join(u' ');
        // Exemptions run beside the other kinds here, not below the deductions as on the envelope.
        for (int i = 0; i < MaxItemCount(s, {Earning, Allowance, Deduction, Exemption}); ++i) {
            QString line = EarningCell(ItemAt(s, Earning, i), 15) + ItemCell(ItemAt(s, Allowance, i), 14, 14) +
                           ItemCell(ItemAt(s, Deduction, i), 14, 14);
            // Summaries take one character from the name for the amount (13 + 15 instead of 14 +
            // 14); the cell is 30 wide either way.
            if (i < MaxItemCount(s, {Exemption}))
                line +=
                    s.isSummary ? ItemCell(ItemAt(s, Exemption, i), 13, 15) : ItemCell(ItemAt(s, Exemption, i), 14, 14);
            // A line is left out if all its items are hidden, so it leaves no gap in the table.
            if (!line.trimmed().isEmpty()) lines_ << line;
        }
        // The 23 blanks cover name and quantity (14 + 1 + 7 + 1), and the 16 before each further
        // total cover a name and the blanks around it, so that the totals stand below their
        // amounts: 38 + 3 * 30 = 128.
        QString totals = Blanks(23) + Num(15, s.Total(Earning));
        for (const ItemKind kind : {Allowance, Deduction, Exemption}) totals += Blanks(16) + Num(14, s.Total(kind));
        lines_ << ruler.join(u' ') << totals << FullRule;
    }

    // A figure is 50 characters wide. Texts that take the place of one, such as the wage kind or
    // the currency line, are built to the same width.
    static QString Figure(const QString& label, double value) { return Pad(label, 30) + Num(20, value); }
    static QString Figure(int label, double value) { return Figure(PayrollText(label), value); }
    static QString Days(const QString& label, double days) { return Pad(label, 30) + Num(20, 0, days); }
    // Sets two figures side by side, the right one starting after 50 + 5 characters.
    void Line(const QString& left, const QString& right = {}) {
        lines_ << (right.isEmpty() ? left : left + Blanks(5) + right);
    }

    // Both the premiums still to be paid and the employer's cost subtract this sum, so the two
    // sections agree.
    double RemittedPremiums() const { return s.supportAmount + p.ToplamSskTerkinTutari; }

    // The left column lists the premiums, first the ordinary ones and then those of retirees; the
    // right column shows independently how the wage is made up.
    void WritePremiums() {
        const Payslip::Premiums &n = s.ordinaryPremiums, &r = s.retireePremiums;
        const char kind = s.employee.wageKind;
        const QString kindName = kind == 'A'   ? PayrollText(160)
                                 : kind == 'G' ? PayrollText(161)
                                 : kind == 'S' ? PayrollText(162)
                                               : QString();
        // The wage kind belongs to a single employee, so a summary leaves its place empty.
        Line(Days(PayrollText(605), n.days), s.isSummary ? QString() : Pad(652, 30) + kindName.rightJustified(20));
        Line(Days(PayrollText(606), n.leaveDays), Figure(s.employee.isNetPaid ? NetWageText : 288, s.Ucreti));
        Line(Figure(617, n.base));
        Line(Figure(607, n.worker), Figure(613, p.normal_kazanc));
        Line(Figure(608, n.employer), Figure(654, p.top_ek_kazanc));
        Line(Figure(609, n.Total()), Figure(655, p.top_yardim));
        // The rule on the right ends where the full rules do: 50 + 5 + 73 = 128.
        Line(Days(PayrollText(656), r.days), Rule(73));
        Line(Days(PayrollText(657), r.leaveDays), Figure(616, p.top_kazanc));
        Line(Figure(658, r.base), Figure(662, p.top_yasal_kes));
        Line(Figure(659, r.worker), Figure(1513, p.istihkak));
        Line(Figure(660, r.employer), Figure(663, p.top_ozel_kes));
        Line(Figure(661, r.Total()), Figure(534, s.tersBakiye));
        if (o.TabanHesapla) Line(Figure(u"Ödenecek SGK İşvr."_s, s.odenecekSSK));
        // The right figure is what remains to be paid: with premiums of 375 and 0, unemployment
        // shares of 10 and 20, and 50 remitted, it is 355.
        Line(Figure(1512, RemittedPremiums()),
             Figure(240, n.Total() + r.Total() + p.isz_isci + p.isz_isvr - RemittedPremiums()));
        lines_ << FullRule;
    }

    void WriteNet() {
        Line(Figure(1352, s.issizlikmat), Figure(668, p.yuv_miktari));
        if (s.isSummary) Line(Figure(14488, p.ToplamUcretTerkinTutari));
        // A net pay of 0 or less is shown as it is. A positive one is reduced by the refund, but
        // not below 0: 1000 with a refund of 100 gives 900, and 50 gives 0.
        Line(Figure(1353, p.isz_isci),
             Figure(629, p.net_ucret <= 0 ? p.net_ucret : std::max(p.net_ucret - s.Refund(), 0.0)));
        QString right;
        // The test for a rate of 0 also protects the division below. The text and the amount take
        // 42 + 8 = 50 characters, like a figure. The currency has precedence; only without it does
        // a summary show its negative net pays here.
        if (const TZDSVal& decimals = PayrollSession().ZDSVal; o.DovKur != 0 && s.hasCurrencyWage)
            right = Pad(PayrollText(629) + u'(' + o.DovIsim.left(6) + u" Kur: "_s +
                            Num(10, decimals[zdstKur], o.DovKur) + u')',
                        42) +
                    Num(8, decimals[zdstDovFiyat], s.currencyNet / o.DovKur);
        else if (s.isSummary && s.negativeNets < 0)
            right = Figure(1595, s.negativeNets);
        Line(Figure(1354, p.isz_isvr), right);
        // `odenecekSSK` replaces the whole employer's share, including `isz_isvr`, if
        // `TabanHesapla` is set.
        const double premium =
            o.TabanHesapla ? s.odenecekSSK : s.ordinaryPremiums.employer + s.retireePremiums.employer + p.isz_isvr;
        // For example, earnings of 10000 and premiums of 2000, less remitted amounts of 500, 300
        // and 100, cost 11100 if `tas_isvr` is 0. Only summaries print it.
        const double cost =
            p.tas_isvr + p.top_kazanc + premium - RemittedPremiums() - p.ToplamGvTerkinTutari - p.ToplamDVTerkinTutari;
        Line(Figure(1355, p.isz_isci + p.isz_isvr), s.isSummary ? Figure(1279, cost) : QString());
        lines_ << FullRule;
    }

    void WriteTaxes() {
        const bool refunds = s.paidIn.year < FirstYearOfAllowance;
        // The exemption from income tax replaces several figures on the right; the one from stamp
        // tax is tested separately below.
        const bool exempt = s.company.exemptsIncomeTax;
        Line(Figure(670, p.gayri_safi_kazanc), Figure(675, s.kumGvMat));
        Line(Figure(671, p.sak_indirim), Figure(676, s.kumGv));
        Line(Figure(672, p.top_gv_muaf), exempt ? Figure(796, s.kumAsgUcrMat) : Blanks(50));
        Line(Figure(673, p.gv_mat_hes), exempt ? Figure(794, p.ASGUCRGV_IND) : Figure(refunds ? 1086 : 1797, p.vi_mat));
        Line(Figure(349, p.gv_tut), Figure(264, p.gv_tut - p.ToplamGvTerkinTutari));
        // Before 2008 a third figure follows on this line, so an exempt company gets 50 blanks in
        // the second place to keep it in its column.
        Line(Figure(1800, p.ToplamGvTerkinTutari),
             (exempt ? Blanks(50) : Figure(refunds ? 1810 : 680, p.gv_tut - p.vi_mat)) + Blanks(5) +
                 (refunds ? Figure(679, p.vidvtut) : QString()));
        // Subtracts both reductions, whereas the two lines above take off one each: with 1000, 200
        // and 150 they show 800 and 850, and this one 650.
        Line(Figure(550, p.dv_mat_hes), Figure(1871, p.gv_tut - p.ToplamGvTerkinTutari - p.vi_mat));
        Line(Figure(674, p.dv_tut), s.company.exemptsStampTax
                                        ? Figure(795, p.ASGUCRDV_IND)
                                        : Figure(refunds ? u"Net+Öz.Gid.İnd"_s : u"Net+Asg.Geç.İnd"_s, p.net_ucret));
        Line(Figure(14335, p.ToplamDVTerkinTutari),
             p.ToplamDVTerkinTutari != 0 ? Figure(14336, p.dv_tut - p.ToplamDVTerkinTutari) : QString());
        if (s.showsSupport)
            Line(Days(u"Asg. Ücret Desteği Gün Sayısı"_s, s.supportDays),
                 Figure(u"Asgari Ücret Desteği Tutarı"_s, s.supportAmount));
        // Whatever is added after this return appears only on payslips with `showsKhk687`.
        if (!s.showsKhk687) return;
        Line(Figure(14455, p.KHK687_TERKIN_TUTAR), Figure(14456, p.KHK687_GV_TERKIN_TUTAR));
        Line(Figure(14457, p.KHK687_DV_TERKIN_TUTAR));
    }

    void WriteClosing() {
        if (HadNoOvertime(s, o)) lines_ << PayrollText(NoOvertimeText);
        // A footer text of blanks counts as none and gives the standard line. Otherwise `ToOem`
        // converts the text before the placeholders are filled, so the inserted values don't pass
        // through it. Each line of the text becomes a line of the sheet, which is why the carriage
        // returns are removed first.
        if (o.DipNotFileContent.trimmed().isEmpty())
            lines_ << MonthAndYear(s) + u' ' + PayrollText(681) + Blanks(37) + PayrollText(630);
        else
            lines_ << ExpandFooterNote(ToOem(o.DipNotFileContent), s).remove(u'\r').split(u'\n');
    }

    const Payslip& s;
    const puantaj_record& p;
    const PayslipOptions& o;
    QStringList lines_;
};

}  // namespace

QStringList EnvelopeLines(const Payslip& slip, const PayslipOptions& options) {
    return Envelope(slip, options).Lines();
}
QStringList A4Lines(const Payslip& slip, const PayslipOptions& options) { return A4Sheet(slip, options).Lines(); }

// Works on its own copy of the note. `NETODENECEK` has no value, so this placeholder is just
// removed.
QString ExpandFooterNote(QString note, const Payslip& slip) {
    const PayslipEmployee& e = slip.employee;
    std::vector<std::pair<QString, QString>> values = {
        {u"ADI"_s, e.firstName},
        {u"SOYADI"_s, e.lastName},
        {u"SICILNO"_s, e.number},
        {u"SSKNO"_s, e.sskNumber},
        {u"UCRET"_s, Num(20, slip.Ucreti)},
        {u"NETUCRET"_s, Num(20, slip.tpj.net_ucret)},
        {u"DONEM"_s, MonthAndYear(slip)},
        {u"VISIZNET"_s, Num(20, slip.tpj.net_ucret - slip.Refund())},
        {u"NETODENECEK"_s, {}},
    };
    // The accounts are stored as three columns each, so `column` runs from 0 to 8: `BANKANO_1` is
    // 0, `HESAPNO_1` is 2 and `BANKANO_2` is 3. This order of the parts must match the stored one.
    for (int account = 0, column = 0; account < 3; ++account)
        for (const QString& part : {u"BANKANO_"_s, u"SUBENO_"_s, u"HESAPNO_"_s})
            values.emplace_back(part + QString::number(account + 1), e.accounts.value(column++));
    // The asterisks belong to the search text, so `*ADI*` isn't found within `*SOYADI*`. A blank
    // value removes its placeholder without leaving blanks behind.
    for (const auto& [name, value] : values)
        note.replace(u'*' + name + u'*', value.trimmed().isEmpty() ? QString() : value, Qt::CaseInsensitive);
    return note;
}
