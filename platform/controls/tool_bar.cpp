/*
 * Lets a tool bar supply the pictures of its buttons. A button stores only an index and looks the
 * image up through its parent, while the bar calls ShowImage on its buttons whenever its list, its
 * caption setting or its controls change. So index, parent and list can be set in any order.
 */
#include "platform/controls/tool_bar.h"

#include <QToolButton>

#include "platform/controls/image_list.h"
#include "platform/controls/look.h"

namespace {
const ClassRegistration<TToolButton> toolButton;
const ClassRegistration<TToolBar> toolBar;
}  // namespace

TToolButton::TToolButton(TComponent* owner) : TSpeedButton(owner) { SetFlat(true); }

void TToolButton::SetImageIndex(int index) {
    imageIndex_ = index;
    ShowImage();
}

void TToolButton::SetStyle(TToolButtonStyle style) {
    style_ = style;
    static_cast<QToolButton&>(*Widget()).setCheckable(style == tbsCheck);
    if (style == tbsSeparator) SetEnabled(false);
    ReportSizeChange();
}

// Without a bar, a list or an image, `image` is null and the button stays as it is. A non-null
// `image` also proves that `bar` isn't null, which the last condition relies on.
void TToolButton::ShowImage() {
    const auto* const bar = qobject_cast<TToolBar*>(Parent());
    const TBitmap* const image = bar && bar->Images() ? bar->Images()->Image(imageIndex_) : nullptr;
    if (image) SetGlyph(const_cast<TBitmap*>(image));
    auto& button = static_cast<QToolButton&>(*Widget());
    if (image && !bar->ShowCaptions()) button.setToolButtonStyle(Qt::ToolButtonIconOnly);
}

QSize TToolButton::PreferredSize() const {
    return style_ == tbsSeparator ? QSize(Look::RowGap, Look::FieldHeight) : TSpeedButton::PreferredSize();
}

TToolBar::TToolBar(TComponent* owner) : TWinControl(owner, new QWidget) {
    SetAlign(alTop);
    SetLayout(TLayout::columns);
}

void TToolBar::SetImages(TImageList* images) {
    images_ = images;
    FreeNotification(images);
    ShowImages();
}

void TToolBar::SetShowCaptions(bool show) {
    showCaptions_ = show;
    ShowImages();
}

void TToolBar::ShowImages() {
    for (TControl* control : Controls())
        if (auto* button = qobject_cast<TToolButton*>(control)) button->ShowImage();
}

// The button may have got its index before it had a bar, so its picture is looked up again now.
void TToolBar::ControlAdded(TControl& control) {
    TWinControl::ControlAdded(control);
    ShowImages();
}

void TToolBar::Notification(TComponent* component, Operation operation) {
    TWinControl::Notification(component, operation);
    if (operation == Operation::Remove && component == images_) images_ = nullptr;
}

#include "moc_tool_bar.cpp"
