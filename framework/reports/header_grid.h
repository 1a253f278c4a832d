#pragma once

#include <array>
#include <functional>

#include "platform/printing/page.h"

// What a cell of a page header may hold by name: the page's number, the date, or a text that the user has written.
class HeaderOptions {
public:
    struct Option {
        QString name;
        QString code;  // see HeaderSections
    };
    static constexpr size_t BuiltInCount = 6;
    // What the editor's buttons write for the first five.
    static constexpr QStringView Placeholders[] = {u"{SayfaNo}", u"{ToplamSayfa}", u"{Tarih}", u"{Saat}",
                                                   u"{WorkBookAdı}"};

    HeaderOptions();

    const Option* Find(const QString& name) const;
    // Puts codes in the place of what stands in braces. `keepsUnknown` says whether one that means nothing stays as a
    // text.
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
