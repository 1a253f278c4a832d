// Measures one month of a company with 10,000 employees and 36 months of history, in the order in which the clerk
// works. Each step is compared with the bare cost of its rows: the driver reads the month once, and the database itself
// writes as many rows as the step stores. The statements for each employee are counted, too, since they matter most on
// a server. EMPLOYEES sets another size.

#include <benchmark/benchmark.h>

#include <QApplication>
#include <QTemporaryDir>
#include <ctime>

#include "framework/controls/zel_edit.h"
#include "framework/foundation/desktop_library.h"
#include "module/accounting/tests/books_desktop.h"
#include "module/banks/formats/bank_text_file_manager.h"
#include "module/banks/runs/payment_run.h"
#include "module/banks/runs/salary_file.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/engine/lines/difference_payroll.h"
#include "module/payslips/bordro_zarfi.h"
#include "module/payslips/yatay_bordro.h"
#include "module/period/month_transfer.h"
#include "module/sgk_online/premium/declaration_xml.h"
#include "module/sgk_online/premium/premium_employees.h"
#include "module/sgk_online/premium/premium_run.h"
#include "module/wagecodes/script_manager.h"
#include "platform/controls/standard.h"
#include "platform/runtime/string_list.h"
#include "tests/bench_support/counted_statements.h"
#include "tests/support/opened_documents.h"
#include "tests/support/report_user.h"
#include "tests/support/temporary_home.h"

