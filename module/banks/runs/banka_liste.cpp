/*
 * Prints the employees who are paid through one bank and one chosen account, with a total for each
 * company and a grand total. The form checks the bank code, copies its controls into
 * BankListOptions and starts TSorguThread. The thread first loads the payments into a map under
 * EmployeeKey, then goes through the selected SICILAYOTR rows and prints those that the map
 * contains. The current company's number, row counter and total are kept between rows, so the rows
 * must arrive grouped by company.
 */
#include "module/banks/runs/banka_liste.h"

#include <unordered_map>

#include "framework/controls/code_name.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/messages.h"
#include "framework/reports/list_report_thread.h"
#include "framework/reports/rapor_form.h"
#include "module/banks/runs/bank_names.h"
#include "module/banks/runs/bank_payments.h"
#include "module/common/iban_core_lib.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/refusal.h"
#include "platform/controls/standard.h"

#include "module/banks/runs/banka_liste.form.inc"

namespace {

const ProgramForm<TBanka_Liste> registration;

constexpr int NoBankText = 1290;

struct BankListOptions {
    QString bankakodu;
    int BNo = 1;  // number of the account on the card, from 1
    bool SicilNoBasilsin = true;
    bool BKBasilsin = true;
};

class TSorguThread : public TListReportThread {
public:
    // The thread keeps its own copy of the options, so changes on the form don't affect a report
    // that is already running.
    TSorguThread(TRaporForm& form, BankListOptions options) : TListReportThread(form), options_(std::move(options)) {}

private:
    struct ListedPayment {
        BankAccount account;
        QString branchName;
        double amount = 0;
    };

    void BuildReport() override {
        const std::unordered_map<QString, ListedPayment> paid = ReadListedPayments();
        TXQuery STQuery(nullptr);
        OpenSelected(STQuery, Sql(u"SELECT * FROM SICILAYOTR WHERE SICILNO IN (SELECT SICILNO FROM SICIL WHERE "
                                  "ISYERI=SICILAYOTR.ISYERI AND SICILNO=SICILAYOTR.SICILNO AND %1=%2)",
                                  ColumnOfSlot(u"BANKA"), options_.bankakodu));
        ForEachRow(STQuery, [&] {
            // company_ starts without a value, which differs from any text, so the first row opens
            // a company even if its code is empty. A company gets its title and totals even when
            // none of its employees is in the map.
            if (const QString company = Text(STQuery, u"ISYERI"); company != company_) BeginCompany(company);
            if (const auto found = paid.find(EmployeeKey(STQuery)); found != paid.end())
                WriteEmployee(STQuery, found->second);
        });
        // Without any rows no company was begun, so the column headers are written here.
        // EndCompany then closes the last company, or writes a zero total if there was none.
        if (!company_) WriteHeader(Columns());
        EndCompany();
        WriteTotal(u"G.TOPLAM"_s, GenTut);
    }

    Raw ColumnOfSlot(QStringView column) const { return {SlotColumn(column, options_.BNo)}; }

    // Reads the employees whose account is at the chosen bank and who get any amount in the payment run. The account
    // must have a branch that is defined for the bank, or no branch but an IBAN.
    std::unordered_map<QString, ListedPayment> ReadListedPayments() const {
        std::unordered_map<QString, ListedPayment> paid;
        for (const TXQuery& row :
             Rows(Sql(u"SELECT SICIL.ISYERI, SICIL.SICILNO, %1, SUBEISIM, %2 FROM SICIL INNER JOIN BANKA ON "
                      "(BANKA.ISYERI=SICIL.ISYERI AND BANKA.SICILNO=SICIL.SICILNO) LEFT JOIN BANKA_SUBE ON "
                      "(BANKA_SUBE.BANKAKODU=%3 AND BANKA_SUBE.SUBEKODU=%4) WHERE %3=%5 AND "
                      "(BANKA_SUBE.SUBEKODU IS NOT NULL OR COALESCE(%4,'')='') AND "
                      "(TUTAR_1>0 OR TUTAR_2>0 OR TUTAR_3>0 OR TUTAR_4>0)",
                      Raw(AccountColumnsOf(options_.BNo)), ColumnOfSlot(u"TUTAR"), ColumnOfSlot(u"BANKA"),
                      ColumnOfSlot(u"SUBE"), options_.bankakodu))) {
            const BankAccount account = AccountOf(row, options_.BNo);
            // The query lets through accounts with an empty branch, and this line drops those that
            // have no IBAN either.
            if (account.branch.isEmpty() && account.iban.isEmpty()) continue;
            // The query accepts an amount in any of the four accounts, but the list shows the
            // chosen one. With TUTAR_1 = 0, TUTAR_2 = 500 and BNo = 1, the employee is listed with
            // 0.
            paid[EmployeeKey(row)] = {account, Text(row, u"SUBEISIM"),
                                      RoundDecimal(Amount(row, ColumnOfSlot(u"TUTAR").text), 2)};
        }
        return paid;
    }

