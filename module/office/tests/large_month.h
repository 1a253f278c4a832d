#pragma once

#include "framework/controls/zel_edit.h"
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
#include "module/termination/kidem_yuku_form.h"
#include "module/utilities/line_assignment.h"
#include "module/wagecodes/script_manager.h"
#include "platform/controls/standard.h"
#include "platform/runtime/string_list.h"
#include "tests/support/opened_documents.h"
#include "tests/support/report_user.h"

// A month of a company with many employees, and the runs with which the clerk works through it. large_month_bench.cpp
// measures their time, and large_month_test.cpp what an employee costs the database.
class LargeMonth : public BooksDesktop {
public:
    LargeMonth(int copies, int monthsOfHistory) {
        Grow(copies, monthsOfHistory);
        // Closed months also leave ledger cards and copies of the employee's card.
        Do("INSERT INTO TBLKARTX (ISYERI, SICILNO, YIL, AY) SELECT ISYERI, SICILNO, YIL, AY FROM TBLPUAN; "
           "INSERT INTO TBLSICILGECMIS (ISYERI, SICILNO, YIL, AY, AYICI) SELECT ISYERI, SICILNO, YIL, AY, 0 FROM "
           "TBLPUAN");
        // The sample's other employees have no totals of past months, so their past months are deleted.
        Do("DELETE FROM TBLSICILAY WHERE YIL * 12 + AY < (SELECT SIMDIKIYIL * 12 + SIMDIKIAY FROM TBLSIRKET WHERE "
           "ISYERI = TBLSICILAY.ISYERI) AND SICILNO NOT IN (SELECT SICILNO FROM TBLPUAN)");
    }

    int Employees() { return EmployeesIn(u"SICILAY"_s); }

    // Each run returns the number of employees that it has processed.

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
    int Liability() { return Register(Open<TKidemYukuForm>(70)); }
    int Register(TOnSorguForm& form) {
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
    // Everybody saves for a pension.
    int PensionContributions() {
        Change(
            Sql(u"INSERT INTO TBLBEMKATILIM (ISYERI, SICILNO, BASTARIH, KATKITIPI, DEGERI) SELECT ISYERI, SICILNO, %1, "
                "0, 3 FROM TBLSICILAY WHERE %2",
                SqlDate(past_.FirstDay()), month_.Condition()));
        BatchRun run({});
        SelectedEmployees::AllOf(month_).Together(
            run, [](const CompanyRun& company) { AssignPensionContributions(company, 2, {}); });
        return Rows(Sql(u"SELECT COUNT(*) FROM PUANTAJ WHERE %1 AND TIP = 3 AND SIRA_NO = 2 AND TUTAR > 0",
                        month_.Condition()))
            .at(0)
            .toInt();
    }
    int Closing() {
        BatchRun run(MonthTransferJob());
        SirketDevret(run, month_, NewLines::ThirtyDays, true);
        return EmployeesIn(u"KARTX"_s);
    }

    // Whether a run that returned `processed` has left nobody out by mistake. Of the sample's own employees only one
    // has past months, so the runs for a difference leave the other twelve out.
    bool HasProcessedAll(int processed) { return processed >= Employees() - 12; }

protected:
    Raw OfMonth() const { return month_.ConditionOfAllParts(); }

private:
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
