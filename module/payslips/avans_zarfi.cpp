/*
 * Prints advance envelopes as blocks of text, one or two side by side, with a page break after
 * every block. The form turns its lists and the item number into an EnvelopeOrder and hands it to
 * a report thread. The thread first settles which payroll items count as advances, then walks
 * through the selected employees, looks up what each one gets and writes a block if there is
 * something to hand out.
 */
#include "module/payslips/avans_zarfi.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/reports/rapor_form.h"
#include "module/common/file_text.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/engine/results/month_results.h"
#include "module/payslips/list_reports.h"
#include "module/payslips/report_texts.h"
#include "module/payslips/text_report_thread.h"
#include "module/shell/item_names.h"
#include "module/shell/refusal.h"
#include "platform/controls/standard.h"
#include "platform/runtime/clock.h"

#include "module/payslips/avans_zarfi.form.inc"

namespace {

const ProgramForm<TF_AvansZ> registration;

enum Caption { Done = 488, AllAdvancesText = 1292, Narrow = 1293, Wide = 1294 };
// The form takes the kind from the position in sec2 plus one. All advances is the fourth entry
// there, after the three item kinds, so this number and the order in which FormCreate fills the
// list must stay in step.
constexpr int AllAdvances = 4, LastDeduction = 24;
// Two envelopes take 17 + 40 + 65 + 40 = 162 characters if no text is longer than its column.
constexpr int Margin = 17, EnvelopeWidth = 40, Gap = 65, AmountWidth = 16;

struct EnvelopeOrder {
    CompanyMonth month;
    QString X_Unvan;
    int x_dg = 1;  // number of envelopes side by side
    ItemKey item;  // with the kind AllAdvances for all advances
};

struct Envelope {
    QString number, name;
    double amount = 0;
};

class TAvansZa : public TTextReportThread {
public:
    TAvansZa(TRaporForm& form, EnvelopeOrder order) : TTextReportThread(form), order_(std::move(order)) {}

private:
    void BuildReport() override {
        std::optional<MonthResults> results;
        // Has to run before the next line, because it sets isPaidAsWage_. For a single item the
        // month's results aren't opened at all.
        if (order_.item.kind == AllAdvances) FindAdvanceItems();
        if (isPaidAsWage_) results.emplace(order_.month);

        TXQuery Sicilayotr(nullptr);
        Sicilayotr.SQL()->SetText(
            Sql(u"select isyeri,sicilno,adi,soyadi from sicilayotr where isyeri = %1", order_.month.company));
        RapFrm->SetWhereClause(Sicilayotr);
        RapFrm->SetOrderByClause(Sicilayotr);
        // The loop has no step of its own: the inner loop moves the query on by up to x_dg
        // employees. As Eof is checked first, `across` holds at least one envelope when front()
        // and back() are read.
        for (Sicilayotr.Open(); !Sicilayotr.Eof() && !Terminated();) {
            std::vector<Envelope> across;
            for (; int(across.size()) < order_.x_dg && !Sicilayotr.Eof(); Sicilayotr.Next())
                across.push_back(EnvelopeOf(Sicilayotr, results));
            // A block is left out only if both its envelopes are zero. An employee without an
            // advance still appears beside one who has an advance.
            if (across.front().amount != 0 || across.back().amount != 0) WriteEnvelopeBlock(across);
        }
    }

    // Advances are items whose name contains "AVANS".
    void FindAdvanceItems() {
        for (const TXQuery& item : Rows(u"SELECT * FROM KYKM_AD ORDER BY TIP, SIRA_NO"_s)) {
            if (!Text(item, u"KYKM_ADI").contains(u"AVANS", Qt::CaseInsensitive)) continue;
            const auto [kind, number] = ItemKey::OfRow(item);
            // One advance among the earnings or allowances is enough, and later items don't reset
            // it.
            isPaidAsWage_ |= IsPay(kind);
            if (kind == Deduction && number >= 1 && number <= LastDeduction) deductions_.push_back(number);
        }
    }

    // For a single item, the amount is that of its PUANTAJ line, and an employee without such a
    // line gets an empty envelope. For all advances, the net wage comes first, and the deductions
    // are added up only if it is zero or wasn't opened. A net wage of 3,000 gives 3,000 whatever
    // the deductions are; without one, deductions of 500 and 250 give 750.
    Envelope EnvelopeOf(const TDataSet& employee, const std::optional<MonthResults>& results) const {
        const EmployeeMonth month = order_.month.Employee(Text(employee, u"SICILNO"));
        Envelope envelope{month.employee, NameOf(employee)};
        // Adds to the amount, so that several deductions can be summed, and returns false if the
        // employee has no line for the item.
        const auto takeLine = [&](ItemKey item) {
            TXQuery Puantaj(nullptr);
            if (!Puantaj.RecSQL(Sql(u"SELECT TUTAR FROM PUANTAJ WHERE %1 AND %2", month.Condition(), item.Condition())))
                return false;
            envelope.amount += Amount(Puantaj, u"TUTAR");
            return true;
        };
        if (order_.item.kind != AllAdvances) return takeLine(order_.item) ? envelope : Envelope();
        if (results) envelope.amount = results->OpenPart(month.employee).net_ucret;
        if (envelope.amount == 0)
            for (const int number : deductions_) takeLine({Deduction, number});
        return envelope;
    }

