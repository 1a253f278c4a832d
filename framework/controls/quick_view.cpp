#include "framework/controls/quick_view.h"

#include "framework/foundation/amounts.h"
#include "framework/foundation/lookups.h"
#include "framework/foundation/sql_dialect.h"
#include "platform/data/field.h"

namespace {

// Converts a typed text to a value for a condition on `field`. The condition itself has the quotes around texts and
// dates. For a number or date field, no other text gets into the SQL.
QString ToConditionValue(const QString& text, const TField& field) {
    if (field.IsText()) return DoubleQuotes(text);
    if (field.DataType == ftFloat) return FloatToDisplayStr(TextToFloat(text));
    if (field.IsNumber()) return QString::number(TextToInt(text));
    return DateToDBStr(ParseDate(text).value_or(0));
}

}  // namespace

void TQuickViewTarget::ShowQuickViewOf(const QString& text, const TField* field) const {
    if (QTables.trimmed().isEmpty() || text.trimmed().isEmpty()) return;
    QString condition = QSuppState.trimmed();
    if (const qsizetype at = condition.indexOf(u"$VAL"_s, 0, Qt::CaseInsensitive); at >= 0)
        condition.replace(at, 4, field ? ToConditionValue(text, *field) : QString());
    ShowQuickView({.fields = QFields.trimmed(), .tables = QTables, .condition = condition});
}
