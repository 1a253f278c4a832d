#include "module/common/whole_cents.h"

#include "module/common/payroll_settings.h"

Raw InWholeCents(const QString& amount) {
    return {Sql(u"ROUND(CAST(%1 AS DECIMAL(28,8)), %2)", Raw(amount), AmountDecimals())};
}
