/*
 * Fixes calculated amounts to eight decimals, in C++ for storing and in SQL before the final
 * rounding.
 */
#include "module/common/whole_cents.h"

#include "framework/foundation/amounts.h"
#include "module/common/payroll_settings.h"

SqlValue AmountToStore(double amount) { return RoundDecimal(amount, 8); }

Raw InWholeCents(const QString& amount) {
    // With two decimals, 57.3749999999999 is first cast to 57.37500000 and then gives 57.38.
    return {Sql(u"ROUND(CAST(%1 AS DECIMAL(28,8)), %2)", Raw(amount), AmountDecimals())};
}
