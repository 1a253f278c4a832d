/*
 * Looks up bank and branch names by their codes and describes the bank table for a lookup window.
 */
#include "module/banks/runs/bank_names.h"

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"

std::optional<QString> BankNameOf(const QString& bank) {
    // An empty code counts as unknown and is answered without a query.
    if (bank.isEmpty()) return {};
    return ReadText(Sql(u"SELECT BANKAISIM FROM BANKA_ISIM WHERE BANKAKODU=%1", bank));
}

std::optional<QString> BranchNameOf(const QString& bank, const QString& branch) {
    if (bank.isEmpty()) return {};
    return ReadText(Sql(u"SELECT SUBEISIM FROM BANKA_SUBE WHERE BANKAKODU=%1 AND SUBEKODU=%2", bank, branch));
}

TLookup BankLookup() {
    return {.table = u"BANKA_ISIM"_s,
            .columns = {{u"BANKAKODU"_s, GetIdText(150), ftString}, {u"BANKAISIM"_s, GetIdText(151), ftString}},
            .title = GetIdText(190)};
}
