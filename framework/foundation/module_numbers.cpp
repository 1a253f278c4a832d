#include "framework/foundation/module_numbers.h"

#include <algorithm>
#include <iterator>

#include "platform/runtime/exceptions.h"

namespace {

constexpr short ModuleNumbers[] = {0,   1,   4,   5,   6,   7,   8,   9,   10,  11,  12,  13,  14,  16,  17,  18,
                                   21,  22,  24,  27,  28,  100, 29,  255, 30,  31,  32,  33,  34,  35,  200, 201,
                                   202, 203, 204, 205, 206, 207, 208, 209, 210, 211, 212, 300, 301, 302, 303, 304,
                                   305, 306, 307, 308, 309, 310, 37,  36,  400, 401, 402, 403, 38,  311, 312, 39,
                                   40,  450, 451, 452, 453, 454, 313, 41,  455, 314, 315, 42,  316, 317, 43,  45,
                                   44,  921, 922, 923, 924, 994, 995, 996, 997, 998, 999, 46,  48,  49,  50};
static_assert(std::size(ModuleNumbers) == ModuleCount);

}  // namespace

int GetModulIndex(int moduleNo) {
    const auto found = std::find(std::begin(ModuleNumbers), std::end(ModuleNumbers), moduleNo);
    if (found == std::end(ModuleNumbers)) throw Exception(u"%1 numaralı modul bulunamadı"_s.arg(moduleNo));
    return int(found - std::begin(ModuleNumbers));
}

int GetModulNo(int index) {
    if (index < 0 || index >= ModuleCount) throw EListError(u"List index out of bounds (%1)"_s.arg(index));
    return ModuleNumbers[index];
}
