#pragma once

#include <vector>

#include "platform/controls/color.h"

// A cell's format code, such as "#,##0.00", "0.0%", "#,##0;[Red]-#,##0;" or "dd/mm/yyyy". Codes always use a decimal
// point and thousands commas, but numbers are written with the session's separators. An empty code, and one with
// conditions, fractions or an exponent, shows the number without a format.
class NumberFormat {
public:
    explicit NumberFormat(const QString& code);

    static bool IsForTexts(const QString& code) { return code == u"@"; }

    QString Write(double number) const;
    std::optional<TColor> ColorOf(double number) const { return SectionFor(number).color; }
    bool IsGeneral(double number) const { return SectionFor(number).kind == Kind::General; }
    bool IsDate(double number) const { return SectionFor(number).kind == Kind::Date; }
    // Whether the lowest or the highest of several numbers always has the longest text.
    bool GrowsWithNumber() const;

private:
    enum class Kind { Number, Date, General };
    // The part of the code for positive numbers, for negative ones or for zero.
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
