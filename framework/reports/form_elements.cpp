/*
 * Turns a container of a design into frames, shaded boxes, lines and texts on a page.
 * LayOutElements wraps the container in an Element, whose class name selects a pair of functions
 * from one table: one measures for a given width, the other draws into a given place. Containers
 * divide their place and hand the parts to their children, which are built anew at each use and
 * share the same values and page. Nothing measured is kept, so drawing measures again and relies
 * on getting the same heights. Filling in a text also marks its values as read.
 */
#include "framework/reports/form_elements.h"

#include <numeric>

// The first property of that name wins. The pointer leads into the object itself, so it is valid
// only as long as the design's object is.
const FormValue* DesignObject::Find(QStringView name) const {
    const auto found =
        std::ranges::find_if(object_.properties, [&](const FormProperty& each) { return each.name == name; });
    return found == object_.properties.end() ? nullptr : &found->value;
}

QString DesignObject::Text(QStringView name, const QString& defaultValue) const {
    return Find(name) ? Find(name)->text : defaultValue;
}
double DesignObject::Number(QStringView name, double defaultValue) const {
    return Find(name) ? Find(name)->number : defaultValue;
}
// A property that is present decides alone: with a text other than True it switches off even what
// is on by default.
bool DesignObject::IsOn(QStringView name, bool defaultValue) const {
    return Find(name) ? SameName(Find(name)->text, u"True") : defaultValue;
}
std::vector<FormValue> DesignObject::List(QStringView name) const {
    return Find(name) ? Find(name)->list : std::vector<FormValue>();
}

// Gives only the horizontal part, because Write adds the vertical centring. The names must be in
// lower case; any other text counts as missing.
int DesignObject::Alignment(int defaultValue) const {
    const QString name = Text(u"Align");
    return name == u"left"     ? int(Qt::AlignLeft)
           : name == u"center" ? int(Qt::AlignHCenter)
           : name == u"right"  ? int(Qt::AlignRight)
                               : defaultValue;
}

namespace {

// Kept free at the left and right of a text, and added once to its height.
constexpr double Padding = 2.5;
constexpr double CaptionFontShare = 0.8;  // font size of captions, relative to that of values
// Stays empty between the caption of a signature and the dotted line, for signing by hand.
constexpr double SignatureRoom = 16 * PointsPerMillimetre;
constexpr TColor ShadeColor = 0xE8E8E8;

// An object of a design, with the font size that it inherits from its container. Height measures the object, then Draw
// draws it.
class Element {
public:
    // `font_` is computed from `given_`, so `given_` must remain declared before it. The object's
    // own FontSize takes precedence over the inherited size.
    Element(const FormObject& object, double fontSize, FormValues& values, Page& page)
        : object_(object),
          given_(object),
          values_(values),
          page_(page),
          font_{.size = given_.Number(u"FontSize", fontSize)} {}

    double Height(double width) const { return (this->*KindOf().height)(width); }
    void Draw(const QRectF& place) const { (this->*KindOf().draw)(place); }

private:
    struct Kind {
        QStringView name;
        double (Element::*height)(double) const;
        void (Element::*draw)(const QRectF&) const;
    };

    // The lookup expects a class name from this table. The children of a Table needn't be in it,
    // because the table reads their properties itself and never calls their Height or Draw.
    const Kind& KindOf() const {
        static constexpr Kind kinds[] = {
            {u"Page", &Element::StackHeight, &Element::DrawStack},
            {u"Row", &Element::RowHeight, &Element::DrawRow},
            {u"Group", &Element::GroupHeight, &Element::DrawGroup},
            {u"Heading", &Element::TextHeight, &Element::DrawText},
            {u"Text", &Element::TextHeight, &Element::DrawText},
            {u"Field", &Element::FieldHeight, &Element::DrawField},
            {u"Boxes", &Element::BoxesHeight, &Element::DrawBoxes},
            {u"Tick", &Element::TickHeight, &Element::DrawTick},
            {u"Table", &Element::TableHeight, &Element::DrawTable},
            {u"Signature", &Element::SignatureHeight, &Element::DrawSignature},
            {u"Space", &Element::SpaceHeight, &Element::DrawSpace},
        };
        return *std::ranges::find(kinds, QStringView(object_.className), &Kind::name);
    }

