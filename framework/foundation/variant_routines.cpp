#include "framework/foundation/variant_routines.h"

#include "framework/foundation/sql_dialect.h"
#include "platform/runtime/exceptions.h"

int VariantToInt(const Variant& value) {
    try {
        return int(ParseInt(value.ToText()).value_or(0));
    } catch (const Exception&) {
        return -1;
    }
}

QString VariantToText(const Variant& value) { return value.ToText(); }

TDateTime VariantToDateDef(const Variant& value, TDateTime defaultDate) {
    constexpr TDateTime AskForEmptyDate = -9999;
    constexpr int LastYearOfNoDate = 2001;
    const TDateTime none = defaultDate == AskForEmptyDate ? EncodeDate(1900, 1, 1) : defaultDate;
    try {
        if (value.ToText().isEmpty()) return none;
        const TDateTime date = value.ToDate();
        return DecodeDate(date).year > LastYearOfNoDate ? date : none;
    } catch (const Exception&) {
        return none;
    }
}

QString BranchValueToText(const Variant& value) {
    switch (value.VarType()) {
        case Variant::Type::SmallInt:
        case Variant::Type::Integer:
        case Variant::Type::Byte:
        case Variant::Type::Int64:
        case Variant::Type::Text: return value.ToText();
        default: return {};
    }
}

QString VariantToSQLText(const Variant& value) {
    const QString text = BranchValueToText(value);
    return value.IsText() ? QuotedSQLStr(text) : text;
}
