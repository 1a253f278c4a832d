/*
 * Runs short scripts against a real bitmap canvas and judges them by the pixels they leave behind.
 * Drawing sets up the bitmap, the script control and two script helpers, so a case can be written
 * as one statement and one expression. A statement goes through the script wrappers to the canvas,
 * and the expression reads the result back by the same way. Two further tests cover a canvas that
 * draws on the handle of another one, and the conversion between colours and their names.
 */
#include "framework/script/graphics_objects.h"

#include <gtest/gtest.h>

#include "platform/controls/bitmap.h"
#include "platform/script/script_control.h"

namespace {

// A script with a white canvas of 20 by 20 pixels.
struct Drawing {
    // The canvas is added with true, which lets scripts write FillRect or Brush without "Canvas."
    // in front; Graph is added without it and needs its name. Inked counts the pixels that are not
    // white: a true comparison is -1 in the script, so subtracting it adds one. Its right and
    // bottom edges are exclusive, as in Area(2, 2, 5, 4), which covers 3 by 2 pixels. The red
    // brush differs from the black pen, so a case can tell filling from outline.
    Drawing() {
        bitmap.SetSize(20, 20);
        control.AddObject(u"Canvas"_s, CreateScriptWrapper(&bitmap.Canvas()), true);
        control.AddObject(u"Graph"_s, std::make_shared<TZelGraphUtil>());
        control.AddCode(
            uR"(
Function Area(l, t, r, b)
  Set Area = Graph.NewRect : Area.Left = l : Area.Top = t : Area.Right = r : Area.Bottom = b
End Function
Function Inked(l, t, r, b)
  For x = l To r - 1 : For y = t To b - 1 : Inked = Inked - (Pixels(x, y) <> vbWhite) : Next : Next
End Function
Brush.Color = vbRed)"_s);
    }

    // Declared before the control, so it is destroyed after the control that holds a wrapper for
    // its canvas.
    TBitmap bitmap;
    TScriptControl control;
};

}  // namespace