    // WriteEmployee must add its values in this same order and under the same two options. The
    // IBAN column stays even when the database has no IBAN, only with an empty heading, so the
    // number of columns depends on the options alone.
    std::vector<ReportColumn> Columns() const {
        // Picks the heading that belongs to the chosen account: with BNo = 4, the first use below
        // takes text 1791.
        const auto ofSlot = [&](std::array<int, BankSlotCount> texts) {
            return PayrollText(texts[size_t(options_.BNo - 1)]);
        };
        std::vector<ReportColumn> columns{{PayrollText(382)}};
        if (options_.SicilNoBasilsin) columns.push_back({PayrollText(580)});
        columns.insert(columns.end(), {{PayrollText(581)}, {PayrollText(582)}, {PayrollText(1477)}});
        if (options_.BKBasilsin) columns.push_back({ofSlot({446, 447, 448, 1791})});
        columns.insert(columns.end(), {{ofSlot({707, 709, 711, 1792})},
                                       {PayrollText(189)},
                                       {ofSlot({708, 710, 712, 1793})},
                                       {IsVersionAtLeast4014() ? PayrollText(-4390) : QString()},
                                       AmountColumn(PayrollText(491))});
        return columns;
    }

    // The previous company has to be closed before the counters are reset, because EndCompany
    // prints TopTut. GenTut is left alone, since it runs through all companies.
    void BeginCompany(const QString& company) {
        if (company_) {
            EndCompany();
            WriteTitle({});
            // Otherwise the title of the first company would be printed on the pages of the others.
            RunLater([this] { RapFrm->RaporBook->SetPrintTitles({}); });
        }
        company_ = company;
        SiraNo = 0;
        TopTut = 0;
        TXQuery Sirket(nullptr);
        Sirket.RecSQL(Sql(u"SELECT UNVAN, SIMDIKIAY, SIMDIKIYIL FROM SIRKET WHERE ISYERI=%1", company));
        WriteOverflowingTitle({u"Ünvan"_s, Text(Sirket, u"UNVAN")});
        WriteTitle({u"Tarih"_s, QString(Text(Sirket, u"SIMDIKIAY") + u" / "_s + Text(Sirket, u"SIMDIKIYIL"))});
        WriteHeader(Columns());
    }

    void EndCompany() {
        EndGroups();
        WriteTotal(u"TOPLAM"_s, TopTut);
    }

    void WriteEmployee(const TXQuery& employee, const ListedPayment& paid) {
        Values values{++SiraNo};
        if (options_.SicilNoBasilsin) values.push_back(Text(employee, u"SICILNO"));
        values.insert(values.end(), {Text(employee, u"ADI"), Text(employee, u"SOYADI"), Text(employee, u"TCKIMLIK")});
        if (options_.BKBasilsin) values.push_back(paid.account.bank);
        values.insert(values.end(), {paid.account.branch, paid.branchName, paid.account.number,
                                     FormatIBAN(paid.account.iban), paid.amount});
        WriteRow(std::move(values));
        // Both totals add amounts that were already rounded, so they agree with the printed rows:
        // two payments of 10.004 give 20.00 and not 20.01.
        TopTut += paid.amount;
        GenTut += paid.amount;
    }

    void WriteTotal(const QString& label, double total) {
        // Blank values fill all but the last two columns, which puts the label under the IBAN and
        // the total under the amount. With both options on there are 11 columns, so 9 stay blank.
        Values values(Columns().size() - 2);
        values.insert(values.end(), {label, RoundDecimal(total, 2)});
        WriteSummary(std::move(values));
    }

    const BankListOptions options_;
    std::optional<QString> company_;
    int SiraNo = 0;
    double TopTut = 0, GenTut = 0;
};

}  // namespace

// Employees who left in an earlier month are also listed, since they may still be paid.
void TBanka_Liste::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormCreate(Sender);
    GirCikKisitAt = false;
    needsEmployeeMonth = false;
}

void TBanka_Liste::Banka_kodu_rehClick(TObject*) { PickInto(*Banka_Kodu, BankLookup()); }

void TBanka_Liste::RaporBtn1Click(TObject* Sender) {
    const QString bank = Banka_Kodu->Text().trimmed();
    // The bank is checked before the inherited handler runs and before a thread is started, since
    // the report's queries depend on its code.
    if (bank.isEmpty()) Refuse(*Banka_Kodu, NoBankText);
    TZuvuOnSorguFormEk::RaporBtn1Click(Sender);
    RunReport<TSorguThread>(BankListOptions{.bankakodu = bank,
                                            .BNo = RGBanka->ItemIndex() + 1,
                                            .SicilNoBasilsin = chbSicilBasim->Checked(),
                                            .BKBasilsin = chbBankaKodBasim->Checked()});
}

#include "moc_banka_liste.cpp"
