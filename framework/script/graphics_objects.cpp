/*
 * Lets scripts draw: it wraps canvases, brushes and pens, and provides rectangles, points and
 * colour functions as objects. The wrappers of brush, pen and canvas act on the live drawing
 * objects, whereas rectangles and points hold values of their own. Objects can also be named by
 * number: HandleOf gives the number, and ObjectOf finds the object again when a script assigns a
 * Handle. Drawing methods turn script rectangles and canvases into native ones through RectOf and
 * CanvasOf, which raise a fault if the script passes no object.
 */
#include "framework/script/graphics_objects.h"

#include "framework/foundation/type_library.h"
#include "framework/script/enum_argument.h"
#include "framework/script/web_colors.h"
#include "moc_graphics_objects.cpp"
#include "platform/runtime/handles.h"

namespace {

constexpr QStringView BrushId = u"{026CE9CE-1DC7-4115-9FB6-8832F74F3630}";
constexpr QStringView PenId = u"{69867205-412B-48E0-BA41-479BDB498DA5}";
constexpr QStringView RectId = u"{A7EE7324-D454-430E-B631-A8C343326EB0}";
constexpr QStringView PointId = u"{94E19F76-2BA6-4227-8651-CC245F6EDDF8}";
constexpr QStringView CanvasId = u"{29E68B7D-C1A8-4D2D-B275-78166F795B5F}";
constexpr QStringView GraphUtilId = u"{2D66C9F1-FF2C-4C71-8710-69896C28112C}";
// Each id here is also passed to the base class by the constructor of its wrapper, so the two
// places must agree.
const TypeLibraryEntry entries[] = {
    {GraphicsLibraryId, BrushId}, {GraphicsLibraryId, PenId},    {GraphicsLibraryId, RectId},
    {GraphicsLibraryId, PointId}, {GraphicsLibraryId, CanvasId}, {GraphicsLibraryId, GraphUtilId},
};

// Only these three wrap objects that exist elsewhere. Rectangles and points are created directly
// where a member returns them.
const ClassRegistration<ZelPTCanvas> canvas;
const ClassRegistration<ZelPTBrush> brush;
const ClassRegistration<ZelPTPen> pen;

using SharedRect = std::shared_ptr<TZelRect>;
using SharedCanvas = std::shared_ptr<TZelCanvas>;

// Sets the Handle property of a brush or pen. There are no handles of the drawing system, so the object copies the look
// of the brush or pen with that number.
template <class T>
void CopyLookOf(T& own, int handle) {
    // The look is copied once; later changes to the other object do not follow. Reading Handle
    // afterwards still gives the number of this object, not the one that was assigned.
    T* const other = ObjectOf<T>(handle);
    // ObjectOf gives null if the number does not lead to a suitable object. The fault comes before
    // anything is changed.
    if (!other) RaiseFault(ScriptFault::InvalidCall);
    own.Assign(other);
    own.OnChange();
}

// Returns a function that sets a field of a brush or pen. Shapes that use the brush or pen are redrawn.
template <class T, class Field>
auto SetFieldAndRedraw(Field T::*field) {
    return [field](T& tool, int value) {
        // For enumerations, EnumArgument raises an error on an unknown number, so neither the
        // field changes nor a redraw starts. It needs an enumeration that Qt's meta-object system
        // knows. Other fields take the number as it is.
        if constexpr (std::is_enum_v<Field>)
            tool.*field = EnumArgument<Field>(value);
        else
            tool.*field = value;
        // Must follow the assignment, so that whatever is redrawn already finds the new value.
        tool.OnChange();
    };
}

QRect RectOf(const SharedRect& rect) {
    if (!rect) RaiseFault(ScriptFault::ObjectRequired);
    return rect->Rect();
}

TCanvas& CanvasOf(const SharedCanvas& canvas) {
    if (!canvas) RaiseFault(ScriptFault::ObjectRequired);
    return canvas->Canvas();
}

}  // namespace

// These values are objects, because scripts pass objects on by their numbers.
struct TZelRect::Sides : TObject {
    // Right and bottom lie one past the last pixel, unlike in QRect. There are no initial values,
    // so the constructor of TZelRect has to set all four.
    int left, top, right, bottom;
};
struct TZelPoint::Place : TObject {
    int x, y;
};