    // Passes on the font size of this object, so a FontSize set on a container reaches all levels
    // below it until one sets its own.
    Element Child(size_t index) const { return {object_.children[index], font_.size, values_, page_}; }
    size_t Count() const { return object_.children.size(); }
    QString Caption() const { return values_.Fill(given_.Text(u"Caption")); }
    // An object without the property Value shows the value that has the object's own name.
    QString ValuePattern(const QString& number = {}) const {
        // `number` goes only into the default pattern. A column named Sum gets "{Sum%}" from
        // DrawTable, but an explicit Value must contain its own "%" to differ from row to row.
        return given_.Text(u"Value", u'{' + object_.name + number + u'}');
    }
    PageFont BoldFont() const { return {.size = font_.size, .bold = true}; }
    PageFont SmallFont() const { return {.size = font_.size * CaptionFontShare}; }

    // An empty text needs no height at all, so a missing caption leaves no gap. The width is
    // reduced by the same padding that Write takes off: 100 wraps at 95. The minimum of 1 keeps
    // the wrapping width positive in very narrow columns.
    static double NeededHeight(const QString& text, const PageFont& font, double width) {
        return text.isEmpty() ? 0 : WrappedHeight(text, font, std::max(width - 2 * Padding, 1.0)) + Padding;
    }

    void Write(const QRectF& place, const QString& text, const PageFont& font, int alignment, bool wraps) const {
        if (!text.trimmed().isEmpty())
            page_.texts.push_back(
                {place.adjusted(Padding, 0, -Padding, 0), text, font, alignment | Qt::AlignVCenter, clBlack, wraps});
    }

    // Cuts the upper part off `place` and returns it: `height`, but never the whole place.
    static QRectF CutOffTop(QRectF& place, double height) {
        // The limit of 60 % leaves room for the value when a place has been shrunk. If a caption
        // needs 30 of a place 40 high, it gets 24 and 16 remain.
        const QRectF top(place.topLeft(), QSizeF(place.width(), std::min(height, place.height() * 0.6)));
        place.setTop(top.bottom());
        return top;
    }

    // Divides a place among the children, side by side, in proportion to their property Width.
    std::vector<QRectF> DivideByWidth(const QRectF& place) const {
        // Widths are relative: 2, 1 and 1 in a place of 200 give 100, 50 and 50. A missing Width
        // counts as 1, and the lower limit keeps the sum above zero when all are given as 0.
        std::vector<double> weights;
        for (size_t i = 0; i < Count(); ++i) weights.push_back(std::max(Child(i).given_.Number(u"Width", 1), 0.01));
        const double unit = place.width() / std::accumulate(weights.begin(), weights.end(), 0.0);
        std::vector<QRectF> parts;
        for (const double weight : weights)
            parts.emplace_back(parts.empty() ? place.left() : parts.back().right(), place.top(), weight * unit,
                               place.height());
        return parts;
    }

    double StackHeight(double width) const {
        double height = 0;
        for (size_t i = 0; i < Count(); ++i) height += Child(i).Height(width);
        return height;
    }

    // Children may get less height than they asked for, so each draw function has to cope with a
    // place that is too low.
    void DrawStack(const QRectF& place) const {
        // If the children need 400 and the place has 300, each gets 0.75 of its height. The share
        // never exceeds 1, so spare room stays empty at the bottom. The inner minimum prevents a
        // division by zero for an empty stack.
        const double share = std::min(place.height() / std::max(StackHeight(place.width()), 1.0), 1.0);
        double top = place.top();
        for (size_t i = 0; i < Count(); ++i) {
            const double height = Child(i).Height(place.width()) * share;
            Child(i).Draw({place.left(), top, place.width(), height});
            top += height;
        }
    }

    // Each child is measured at the width it will really get, since a narrower part wraps into
    // more lines. The highest child decides.
    double RowHeight(double width) const {
        const std::vector<QRectF> parts = DivideByWidth({0, 0, width, 0});
        double height = 0;
        for (size_t i = 0; i < Count(); ++i) height = std::max(height, Child(i).Height(parts[i].width()));
        return height;
    }

    // All children get the full height of the row, so that their frames end on the same line.
    void DrawRow(const QRectF& place) const {
        const std::vector<QRectF> parts = DivideByWidth(place);
        for (size_t i = 0; i < Count(); ++i) Child(i).Draw(parts[i]);
    }

    double GroupHeight(double width) const { return NeededHeight(Caption(), BoldFont(), width) + StackHeight(width); }

    void DrawGroup(const QRectF& whole) const {
        QRectF place = whole;
        // Without a caption the group has neither band nor frame and is drawn like a plain stack.
        if (!Caption().isEmpty()) {
            const QRectF band = CutOffTop(place, NeededHeight(Caption(), BoldFont(), place.width()));
            page_.boxes.push_back({band, ShadeColor});
            page_.AddFrame(band);
            page_.AddFrame(whole);
            Write(band, Caption(), BoldFont(), Qt::AlignLeft, true);
        }
        DrawStack(place);
    }

