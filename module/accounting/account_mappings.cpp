/*
 * Loads the accounting settings into maps when an AccountMappings is constructed, so that the
 * later lookups need no SQL. Cost centres and employee numbers pass through DatabaseKey both when
 * the maps are filled and when they are searched, and a lookup without it could miss its row.
 * EnsureCostDistributionRows stands apart and works on the table of rules itself.
 */
#include "module/accounting/account_mappings.h"

#include "framework/data/sql.h"
#include "module/common/cost_distribution.h"
#include "module/common/parameter_row.h"
#include "platform/runtime/string_list.h"

namespace {

QString Code(const TDataSet& row, QStringView column) { return Text(row, column).trimmed(); }

ItemAccount ReadItemAccount(const TDataSet& row) {
    return {Code(row, u"HESAPKODU"), Code(row, u"ASGUCRETHESAPKODU"), Code(row, u"MUHREFKOD"), Text(row, u"ACIK"),
            Text(row, u"KUM")};
}

// The pointer leads into the map itself. It stays valid as long as the AccountMappings lives,
// because the maps don't change after the constructor.
template <class Map>
const ItemAccount* Find(const Map& map, const typename Map::key_type& key) {
    const auto found = map.find(key);
    return found == map.end() ? nullptr : &found->second;
}

}  // namespace

AccountMappings::AccountMappings(const QString& company) {
    const auto rowsOf = [&](const QString& table) {
        return Rows(Sql(u"SELECT * FROM %1 WHERE ISYERI = %2", Raw(table), company));
    };
    for (const TXQuery& row : rowsOf(u"PERSDET"_s))
        debit_[{ItemKey::OfRow(row), DatabaseKey(Text(row, u"DETAYKODU"))}] = ReadItemAccount(row);
    for (const TXQuery& row : rowsOf(u"PERSDET1"_s)) credit_[ItemKey::OfRow(row)] = ReadItemAccount(row);
    // The order follows OwnAccount, where the reference comes last, and not ItemAccount, where it
    // is third. All fields are strings, so the compiler wouldn't notice a swap.
    for (const TXQuery& row : rowsOf(u"PERSDET1SICIL"_s))
        own_[{ItemKey::OfRow(row), DatabaseKey(Text(row, u"SICILNO"))}] = {
            Code(row, u"CARIMUHKOD"), Text(row, u"YEVACIKLAMA"), Text(row, u"S_YEDEK1"), Code(row, u"KUMULE"),
            Code(row, u"MUHREFKOD")};
    // The kind is taken over unchecked. A number that CostRule::Kind doesn't know ends in the
    // default branch of CostLines::DistributeItem, which books on the employee's own centre.
    for (const TXQuery& row : rowsOf(u"MASRAF_DAGIT"_s))
        rules_[ItemKey::OfRow(row)] = {Count(row, u"MASRAFDAGIT"), Code(row, u"MASRAFMERKEZI"), Code(row, u"MUHKOD")};
    for (const TXQuery& row : Rows(u"SELECT TIP, SIRA_NO, KYKM_ADI FROM KYKM_AD"_s))
        names_[ItemKey::OfRow(row)] = Text(row, u"KYKM_ADI");
    for (const TXQuery& row : Rows(u"SELECT DETAYKOD, PROJE_KODU, OZELKANUN FROM DETACIK"_s)) {
        const QString centre = DatabaseKey(Text(row, u"DETAYKOD"));
        projects_[centre] = Code(row, u"PROJE_KODU");
        if (Letter(row, u"OZELKANUN") == 'A') specialCentres_.insert(centre);
    }
}

const ItemAccount* AccountMappings::DebitAccount(ItemKey item, const QString& centre) const {
    return Find(debit_, {item, DatabaseKey(centre)});
}

const ItemAccount* AccountMappings::CreditAccount(ItemKey item) const { return Find(credit_, item); }

const OwnAccount& AccountMappings::OwnAccountOf(ItemKey item, const QString& employee) const {
    return ValueOrEmpty(own_, {item, DatabaseKey(employee)});
}

const CostRule& AccountMappings::Rule(ItemKey item) const { return ValueOrEmpty(rules_, item); }
QString AccountMappings::NameOf(ItemKey item) const { return ValueOrEmpty(names_, item); }
QString AccountMappings::ProjectOf(const QString& centre) const { return ValueOrEmpty(projects_, DatabaseKey(centre)); }

// Has to run before an AccountMappings is constructed if that object is to know the added rules.
void EnsureCostDistributionRows() {
    TXQuery rules(nullptr);
    rules.TableName = u"MASRAF_DAGIT"_s;
    rules.MasterFields()->Append({u"ISYERI"_s, u"TIP"_s, u"SIRA_NO"_s});
    rules.RightChecking = false;
    rules.RecSQL(GetCostDistributionSQL());
    AddCostDistributionRows(rules);
}
