/*
 * Draws simple shapes and pictures, leaves one control's painting to a handler, and lets the mouse
 * resize a neighbour through a splitter. Changed properties call Invalidate, and the later Paint
 * reads the stored values again. The splitter keeps no pointer to its neighbour: it searches the
 * parent's control list anew during each mouse move, so the order of that list decides what is
 * resized.
 */
#include "platform/controls/shapes.h"

#include <QWidget>
#include <algorithm>

#include "platform/controls/look.h"
#include "platform/controls/win_control.h"

namespace {

const ClassRegistration<TShape> shape;
const ClassRegistration<TImage> image;
const ClassRegistration<TPaintBox> paintBox;
const ClassRegistration<TSplitter> splitter;

constexpr QSize UsualSize(65, 65);

}  // namespace

TShape::TShape(TComponent* owner) : TControl(owner, new QWidget) {
    EnableOwnPainting();
    // The brush and pen can be changed through the pointers that Brush() and Pen() return, without
    // any setter of this class, so their own change events must start the repaint.
    brush_.OnChange = [this] { Invalidate(); };
    pen_.OnChange = [this] { Invalidate(); };
}

void TShape::SetShape(TShapeType shape) {
    shape_ = shape;
    Invalidate();
}

QSize TShape::PreferredSize() const { return UsualSize; }

void TShape::Paint(TCanvas& canvas) {
    canvas.Pen()->Assign(&pen_);
    canvas.Brush()->Assign(&brush_);
    switch (shape_) {
        case stRectangle: return canvas.Rectangle(0, 0, Width(), Height());
        case stRoundRect: return canvas.RoundRect(0, 0, Width(), Height(), Width() / 4, Height() / 4);
        case stEllipse: return canvas.Ellipse(0, 0, Width(), Height());
    }
}

TImage::TImage(TComponent* owner) : TControl(owner, new QWidget) { EnableOwnPainting(); }

void TImage::SetPicture(TBitmap* picture) {
    picture_.Assign(picture);
    // PreferredSize depends on the picture's dimensions, so the layout has to hear of a new
    // picture as well as the painting.
    ReportSizeChange();
    Invalidate();
}

// A picture that is scaled to the available space doesn't ask for its full size, since a photograph is larger than any
// window.
QSize TImage::PreferredSize() const {
    const bool isScaledToRoom = Align() == alClient && (Proportional || Stretch);
    return picture_.Empty() || isScaledToRoom ? UsualSize : QSize(picture_.Width(), picture_.Height());
}

QRect TImage::Place() const {
    const QSize natural(picture_.Width(), picture_.Height());
    QSize size = Stretch ? ClientRect().size() : natural;
    // Without Stretch, a picture is only made smaller. With Proportional alone, a 200 by 100
    // picture in a 100 by 100 control becomes 100 by 50, while a 40 by 20 picture keeps its size.
    if (Proportional && (Stretch || size.width() > Width() || size.height() > Height()))
        size = natural.scaled(ClientRect().size(), Qt::KeepAspectRatio);
    QRect place(QPoint(0, 0), size);
    if (Center) place.moveCenter(ClientRect().center());
    return place;
}

void TImage::Paint(TCanvas& canvas) { canvas.StretchDraw(Place(), picture_); }

TPaintBox::TPaintBox(TComponent* owner) : TControl(owner, new QWidget) { EnableOwnPainting(); }

TSplitter::TSplitter(TComponent* owner) : TControl(owner, new QWidget) {
    SetAlign(alLeft);
    EnableOwnPainting();
}

QSize TSplitter::PreferredSize() const { return QSize(Look::RowGap, Look::RowGap); }

void TSplitter::Paint(TCanvas& canvas) {
    const QPoint middle = ClientRect().center();
    canvas.Pen()->Color = clBtnShadow;
    const QPoint along = IsUpright() ? QPoint(0, 12) : QPoint(12, 0);
    canvas.MoveTo(middle.x() - along.x(), middle.y() - along.y());
    canvas.LineTo(middle.x() + along.x(), middle.y() + along.y());
}

// Returns the nearest visible control at the same edge, between the splitter and that edge.
TControl* TSplitter::FindNeighbour() const {
    if (!Parent()) return nullptr;
    const auto& all = Parent()->Controls();
    const auto here = std::find(all.begin(), all.end(), this);
    const auto fits = [this](const TControl* control) {
        return control != this && control->Align() == Align() && control->Visible();
    };
    if (Align() == alLeft || Align() == alTop) {
        // The reverse search starts with the control just before the splitter and goes to the
        // front of the list, so the closest match wins.
        const auto found = std::find_if(std::make_reverse_iterator(here), all.rend(), fits);
        return found == all.rend() ? nullptr : *found;
    }
    // For the right and bottom edges the search goes forward. It starts at the splitter itself,
    // which `fits` rejects.
    const auto found = std::find_if(here, all.end(), fits);
    return found == all.end() ? nullptr : *found;
}

void TSplitter::MouseEnter() {
    SetCursor(IsUpright() ? crSizeWE : crSizeNS);
    TControl::MouseEnter();
}

void TSplitter::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    start_ = IsUpright() ? x : y;
    TControl::MouseDown(button, shift, x, y);
}

void TSplitter::MouseMove(TShiftState shift, int x, int y) {
    TControl::MouseMove(shift, x, y);
    TControl* const neighbour = FindNeighbour();
    if (!shift.left || !neighbour) return;
    const int moved = (IsUpright() ? x : y) - start_;
    // At the right or bottom edge the neighbour grows when the mouse moves towards smaller
    // coordinates: a move of -10 gives a growth of 10.
    const int growth = Align() == alLeft || Align() == alTop ? moved : -moved;
    const int room = IsUpright() ? Parent()->ClientWidth() : Parent()->ClientHeight();
    const int size = (IsUpright() ? neighbour->Width() : neighbour->Height()) + growth;
    // Leaves MinSize for the other side too. With a room of 200 and MinSize 30 the limits are 30
    // and 170. In a room of 40 the upper limit is raised to 30, since std::clamp needs a lower
    // limit that doesn't exceed the upper one.
    const int allowed = std::clamp(size, MinSize, std::max(room - MinSize, MinSize));
    IsUpright() ? neighbour->SetWidth(allowed) : neighbour->SetHeight(allowed);
    OnMoved(this);
}

#include "moc_shapes.cpp"
