/*
 * Prints a framed slip of severance and notice pay, one page for an employee. The click handler
 * settles the date and the filters and passes the date and the source of the amounts to the
 * report. The report walks the filtered employees, skips those without a severance row, and
 * computes the current month and the severance for the others. A Slip then turns the results into
 * fixed-width lines, so the widths of labels, amounts and rules must stay in step throughout.
 */
#include "module/termination/f_kid_ihba.h"

#include <QScopedValueRollback>

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/controls/zel_mask_edit.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/reports/book_choice.h"
#include "framework/reports/rapor_form.h"
#include "module/common/file_text.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/engine/severance/kidem_hesap.h"
#include "module/payslips/report_texts.h"
#include "module/payslips/text_report_thread.h"
#include "module/shell/entered_dates.h"
#include "module/termination/company_severance.h"
#include "module/termination/severance_items.h"
#include "platform/controls/standard.h"
#include "platform/printing/frame_characters.h"
#include "platform/runtime/clock.h"

#include "module/termination/f_kid_ihba.form.inc"

namespace {

// Nothing refers to this object; what counts is that it is constructed when the program starts.
const ProgramForm<TF_KidIhba> registration;

// Frames are drawn with the letters that the printer's own font shows as lines.
constexpr QChar Bar = u'³';
// The widths depend on each other: the left half, a bar, the name and three amounts with a bar
// between them give 71 + 1 + 15 + 3 * (1 + 13) = 129. The item limit fits the 29 lines of the left
// half, since two heading lines and 25 items take 27 of them.
constexpr int LeftWidth = 71, NameWidth = 15, AmountWidth = 13, InnerWidth = 129, MaxItemCount = 25;

QString Rule(int width) { return QString(width, u'Ä'); }
QString Blanks(int width) { return QString(width, u' '); }
// The amount is formatted to `width`, then blanks on its right fill the column up to
// `paddedWidth`.
QString Money(double amount, int width, int paddedWidth) {
    return PadRightBlanks(FormatAmountField(width, AmountDecimals(), false, amount), paddedWidth);
}

// `cross` sets how the rule meets the column bars: Â where columns begin below it, Å where they
// pass through, Á where they end. The caller puts the left half and its junction in front.
QString TableSeparator(QChar cross) {
    return Rule(NameWidth) + cross + Rule(AmountWidth) + cross + Rule(AmountWidth) + cross + Rule(AmountWidth) + u'´';
}

QString TableRow(const QString& name, const SeveranceLine& line) {
    QString row = PadRightBlanks(ToOem(name), NameWidth) + Bar;
    for (const double amount : {line.Yearly, line.Monthly, line.Daily})
        row += Money(amount, AmountWidth - 1, AmountWidth) + Bar;
    return row;
}

// The place of the first letter in "AGS" is added to the first text number, so G gives 161. An
// empty kind counts as A, and an unknown letter gives an empty text.
QString WageKindText(const QString& kind) {
    constexpr int monthly = 160;
    const int place = int(u"AGS"_s.indexOf(kind.isEmpty() ? u'A' : kind.front()));
    return place < 0 ? QString() : PayrollText(monthly + place);
}

// Lays out the slip of one employee. It refers to the current rows of both data sets, so use it
// before either of them moves. It is filled by position, which makes the order of the fields
// matter.
struct Slip {
    const TDataSet& employee;
    const TDataSet& Kidem;
    TDateTime exit;
    Severance pay;
    double taxBase;  // the year's tax base, including the current month

    QString ServiceText() const {
        // Without a length of the year the days can't be split, so the bare count is printed.
        if (pay.YilKacGun == 0) return QString::number(pay.KCalg);
        TCalismaGunuBilesenleri parts;
        parts.GunSayisiniBilesenlerineAyir(pay.KCalg, pay.YilKacGun);
        return u"%1 (%2 Yıl %3 Ay %4 Gün)"_s.arg(pay.KCalg).arg(parts.Yil).arg(parts.Ay).arg(parts.Gun);
    }

