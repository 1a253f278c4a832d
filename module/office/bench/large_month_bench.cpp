// One month of a company of 10,000 employees with 36 months behind them, in the order in which the clerk does it. Each
// step stands beside the bare cost of its rows: the month read once by the driver, and as many rows as the step stores
// written by the database itself. EMPLOYEES gives another size.

#include <benchmark/benchmark.h>

#include <QApplication>
#include <QTemporaryDir>
#include <ctime>

#include "framework/foundation/desktop_library.h"
#include "module/accounting/tests/books_desktop.h"
#include "module/banks/formats/bank_text_file_manager.h"
#include "module/banks/runs/payment_run.h"
#include "module/banks/runs/salary_file.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/payslips/bordro_zarfi.h"
#include "module/payslips/yatay_bordro.h"
#include "module/period/month_transfer.h"
#include "module/sgk_online/premium/declaration_xml.h"
#include "module/sgk_online/premium/premium_employees.h"
#include "module/sgk_online/premium/premium_run.h"
#include "platform/controls/standard.h"
#include "platform/runtime/string_list.h"
#include "tests/support/opened_documents.h"
#include "tests/support/report_user.h"
#include "tests/support/temporary_home.h"

namespace {

double CpuSeconds(const std::function<void()>& work) {
    const std::clock_t start = std::clock();
    work();
    return double(std::clock() - start) / CLOCKS_PER_SEC;
}

class LargeCompany : public BooksDesktop {
public:
    LargeCompany() {
        Grow(qEnvironmentVariableIsSet("EMPLOYEES") ? qEnvironmentVariableIntValue("EMPLOYEES") : 10'000, 36);
    }

    void Calculation() {
        const TBordroGlobalQueries queries(month_);
        const UnchangedPayroll unchanged;
        puantaj_record Pj;
        for (const QString& number : Rows(Sql(u"SELECT SICILNO FROM SICILAY WHERE %1", month_.Condition())))
            CalculateBrut2Net(Pj, queries.Parameters(), {.SicilNo = number});
    }
    void Register() { RunReport(Open<TYatay_bordro>(140)).Close(); }
    void Payslips() {
        const OpenedDocuments opened;
        auto& form = Open<TBordroZarfi>(141);
        form.basimtip->SetItemIndex(int(PayslipFormat::Design));
        form.cbTopluBasim->SetChecked(true);
        RunReport(form).Close();
    }
    void BankFile() {
        constexpr int garanti = 20;
        BatchRun run(PaymentRunJob());
        CreatePaymentRun(run, {});
        TXQuery employees(nullptr);
        employees.SQL()->SetText(u"SELECT ISYERI, SICILNO, ADI, SOYADI FROM SICILAYOTR ORDER BY ISYERI, SICILNO"_s);
        WriteSalaryFile(TBankTextFileManager().GetBankByIndex(garanti),
                        {employees, {.BankaKodu = u"0999"_s, .DosyaAdi = folder_.filePath(u"maas.txt"_s)}});
    }
    void Declaration() {
        const PremiumOptions options{.month = month_, .cumulates = true, .isXml = true};
        DeclarationXml(PremiumRun(options, PremiumSelectionSql(options)).Declare().at(0).data)
            .Save(folder_.filePath(u"bildirge.xml"_s));
    }
    void Voucher() { Transfer(); }
    void Closing() {
        BatchRun run(MonthTransferJob());
        SirketDevret(run, month_, NewLines::ThirtyDays, true);
    }

    // The written rows are copies of the month's own, and are taken back.
    double BareSeconds(const QStringList& written) {
        const QString ofMonth = month_.ConditionOfAllParts().text;
        Driver().Begin();
        const double seconds = CpuSeconds([&] {
            for (const QString& table : {u"TBLSICILAY"_s, u"TBLPUANTAJ"_s})
                for (const auto rows = Driver().Execute(Sql(u"SELECT * FROM %1 WHERE %2", Raw(table), Raw(ofMonth)));
                     rows->Next();)
                    for (size_t i = 0; i < rows->Columns().size(); ++i) benchmark::DoNotOptimize(rows->Value(int(i)));
            for (const QString& table : written) CopyRows(Driver(), table, u"AY"_s, u"3"_s, ofMonth);
        });
        Driver().RollBack();
        return seconds;
    }

private:
    const CompanyMonth month_ = CompanyMonth::Current(u"01"_s);
    const QTemporaryDir folder_;
};

}  // namespace

int main(int argc, char** argv) {
    const TemporaryHome home;
    QApplication application(argc, argv);
    const DesktopLibrary desktop;
    benchmark::Initialize(&argc, argv);
    LargeCompany company;
    const struct {
        const char* name;
        void (LargeCompany::*work)();
        QStringList written;
    } steps[] = {
        {"Calculation", &LargeCompany::Calculation},
        {"Register", &LargeCompany::Register},
        {"Payslips", &LargeCompany::Payslips},
        {"BankFile", &LargeCompany::BankFile},
        {"Declaration", &LargeCompany::Declaration},
        {"Voucher", &LargeCompany::Voucher},
        {"Closing",
         &LargeCompany::Closing,
         {u"TBLSICILAY"_s, u"TBLPUANTAJ"_s, u"TBLPUAN"_s, u"TBLKARTX"_s, u"TBLSICILGECMIS"_s}},
    };
    for (const auto& step : steps)
        benchmark::RegisterBenchmark(step.name,
                                     [&](benchmark::State& state) {
                                         double seconds = 0;
                                         for (auto _ : state) seconds = CpuSeconds([&] { (company.*step.work)(); });
                                         const double bare = company.BareSeconds(step.written);
                                         state.counters["bare_s"] = bare;
                                         state.counters["times_bare"] = seconds / bare;
                                     })
            ->Iterations(1)
            ->MeasureProcessCPUTime()
            ->Unit(benchmark::kSecond);
    benchmark::RunSpecifiedBenchmarks();
}