TZelRect::TZelRect(const QRect& rect)
    : TBasisAutoIntfObject(GraphicsTypeLibrary, RectId, GraphicsLibraryId), FRect(std::make_unique<Sides>()) {
    // QRect::right() is left + width - 1, so the sides are computed from the size instead. A QRect
    // at (10, 20) with a size of 30 x 40 is stored as left 10, top 20, right 40 and bottom 60.
    FRect->left = rect.left();
    FRect->top = rect.top();
    FRect->right = rect.left() + rect.width();
    FRect->bottom = rect.top() + rect.height();
}

// Defined here because unique_ptr can only delete Sides where the type is complete.
TZelRect::~TZelRect() = default;

QRect TZelRect::Rect() const {
    // Limits each side to 16 bits, from -32768 to 32767, only for drawing; the script still reads
    // the value it wrote. The limit is applied before 1 is subtracted, so the subtraction cannot
    // overflow. A right side of 40000 becomes 32767 and then 32766 in the QRect, while the stored
    // 10, 20, 40, 60 gives back the last pixel (39, 59).
    const auto limited = [](int side) { return std::clamp<int>(side, SHRT_MIN, SHRT_MAX); };
    return QRect(QPoint(limited(FRect->left), limited(FRect->top)),
                 QPoint(limited(FRect->right) - 1, limited(FRect->bottom) - 1));
}

const AutomationMembers& TZelRect::Members() const {
    // Built in a function that runs once, because the four sides are added in a loop. Each getter
    // and setter copies its member pointer, which would otherwise be gone after its round. The
    // setters store what they get, so a script may set the sides in any order, even if right is
    // less than left for a while.
    static const AutomationMembers members = [] {
        MembersOf<TZelRect> all(u"IRect"_s);
        for (const auto& [name, side] : {std::pair(u"Left"_s, &Sides::left),
                                         {u"Right"_s, &Sides::right},
                                         {u"Top"_s, &Sides::top},
                                         {u"Bottom"_s, &Sides::bottom}})
            all.Property(
                name, [side](TZelRect& rect) { return rect.FRect.get()->*side; },
                [side](TZelRect& rect, int value) { rect.FRect.get()->*side = value; });
        // The number stands for the inner Sides object, not for this wrapper, and that object is
        // destroyed together with the wrapper.
        all.Property(u"RectAddress"_s, [](TZelRect& rect) { return HandleOf(rect.FRect.get()); });
        return all;
    }();
    return members;
}

TZelPoint::TZelPoint(QPoint point)
    : TBasisAutoIntfObject(GraphicsTypeLibrary, PointId, GraphicsLibraryId), FPoint(std::make_unique<Place>()) {
    FPoint->x = point.x();
    FPoint->y = point.y();
}

TZelPoint::~TZelPoint() = default;

const AutomationMembers& TZelPoint::Members() const {
    // The setters change only this object. A point that came from PenPos is a copy, so the pen is
    // moved with MoveTo and not by assigning X or Y. PointAddress is the number of the inner Place
    // object.
    static const AutomationMembers members =
        MembersOf<TZelPoint>(u"IPoint"_s)
            .Property(
                u"X"_s, [](TZelPoint& point) { return point.FPoint->x; },
                [](TZelPoint& point, int x) { point.FPoint->x = x; })
            .Property(
                u"Y"_s, [](TZelPoint& point) { return point.FPoint->y; },
                [](TZelPoint& point, int y) { point.FPoint->y = y; })
            .Property(u"PointAddress"_s, [](TZelPoint& point) { return HandleOf(point.FPoint.get()); });
    return members;
}

TZelBrush::TZelBrush(TBrush* brush) : ZelRootObject(brush, BrushId, GraphicsTypeLibrary, GraphicsLibraryId) {}

const AutomationMembers& TZelBrush::Members() const {
    // The functions get the TBrush itself. Handle and BrushObject give the same number, but only
    // Handle can be assigned.
    static const AutomationMembers members =
        MembersOf<TBrush>(u"IBrush"_s)
            .Property(u"Color"_s, &TBrush::Color, SetFieldAndRedraw(&TBrush::Color))
            .Property(u"Style"_s, &TBrush::Style, SetFieldAndRedraw(&TBrush::Style))
            .Property(
                u"Handle"_s, [](TBrush& brush) { return HandleOf(&brush); }, CopyLookOf<TBrush>)
            .Property(u"BrushObject"_s, [](TBrush& brush) { return HandleOf(&brush); });
    return members;
}

TZelPen::TZelPen(TPen* pen) : ZelRootObject(pen, PenId, GraphicsTypeLibrary, GraphicsLibraryId) {}

