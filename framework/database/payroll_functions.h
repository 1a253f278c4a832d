#pragma once

#include "platform/data/embedded/definition.h"

// Functions of the company database that only the payroll engine can calculate:
//   TUTARHESAPLA(isyeri, sicilno, yil, ay, ayici, tip, sira_no, hesaplandi, hesaplanacak, deger, fark, decimals, hepsi)
//   KIDTUTARHESAPLA(isyeri, sicilno, yil, ay, 0, tip, sira_no, decimals)
//   HARCMUAFBUL(isyeri, sicilno, yil, ay, ulke)
// The engine registers their bodies at start. Until then, a statement that calls such a function fails with an error
// that names it. SetPayrollFunction returns the previous body.
SqlFunction::Body SetPayrollFunction(QStringView name, SqlFunction::Body body);
