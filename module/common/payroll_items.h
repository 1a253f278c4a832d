#pragma once

#include <compare>
#include <optional>

#include "framework/foundation/sql_text.h"

class TDataSet;

// The kinds of payroll items, as TIP stores them.
enum ItemKind { Earning = 1, Allowance = 2, Deduction = 3, Exemption = 4 };

constexpr bool IsPay(int kind) { return kind == Earning || kind == Allowance; }
QString NameOfKind(int kind);  // "Kazanç"

struct ItemKey {
    int kind = Earning;
    int number = 0;

    static ItemKey OfRow(const TDataSet& row);    // by TIP and SIRA_NO
    Raw Condition(QStringView table = {}) const;  // TIP = 3 AND SIRA_NO = 1
    QString Caption() const;                      // "Kazanç Sıra No : 4"
    std::optional<QString> Name() const;          // in the user's language; nothing for an unknown item

    auto operator<=>(const ItemKey&) const = default;
};

QString ShortCaption(ItemKey item);  // "Kesinti 1"
