/*
 * Looks up codes by enum value, so table order must follow enum order.
 */
#include "framework/messaging/operation_types.h"

QString IcIslemTipiKod(TIcIslemTipi type) {
    static constexpr const char* codes[] = {
#define OPERATION_TYPE(name, code) code,
#include "framework/messaging/operation_types.inc"
#undef OPERATION_TYPE
    };
    return QString::fromLatin1(codes[type]);
}

QString DisIslemTipiKod(TDisIslemTipi type) {
    // The blanks at 12 (disitHepsi) and 23 (disitNone) trim to empty.
    static constexpr char16_t codes[] = u"ARBSCTDEFGHI JKLMUNVOPQ ";
    static_assert(std::size(codes) - 1 == disitNone + 1);
    return QString(QChar(codes[type])).trimmed();
}
