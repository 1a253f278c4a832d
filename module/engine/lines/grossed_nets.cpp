#include "module/engine/lines/grossed_nets.h"

#include <cmath>
#include <utility>

#include "framework/data/sql.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/payroll_settings.h"
#include "module/engine/lines/line_amounts.h"

namespace {

// The net of a wage isn't rounded.
bool IsSame(double one, double other) { return std::fabs(one - other) < 0.005; }

}  // namespace

RenewedLine Renew(const TDataSet& HesapDet, const LineAmounts& before, const LineAmounts& made, Renewed what) {
    const bool isNet = made.neti != 0;
    // A deduction has no net of its own: there stands the exempt part of a premium, or the rate of a contribution.
    if (!ItemKey::OfRow(HesapDet).IsEarning()) return {{made.deger, made.tutar, isNet ? made.neti : before.neti}};
    if (before.neti == 0) return {made};

    const bool givesTheNet = IsSame(isNet ? made.neti : made.tutar, before.neti);
    // It was agreed as net until now: the next gross-up would go by that.
    if (what == Renewed::Item && givesTheNet && !isNet) return {made};
    const bool hasSameValue =
        what == Renewed::Value && Letter(HesapDet, u"CARPAN", ' ') != 'X' && made.deger == before.deger;
    if (hasSameValue || givesTheNet || IsSame(made.tutar, before.tutar))
        return {{made.deger, before.tutar, before.neti}};

    const bool hadGross = before.tutar != before.neti;
    const bool isDayOfWage = FollowsFromWage(HesapDet) && Letter(HesapDet, u"SSK_GUN") != 'H';
    if (!isNet || !hadGross || isDayOfWage) return {made};
    return {{made.deger, 0, made.neti}, true};
}

void GrossedNets::Calculate(const TDataSet& SicilAy, const TDataSet& Sirket, ItemKey item, const LineAmounts& before,
                            double value, Renewed what) {
    const auto definition = DefinitionOf(SicilAy, item);
    if (!definition) return Write(item, {{value}});
    // A formula may look at its own line.
    if (Letter(*definition, u"CARPAN") == 'X') ExecuteSql(LineUpdate(month_, item, Sql(u"DEGER = %1", value)));
    LineAmounts made = CalculatedLine({*definition, SicilAy, SicilAy, *definition, Sirket}, {value, before.tutar},
                                      Wage::Gross, Count(Sirket, u"HESAPLANDI") != 0);
    made.deger = value;
    Write(item, Renew(*definition, before, made, what));
}

void GrossedNets::Write(ItemKey item, const RenewedLine& line) {
    ExecuteSql(LineUpdate(month_, item, line.amounts));
    if (line.lacksGross) withoutGross_.push_back(item);
}

void GrossedNets::GrossUp(const TDataSet& SicilAy) {
    if (withoutGross_.empty()) return;
    const InCompany visit(month_.company);
    const TBordroGlobalQueries parameters(month_);
    for (const ItemKey item : std::exchange(withoutGross_, {})) {
        const double gross = GrossOfLine(SicilAy, parameters.Parameters(), item, ReadLine(month_, item));
        ExecuteSql(LineUpdate(month_, item, Sql(u"TUTAR = %1", gross)));
    }
}