    bool IsHeading() const { return object_.className == u"Heading"; }

    PageFont TextFont() const {
        constexpr double larger = 1.4;
        // `font_` already contains the object's own FontSize. Asking for the property again keeps
        // that size from being enlarged; only an inherited one is, for example from 10 to 14.
        return IsHeading() ? PageFont{.size = given_.Number(u"FontSize", font_.size * larger), .bold = true}
                           : PageFont{.size = font_.size, .bold = given_.IsOn(u"Bold")};
    }

    // The extra padding separates the text from the next element, and remains even if the text is
    // empty.
    double TextHeight(double width) const {
        return NeededHeight(values_.Fill(given_.Text(u"Text")), TextFont(), width) + Padding;
    }

    void DrawText(const QRectF& place) const {
        Write(place, values_.Fill(given_.Text(u"Text")), TextFont(),
              given_.Alignment(IsHeading() ? Qt::AlignHCenter : Qt::AlignLeft), true);
    }

    // Draws a frame with the caption at its top. Returns the rest of the place, which is for the value.
    QRectF DrawCaptionedFrame(QRectF place) const {
        page_.AddFrame(place);
        // CutOffTop shortens `place`, so what is returned below is the part under the caption.
        Write(CutOffTop(place, NeededHeight(Caption(), SmallFont(), place.width())), Caption(), SmallFont(),
              Qt::AlignLeft, true);
        return place;
    }

    // The height depends on Lines and not on the value, so a form keeps its layout whatever is
    // filled in.
    double FieldHeight(double width) const {
        return NeededHeight(Caption(), SmallFont(), width) + given_.Number(u"Lines", 1) * font_.LineHeight() + Padding;
    }

    void DrawField(const QRectF& place) const {
        // A field of one line isn't wrapped, because no height was reserved for a second one.
        Write(DrawCaptionedFrame(place), values_.Fill(ValuePattern()), BoldFont(), given_.Alignment(Qt::AlignLeft),
              given_.Number(u"Lines", 1) > 1);
    }

    double BoxSize() const { return font_.LineHeight() + Padding; }
    double BoxesHeight(double width) const { return NeededHeight(Caption(), SmallFont(), width) + BoxSize() + Padding; }

    // A value that is longer than Count gets more boxes. If the pattern contains "%", each box shows a value of its
    // own.
    void DrawBoxes(const QRectF& whole) const {
        QStringList characters;
        // At least one box, which also keeps the division by the number of boxes below valid.
        const int count = std::max(int(given_.Number(u"Count", 1)), 1);
        if (ValuePattern().contains(u'%'))
            for (int number = 1; number <= count; ++number) characters += values_.Fill(ValuePattern(), number);
        else
            for (const QChar character : values_.Fill(ValuePattern())) characters += character;
        // Only ever adds empty entries, which become empty boxes: with a Count of 5, "12" gives
        // two filled and three empty boxes, while "1234567" gives seven.
        characters.resize(std::max<qsizetype>(characters.size(), count));
        const QRectF place = DrawCaptionedFrame(whole).adjusted(Padding, 0, -Padding, -Padding);
        // Boxes become narrower when they wouldn't fit side by side: 20 boxes in a width of 200
        // are at most 10 wide each. Their height is limited separately.
        QRectF box(place.topLeft(), QSizeF(std::min(BoxSize(), place.width() / double(characters.size())),
                                           std::min(BoxSize(), place.height())));
        for (const QString& character : characters) {
            DrawBox(box, character);
            box.translate(box.width(), 0);
        }
    }

    // Writes without the padding of Write, which would take too much of a narrow box.
    void DrawBox(const QRectF& box, const QString& character) const {
        page_.AddFrame(box);
        if (!character.isEmpty()) page_.texts.push_back({box, character, BoldFont(), Qt::AlignCenter});
    }

    // The caption stands beside the box, so it wraps in the width that the box leaves.
    double TickHeight(double width) const {
        return std::max(NeededHeight(Caption(), font_, width - BoxSize()), BoxSize());
    }

    void DrawTick(const QRectF& place) const {
        const double size = std::min(font_.LineHeight(), place.height());
        DrawBox({place.left() + Padding, place.center().y() - size / 2, size, size},
                values_.Fill(ValuePattern()).trimmed());
        // At full height the box ends exactly BoxSize from the left, being one padding plus one
        // line height. The caption's own padding then separates the two.
        Write(place.adjusted(BoxSize(), 0, 0, 0), Caption(), font_, Qt::AlignLeft, true);
    }

