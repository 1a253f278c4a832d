#pragma once

#include <algorithm>
#include <initializer_list>

#include "platform/runtime/text.h"

// Premium documents are separated by the law that reduces the employer's premium. Cards have the law's code with or
// without its leading zero.

constexpr QStringView NoLaw = u"00000";
constexpr QStringView FivePointsLaw = u"05510";
constexpr QStringView ResearchLaw = u"05746";
constexpr QStringView Law5921 = u"05921";
constexpr QStringView Law6111 = u"06111";
// Law 5763, article 20: one code for each year of service from the first to the fifth.
constexpr QStringView ServiceYearLaws[] = {u"14447", u"84447", u"64447", u"44447", u"24447"};
constexpr QStringView LastServiceYearLaw = ServiceYearLaws[4];

inline QString PaddedLaw(const QString& code) { return code.rightJustified(5, u'0'); }

inline bool IsLawAmong(QStringView padded, std::initializer_list<QStringView> codes) {
    return std::ranges::find(codes, padded) != codes.end();
}

inline bool IsDisabilityLaw(QStringView law) { return IsLawAmong(law, {u"14857", u"54857"}); }

// Returns 1 to 5, or 0 for a code of another law.
inline int ServiceYearOfLaw(QStringView code) {
    const auto found = std::ranges::find(ServiceYearLaws, code);
    return found == std::end(ServiceYearLaws) ? 0 : int(found - ServiceYearLaws) + 1;
}

// Whether remissions under this law are declared on a premium document of their own.
inline bool IsPremiumDocLawCode(const QString& code) {
    return ServiceYearOfLaw(code) > 0 || IsLawAmong(PaddedLaw(code), {Law5921, Law6111, u"25510"});
}

inline bool IsLawOfNextServiceYear(QStringView code, QStringView next) {
    return ServiceYearOfLaw(code) > 0 && ServiceYearOfLaw(next) == ServiceYearOfLaw(code) + 1;
}
