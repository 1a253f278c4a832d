#include "module/tax/declaration/write_off.h"

#include <algorithm>

namespace {

constexpr double AfterPremium = 0.85, FirstBracket = 0.15;

}  // namespace

WriteOff::WriteOff(int region, int workers, double minimumWage, double withheld, double allowance)
    : withheld(withheld),
      allowance(allowance),
      minimumWageTax(workers * (minimumWage * AfterPremium * FirstBracket)),
      rate(region == 1   ? 100
           : region == 2 ? 80
                         : 0),
      highest(rate * minimumWageTax / 100),
      amount(std::max(
          0.0, withheld < minimumWageTax ? withheld - allowance : std::min(minimumWageTax - allowance, highest))) {}
