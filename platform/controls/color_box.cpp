/*
 * Offers a fixed list of named colours in a drop-down list. Each line's colour is kept as the
 * state number of its item, from which the colour sample, Selected and SetSelected all work.
 */
#include "platform/controls/color_box.h"

#include <QColor>

#include "platform/controls/strings_model.h"

namespace {

const ClassRegistration<TColorBox> registration;

struct ShownColor {
    TColor color;
    QStringView name;
};
constexpr ShownColor Colors[] = {
    {clDefault, u"Varsayılan"}, {clBlack, u"Siyah"},   {clMaroon, u"Bordo"},  {clGreen, u"Yeşil"},
    {clOlive, u"Zeytin"},       {clNavy, u"Lacivert"}, {clPurple, u"Mor"},    {clTeal, u"Petrol yeşili"},
    {clGray, u"Gri"},           {clSilver, u"Gümüş"},  {clRed, u"Kırmızı"},   {clLime, u"Açık yeşil"},
    {clYellow, u"Sarı"},        {clBlue, u"Mavi"},     {clFuchsia, u"Pembe"}, {clAqua, u"Turkuaz"},
    {clWhite, u"Beyaz"},
};

}  // namespace

TColorBox::TColorBox(TComponent* owner) : TCustomComboBox(owner) {
    SetStyle(csDropDownList);
    Model().Decoration = [this](int line) {
        const TColor color = Items()->StateAt(line);
        // The default entry gets no sample, since clDefault isn't a real colour and would appear
        // black.
        return color == clDefault ? QVariant() : QVariant(QColor(ColorToRgb(color)));
    };
    for (const ShownColor& shown : Colors) Items()->SetStateAt(Items()->Add(shown.name.toString()), shown.color);
    SetItemIndex(0);
}

TColor TColorBox::Selected() const { return ItemIndex() < 0 ? clDefault : Items()->StateAt(ItemIndex()); }

// A colour that isn't listed gets a line of its own, named by ColorToText: clWindow adds
// "clWindow". A later call finds that line and adds no duplicate.
void TColorBox::SetSelected(TColor color) {
    int line = 0;
    while (line < Items()->Count() && Items()->StateAt(line) != color) ++line;
    if (line == Items()->Count()) Items()->SetStateAt(Items()->Add(ColorToText(color)), color);
    SetItemIndex(line);
}

#include "moc_color_box.cpp"
