#include "framework/script/graphics_objects.h"

#include <gtest/gtest.h>

#include "platform/controls/bitmap.h"
#include "platform/script/script_control.h"

TEST(GraphicsObjects, AScriptDrawsOnACanvas) {
    TBitmap bitmap;
    bitmap.SetSize(20, 10);
    TScriptControl control;
    control.AddObject(u"Canvas"_s, CreateScriptWrapper(&bitmap.Canvas()));
    control.AddObject(u"Graph"_s, std::make_shared<TZelGraphUtil>());
    control.ExecuteStatement(
        uR"(
Set area = Graph.NewRect : area.Left = 2 : area.Top = 2 : area.Right = 5 : area.Bottom = 4
Canvas.Brush.Color = Graph.WebColorNameToColor("Red") : Canvas.FillRect area
Canvas.Pixels(0, 0) = vbBlue : corner = Canvas.Pixels(0, 0)
Canvas.Brush.Color = vbGreen : Canvas.FloodFill 3, 3, vbRed, 0
Canvas.Pen.Color = 0 : Canvas.MoveTo 10, 0 : Canvas.LineTo 10, 9
Canvas.Font.Bold = True : sameBrush = Canvas.Brush Is Canvas.Brush : sameClip = Canvas.ClipRect Is Canvas.ClipRect
Canvas.CopyRect area, Canvas, Canvas.ClipRect)"_s);
    EXPECT_EQ(control.Eval(u"corner"_s).ToInt(), clBlue);
    EXPECT_EQ(control.Eval(u"sameBrush And Not sameClip"_s), Variant(true));
    EXPECT_EQ(control.Eval(u"Canvas.PenPos.X & \" \" & Canvas.ClipRect.Right"_s).ToText(), u"10 20"_s);
    EXPECT_EQ(bitmap.Pixel(10, 5), clBlack);
    EXPECT_EQ(bitmap.Pixel(5, 4), clWhite);
    EXPECT_THROW(control.ExecuteStatement(u"Canvas.FillRect Canvas"_s), Exception);
}

TEST(GraphicsObjects, ColoursHaveNamesInBothDirections) {
    TScriptControl control;
    control.AddObject(u"Graph"_s, std::make_shared<TZelGraphUtil>(), true);
    EXPECT_EQ(control.Eval(u"ColorToWebColorName(vbRed)"_s).ToText(), u"red"_s);
    EXPECT_EQ(control.Eval(u"ColorToWebColorName(RGB(1, 2, 255))"_s).ToText(), u"#0102FF"_s);
    EXPECT_EQ(control.Eval(u"WebColorStrToColor(\"#FF0000\") = WebColorStrToColor(\"ff0000\")"_s), Variant(true));
    EXPECT_EQ(control.Eval(u"WebColorNameToColor(\"DarkBlue\")"_s).ToInt(), 0x8B0000);
    for (const char16_t* wrong : {u"WebColorNameToColor(\"Mavimsi\")", u"WebColorStrToColor(\"Red\")"}) {
        try {
            control.Eval(QStringView(wrong).toString());
            ADD_FAILURE();
        } catch (const Exception& error) {
            EXPECT_EQ(error.Message(), u"Invalid Color string"_s);
        }
    }
    EXPECT_EQ(control.Eval(u"GetShadowColor(RGB(100, 100, 100), 50) < GetHighLightColor(RGB(100, 100, 100), 50)"_s),
              Variant(true));
}
