#pragma once

#include <map>
#include <set>

#include "module/common/payroll_items.h"
#include "platform/runtime/text.h"

// Kinds of items that only accounting knows, besides the kinds of payroll items.
constexpr int NetPart = 0, EmployerCost = 5, Liability = 6;

// The accounts on which an item is booked: a row of PERSDET (debit) or PERSDET1 (credit).
struct ItemAccount {
    QString account;
    QString minimumWageAccount;
    QString reference;
    QString description;
    QString summedFlag;  // E: the lines of all employees are booked as one
};

// The credit account of an item for a single employee, where it differs from the item's usual one.
struct OwnAccount {
    QString account;
    QString description;
    QString currentAccountDescription;
    QString summedFlag;
    QString reference;
};

// How an item's cost is spread over the cost centres.
struct CostRule {
    enum Kind { OwnCentre = 0, FixedCentre = 1, ByAttendance = 2, ByWorkedDays = 3, LikeOtherLines = 4 };
    int kind = OwnCentre;
    QString centre;
    QString account;
};

// All settings of a company for its accounts and the distribution of its costs, read once. A setting that doesn't exist
// is empty.
class AccountMappings {
public:
    explicit AccountMappings(const QString& company);

    const ItemAccount* DebitAccount(ItemKey item, const QString& centre) const;  // null if there is no such row
    const ItemAccount* CreditAccount(ItemKey item) const;
    const OwnAccount& OwnAccountOf(ItemKey item, const QString& employee) const;
    const CostRule& Rule(ItemKey item) const;
    QString NameOf(ItemKey item) const;
    QString ProjectOf(const QString& centre) const;
    bool IsOfSpecialLaw(const QString& centre) const { return specialCentres_.contains(DatabaseKey(centre)); }

private:
    using Key = std::pair<ItemKey, QString>;
    std::map<Key, ItemAccount> debit_;
    std::map<ItemKey, ItemAccount> credit_;
    std::map<Key, OwnAccount> own_;
    std::map<ItemKey, CostRule> rules_;
    std::map<ItemKey, QString> names_;
    std::map<QString, QString> projects_;
    std::set<QString> specialCentres_;
};

// Adds a cost rule for each of the employer's items that has none in the current company.
void EnsureCostDistributionRows();

template <class Map>
const typename Map::mapped_type& ValueOrEmpty(const Map& map, const typename Map::key_type& key) {
    static const typename Map::mapped_type empty{};
    const auto found = map.find(key);
    return found == map.end() ? empty : found->second;
}
