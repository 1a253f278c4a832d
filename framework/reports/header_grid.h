#pragma once

#include <array>
#include <functional>

#include "platform/printing/page.h"

// The entries that the user can choose for a cell of a page header, such as the page number, the date or a text of his
// own.
class HeaderOptions {
public:
    struct Option {
        QString name;
        QString code;  // header code, see HeaderSections
    };
    static constexpr size_t BuiltInCount = 6;
    // The placeholders that the buttons of the header editor insert for the first five options.
    static constexpr QStringView Placeholders[] = {u"{SayfaNo}", u"{ToplamSayfa}", u"{Tarih}", u"{Saat}",
                                                   u"{WorkBookAdı}"};

    HeaderOptions();

    const Option* Find(const QString& name) const;
    // Replaces the placeholders in braces by header codes. For an unknown placeholder `keepsUnknown` decides whether
    // its text stays.
    QString TranslatePlaceholders(QString text, const std::function<bool(const QString&)>& keepsUnknown) const;

    std::vector<Option> All;

private:
    std::optional<QString> FindCode(const QString& placeholder) const;
};

// A page header or footer as the user lays it out: left, centre and right, each with a font of its own.
struct HeaderGrid {
    static constexpr int Rows = 4;
    static constexpr int Columns = 3;

    std::array<std::array<QString, Columns>, Rows> cells;
    std::array<PageFont, Columns> fonts;
};

QString GridToHeaderCode(const HeaderGrid& grid, const HeaderOptions& options);