const AutomationMembers& TZelPen::Members() const {
    // Works like the table of the brush. Mode and Style go through the same helper as Color and
    // Width, which picks the check by the type of the field.
    static const AutomationMembers members =
        MembersOf<TPen>(u"IPen"_s)
            .Property(u"Color"_s, &TPen::Color, SetFieldAndRedraw(&TPen::Color))
            .Property(u"Mode"_s, &TPen::Mode, SetFieldAndRedraw(&TPen::Mode))
            .Property(u"Style"_s, &TPen::Style, SetFieldAndRedraw(&TPen::Style))
            .Property(u"Width"_s, &TPen::Width, SetFieldAndRedraw(&TPen::Width))
            .Property(
                u"Handle"_s, [](TPen& pen) { return HandleOf(&pen); }, CopyLookOf<TPen>)
            .Property(u"PenObject"_s, [](TPen& pen) { return HandleOf(&pen); });
    return members;
}

// The canvas must not be null, as its brush and pen are fetched at once. Both wrappers are kept,
// so each read of Brush or Pen gives the same object.
TZelCanvas::TZelCanvas(TCanvas* canvas)
    : ZelRootObject(canvas, CanvasId, GraphicsTypeLibrary, GraphicsLibraryId),
      FBrush(std::make_shared<TZelBrush>(canvas->Brush())),
      FPen(std::make_shared<TZelPen>(canvas->Pen())) {}

const AutomationMembers& TZelCanvas::Members() const {
    // Brush and Pen need a table of their own, because their functions read fields of the wrapper,
    // while those in the main table get the TCanvas. Includes joins the two.
    static const AutomationMembers own = MembersOf<TZelCanvas>(u"ICanvas"_s)
                                             .Property(u"Brush"_s, [](TZelCanvas& canvas) { return canvas.FBrush; })
                                             .Property(u"Pen"_s, [](TZelCanvas& canvas) { return canvas.FPen; });
    // ClipRect and PenPos return new objects with copied values, so changing these does not affect
    // the canvas. CanvasOrientation is derived from TextFlags: 1 if the RightToLeftText bit is
    // set, otherwise 0.
    static const AutomationMembers members =
        MembersOf<TCanvas>(u"ICanvas"_s)
            .Includes(own)
            .Property(u"CopyMode"_s, &TCanvas::CopyMode, [](TCanvas& canvas, int mode) { canvas.CopyMode = mode; })
            .Property(u"Font"_s, [](TCanvas& canvas) { return CreateScriptWrapper(canvas.Font()); })
            .Property(u"TextFlags"_s, &TCanvas::TextFlags, [](TCanvas& canvas, int flags) { canvas.TextFlags = flags; })
            .Item(u"Pixels"_s, &TCanvas::Pixel, &TCanvas::SetPixel)
            .Property(u"PenPos"_s, [](TCanvas& canvas) { return std::make_shared<TZelPoint>(canvas.PenPos()); })
            .Property(u"CanvasOrientation"_s,
                      [](TCanvas& canvas) { return canvas.TextFlags & TCanvas::RightToLeftText ? 1 : 0; })
            .Property(u"LockCount"_s, &TCanvas::LockCount)
            .Property(
                u"Handle"_s, [](TCanvas& canvas) { return HandleOf(&canvas); },
                [](TCanvas& canvas, int handle) {
                    // Unlike the Handle of a brush or pen, this copies no look but calls
                    // DrawOnTargetOf with the other canvas. An unsuitable number raises the fault
                    // first and leaves the canvas as it was.
                    TCanvas* const other = ObjectOf<TCanvas>(handle);
                    if (!other) RaiseFault(ScriptFault::InvalidCall);
                    canvas.DrawOnTargetOf(*other);
                })
            .Property(u"ClipRect"_s, [](TCanvas& canvas) { return std::make_shared<TZelRect>(canvas.ClipRect()); })
            .Method(u"Unlock"_s, &TCanvas::Unlock)
            .Method(u"TryLock"_s, &TCanvas::TryLock)
            .Method(u"TextWidth"_s, &TCanvas::TextWidth)
            .Method(u"TextRect"_s, [](TCanvas& canvas, const SharedRect& rect, int x, int y,
                                      const QString& text) { canvas.TextRect(RectOf(rect), x, y, text); })
            .Method(u"TextOut"_s, &TCanvas::TextOut)
            .Method(u"TextHeight"_s, &TCanvas::TextHeight)
            .Method(u"RoundRect"_s, &TCanvas::RoundRect)
            .Method(u"Refresh"_s, [](TCanvas&) {})  // each figure reads brush, pen and font anew
            .Method(u"Rectangle"_s, &TCanvas::Rectangle)
            .Method(u"Pie"_s, &TCanvas::Pie)
            .Method(u"MoveTo"_s, &TCanvas::MoveTo)
            .Method(u"Lock"_s, &TCanvas::Lock)
            .Method(u"LineTo"_s, &TCanvas::LineTo)
            .Method(u"HandleAllocated"_s, [](TCanvas& canvas) { return canvas.Painter() != nullptr; })
            .Method(u"FrameRect"_s, [](TCanvas& canvas, const SharedRect& rect) { canvas.FrameRect(RectOf(rect)); })
            .Method(u"FloodFill"_s,
                    [](TCanvas& canvas, int x, int y, TColor color, int style) {
                        // An unknown style raises an error before anything is filled.
                        canvas.FloodFill(x, y, color, EnumArgument<TCanvas::Flood>(style));
                    })
            .Method(u"FillRect"_s, [](TCanvas& canvas, const SharedRect& rect) { canvas.FillRect(RectOf(rect)); })
            .Method(u"Ellipse"_s, &TCanvas::Ellipse)
            .Method(u"DrawFocusRect"_s,
                    [](TCanvas& canvas, const SharedRect& rect) { canvas.DrawFocusRect(RectOf(rect)); })
            .Method(u"CopyRect"_s,
                    [](TCanvas& canvas, const SharedRect& place, const SharedCanvas& source, const SharedRect& from) {
                        // All three objects are required. They are converted before the call, so a
                        // missing one raises the fault and nothing is copied.
                        canvas.CopyRect(RectOf(place), CanvasOf(source), RectOf(from));
                    })
            .Method(u"Chord"_s, &TCanvas::Chord)
            .Method(u"Arc"_s, &TCanvas::Arc)
            .Property(u"CanvasObject"_s, [](TCanvas& canvas) { return HandleOf(&canvas); });
    return members;
}

