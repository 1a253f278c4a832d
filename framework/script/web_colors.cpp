#include "framework/script/web_colors.h"

#include <QColor>
#include <QRegularExpression>

#include "platform/runtime/exceptions.h"

namespace {

constexpr int LightnessSteps = 240;

TColor ChangeLightness(TColor color, qint64 change) {
    const QColor old(ColorToRgb(color));
    const qint64 wanted = old.lightness() * LightnessSteps / 255 + change;
    const int steps = int(std::clamp<qint64>(wanted, 0, LightnessSteps));
    const QColor changed = QColor::fromHsl(old.hslHue(), old.hslSaturation(), steps * 255 / LightnessSteps);
    return RgbToColor(changed.rgb());
}

[[noreturn]] void RaiseInvalidColor() { throw EConvertError(u"Invalid Color string"_s); }

}  // namespace

TColor GetHighLightColor(TColor color, int luminance) { return ChangeLightness(color, std::llabs(luminance)); }
TColor GetShadowColor(TColor color, int luminance) { return ChangeLightness(color, -std::llabs(luminance)); }

QString ColorToWebColorName(TColor color) {
    const QColor wanted(ColorToRgb(color));
    for (const QString& name : QColor::colorNames())
        if (QColor(name) == wanted) return name;
    return wanted.name().toUpper();
}

TColor WebColorNameToColor(const QString& name) {
    constexpr QStringView prefix = u"clweb";  // prefix of colour names in forms
    const QString lower = LowerAscii(name);
    const QString plain = lower.startsWith(prefix) ? lower.sliced(prefix.size()) : lower;
    if (!QColor::colorNames().contains(plain) || QColor(plain).alpha() == 0) RaiseInvalidColor();
    return RgbToColor(QColor(plain).rgb());
}

TColor WebColorStrToColor(const QString& text) {
    static const QRegularExpression digits(u"^#?([0-9A-Fa-f]{6})\\z"_s);
    const QRegularExpressionMatch match = digits.match(text);
    if (!match.hasMatch()) RaiseInvalidColor();
    return RgbToColor(match.captured(1).toUInt(nullptr, 16));
}
