#pragma once

#include <qobjectdefs.h>

// Form resources and scripts use these types by name.
namespace FieldTypes {
Q_NAMESPACE

// The types of columns. Their numbers are stored and passed, so they are fixed.
enum TFieldType {
    ftUnknown = 0,
    ftString = 1,
    ftSmallint = 2,
    ftInteger = 3,
    ftWord = 4,
    ftBoolean = 5,
    ftFloat = 6,
    ftCurrency = 7,
    ftBCD = 8,
    ftDate = 9,
    ftTime = 10,
    ftDateTime = 11,
    ftBytes = 12,
    ftVarBytes = 13,
    ftAutoInc = 14,
    ftBlob = 15,
    ftMemo = 16,
    ftGraphic = 17,
    ftFixedChar = 23,
    ftWideString = 24,
    ftLargeint = 25,
    ftVariant = 33,
    ftGuid = 35,
    ftTimeStamp = 36,
    ftFMTBcd = 37,
    ftWideMemo = 39,
};
Q_ENUM_NS(TFieldType)

}  // namespace FieldTypes
using namespace FieldTypes;