TZelGraphUtil::TZelGraphUtil() : TBasisAutoIntfObject(GraphicsTypeLibrary, GraphUtilId, GraphicsLibraryId) {}

const AutomationMembers& TZelGraphUtil::Members() const {
    using Self = TZelGraphUtil;
    // The object has no state, so the functions ignore it. GradientFillCanvas takes the colours
    // before the rectangle, but GradientRect expects the rectangle first. NewPoint and NewRect are
    // how a script gets a point or rectangle to fill in and pass to the drawing methods.
    static const AutomationMembers members =
        MembersOf<Self>(u"IGraphUtil"_s)
            .Method(u"GetHighLightColor"_s,
                    [](Self&, TColor color, int luminance) { return GetHighLightColor(color, luminance); })
            .Method(u"GetShadowColor"_s,
                    [](Self&, TColor color, int luminance) { return GetShadowColor(color, luminance); })
            .Method(u"GradientFillCanvas"_s,
                    [](Self&, const SharedCanvas& canvas, TColor from, TColor to, const SharedRect& rect,
                       bool isVertical) { CanvasOf(canvas).GradientRect(RectOf(rect), from, to, isVertical); })
            .Method(u"ColorToWebColorName"_s, [](Self&, TColor color) { return ColorToWebColorName(color); })
            .Method(u"WebColorNameToColor"_s, [](Self&, const QString& name) { return WebColorNameToColor(name); })
            .Method(u"WebColorStrToColor"_s, [](Self&, const QString& text) { return WebColorStrToColor(text); })
            .Method(u"NewPoint"_s, [](Self&) { return std::make_shared<TZelPoint>(); })
            .Method(u"NewRect"_s, [](Self&) { return std::make_shared<TZelRect>(); });
    return members;
}

std::shared_ptr<AutomationObject> ZelPTCanvas::GetZelvarCOMInterface(TObject* object) const {
    // The object must not be null. The cast to a reference throws std::bad_cast if the object has
    // another class, instead of giving a null pointer to the wrapper.
    return std::make_shared<TZelCanvas>(&dynamic_cast<TCanvas&>(*object));
}
std::shared_ptr<AutomationObject> ZelPTBrush::GetZelvarCOMInterface(TObject* object) const {
    return std::make_shared<TZelBrush>(&dynamic_cast<TBrush&>(*object));
}
std::shared_ptr<AutomationObject> ZelPTPen::GetZelvarCOMInterface(TObject* object) const {
    return std::make_shared<TZelPen>(&dynamic_cast<TPen&>(*object));
}
