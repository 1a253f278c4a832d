#pragma once

#include "module/engine/calculation/brut2net_inputs.h"
#include "module/common/parameter_row.h"
#include "module/engine/calculation/puantaj_record.h"
#include "platform/runtime/exceptions.h"

// The amount that is exempt from income tax for private-insurance premiums with this exemption ratio.
struct InsuranceExemption {
    double ratio = 0;
    double amount = 0;
};

struct Brut2NetRequest {
    QString SicilNo;
    // `Yil` and `Ay` replace the company's current month when both are above 0.
    int Yil = 0;
    int Ay = 0;
    bool IgnoreClosedParts = false;  // calculates as if no part of the month were closed

    // With `Fark`, calculates the difference (retroactive) payroll of the past month FarkYil/FarkAy.
    bool Fark = false;
    int FarkYil = 0;
    int FarkAy = 0;

    bool CountDenominations = false;
    // Ignores the lines that pay back the net lost to carried earnings, by setting them to 0.
    bool ExcludeCarriedGross = false;

    // Inputs that the caller has loaded and may use again; when null, the run reads its own. The run changes some of
    // them, such as the multiplier letter U, the tax flag of research items, the value of child allowances, excluded
    // lines and the daily hours.
    Brut2NetInputs* Inputs = nullptr;
    std::vector<InsuranceExemption>* SigortaMuafList = nullptr;
};

// Thrown when an employee-month can't be calculated. The message names the employee, the month and what is missing. A
// run can go on with the other employees.
EXCEPTION_CLASS(EPayrollError, Exception);

// Calculates one employee-month from gross to net under Turkish law. Reads the database but never writes to it. The
// record is all zero when the employee-month has no payroll lines. A difference payroll sets the stamp-tax rate in
// P.Glob, in memory only, to that of the company's current month.
void CalculateBrut2Net(puantaj_record& Pj, const PayrollParameters& P, const Brut2NetRequest& Request);
