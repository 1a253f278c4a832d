/*
 * Works out the waiver in one initialiser list, where later members use earlier ones, so the
 * header's field order matters.
 */
#include "module/tax/declaration/write_off.h"

#include <algorithm>

namespace {

constexpr double ShareAfterPremium = 0.85, FirstBracketRate = 0.15;

}  // namespace

// For 10 workers, a wage of 1000 and region 2, minimumWageTax is 1275 and highestAmount 1020. With
// 2000 withheld and an allowance of 100, amount is the lower of 1175 and 1020.
WriteOff::WriteOff(int region, int workers, double minimumWage, double withheld, double allowance)
    : withheld(withheld),
      allowance(allowance),
      minimumWageTax(workers * (minimumWage * ShareAfterPremium * FirstBracketRate)),
      rate(region == 1   ? 100
           : region == 2 ? 80
                         : 0),
      highestAmount(rate * minimumWageTax / 100),
      amount(std::max(0.0, withheld < minimumWageTax ? withheld - allowance
                                                     : std::min(minimumWageTax - allowance, highestAmount))) {}
