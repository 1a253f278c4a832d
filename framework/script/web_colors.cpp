#include "framework/script/web_colors.h"

#include <QColor>
#include <QRegularExpression>

#include "platform/runtime/exceptions.h"

namespace {

constexpr int LightnessSteps = 240;

TColor WithLightness(TColor color, int change) {
    const QColor old(ColorToRgb(color));
    const int steps = std::clamp(old.lightness() * LightnessSteps / 255 + change, 0, LightnessSteps);
    const QColor changed = QColor::fromHsl(old.hslHue(), old.hslSaturation(), steps * 255 / LightnessSteps);
    return RgbToColor(changed.rgb());
}

[[noreturn]] void RaiseNoColor() { throw EConvertError(u"Invalid Color string"_s); }

}  // namespace

TColor GetHighLightColor(TColor color, int luminance) { return WithLightness(color, std::abs(luminance)); }
TColor GetShadowColor(TColor color, int luminance) { return WithLightness(color, -std::abs(luminance)); }

QString ColorToWebColorName(TColor color) {
    const QColor wanted(ColorToRgb(color));
    for (const QString& name : QColor::colorNames())
        if (QColor(name) == wanted) return name;
    return wanted.name().toUpper();
}

TColor WebColorNameToColor(const QString& name) {
    if (!QColor::colorNames().contains(LowerAscii(name))) RaiseNoColor();
    return RgbToColor(QColor(name).rgb());
}

TColor WebColorStrToColor(const QString& text) {
    static const QRegularExpression digits(u"^#?([0-9A-Fa-f]{6})$"_s);
    const QRegularExpressionMatch match = digits.match(text);
    if (!match.hasMatch()) RaiseNoColor();
    return RgbToColor(match.captured(1).toUInt(nullptr, 16));
}