namespace {

double CpuSeconds(const std::function<void()>& work) {
    const std::clock_t start = std::clock();
    work();
    return double(std::clock() - start) / CLOCKS_PER_SEC;
}

// The rows that a step stores. For the comparison they are copied with another value in `keyColumn`.
struct WrittenRows {
    QString table, keyColumn = u"AY"_s, value = u"3"_s;
};

// Each step returns the number of employees that it has processed.
class LargeCompany : public CountedStatements, public BooksDesktop {
public:
    LargeCompany() {
        Grow(qEnvironmentVariableIsSet("EMPLOYEES") ? qEnvironmentVariableIntValue("EMPLOYEES") : 10'000, 36);
        // Closed months also leave ledger cards and copies of the employee's card.
        Do("INSERT INTO TBLKARTX (ISYERI, SICILNO, YIL, AY) SELECT ISYERI, SICILNO, YIL, AY FROM TBLPUAN; "
           "INSERT INTO TBLSICILGECMIS (ISYERI, SICILNO, YIL, AY, AYICI) SELECT ISYERI, SICILNO, YIL, AY, 0 FROM "
           "TBLPUAN");
        // The sample's other employees have no totals of past months, so their past months are deleted.
        Do("DELETE FROM TBLSICILAY WHERE YIL * 12 + AY < (SELECT SIMDIKIYIL * 12 + SIMDIKIAY FROM TBLSIRKET WHERE "
           "ISYERI = TBLSICILAY.ISYERI) AND SICILNO NOT IN (SELECT SICILNO FROM TBLPUAN)");
    }

    int Employees() { return EmployeesIn(u"SICILAY"_s); }

    int Calculation() {
        const TBordroGlobalQueries queries(month_);
        TXQuery employees(nullptr);
        employees.RecSQL(Sql(u"SELECT SICILNO FROM SICILAY WHERE %1", month_.Condition()));
        const UnchangedPayroll unchanged(employees);
        puantaj_record Pj;
        int paid = 0;
        for (const TXQuery& row : ::Rows(employees)) {
            CalculateBrut2Net(Pj, queries.Parameters(), {.SicilNo = Text(row, u"SICILNO")});
            paid += Pj.net_ucret > 0;
        }
        return paid;
    }
    int Register() { return Register(Open<TYatay_bordro>(140)); }
    int DifferenceRegister() { return Register(OpenForDifference<TYatay_bordro>(112)); }
    int Register(TYatay_bordro& form) {
        TRaporForm& report = RunReport(form);
        const int rows = report.RaporBook->LastRow();
        report.Close();
        return rows;
    }
    int Payslips() { return Payslips(Open<TBordroZarfi>(141)); }
    int DifferencePayslips() { return Payslips(OpenForDifference<TBordroZarfi>(113)); }
    int Payslips(TBordroZarfi& form) {
        const OpenedDocuments opened;
        form.basimtip->SetItemIndex(int(PayslipFormat::Design));
        form.cbTopluBasim->SetChecked(true);
        RunReport(form).Close();
        QFile pdf(opened.targets.value(0));
        return pdf.open(QIODevice::ReadOnly) ? int(pdf.readAll().count("/MediaBox")) : 0;
    }
    int BankFile() {
        constexpr int garanti = 20;
        BatchRun run(PaymentRunJob());
        CreatePaymentRun(run, {});
        TXQuery employees(nullptr);
        employees.SQL()->SetText(u"SELECT ISYERI, SICILNO, ADI, SOYADI FROM SICILAYOTR ORDER BY ISYERI, SICILNO"_s);
        return WriteSalaryFile(TBankTextFileManager().GetBankByIndex(garanti),
                               {employees, {.BankaKodu = u"0999"_s, .DosyaAdi = folder_.filePath(u"maas.txt"_s)}})
            .count;
    }
    int Declaration() {
        const PremiumOptions options{.month = month_, .cumulates = true, .isXml = true};
        const std::vector<CompanyDeclaration> files = PremiumRun(options, PremiumSelectionSql(options)).Declare();
        DeclarationXml(files.at(0).data).Save(folder_.filePath(u"bildirge.xml"_s));
        return files[0].persons;
    }
    int Voucher() {
        Transfer();
        return Balance(u"7"_s) > 0 && Balance() == 0 ? EmployeesIn(u"MUHDETAY"_s) : 0;
    }
    // Calculates the difference payroll of last month after a raise for everybody.
    int Difference() {
        Change(Sql(u"UPDATE TBLSICILAY SET UCRETI = UCRETI * 1.1 WHERE %1", OfMonth()));
        const DifferenceRun difference{past_.year, past_.month, month_.year, month_.month};
        BatchRun({}).Together([&] {
            RebuildDifferenceLines(difference, [](int) {});
            TFarkScriptManager(difference).DoExecuteForAllSicils();
            TFarkBrutlestirme(difference).Brutlestir();
        });
        return Rows(Sql(u"SELECT COUNT(DISTINCT SICILNO) FROM FPUANTAJ WHERE %1", past_.Condition())).at(0).toInt();
    }
    // Does the same when all wages are agreed as net, so that the raise is one of the net.
    int NetDifference() {
        Change(u"UPDATE TBLSICILAY SET NETTENGIT = 'E', NETI = ROUND(UCRETI * 0.72, 2)"_s);
        const int owed = Difference();
        Change(u"UPDATE TBLSICILAY SET NETTENGIT = 'H', NETI = 0"_s);
        return owed;
    }
    int DifferencePayments() {
        BatchRun run(PaymentRunJob());
        CreateDifferencePaymentRun(run, past_, {});
        return Rows(u"SELECT COUNT(*) FROM BANKA"_s).at(0).toInt();
    }
    int Closing() {
        BatchRun run(MonthTransferJob());
        SirketDevret(run, month_, NewLines::ThirtyDays, true);
        return EmployeesIn(u"KARTX"_s);
    }

    // Measures the bare cost of reading the month and writing the rows. What is written are copies of the month's own
    // rows, and is rolled back.
    double BareSeconds(const std::vector<WrittenRows>& written) {
        // Reads the payroll lines by employee. By the index of the month, the database would scan the whole file for
        // each item.
        const QString selects[] = {
            Sql(u"SELECT * FROM TBLSICILAY WHERE %1", OfMonth()),
            Sql(u"SELECT * FROM TBLPUANTAJ WHERE %1 AND SICILNO IN (SELECT SICILNO FROM TBLSICILAY WHERE %1) ORDER BY "
                "SICILNO",
                OfMonth())};
        Driver().Begin();
        const double seconds = CpuSeconds([&] {
            for (const QString& select : selects)
                for (const auto rows = Driver().Execute(select); rows->Next();)
                    for (size_t i = 0; i < rows->Columns().size(); ++i) benchmark::DoNotOptimize(rows->Value(int(i)));
            for (const WrittenRows& rows : written)
                CopyRows(Driver(), rows.table, rows.keyColumn, rows.value,
                         rows.keyColumn == u"AY" ? OfMonth().text : u"1 = 1"_s);
        });
        Driver().RollBack();
        return seconds;
    }

private:
    Raw OfMonth() const { return month_.ConditionOfAllParts(); }
    int EmployeesIn(const QString& table) {
        return Rows(Sql(u"SELECT COUNT(DISTINCT SICILNO) FROM %1 WHERE %2", Raw(table), OfMonth())).at(0).toInt();
    }

    template <class Form>
    Form& OpenForDifference(int program) {
        auto& form = Open<Form>(program);
        form.f_yil->SetText(QString::number(past_.year));
        form.f_ay->SetText(QString::number(past_.month));
        return form;
    }

    const CompanyMonth month_ = CompanyMonth::Current(u"01"_s);
    const CompanyMonth past_ = month_.Shifted(-1);
    const QTemporaryDir folder_;
};

}  // namespace

int main(int argc, char** argv) {
    const TemporaryHome home;
    QApplication application(argc, argv);
    const DesktopLibrary desktop;
    benchmark::Initialize(&argc, argv);
    LargeCompany company;
    const int employees = company.Employees();
    const struct {
        const char* name;
        int (LargeCompany::*work)();
        std::vector<WrittenRows> written;
    } steps[] = {
        {"Calculation", &LargeCompany::Calculation},
        {"Register", &LargeCompany::Register},
        {"Payslips", &LargeCompany::Payslips},
        {"BankFile", &LargeCompany::BankFile, {{u"TBLBANKA"_s, u"ISYERI"_s, u"'99'"_s}}},
        {"Declaration", &LargeCompany::Declaration},
        {"Voucher", &LargeCompany::Voucher, {{u"TBLMUHAGEC"_s}, {u"TBLMUHDETAY"_s}}},
        {"Difference", &LargeCompany::Difference, {{u"TBLPUANTAJ"_s}}},
        {"DifferenceRegister", &LargeCompany::DifferenceRegister},
        {"DifferencePayslips", &LargeCompany::DifferencePayslips},
        {"DifferencePayments", &LargeCompany::DifferencePayments, {{u"TBLBANKA"_s, u"ISYERI"_s, u"'99'"_s}}},
        {"NetDifference", &LargeCompany::NetDifference, {{u"TBLPUANTAJ"_s}}},
        {"Closing",
         &LargeCompany::Closing,
         {{u"TBLSICILAY"_s}, {u"TBLPUANTAJ"_s}, {u"TBLPUAN"_s}, {u"TBLKARTX"_s}, {u"TBLSICILGECMIS"_s}}},
    };
    const auto measure = [&](benchmark::State& state, const auto& step) {
        double seconds = 0;
        int served = 0;
        const int sent = company.Count();
        for (auto _ : state) seconds = CpuSeconds([&] { served = (company.*step.work)(); });
        state.counters["statements_each"] = double(company.Count() - sent) / employees;
        const double bare = company.BareSeconds(step.written);
        state.counters["bare_s"] = bare;
        state.counters["times_bare"] = seconds / bare;
        state.counters["served"] = served;
        // The sample's own few employees may be left out: one has no account, another no cost centre, and most have no
        // past months.
        if (served < employees - 15) state.SkipWithError("the step has left employees out");
    };
    for (const auto& step : steps)
        benchmark::RegisterBenchmark(step.name, [&](benchmark::State& state) { measure(state, step); })
            ->Iterations(1)
            ->MeasureProcessCPUTime()
            ->Unit(benchmark::kSecond);
    benchmark::RunSpecifiedBenchmarks();
}
