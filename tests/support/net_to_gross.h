#pragma once

#include "module/engine/calculation/brut2net_loader.h"
#include "module/engine/gross_up/gross_up.h"
#include "module/engine/gross_up/net_to_gross.h"
#include "module/common/unchanged_payroll.h"
#include "tests/support/payroll_month.h"

// Finds the test employee's gross wage for any number of net wages in one month, whose data is read only once.
class NetToGross {
public:
    explicit NetToGross(PayrollMonth& month) : parameters_(month.OpenParameters()) {
        const EmployeeMonth current = CompanyMonth::Current(*parameters_.Sirket).Employee(u"1001"_s);
        employeeMonth_.RecSQL(Sql(u"SELECT * FROM SICILAY WHERE %1", current.Condition()));
        LoadBrut2NetInputs(inputs_, *parameters_.Sirket, {.SicilNo = u"1001"_s});
    }

    Net2BrutResult Find(double net) {
        return CalculateNet2Brut(employeeMonth_, parameters_, {.Net = net, .PerWageUnit = true, .Inputs = &inputs_});
    }

    void GrossUpLines() { GrossUpAllKYKLines(employeeMonth_, parameters_, {.StoreWage = true, .WriteWageNets = true}); }

    // Calculates what the month pays if the first payroll line has the amount `gross`.
    double NetOf(double gross) {
        Brut2NetInputs inputs = inputs_;
        inputs.lines.front().tutar = gross;
        puantaj_record Pj;
        CalculateBrut2Net(Pj, parameters_, {.SicilNo = u"1001"_s, .Inputs = &inputs});
        return Pj.istihkak;
    }

private:
    UnchangedPayroll unchanged_;
    PayrollParameters parameters_;
    TXQuery employeeMonth_{nullptr};
    Brut2NetInputs inputs_;
};
