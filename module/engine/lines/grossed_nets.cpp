#include "module/engine/lines/grossed_nets.h"

#include <algorithm>
#include <cmath>

#include "framework/data/sql.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/payroll_settings.h"
#include "module/engine/gross_up/gross_up.h"
#include "module/engine/lines/line_amounts.h"
#include "module/engine/lines/pension_contributions.h"

namespace {

// Allows for half a cent, because the net of a wage isn't rounded.
bool IsSameAmount(double one, double other) { return std::fabs(one - other) < 0.005; }

}  // namespace

RecalculatedLine KeepNetIfUnchanged(const TDataSet& HesapDet, const LineAmounts& before, const LineAmounts& made,
                                    LineChange what) {
    const bool isNet = made.neti != 0;
    // The column NETI of a deduction isn't a net. It holds the exempt part of an insurance premium, or the share of a
    // pension contribution.
    if (!IsPay(Count(HesapDet, u"TIP"))) {
        const bool isOther = IsContributionShare(before.neti) && !IsSameAmount(made.tutar, before.tutar);
        return {{made.deger, made.tutar, isNet || isOther ? made.neti : before.neti}};
    }
    if (before.neti == 0) return {made};

    const bool givesTheNet = IsSameAmount(isNet ? made.neti : made.tutar, before.neti);
    // The item is no longer agreed as net. If the line kept its net, the next gross-up would still use it.
    if (what == LineChange::Item && givesTheNet && !isNet) return {made};
    const bool goesByValue = !QLatin1StringView("XVT").contains(QLatin1Char(Letter(HesapDet, u"CARPAN", ' ')));
    const bool hasSameValue = what == LineChange::Value && goesByValue && made.deger == before.deger;
    if (hasSameValue || givesTheNet || IsSameAmount(made.tutar, before.tutar))
        return {{made.deger, before.tutar, before.neti}};

    const bool hadGross = before.tutar != before.neti;
    if (!isNet || !hadGross) return {made};
    return {{made.deger, 0, made.neti}, true};
}

void GrossedNets::Calculate(const TDataSet& SicilAy, const TDataSet& Sirket, ItemKey item, const LineAmounts& before,
                            double value, LineChange what) {
    const auto definition = DefinitionOf(SicilAy, item);
    if (!definition) return Write(item, {{value}});
    // A formula may read its own line, so the new value is stored first.
    if (Letter(*definition, u"CARPAN") == 'X') ExecuteSql(LineUpdate(month_, item, Sql(u"DEGER = %1", value)));
    LineAmounts made = CalculateAmountsOfLine({*definition, SicilAy, SicilAy, *definition, Sirket},
                                              {value, before.tutar}, Wage::Gross, Count(Sirket, u"HESAPLANDI") != 0);
    made.deger = value;
    Write(item, KeepNetIfUnchanged(*definition, before, made, what));
}

void GrossedNets::Write(ItemKey item, const RecalculatedLine& line) {
    ExecuteSql(LineUpdate(month_, item, line.amounts));
    if (line.lacksGross) AddLineWithoutGross(item);
}

void GrossedNets::GrossUp(const TDataSet& SicilAy) {
    if (withoutGross_.empty()) return;
    const InCompany visit(month_.company);
    const TBordroGlobalQueries parameters(month_);
    // The lines of an agreed net wage can only be grossed up together.
    if (std::ranges::any_of(withoutGross_, [&](ItemKey item) {
            const auto definition = DefinitionOf(SicilAy, item);
            return definition && FollowsFromWage(*definition);
        }))
        return GrossUpAllKYKLines(SicilAy, parameters.Parameters(),
                                  {.WriteWageNets = true, .SpreadOverAllLines = true});
    for (const ItemKey item : withoutGross_) {
        const double gross = GrossOfLine(SicilAy, parameters.Parameters(), item, ReadLine(month_, item));
        ExecuteSql(LineUpdate(month_, item, Sql(u"TUTAR = %1", gross)));
    }
}