// The numbers follow from exclusive edges. FrameRect on 4 by 4 pixels inks 16 - 4 = 12, while
// Rectangle also fills the middle and inks 16, even with its corners swapped. Pie and Chord run
// from (20, 10) to (10, 0), the upper right quarter. The chord's straight edge is x - y = 10, so
// (15, 4) with 11 lies inside and (12, 8) with 4 outside. FloodFill with 0 replaces the given
// colour; with 1 it spreads until it meets that colour. A red pen or copy that gives cyan on white
// shows an inverted result.
TEST(GraphicsObjects, AScriptDrawsOnACanvas) {
    // Each case is a statement, and an expression that must be true after it.
    const std::pair<const char*, const char*> cases[] = {
        {"FillRect Area(2, 2, 5, 4)", "Inked(0, 0, 20, 20) = 6 And Inked(2, 2, 5, 4) = 6"},
        {"FrameRect Area(2, 2, 6, 6)", "Inked(0, 0, 20, 20) = 12 And Pixels(5, 5) = vbRed"},
        {"DrawFocusRect Area(0, 0, 20, 20)", "Inked(0, 0, 20, 20) > 0 And Inked(1, 1, 19, 19) = 0"},
        {"Rectangle 2, 2, 6, 6", "Inked(0, 0, 20, 20) = 16 And Pixels(5, 5) = vbBlack And Pixels(3, 3) = vbRed"},
        {"Rectangle 6, 6, 2, 2", "Inked(0, 0, 20, 20) = 16 And Inked(2, 2, 6, 6) = 16"},
        {"RoundRect 0, 0, 20, 20, 12, 12", "Pixels(0, 0) = vbWhite And Pixels(10, 0) = vbBlack"},
        {"Ellipse 0, 0, 20, 20", "Pixels(1, 1) = vbWhite And Pixels(10, 10) = vbRed"},
        {"Pie 0, 0, 20, 20, 20, 10, 10, 0", "Pixels(12, 8) = vbRed And Inked(0, 12, 20, 20) = 0"},
        {"Chord 0, 0, 20, 20, 20, 10, 10, 0", "Pixels(12, 8) = vbWhite And Pixels(15, 4) = vbRed"},
        {"Arc 0, 0, 20, 20, 20, 10, 10, 0", "Inked(10, 0, 20, 10) > 5 And Pixels(14, 5) = vbWhite"},
        {"MoveTo 10, 0 : LineTo 10, 9", "Pixels(10, 5) = vbBlack And PenPos.X = 10 And PenPos.Y = 9"},
        {"Rectangle 2, 2, 8, 8 : Brush.Color = vbBlue : FloodFill 4, 4, vbRed, 0",
         "Pixels(6, 6) = vbBlue And Pixels(0, 0) = vbWhite"},
        {"Rectangle 2, 2, 8, 8 : Brush.Color = vbBlue : FloodFill 0, 0, vbBlack, 1",
         "Pixels(6, 6) = vbRed And Pixels(19, 19) = vbBlue"},
        {R"(Brush.Style = 1 : TextOut 0, 0, "W")", R"(Inked(0, 0, 20, 20) > 0 And PenPos.X = TextWidth("W"))"},
        {R"(TextRect Area(0, 0, 5, 20), 0, 0, "WWW")", "Inked(0, 0, 20, 20) = 100"},
        {R"(Brush.Style = 1 : TextFlags = 2 : TextRect Area(0, 0, 5, 5), 0, 0, "")", "Inked(0, 0, 20, 20) = 25"},
        {"Pen.Mode = 14 : Pen.Color = vbRed : MoveTo 0, 0 : LineTo 9, 0", "Pixels(5, 0) = vbCyan"},
        {"Pen.Mode = 5 : Pen.Color = vbBlue : MoveTo 0, 0 : LineTo 9, 0", "Pixels(5, 0) = vbYellow"},
        {"Pen.Mode = 1 : Rectangle 0, 0, 9, 9 : FillRect Area(0, 0, 2, 2) : Pixels(3, 3) = vbBlue",
         "Pixels(1, 1) = vbRed And Pixels(3, 3) = vbBlue"},
        {"FillRect Area(0, 0, 2, 2) : CopyRect Area(10, 10, 14, 14), Canvas, Area(0, 0, 2, 2)",
         "Inked(5, 5, 20, 20) = 16"},
        {"FillRect Area(0, 0, 2, 2) : CopyMode = &H330008 : CopyRect Area(4, 4, 6, 6), Canvas, Area(0, 0, 2, 2)",
         "Pixels(5, 5) = vbCyan"},
        {"Graph.GradientFillCanvas Canvas, vbBlack, vbRed, ClipRect, 1",
         "Pixels(0, 9) = Pixels(19, 9) And Pixels(0, 2) < Pixels(0, 17)"},
        {"Lock : locked = TryLock : Unlock", "locked And LockCount = 1 And HandleAllocated"},
        {"ClipRect.Left = 5", "Brush Is Brush And Not ClipRect Is ClipRect And ClipRect.Left = 0"},
        {"n = 2147483647 : Pen.Width = n : Ellipse -n, -n, n, n : MoveTo -n, n : LineTo n, -n : FillRect Area(-n, -n, "
         "n, n)",
         "Pixels(0, 0) = vbRed"},
    };
    // A new Drawing for each case keeps pens, brushes and ink from leaking into the next one.
    // ClipRect gives a new object at each reading, so changing its Left alters only that copy,
    // while Brush gives the same object again. In the case with n = 2147483647 only the last
    // FillRect decides the pixel; the shapes before it must merely get through.
    for (const auto& [statement, expectation] : cases) {
        Drawing drawing;
        drawing.control.ExecuteStatement(QString::fromUtf8(statement));
        EXPECT_EQ(drawing.control.Eval(QString::fromUtf8(expectation)), Variant(true)) << statement;
        // The case with Lock and TryLock takes two locks and gives one back, so LockCount is 1
        // when it is checked. The remaining lock is released here before the bitmap is destroyed.
        drawing.bitmap.Canvas().Unlock();
    }
    // Arguments of the wrong kind and numbers outside the accepted range must raise an error. The
    // temporary Drawing lasts until the end of its statement, so no case sees the state of
    // another.
    for (const char* wrong : {"FillRect Canvas", "FillRect Nothing", "Pen.Mode = 16", "Brush.Style = -1", "Handle = 7",
                              "FloodFill 0, 0, 0, 2"})
        EXPECT_THROW(Drawing().control.ExecuteStatement(QString::fromUtf8(wrong)), Exception) << wrong;
}

