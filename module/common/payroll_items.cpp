/*
 * Turns a payroll item's kind and number into a key, an SQL condition, captions and a name.
 * Captions take the kind's word from the numbered message texts, while the item's own name is
 * looked up in KYKM_AD with the condition that the key itself builds.
 */
#include "module/common/payroll_items.h"

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_session.h"

QString NameOfKind(int kind) {
    constexpr int earningText = 492, exemptionText = 524;
    if (kind == Exemption) return GetIdText(exemptionText);
    // The texts follow the order of ItemKind, so Deduction gives 492 + 3 - 1 = 494. A number
    // outside the enum gives an empty string.
    return kind >= Earning && kind <= Deduction ? GetIdText(earningText + kind - Earning) : QString();
}

ItemKey ItemKey::OfRow(const TDataSet& row) { return {Count(row, u"TIP"), Count(row, u"SIRA_NO")}; }

Raw ItemKey::Condition(QStringView table) const {
    const Raw prefix{table.isEmpty() ? QString() : table.toString() + u'.'};
    return {Sql(u"%1TIP = %2 AND %1SIRA_NO = %3", prefix, kind, number)};
}

QString ItemKey::Caption() const {
    constexpr int numberText = 172;
    return NameOfKind(kind) + u' ' + GetIdText(numberText) + u" : "_s + QString::number(number);
}

QString ShortCaption(ItemKey item) { return NameOfKind(item.kind) + u' ' + QString::number(item.number); }

std::optional<QString> ItemKey::Name() const {
    const Raw name{Session().Zelvar_Dil() == 0 ? u"KYKM_ADI"_s : u"KYKM_ADI2"_s};
    return ReadText(TXQuery::SQLWithNoLock(Sql(u"SELECT %1 FROM KYKM_AD WHERE %2", name, Condition())));
}
