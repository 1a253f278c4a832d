#pragma once

#include <QString>
#include <array>

// Most texts in a wide row are flags of one letter. These texts are constants, so they need no memory of their own.
inline QString OneLetter(char16_t letter) {
    static constexpr auto ascii = [] {
        std::array<char16_t[2], 128> texts{};
        for (char16_t c = 0; c < texts.size(); ++c) texts[c][0] = c;
        return texts;
    }();
    if (letter >= ascii.size()) return QChar(letter);
    return QString::fromRawData(reinterpret_cast<const QChar*>(ascii[letter]), 1);
}