TEST(GraphicsObjects, CanvasDrawsOnItselfAgainWhenBorrowedCanvasIsDeleted) {
    Drawing drawing;
    auto other = std::make_unique<TBitmap>();
    other->SetSize(5, 5);
    drawing.control.AddObject(u"Other"_s, CreateScriptWrapper(&other->Canvas()));
    // After Handle is set, the script still writes to its own Pixels, but the ink lands on the
    // other bitmap.
    drawing.control.ExecuteStatement(u"Handle = Other.Handle : Pixels(1, 1) = vbBlue"_s);
    EXPECT_EQ(other->Pixel(1, 1), clBlue);
    // Deleting the lender must end the loan without any help from the script, which does not set
    // Handle again before its next pixel.
    other.reset();
    drawing.control.ExecuteStatement(u"Pixels(2, 2) = vbBlue"_s);
    EXPECT_EQ(drawing.bitmap.Pixel(2, 2), clBlue);
    EXPECT_EQ(drawing.bitmap.Pixel(1, 1), clWhite);
}

TEST(GraphicsObjects, ColoursAreConvertedToNamesAndBack) {
    TScriptControl control;
    control.AddObject(u"Graph"_s, std::make_shared<TZelGraphUtil>(), true);
    EXPECT_EQ(control.Eval(u"ColorToWebColorName(vbRed)"_s).ToText(), u"red"_s);
    EXPECT_EQ(control.Eval(u"ColorToWebColorName(RGB(1, 2, 255))"_s).ToText(), u"#0102FF"_s);
    EXPECT_EQ(control.Eval(u"WebColorStrToColor(\"#FF0000\") = WebColorStrToColor(\"ff0000\")"_s), Variant(true));
    // Colour numbers hold blue in the highest byte and red in the lowest, the reverse of the order
    // in web text. So dark blue is 0x8B0000, while RGB(1, 2, 255) becomes "#0102FF".
    EXPECT_EQ(control.Eval(u"WebColorNameToColor(\"DarkBlue\")"_s).ToInt(), 0x8B0000);
    EXPECT_EQ(control.Eval(u"WebColorNameToColor(\"clWebRed\")"_s).ToInt(), clRed);
    // An unknown name, a name without a colour of its own and a name given to the function for
    // hexadecimal text must all fail with the same message.
    for (const char16_t* wrong : {u"WebColorNameToColor(\"Mavimsi\")", u"WebColorNameToColor(\"transparent\")",
                                  u"WebColorStrToColor(\"Red\")"}) {
        try {
            control.Eval(QStringView(wrong).toString());
            // Reached only if Eval raised nothing. The try block is used because the message is
            // checked, not just the throw.
            ADD_FAILURE();
        } catch (const Exception& error) {
            EXPECT_EQ(error.Message(), u"Invalid Color string"_s);
        }
    }
    EXPECT_EQ(control.Eval(u"GetShadowColor(RGB(100, 100, 100), 50) < GetHighLightColor(RGB(100, 100, 100), 50)"_s),
              Variant(true));
}
