// Buttons with images, look-up buttons and labels that are links.

#include <gtest/gtest.h>

#include <QImage>

#include "framework/controls/rehber_btn.h"
#include "framework/controls/resource_images.h"
#include "framework/controls/tests/entry_form.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/controls/zel_label.h"
#include "framework/foundation/lookups.h"
#include "framework/foundation/messages.h"
#include "platform/controls/image_list.h"
#include "tests/support/printers.h"

namespace {

// Offers the look-up functions of a library to the buttons and records what they are called with:
// the last look-up in asked_ and the control names in names_. Each look-up is answered with 0007.
class Buttons : public testing::Test, public EntryForm {
protected:
    Buttons() {
        library_.Export<void(QString)>("SetRehberControlName", [this](QString name) { names_.append(name); });
        library_.Export<PickValue>("RCall", [this](TLookup lookup, DataGlobal) {
            asked_ = lookup;
            return u"0007"_s;
        });
    }

    OfferedLibrary library_{u"ZorpDB.DLL"_s};
    TLookup asked_;
    QStringList names_;
};

// True if the image has the wanted size and more visible pixels than one row has. At 16 pixels, at
// least 17 of the 256 must not be fully transparent, so an empty image or a single line fails.
bool IsDrawn(const TBitmap& image, int size) {
    if (image.Width() != size || image.Height() != size) return false;
    int seen = 0;
    for (int x = 0; x < size; ++x)
        for (int y = 0; y < size; ++y) seen += qAlpha(image.Image().pixel(x, y)) > 0;
    return seen > size;
}

}  // namespace

TEST_F(Buttons, EveryKindHasItsImageInBothSizes) {
    EXPECT_EQ(GlyphNameOf(zbtnCustom), QString());
    EXPECT_EQ(GlyphNameOf(zbtnExportDoc), u"PNGEXPORTDOC_16");
    // Runs over the numbers of the enumeration, so a new kind between the two ends is tested
    // without a change here.
    for (int kind = zbtnOk; kind <= zbtnExportDoc; ++kind) {
        const QString name = GlyphNameOf(TZelButtonType(kind));
        for (const int size : {TZelvarResourceObj::Small, TZelvarResourceObj::Large}) {
            TBitmap image;
            ZelvarResourceObj().GetPNGImage(image, name, size);
            EXPECT_TRUE(IsDrawn(image, size)) << name.toStdString();
        }
    }
    for (const char16_t* name :
         {u"RaporSAGOk", u"RAPORSOLOK", u"ZFD", u"ZELVARSCRIPT", u"YEVMIYE", u"BASIMBILGI", u"BMP0", u"BMP10",
          u"ZFORMICONENTERP", u"ZFORMICONENTERPW", u"RaporKilit", u"RaporYazici"})
        EXPECT_TRUE(IsDrawn(ZelvarResourceObj().GetBitMap(QString::fromUtf16(name)), 16));
    TImageList images;
    // The list gets its 16 images from one name. An unknown name is reported by the result and not
    // by an exception.
    EXPECT_TRUE(ZelvarResourceObj().GetImageList(images, u"Navigation"_s, -1));
    EXPECT_EQ(images.Count(), 16);
    EXPECT_FALSE(ZelvarResourceObj().GetImageList(images, u"YOK"_s, -1));
}

TEST_F(Buttons, LookUpButtonWritesThePickedValueIntoItsEdit) {
    auto& code = Add<TZelEdit>(u"SICILNO"_s);
    auto& button = Add<TRehberBtn>(u"RehberSicil"_s);
    QStringList order;
    // Notes the text of the edit at the moment of the click, which shows whether the value was
    // written before or after OnClick.
    button.OnClick = [&](TObject*) { order.append(code.Text()); };
    Show();
    // Without a table there is no look-up: OnClick runs once with the edit still empty, and asked_
    // keeps its initial state.
    button.Click();
    EXPECT_EQ(order, QStringList{QString()});
    EXPECT_TRUE(asked_.table.isEmpty());

    button.LUTableName = u"SICIL"_s;
    button.LU1_FieldName = u"SICILNO"_s;
    // A number sign followed by a number stands for a message text, compared below with
    // GetIdText(154).
    button.LU1_DisStr = u"#154"_s;
    button.LU1_FieldType = ftString;
    button.LU2_FieldName = u"ADI"_s;
    button.LURestriction = u"CIKISTAR IS NULL"_s;
    button.LUReturnFieldId = 1;
    button.LUMasterFields = u"ISYERI"_s;
    button.SetLUFormCaption(u"Personel Rehberi"_s);
    button.SetLUCustomEdit(&code);
    button.Click();
    EXPECT_EQ(asked_.table, u"SICIL");
    EXPECT_TRUE(asked_.key.endsWith(u"_ProgramForm_RehberSicil") || asked_.key.endsWith(u"_TForm_RehberSicil"));
    // Five columns arrive although only two are filled in. The assertion stops the test here,
    // because the next lines index into the list.
    ASSERT_EQ(asked_.columns.size(), 5U);
    EXPECT_EQ(asked_.columns[0].field, u"SICILNO");
    EXPECT_EQ(asked_.columns[0].caption, GetIdText(154));
    EXPECT_EQ(asked_.columns[1].field, u"ADI");
    EXPECT_EQ(asked_.title, u"Personel Rehberi");
    EXPECT_EQ(asked_.restriction, u"CIKISTAR IS NULL");
    EXPECT_EQ(asked_.returnCount, 1);
    EXPECT_EQ(asked_.values, QStringList{u"ISYERI"_s});
    EXPECT_EQ(code.Text(), u"0007");
    EXPECT_EQ(order.last(), u"0007");  // OnClick is called after the value is written
    // The library is told the name of the control before the look-up and gets an empty name
    // afterwards.
    EXPECT_TRUE(names_.first().endsWith(u".RehberSicil") && names_.last().isEmpty());
}

TEST_F(Buttons, MultipleChoiceWithoutItsLibraryFunctionRaisesWarning) {
    auto& button = Add<TRehberBtn>();
    button.LUTableName = u"SICIL"_s;
    button.LU1_FieldName = u"SICILNO"_s;
    button.MultipleChoice = true;
    // The function isn't exported yet. It is added afterwards and the same button then works, so
    // the failed attempt must not be remembered.
    EXPECT_THROW(button.Click(), EZelvarWarning);
    library_.Export<QString(DataGlobal, TObject*)>("SelectMultipleValueFromLookUp",
                                                   [](auto...) { return u"'0001','0002'"_s; });
    button.Click();
    EXPECT_EQ(button.ResultStr, u"'0001','0002'");
}

TEST_F(Buttons, ALabelFollowsItsLinkOnADoubleClick) {
    auto& label = Add<TZelLabel>();
    label.SetCaption(u"Personel kartı"_s);
    label.ZelFormLink()->ModulNo = 30;
    label.ZelFormLink()->ProgramNo = 13;
    QStringList events;
    // Records the call of the link, so that its order relative to OnZellinkExecute can be
    // compared.
    label.ZelFormLink()->SelfExecute = [&](TZelFormLink*) { events.append(u"link"_s); };
    Show();
    label.ZelFormLinkEnabled = true;
    // Nothing happens although the link is enabled, since OnZellinkExecute has no handler yet.
    // With a handler, the handler runs first and the link second.
    DoubleClickAt(label, 2, 2);
    EXPECT_TRUE(events.isEmpty());
    label.OnZellinkExecute = [&](TObject*) { events.append(u"before"_s); };
    DoubleClickAt(label, 2, 2);
    EXPECT_EQ(events, QStringList({u"before"_s, u"link"_s}));
}
