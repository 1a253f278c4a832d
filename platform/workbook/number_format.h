#pragma once

#include <vector>

#include "platform/controls/color.h"

// A format code of a cell: "#,##0.00", "0.0%", "#,##0;[Red]-#,##0;", "dd/mm/yyyy". Codes are written with point and
// comma whatever the session is; what they give has the session's separators. An empty code, and one with
// conditions, fractions or an exponent, shows the number as it is.
class NumberFormat {
public:
    explicit NumberFormat(const QString& code);

    static bool IsForTexts(const QString& code) { return code == u"@"; }

    QString Write(double number) const;
    std::optional<TColor> ColorOf(double number) const { return SectionFor(number).color; }
    bool IsGeneral(double number) const { return SectionFor(number).kind == Kind::General; }
    bool IsDate(double number) const { return SectionFor(number).kind == Kind::Date; }
    // Whether no number is written longer than the lowest and the highest of all.
    bool GrowsWithNumber() const;

private:
    enum class Kind { Number, Date, General };
    // For the positive numbers, the negative ones and zero.
    struct Section {
        Kind kind = Kind::Number;
        QString mask;
        double scale = 1;
        std::optional<TColor> color;

        void AddLiteral(QStringView text);
        void AddBracket(QStringView text);
        void AddCodeCharacter(QStringView rest);
    };

    const Section& SectionFor(double number) const;

    std::vector<Section> sections_;
};