    // Empty strings are blank lines, which WriteEnvelopeBlock recognises. They stand at the same
    // positions for every employee, so two envelopes can be joined line by line.
    QStringList LinesOf(const Envelope& envelope) const {
        return {{},
                {},
                u"SİCİL NO        : "_s + envelope.number,
                u"İŞ YERİ ÜNVANI  : "_s + order_.X_Unvan,
                u"TARİH           : "_s + DateToText(Today()),
                u"AD SOYAD        : "_s + envelope.name,
                u"AVANS TUTARI    : "_s + PaddedAmount(AmountWidth, envelope.amount),
                {},
                {},
                {},
                u"                              İ M Z A   "_s,
                u"                      --------------------"_s};
    }

    // With an odd number of employees, the last envelope has none to its right.
    void WriteEnvelopeBlock(const std::vector<Envelope>& across) {
        QStringList lines = LinesOf(across.front());
        QStringList right = across.size() > 1 ? LinesOf(across.back()) : QStringList();
        for (QString& line : right) line = PadRightBlanks(line, EnvelopeWidth);
        // Replaced after the padding, so this line keeps its own length. Its dashes start further
        // to the right than those of the left envelope.
        if (!right.isEmpty()) right.last() = u"                           --------------------"_s;
        for (qsizetype i = 0; i < lines.size(); ++i) {
            if (lines[i].isEmpty()) continue;
            lines[i] = QString(Margin, u' ') + PadRightBlanks(lines[i], EnvelopeWidth);
            if (!right.isEmpty()) lines[i] += QString(Gap, u' ') + right[i];
        }
        WriteLines(lines << QString());
        BreakPage();
    }

    void FinishReport() override {
        RapFrm->ShowStatus(PayrollText(Done));
        RapFrm->RapFormat_Draft(1, 1, SatirNo, 2);
        RapFrm->RapFormat();
    }

    // The thread's own copy, so later changes in the window don't reach a running report.
    const EnvelopeOrder order_;
    bool isPaidAsWage_ = false;  // an earning or allowance is an advance, so the net wage is handed out
    // Numbers from 1 to LastDeduction, found by FindAdvanceItems; empty if a single item is
    // printed.
    std::vector<int> deductions_;
};

}  // namespace

void TF_AvansZ::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk2::FormCreate(Sender);
    for (const int caption : {Narrow, Wide}) sec1->Items()->Add(PayrollText(caption));
    for (const int kind : {Earning, Allowance, Deduction}) sec2->Items()->Add(NameOfKind(kind));
    sec2->Items()->Add(PayrollText(AllAdvancesText));
    sec1->SetItemIndex(0);
    sec2->SetItemIndex(0);
    sec2Click(Sender);
    // All advances isn't an item kind, so 0 is passed for it.
    BindItemName(
        *kyno_adi, *kyno, [this] { return sec2->ItemIndex() + 1 == AllAdvances ? 0 : sec2->ItemIndex() + 1; }, sec2);
}

// Each kind numbers its items separately, so the look-up offers only items of the chosen kind.
void TF_AvansZ::sec2Click(TObject*) { kykm_rehber->LURestriction = Sql(u"tip = %1", sec2->ItemIndex() + 1); }

void TF_AvansZ::FormShow(TObject* Sender) {
    TZuvuOnSorguFormEk2::FormShow(Sender);
    Baslik->SetText({});
}

void TF_AvansZ::RaporBtn1Click(TObject* Sender) {
    // Both lists count from 0: the first width gives one envelope across, the second two.
    EnvelopeOrder order{
        CompanyMonth::Current(*sirket), Text(*sirket, u"UNVAN"), sec1->ItemIndex() + 1, {sec2->ItemIndex() + 1}};
    // Refuse doesn't return, so no report window opens without a number. With all advances a
    // number may be typed, but EnvelopeOf doesn't use it.
    if (const QString number = kyno->Text().trimmed(); !number.isEmpty())
        order.item.number = int(TextToIntStrict(number));
    else if (order.item.kind != AllAdvances)
        Refuse(*kyno, u"Kazanç/Yardım numarasını Giriniz! "_s);
    TZuvuOnSorguFormEk2::RaporBtn1Click(Sender);
    TRaporThread::Run<TAvansZa>(CreateReportWindow(*this), std::move(order));
}

#include "moc_avans_zarfi.cpp"
