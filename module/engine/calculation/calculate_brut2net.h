#pragma once

#include "module/engine/calculation/brut2net_inputs.h"
#include "module/common/parameter_row.h"
#include "module/engine/calculation/puantaj_record.h"
#include "platform/runtime/exceptions.h"

// The part of a private-insurance premium that each exemption line got.
struct InsuranceExemption {
    double ratio = 0;
    double amount = 0;
};

struct Brut2NetRequest {
    QString SicilNo;
    // Replace the company's current month when both are above 0.
    int Yil = 0;
    int Ay = 0;
    bool IgnoreClosedParts = false;  // as if no part of it were closed

    // A difference (retroactive) payroll of that month.
    bool Fark = false;
    int FarkYil = 0;
    int FarkAy = 0;

    bool CountDenominations = false;
    // Leaves out the lines that hold the gross of a carried net amount: sets them to 0.
    bool ExcludeCarriedGross = false;

    // Inputs that the caller loaded, to be used again and again; none to have them read. The run writes into them:
    // multiplier letter U, the tax flag of research items, child exemptions, excluded lines, the daily hours.
    Brut2NetInputs* Inputs = nullptr;
    std::vector<InsuranceExemption>* SigortaMuafList = nullptr;
};

// An employee-month that can't be calculated. Names the employee, the month and what is missing; the others can go on.
EXCEPTION_CLASS(EPayrollError, Exception);

// Computes one employee-month from gross to net under Turkish law. Reads the database, never writes it; the record
// is all zero when the employee-month has no payroll lines. A difference run sets Glob's stamp-tax rate to that of
// the company's current month, in memory.
void CalculateBrut2Net(puantaj_record& Pj, const PayrollParameters& P, const Brut2NetRequest& Request);
