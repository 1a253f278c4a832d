#include "module/engine/lines/grossed_nets.h"

#include <utility>

#include "framework/data/sql.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/payroll_settings.h"
#include "module/engine/lines/line_amounts.h"

void GrossedNets::Keep(ItemKey item, const LineAmounts& before) {
    if (before.neti <= 0 || before.tutar == before.neti) return;
    const LineAmounts now = ReadLine(month_, item);
    if (now.neti == before.neti || now.tutar == before.tutar) {
        ExecuteSql(LineUpdate(month_, item, Sql(u"TUTAR = %1, NETI = %2", before.tutar, before.neti)));
    } else if (now.neti > 0) {
        ExecuteSql(LineUpdate(month_, item, u"TUTAR = 0"_s));
        changed_.push_back(item);
    }
}

void GrossedNets::Follow(const TDataSet& HesapDet, const LineAmounts& before) {
    const ItemKey item = ItemKey::OfRow(HesapDet);
    if (!item.IsEarning() || before.neti == 0) return;
    if (FollowsFromWage(HesapDet)) {
        TXQuery SicilAy(nullptr);
        SicilAy.RecSQL(Sql(u"SELECT NETTENGIT, NETI FROM SICILAY WHERE %1", month_.Condition()));
        if (HasNetWage(SicilAy)) return;
    } else if (Count(HesapDet, u"IYEDEK2") == 1) {
        return Keep(item, before);
    }
    // A later gross-up would go by the net that it was.
    if (ReadLine(month_, item).tutar != before.tutar) ExecuteSql(LineUpdate(month_, item, u"NETI = 0"_s));
}

void GrossedNets::GrossUp(const TDataSet& SicilAy) {
    if (changed_.empty()) return;
    const InCompany visit(month_.company);
    const TBordroGlobalQueries parameters(month_);
    for (const ItemKey item : std::exchange(changed_, {})) {
        const double gross = GrossOfLine(SicilAy, parameters.Parameters(), item, ReadLine(month_, item));
        ExecuteSql(LineUpdate(month_, item, Sql(u"TUTAR = %1", gross)));
    }
}