    double SignatureHeight(double width) const {
        return NeededHeight(Caption(), font_, width) + SignatureRoom + BoxSize();
    }

    void DrawSignature(const QRectF& whole) const {
        QRectF place = whole;
        Write(CutOffTop(place, NeededHeight(Caption(), font_, place.width())), Caption(), font_, Qt::AlignHCenter,
              true);
        // Measured from the bottom, so that the name under the line keeps its height and the room
        // for signing takes up any difference.
        place.setTop(place.bottom() - std::min(BoxSize(), place.height()));
        // An eighth is left free on both sides: in a width of 200 the line is 150 long.
        const double inset = place.width() / 8;
        page_.lines.push_back(
            {.line = {place.left() + inset, place.top(), place.right() - inset, place.top()}, .style = Qt::DotLine});
        Write(place, values_.Fill(ValuePattern()), BoldFont(), Qt::AlignHCenter, false);
    }

    double SpaceHeight(double) const { return given_.Number(u"Height", 3) * PointsPerMillimetre; }
    void DrawSpace(const QRectF&) const {}

    int DataRowCount() const { return std::max(int(given_.Number(u"Rows", 1)), 1); }
    // One row is added if at least one column has a Total. The unfilled property is tested, so the
    // row is there even when the total's value is empty.
    int BodyRowCount() const {
        return DataRowCount() + std::ranges::any_of(object_.children, [](const FormObject& column) {
                   return !DesignObject(column).Text(u"Total").isEmpty();
               });
    }

    double HeadHeight(double width) const {
        const std::vector<QRectF> columns = DivideByWidth({0, 0, width, 0});
        double height = 0;
        for (size_t i = 0; i < Count(); ++i)
            height = std::max(height, NeededHeight(Child(i).Caption(), BoldFont(), columns[i].width()));
        // A table whose columns have no captions gets no head.
        return height > 0 ? height + Padding : 0;
    }

    double TableHeight(double width) const {
        // RowHeight is given in millimetres. The default is divided by the same factor that the
        // result is multiplied by, so it comes out as BoxSize.
        return HeadHeight(width) +
               BodyRowCount() * given_.Number(u"RowHeight", BoxSize() / PointsPerMillimetre) * PointsPerMillimetre;
    }

    void DrawTable(const QRectF& whole) const {
        QRectF body = whole;
        const QRectF head = CutOffTop(body, HeadHeight(whole.width()));
        // The rows share what the head leaves, so a table in a low place gets lower rows instead
        // of fewer.
        const double height = body.height() / BodyRowCount();
        page_.boxes.push_back({head, ShadeColor});
        // Draws the upper edge of each row. The last lower edge comes from the frames of the
        // columns.
        for (int row = 0; row < BodyRowCount(); ++row)
            page_.lines.push_back({{body.left(), body.top() + row * height, body.right(), body.top() + row * height}});
        // Divides the whole table and not just the body, so that each column's frame also encloses
        // its head.
        const std::vector<QRectF> columns = DivideByWidth(whole);
        for (size_t i = 0; i < Count(); ++i) {
            const Element column = Child(i);
            const int alignment = column.given_.Alignment(Qt::AlignLeft);
            page_.AddFrame(columns[i]);
            Write(columns[i].intersected(head), column.Caption(), BoldFont(), Qt::AlignHCenter, true);
            QRectF cell(columns[i].left(), body.top(), columns[i].width(), height);
            for (int row = 0; row < DataRowCount(); ++row, cell.translate(0, height)) {
                // Rows are numbered from First: with First 11 and Rows 10, a column named Sum
                // shows Sum11 to Sum20.
                const QString text =
                    values_.Fill(column.ValuePattern(u"%"_s), int(given_.Number(u"First", 1)) + row).trimmed();
                // A single long word isn't wrapped but printed narrower, which keeps its letters larger.
                Write(cell, text, font_, alignment, column.given_.Number(u"Lines", 1) > 1 && text.contains(u' '));
            }
            // After the loop `cell` has moved one past the last data row, which is the row of
            // totals. In a column without Total the text is empty and Write adds nothing.
            Write(cell, values_.Fill(column.given_.Text(u"Total")).trimmed(), BoldFont(), alignment, false);
        }
    }

    // References, so the design, the values and the page must outlive the element.
    const FormObject& object_;
    DesignObject given_;
    FormValues& values_;
    Page& page_;
    PageFont font_;
};

}  // namespace

// The container is drawn according to its own class name, and `fontSize` applies only if it has no
// FontSize.
void LayOutElements(const FormObject& container, double fontSize, FormValues& values, Page& page, const QRectF& room) {
    Element(container, fontSize, values, page).Draw(room);
}
