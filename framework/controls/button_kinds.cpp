/*
 * Derives a button's image name from its enum name, so renaming a zbtn value also changes the
 * image name.
 */
#include "framework/controls/button_kinds.h"

#include <QMetaEnum>

QString GlyphNameOf(TZelButtonType kind) {
    if (kind == zbtnCustom) return {};
    constexpr int prefix = 4;  // length of "zbtn"
    const auto name = QLatin1StringView(QMetaEnum::fromType<TZelButtonType>().valueToKey(kind));
    return u"PNG"_s + UpperAscii(name.sliced(prefix).toString()) + u"_16"_s;
}

#include "moc_button_kinds.cpp"