    // The left half of lines 6 to 34 of the slip, beside the table of earnings.
    QStringList EmployeeLines() const {
        const auto of = [this](QStringView column) { return ToOem(Text(employee, column)); };
        const auto wide = [](double amount) { return Money(amount, 20, 20); };
        const std::pair<QString, QString> facts[] = {
            {u"İŞYERİ"_s, of(u"ISYERI")},
            {u"SİCİL NO."_s, of(u"SICILNO")},
            {u"SGK SİCİL NO."_s, of(u"SSKNO").trimmed()},
            {u"TC KİMLİK NO."_s, of(u"TCKIMLIK").trimmed()},
            {u"ADI"_s, of(u"ADI")},
            {u"SOYADI"_s, of(u"SOYADI")},
            {u"GÖREVİ"_s, of(u"GOREVI")},
            {u"GİRİŞ TARİHİ"_s, DateToText(pay.GirisTar)},
            {u"ÇIKIŞ TARİHİ"_s, DateToText(exit)},
            {u"AYRILIŞ KODU/NEDENI"_s,
             Text(Kidem, u"AYRILIS_KODU") + u'/' + ToOem(Text(Kidem, u"AYRILIS_NEDENI").simplified())},
            {u"ÜCRET TÜRÜ"_s, WageKindText(pay.UcretNevi)},
            {u"BRÜT ÜCRETİ"_s, wide(pay.Ucreti)},
            {u"AYLIK KIDEM TAZM. TAVANI"_s, wide(pay.Ceiling)},
            {u"YILLIK KIDEM GÜNÜ"_s, QString::number(pay.KidG)},
            {u"İHBAR GÜNÜ"_s, QString::number(pay.IGun)},
            {u"TOPLAM ÇALIŞMA GÜNÜ"_s, ServiceText()},
            {u"KIDEME ESAS ÇALIŞMA GÜNÜ"_s,
             FormatAmountField(20, PayrollSession().ZDSVal[zdstOran], false, pay.KEsasGun)},
            {u"KIDEME ESAS GÜNLÜK KAZANÇ"_s, wide(pay.KEsasKaz)},
            {u"KÜMÜLATİF GV MATRAHI"_s, wide(taxBase)},
        };
        // The explicit QString makes the lambda return a finished text. With Qt's string builder
        // the bare expression could refer to temporaries that are already gone.
        const auto framed = [](const QString& text) { return QString(Bar + PadRightBlanks(text, LeftWidth) + Bar); };
        // Both labels must have 19 characters, as 19 + 17 + 19 + 16 fills the 71 of the left half.
        const auto pair = [&](const QString& left, double first, const QString& right, double second) {
            return framed(left + Money(first, 16, 17) + right + Money(second, 15, 16));
        };
        QStringList lines;
        for (const auto& [label, value] : facts) lines << framed(u' ' + PadRightBlanks(label, 25) + u": "_s + value);
        // The second line stands beside the separator under the table's heading, so its right bar
        // becomes a junction. Moving a fact or a heading line breaks this match.
        lines[1].back() = u'Ã';
        lines << framed({}) << u'Ã' + Rule(LeftWidth) + u'´'
              << pair(u" ASG ÜCR GV TER  : "_s, pay.IAsgUcrGV_IND, u" ASG ÜCR DV TER  : "_s, pay.IAsgUcrDV_IND)
              << framed({}) << framed(u" KIDEM TAZMİNATI :                  İHBAR TAZMİNATI  :"_s) << framed({})
              << pair(u" BRÜT TUTAR      : "_s, pay.Kbrut, u"BRÜT TUTAR       : "_s, pay.IBrut)
              << pair(u" DAMGA VERGİSİ   : "_s, pay.KDamga, u"GELİR VERGİSİ    : "_s, pay.IGv)
              << pair(u" NET TUTAR       : "_s, pay.KNet, u"DAMGA VERGİSİ    : "_s, pay.IDamga)
              << pair(Blanks(19), 0, u"NET TUTAR        : "_s, pay.INet);
        return lines;
    }

