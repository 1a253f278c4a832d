#include "framework/reports/value_list_box.h"
std::optional<QStringList> PickValues(const QString&, const QString&, const TLookupColumn&, const QStringList&) {
    return {};
}
QString TypedValueOf(TFieldType, const QString& shown) { return shown; }
