#include "module/engine/calculation/muafiyet.h"

#include <algorithm>
#include <optional>

#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/engine/lines/line_amounts.h"
#include "platform/runtime/rounding.h"

namespace {

// How many children the employee has of the group that an allowance is paid for, such as those in primary school: all
// of them, and those that count for each exemption.
struct Children {
    int all;
    int forPremium;
    int forIncomeTax;
};

std::optional<Children> ChildrenOf(const Brut2NetMasR& m, char carpan) {
    switch (carpan) {
        case 'C': return Children{m.cocuk_adedi, m.SSK_COCUK_ADEDI, m.GV_COCUK_ADEDI};
        case 'O': return Children{m.OKUL_ONCESI_COCUK, m.SSK_OKUL_ONCESI_COCUK, m.GV_OKUL_ONCESI_COCUK};
        case 'I': return Children{m.ILKOKUL_COCUK, m.SSK_ILKOKUL_COCUK, m.GV_ILKOKUL_COCUK};
        case 'R': return Children{m.ORTA_COCUK, m.SSK_ORTA_COCUK, m.GV_ORTA_COCUK};
        case 'L': return Children{m.LISE_COCUK, m.SSK_LISE_COCUK, m.GV_LISE_COCUK};
        case 'K': return Children{m.YUKSEK_COCUK, m.SSK_YUKSEK_COCUK, m.GV_YUKSEK_COCUK};
        default: return std::nullopt;
    }
}

}  // namespace

double CountExemptUnits(const Brut2NetTraR& line) {
    if (line.deger < 0) return line.deger;
    if (line.carpan == 'H' || line.carpan == 'M') return line.Edeger + line.deger;
    return IsTimeMultiplier(line.carpan) ? std::max(line.Edeger, line.deger) : line.deger;
}

int TMuafiyet::DoGetMuafCocukSayisi(int children, int entitled) const {
    return children >= entitled && MirvalenFlag("COCUKYARDIMMUAF") ? entitled : children;
}

double TSSKMuafiyet::ExemptionMultiplier() const {
    if (PuantajTra.carpan == 'C' && PuantajMaster.SSK_COCUK_ADEDI == 0) return std::min(PuantajMaster.cocuk_adedi, 2);
    if (const auto children = ChildrenOf(PuantajMaster, PuantajTra.carpan)) return children->forPremium;
    if (PuantajTra.carpan == 'V') return PuantajMaster.SSK_AILE ? 1 : 0;
    return IsExemptPerUnit() ? CountExemptUnits(PuantajTra) : 1;
}

// Whether the exemption holds for each day or piece of the line's value. The setting AILEYARDIM lists allowances that
// are paid once for the family, so their exemption doesn't depend on the value.
bool TSSKMuafiyet::IsExemptPerUnit() const {
    if (!IsTimeMultiplier(PuantajTra.carpan) && PuantajTra.carpan != 'M') return false;
    if (PuantajTra.tip != ::Allowance || !MirvalenFlag("AILEYARDIM")) return true;
    return std::ranges::none_of(MirvalenText("AILEYARDIM").split(u';'),
                                [this](const QString& item) { return TextToIntStrict(item) == PuantajTra.sira_no; });
}

double TSSKMuafiyet::ExemptionByMinimumWage() const {
    const double wage = Amount(XQGlob, u"ASG_UCRET");
    switch (PuantajTra.MuafCarpan) {
        case 'A': return RoundAmount(RoundAmount(wage * PuantajTra.MuafOran / 100) * ExemptionMultiplier());
        case 'G':
            return RoundAmount(RoundAmount(DailyAmount(wage) * PuantajTra.MuafOran / 100) * ExemptionMultiplier());
        default: return 0;
    }
}

double TSSKMuafiyet::DoGetMuafiyetTutar(double& CocukMuafTutar) const {
    CocukMuafTutar = 0;
    const double used = PuantajTra.Etutar + (IsExemptPerUnit() ? 0 : PuantajTra.paidByEarlierParts);
    const double exempt = ZeroIfNegative(ExemptionByMinimumWage() - used);
    const auto children = ChildrenOf(PuantajMaster, PuantajTra.carpan);
    if (children) CocukMuafTutar = exempt;
    if (PuantajTra.tutar >= exempt) return exempt;
    if (!children || children->all <= 0) return PuantajTra.tutar;
    const int exemptChildren = DoGetMuafCocukSayisi(children->all, int(RoundHalfEven(ExemptionMultiplier())));
    return CocukMuafTutar = exemptChildren * PuantajTra.tutar / children->all;
}

double TGelirVergisiMuafiyet::DoGetMuafiyetTutar(double& CocukMuafTutar) const {
    CocukMuafTutar = 0;
    // A difference payroll can use only what the month's own payroll has left of the exemption. In the same way, a part
    // of a month gets only what earlier parts have left of a monthly exemption.
    const double used = PuantajTra.Etutar + (PuantajTra.GVMuafDegerCarp ? 0 : PuantajTra.paidByEarlierParts);
    const double exempt = ZeroIfNegative(PuantajTra.gv_muaf - used);
    if (PuantajTra.tutar > exempt) return exempt;
    const auto children = ChildrenOf(PuantajMaster, PuantajTra.carpan);
    if (!children || children->all <= 0) return PuantajTra.tutar;
    const int exemptChildren = DoGetMuafCocukSayisi(children->all, children->forIncomeTax);
    return CocukMuafTutar = exemptChildren * PuantajTra.tutar / children->all;
}