    QStringList Lines() const {
        QStringList table = {u"  GELİR NEVİ   ³YILLIK TUTAR ³ AYLIK TUTAR ³GÜNLÜK TUTAR ³"_s, TableSeparator(u'Å')};
        SeveranceLine total;
        // Items after the 25th are neither printed nor added, so the TOPLAM row is the sum of the
        // rows above it.
        for (const SeveranceLine& line : std::span(pay.Lines).first(std::min<size_t>(pay.Lines.size(), MaxItemCount))) {
            // The key is made from the condition's text, so items with the same condition share
            // one name.
            table << TableRow(UnchangedPayroll::Once(u"name of "_s + line.item.Condition().text,
                                                     [&] { return line.item.Name().value_or(QString()); }),
                              line);
            total.Yearly += line.Yearly;
            total.Monthly += line.Monthly;
            total.Daily += line.Daily;
        }

        // Frames a line over the full width. A text that crosses the middle must bring its own bar
        // at column 71, as the heading does with 17 + 28 + 26.
        const auto framed = [](int indent, const QString& text) {
            return QString(Bar + PadRightBlanks(Blanks(indent) + text, InnerWidth) + Bar);
        };
        QStringList lines;
        lines << u'Ú' + Rule(InnerWidth) + u'¿'
              << framed(38, u"T A Z M İ N A T    H E S A P L A M A    T A B L O S U"_s)
              << u'Ã' + Rule(LeftWidth) + u'Â' + Rule(InnerWidth - LeftWidth - 1) + u'´'
              << framed(17, u"TAZMİNATI HESAPLANAN İŞÇİNİN"_s + Blanks(26) + Bar + Blanks(21) + u"TAZMİNATA ESAS"_s)
              << u'Ã' + Rule(LeftWidth) + u'Å' + TableSeparator(u'Â');
        // The left half decides the number of lines. When the table has run out, rows with an
        // empty name keep its column bars going down to the total.
        for (const QString& left : EmployeeLines())
            lines << left + (table.isEmpty() ? TableRow({}, {}) : table.takeFirst());
        // The total's label has 28 characters and its amount is padded to 43, which again gives
        // 71, so the bar meets the junctions above and below.
        lines << u'Ã' + Rule(LeftWidth) + u'Å' + TableSeparator(u'Å')
              << u"³ NET TOPLAM TAZMİNAT      : "_s + Money(pay.Total(), 14, 43) + Bar +
                     TableRow(u"    TOPLAM"_s, total)
              << u'Ã' + Rule(LeftWidth) + u'Á' + TableSeparator(u'Á') << framed(97, u"FİRMA YETKİLİSİ"_s)
              << framed(100, u"KAŞEÄİMZA"_s) << framed(0, {}) << framed(0, {}) << framed(0, {})
              << u'À' + Rule(InnerWidth) + u'Ù';
        return lines;
    }
};

// Takes the date and the choice of amounts by value, so that the report doesn't depend on the
// form's controls while it runs.
class TKidIhbaT : public TTextReportThread {
public:
    TKidIhbaT(TRaporForm& form, TDateTime date, CompanySeverance::Amounts amounts)
        : TTextReportThread(form), date_(date), amounts_(amounts) {}

private:
    void BuildReport() override {
        CompanySeverance rules(CurrentCompany());
        const PayrollParameters P = rules.Parameters();
        TXQuery Master(nullptr);
        Master.SQL()->SetText(u"select * from sicilayotr where "_s + BuildWorkplaceFilter());
        // The restrictions and the order extend the statement set above, so both calls belong
        // between SetText and Open.
        RapFrm->SetWhereClause(Master);
        RapFrm->SetOrderByClause(Master);
        UseFrames();
        Master.Open();
        const UnchangedPayroll unchanged(Master);
        for (; !Master.Eof() && !Terminated(); Master.Next()) {
            const RowsOf found = KidemOf(Master);
            // Skipped before the page break, so that an employee without a severance row leaves no
            // blank page.
            if (found.IsEmpty()) continue;
            const TDataSet& Kidem = *found.begin();
            // Declared inside the loop, so that each employee starts with a new record. Its tax
            // base is added to the stored one: 40,000 stored and 5,000 for the current month print
            // as 45,000.
            puantaj_record pj;
            CalculateBrut2Net(pj, P, {.SicilNo = Text(Master, u"SICILNO")});
            const TDateTime exit = ExitDateOr(Kidem, date_);
            BreakPage();
            WriteLines(
                Slip{Master, Kidem, exit, rules.Of(Kidem, exit, amounts_), Amount(Master, u"GV_MAT") + pj.gv_mat_hes}
                    .Lines());
        }
    }

    const TDateTime date_;  // the exit date of employees who haven't left
    const CompanySeverance::Amounts amounts_;
};

}  // namespace

void TF_KidIhba::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk2::FormCreate(Sender);
    f_tarih->SetText(DateToText(Today()));
    Baslik->SetText({});
}

void TF_KidIhba::f_tarihExit(TObject*) { DateOrToday(*f_tarih); }

void TF_KidIhba::RaporBtn1Click(TObject* Sender) {
    // Checked first, because DateOrToday overwrites the text and it would then parse. After a bad
    // date the click only shows today's date; a second click prints with it.
    const bool isDate = ParseDate(f_tarih->Text()).has_value();
    const TDateTime date = DateOrToday(*f_tarih);
    if (!isDate) return;
    TZuvuOnSorguFormEk2::RaporBtn1Click(Sender);
    // A single employee is found by his number, without the quick filters, since he may have left in a month that is
    // closed by now.
    if (const QString number = sicilno1->Text().trimmed(); !number.isEmpty() && number == sicilno2->Text().trimmed()) {
        // Applies when both boxes hold the same text, say 17 and 17; for 17 to 20 the quick
        // filters stay. The range is set after the clearing, which would otherwise drop it, and
        // the users' own restrictions are put back last.
        constexpr int numberField = 0, numberText = 580;
        ClearRestrictions();
        RestrictRange(numberField, numberText, number, number);
        RestoreUsersRestrictions();
    }
    // The former value returns when the handler ends, also through an exception, so this must
    // stand before RunReport and in the same scope.
    const QScopedValueRollback classic(ThreadUsesClassicBook, true);  // for its frames, also in a scheduled run
    RunReport<TKidIhbaT>(date,
                         chkDegisenDegBasim->Checked() ? CompanySeverance::Stored : CompanySeverance::CalculatedAtExit);
}

#include "moc_f_kid_ihba.cpp"
