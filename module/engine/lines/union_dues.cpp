/*
 * Calculates an employee's union dues from the sendika row that his SENDIKA code selects. The dues
 * are either the fixed SABIT or a share of the wage, and both kinds then pass the same limits.
 * HasFixedUnionDues uses the same lookup and test, so the two functions agree on which dues are
 * fixed.
 */
#include "module/engine/lines/union_dues.h"

#include "framework/data/xquery.h"
#include "framework/foundation/sql_text.h"
#include "module/common/parameter_row.h"
#include "module/common/wage_conversion.h"

namespace {

bool ReadUnion(TXQuery& sendika, const TDataSet& Sicil) {
    const QString code = Text(Sicil, u"SENDIKA").trimmed();
    return !code.isEmpty() && sendika.RecSQL(Sql(u"select * from sendika where SENDIKA_KOD = %1", code));
}

bool IsFixed(const TXQuery& sendika) { return Amount(sendika, u"CARPAN") <= 0 && Amount(sendika, u"BOLEN") <= 0; }

}  // namespace

bool HasFixedUnionDues(const TDataSet& Sicil) {
    TXQuery sendika(nullptr);
    return ReadUnion(sendika, Sicil) && IsFixed(sendika);
}

double CalculateUnionDues(const TDataSet& Sicil, double CalismaGunu, double GunlukSaat) {
    TXQuery sendika(nullptr);
    if (!ReadUnion(sendika, Sicil)) return 0;

    const double divisor = Amount(sendika, u"BOLEN");
    double multiplier = Amount(sendika, u"CARPAN");
    double dues = 0;
    if (IsFixed(sendika)) {
        dues = Amount(sendika, u"SABIT");
    } else {
        // Only a positive BOLEN leads here with CARPAN 0, so the wage is just divided: 30000 with
        // BOLEN 100 gives 300.
        if (multiplier == 0) multiplier = 1;
        const char kind = Letter(Sicil, u"UCRET_NEVI", 'A');
        const double wage = Amount(Sicil, u"UCRETI");
        switch (Letter(sendika, u"MAT_TUR", 'A')) {
            case 'A': dues = multiplier * ToMonthlyWage(kind, wage, GunlukSaat, CalismaGunu); break;
            case 'G': dues = multiplier * WageToDaily(kind, wage, CalismaGunu, GunlukSaat); break;
            case 'S': dues = multiplier * ToHourlyWage(kind, wage, GunlukSaat, CalismaGunu); break;
        }
        if (divisor > 0) dues /= divisor;
    }
    const double ceiling = Amount(sendika, u"TAVAN");
    const double floor = Amount(sendika, u"TABAN");
    // A limit of 0 or less doesn't apply. With TABAN 50 and TAVAN 200, dues of 300 become 200 and
    // dues of 20 become 50.
    if (ceiling > 0 && dues > ceiling) return ceiling;
    return floor > 0 ? std::max(dues, floor) : dues;
}
