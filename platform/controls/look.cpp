/*
 * Gives the application one look: a style built on Fusion, a palette and a font, all installed by
 * Look::Apply. The style picks out the elements it wants to draw or measure itself and passes the
 * rest to Fusion. Frames, buttons, marks and bars go through Draw, which paints a rounded
 * rectangle from a small description. Sizes and drawing depend on each other, as do the accent
 * fills and the white texts and icons on them, so such pairs must be changed together.
 */
#include "platform/controls/look.h"

#include <QApplication>
#include <QLabel>
#include <QPainter>
#include <QPainterPath>
#include <QProxyStyle>
#include <QStyleFactory>
#include <QStyleOption>

namespace {

// The first two hex digits are the opacity, here FF for opaque. Draw respects it, so a fill of 0
// elsewhere means fully transparent and leaves what lies below visible.
constexpr QRgb Ground = 0xFFF3F5F8;
constexpr QRgb Paper = 0xFFFFFFFF;
constexpr QRgb Stripe = 0xFFF7F9FB;
constexpr QRgb Ink = 0xFF1B2733;
constexpr QRgb PaleInk = 0xFF66727F;
constexpr QRgb Line = 0xFF8D99A6;
constexpr QRgb PaleLine = 0xFFC9D1D9;
constexpr QRgb Accent = 0xFF1A5FB4;
constexpr QRgb DarkAccent = 0xFF124A90;
constexpr QRgb Hover = 0xFFE6EEF8;
constexpr QRgb Pressed = 0xFFD2E0F2;
constexpr QRgb Note = 0xFFFFF8DC;
constexpr QRgb Caution = 0xFFB45F06;
constexpr QRgb Danger = 0xFFB3261E;

constexpr qreal CornerRadius = 3;
constexpr int MarkSize = 16;  // of check boxes and radio buttons

// What Draw needs to know about a rounded rectangle. Callers name only the values that differ from
// these defaults, which give a white box with a thin grey line. A width of 0 means no outline, and
// round is the corner radius.
struct Frame {
    QRgb fill = Paper;
    QRgb line = Line;
    qreal width = 1;
    qreal round = CornerRadius;
};

void Draw(QPainter& painter, const QRect& rect, const Frame& frame) {
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(frame.width > 0 ? QPen(QColor::fromRgba(frame.line), frame.width) : QPen(Qt::NoPen));
    painter.setBrush(QColor::fromRgba(frame.fill));
    // Qt centres a pen on its path, so half of the line would fall outside the rectangle. With a
    // width of 2 the path moves in by 1, and the line covers just the outer two pixels.
    const qreal inset = frame.width / 2;
    painter.drawRoundedRect(QRectF(rect).adjusted(inset, inset, -inset, -inset), frame.round, frame.round);
    painter.restore();
}

bool HasState(const QStyleOption& option, QStyle::StateFlag flag) { return option.state & flag; }

// The frame of fields, lists and everything else that can be filled in. A thick line shows which of them has the focus.
Frame FieldFrame(const QStyleOption& option, bool readOnly) {
    const bool enabled = HasState(option, QStyle::State_Enabled);
    Frame frame;
    // The base colour is taken from the option's palette, not from Paper, so a widget with a
    // palette of its own keeps its colour while it can be edited. Fields that are disabled or
    // read-only take the ground colour instead.
    frame.fill = enabled && !readOnly ? option.palette.color(QPalette::Base).rgba() : Ground;
    frame.line = enabled ? Line : PaleLine;
    // A disabled field keeps the thin pale line even if the focus flag is set.
    if (enabled && HasState(option, QStyle::State_HasFocus)) {
        frame.line = Accent;
        frame.width = 2;
    }
    return frame;
}

void DrawArrow(QPainter& painter, const QRect& rect, bool enabled, bool up = false) {
    const QPointF middle = QRectF(rect).center();
    // The y axis runs downwards. With 2 the points are (-4, -2), (0, 2) and (4, -2), so the tip is
    // at the bottom; with -2 the same formula turns the arrow over.
    const qreal rise = up ? -2 : 2;
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(QColor::fromRgba(enabled ? Ink : PaleLine), 1.5, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    const QPointF points[] = {middle + QPointF(-4, -rise), middle + QPointF(0, rise), middle + QPointF(4, -rise)};
    painter.drawPolyline(points, 3);
    painter.restore();
}

// Each override handles its own cases and hands the others to QProxyStyle, which asks Fusion. The
// static helpers get all they need from the option, so they can paint without knowing the widget.
class SuiteStyle : public QProxyStyle {
public:
    SuiteStyle() : QProxyStyle(QStyleFactory::create(u"Fusion"_qs)) {}

    using QProxyStyle::polish;
    void polish(QWidget* widget) override;
    void drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter,
                       const QWidget* widget) const override;
    void drawControl(ControlElement element, const QStyleOption* option, QPainter* painter,
                     const QWidget* widget) const override;
    void drawComplexControl(ComplexControl control, const QStyleOptionComplex* option, QPainter* painter,
                            const QWidget* widget) const override;
    QRect subControlRect(ComplexControl control, const QStyleOptionComplex* option, SubControl part,
                         const QWidget* widget) const override;
    int pixelMetric(PixelMetric metric, const QStyleOption* option, const QWidget* widget) const override;
    QSize sizeFromContents(ContentsType type, const QStyleOption* option, const QSize& size,
                           const QWidget* widget) const override;
    int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                  QStyleHintReturn* returned) const override;
    QIcon standardIcon(StandardPixmap icon, const QStyleOption* option, const QWidget* widget) const override;

private:
    static void DrawButton(const QStyleOption& option, QPainter& painter);
    static void DrawCheckMark(const QStyleOption& option, QPainter& painter);
    static void DrawRadioMark(const QStyleOption& option, QPainter& painter);
    static void DrawTab(const QStyleOptionTab& option, QPainter& painter);
    static void DrawGroup(const QStyleOptionGroupBox& option, QPainter& painter);
    static QRect GroupTitle(const QStyleOptionGroupBox& option);
};

void SuiteStyle::polish(QWidget* widget) {
    // The base class comes first, so that the settings below are applied on top of its own.
    QProxyStyle::polish(widget);
    auto* const message = qobject_cast<QLabel*>(widget);
    // This is the object name that Qt gives to the text label of a QMessageBox. Other widgets, and
    // other labels, are left as they are.
    if (!message || message->objectName() != u"qt_msgbox_label") return;
    constexpr int roomForDots = 2;  // the dots of İ, Ö and Ü are higher than the font
    constexpr int roomForTitle = 200;
    message->setMargin(roomForDots);
    // The margin is set before this because it is part of the size hint. A text that needs 90
    // pixels gets a minimum of 200, while one that needs 300 keeps its own width.
    if (message->sizeHint().width() < roomForTitle) message->setMinimumWidth(roomForTitle);
}

void SuiteStyle::DrawButton(const QStyleOption& option, QPainter& painter) {
    // The cast gives null if the option is not that of a push button; the button is then drawn as
    // one that is not the default.
    const auto* button = qstyleoption_cast<const QStyleOptionButton*>(&option);
    const bool enabled = HasState(option, State_Enabled);
    const bool isDefault = enabled && button && button->features & QStyleOptionButton::DefaultButton;
    // A button that stays switched on looks the same as one that is held down.
    const bool isDown = HasState(option, State_Sunken) || HasState(option, State_On);
    const bool isHot = enabled && HasState(option, State_MouseOver);
    Frame frame;
    frame.line = !enabled ? PaleLine : isDefault ? Accent : Line;
    frame.fill = !enabled ? Ground : isDown ? Pressed : isHot ? Hover : Paper;
    // isDefault already includes enabled, so this replaces the fill chosen above without ever
    // colouring a disabled button.
    if (isDefault) frame.fill = isDown || isHot ? DarkAccent : Accent;
    Draw(painter, option.rect, frame);
    if (!enabled || !HasState(option, State_HasFocus)) return;
    // The focus ring is painted over the finished button with a transparent fill. On a default
    // button an accent ring would vanish in the accent fill, so it is dark there.
    Draw(painter, option.rect, {.fill = 0, .line = isDefault ? Ink : Accent, .width = 2});
    // A white line directly inside the ring, which is two pixels wide, sets it off from the accent
    // fill.
    if (isDefault) Draw(painter, option.rect.adjusted(2, 2, -2, -2), {.fill = 0, .line = Paper, .width = 1});
}

void SuiteStyle::DrawCheckMark(const QStyleOption& option, QPainter& painter) {
    const bool enabled = HasState(option, State_Enabled);
    const bool on = HasState(option, State_On);
    const bool partly = HasState(option, State_NoChange);
    // Focus, a tick and the partly state all give the accent line, but only a tick also fills the
    // box.
    const QRgb line = !enabled ? PaleLine : HasState(option, State_HasFocus) || on || partly ? Accent : Line;
    const QRgb fill = !enabled                            ? (on ? PaleLine : Ground)
                      : on                                ? Accent
                      : HasState(option, State_MouseOver) ? Hover
                                                          : Paper;
    // In an indicator 18 pixels wide that starts at 0, the integer centre is 8, so the box starts
    // at 8 - 7 = 1 and covers 1 to 16. One pixel stays free on each side, which is why pixelMetric
    // asks for MarkSize + 2.
    const QRect box(option.rect.center() - QPoint(MarkSize / 2 - 1, MarkSize / 2 - 1), QSize(MarkSize, MarkSize));
    Draw(painter, box, {.fill = fill, .line = line});
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    const QPointF corner = box.topLeft();
    // The tick is white because a box that is on is filled with the accent colour, or with the
    // pale line colour if disabled.
    painter.setPen(QPen(QColor::fromRgba(Paper), 2, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    const QPointF tick[] = {corner + QPointF(4, 8.5), corner + QPointF(7, 11.5), corner + QPointF(12, 5)};
    if (on) painter.drawPolyline(tick, 3);
    // The bar lies in the middle of the 16 pixels: 4 + 8 + 4 across and 7 + 2 + 7 down. It takes
    // the line colour because a partly ticked box has a light fill, on which white would not show.
    if (partly) painter.fillRect(QRectF(corner + QPointF(4, 7), QSizeF(8, 2)), QColor::fromRgba(line));
    painter.restore();
}

void SuiteStyle::DrawRadioMark(const QStyleOption& option, QPainter& painter) {
    const bool enabled = HasState(option, State_Enabled);
    const bool on = HasState(option, State_On);
    const QRgb line = !enabled ? PaleLine : HasState(option, State_HasFocus) || on ? Accent : Line;
    const QRect box(option.rect.center() - QPoint(MarkSize / 2 - 1, MarkSize / 2 - 1), QSize(MarkSize, MarkSize));
    // A radius of half the side turns the square into a circle.
    Draw(painter, box, {.fill = enabled ? Paper : Ground, .line = line, .round = MarkSize / 2.0});
    // Four pixels less on each side leave a dot of 8 by 8, and a radius of 4 makes it round. It
    // has no outline, so the fill reaches its edge.
    if (on) Draw(painter, box.adjusted(4, 4, -4, -4), {.fill = line, .width = 0, .round = MarkSize / 4.0});
}

void SuiteStyle::DrawTab(const QStyleOptionTab& option, QPainter& painter) {
    const bool selected = HasState(option, State_Selected);
    // The upper two pixels of the tab's area stay free.
    const QRect rect = option.rect.adjusted(0, 2, 0, 0);
    if (selected)
        painter.fillRect(rect, QColor::fromRgba(Ground));
    else if (HasState(option, State_MouseOver) && HasState(option, State_Enabled))
        painter.fillRect(rect, QColor::fromRgba(Hover));
    // Tabs that are not selected get no lines, at most the fill for the mouse above.
    if (!selected) return;
    painter.fillRect(QRect(rect.left(), rect.top(), rect.width(), 2), QColor::fromRgba(Accent));
    // The selected tab gets lines at its sides but none at the bottom, where it stays open.
    painter.setPen(QColor::fromRgba(PaleLine));
    painter.drawLine(rect.topLeft(), rect.bottomLeft());
    painter.drawLine(rect.topRight(), rect.bottomRight());
}

// Returns the place of the title, which interrupts the upper line of the frame.
QRect SuiteStyle::GroupTitle(const QStyleOptionGroupBox& option) {
    // The empty rectangle has height 0, so without a title the frame starts at the very top and
    // the contents begin one pixel below it.
    if (option.text.isEmpty()) return {};
    const QSize size = option.fontMetrics.size(Qt::TextShowMnemonic, option.text);
    const QSize room(8, 2);  // the dots of capitals are higher than the text
    // The place is worked out for text that runs from left to right; visualRect mirrors it within
    // the box for the other direction.
    return QStyle::visualRect(option.direction, option.rect, QRect(QPoint(Look::CaptionGap, 0), size + room));
}

void SuiteStyle::DrawGroup(const QStyleOptionGroupBox& option, QPainter& painter) {
    const QRect title = GroupTitle(option);
    // The upper line runs through the middle of the title: with a title 18 pixels high the frame
    // starts 9 pixels lower.
    Draw(painter, option.rect.adjusted(0, title.height() / 2, 0, 0), {.fill = 0, .line = PaleLine});
    // Must follow the frame, because it wipes out the piece of the line behind the title before
    // the text is painted there.
    painter.fillRect(title, option.palette.window());
    painter.setPen(option.palette.color(QPalette::WindowText));
    painter.drawText(title, Qt::AlignCenter | Qt::TextShowMnemonic, option.text);
}

QRect SuiteStyle::subControlRect(ComplexControl control, const QStyleOptionComplex* option, SubControl part,
                                 const QWidget* widget) const {
    // Stays null for other controls, so both tests below fail and the base class answers.
    const auto* group = control == CC_GroupBox ? qstyleoption_cast<const QStyleOptionGroupBox*>(option) : nullptr;
    if (group && part == SC_GroupBoxLabel) return GroupTitle(*group);
    // The contents start from the same title rectangle that DrawGroup paints, so layout and
    // drawing agree. At least one pixel stays free for the frame on each side.
    if (group && part == SC_GroupBoxContents)
        return group->rect.adjusted(1, std::max(GroupTitle(*group).height() - Look::NeighbourGap, 1), -1, -1);
    return QProxyStyle::subControlRect(control, option, part, widget);
}

// Returning from a case without drawing hides that element; only the default case reaches Fusion.
void SuiteStyle::drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter,
                               const QWidget* widget) const {
    switch (element) {
        case PE_PanelLineEdit: {
            const auto* frame = qstyleoption_cast<const QStyleOptionFrame*>(option);
            const bool readOnly = HasState(*option, State_ReadOnly);
            if (frame && frame->lineWidth > 0) return Draw(*painter, option->rect, FieldFrame(*option, readOnly));
            return;  // inside another control, which has drawn the field already
        }
        // The panel case above has drawn the frame together with the background.
        case PE_FrameLineEdit: return;
        case PE_Frame: {
            Frame frame = FieldFrame(*option, false);
            // A plain frame may be painted around contents that are there already, so it must not
            // fill its inside.
            frame.fill = 0;
            return Draw(*painter, option->rect, frame);
        }
        case PE_PanelButtonCommand: return DrawButton(*option, *painter);
        case PE_IndicatorCheckBox:
        case PE_IndicatorItemViewItemCheck: return DrawCheckMark(*option, *painter);
        case PE_IndicatorRadioButton: return DrawRadioMark(*option, *painter);
        case PE_FrameFocusRect:
            return Draw(*painter, option->rect, {.fill = 0, .line = Accent, .width = 1.5, .round = 2});
        case PE_FrameGroupBox: return Draw(*painter, option->rect, {.fill = 0, .line = PaleLine});
        case PE_FrameTabWidget: return Draw(*painter, option->rect, {.fill = Paper, .line = PaleLine, .round = 0});
        case PE_FrameTabBarBase: return;
        default: return QProxyStyle::drawPrimitive(element, option, painter, widget);
    }
}

// Makes the lines of an icon white and its pale surfaces transparent. For icons on the accent colour, where coloured
// lines are hard to see.
static QIcon DrawLinesInWhite(const QIcon& icon, QSize size) {
    // In this format colour and opacity are stored separately, so a white point can be given any
    // opacity without changing its colour.
    QImage image = icon.pixmap(size).toImage().convertToFormat(QImage::Format_ARGB32);
    constexpr int darkest = 120;  // from this darkness on, a point becomes fully white
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x) {
            const QRgb point = image.pixel(x, y);
            // A black point has darkness 255, cut to 120, and keeps its full opacity. A grey value
            // of 195 gives 60, so half the opacity is left, and a white point gives 0 and
            // disappears.
            const int line = std::min(255 - qGray(point), darkest);
            image.setPixel(x, y, qRgba(255, 255, 255, qAlpha(point) * line / darkest));
        }
    QIcon white;
    // The selected mode gets the same picture, otherwise Qt would derive one from the normal
    // picture and tint it.
    for (const QIcon::Mode mode : {QIcon::Normal, QIcon::Selected}) white.addPixmap(QPixmap::fromImage(image), mode);
    return white;
}

void SuiteStyle::drawControl(ControlElement element, const QStyleOption* option, QPainter* painter,
                             const QWidget* widget) const {
    // A column title has lines only below and at its right edge, so neighbouring titles share one
    // line.
    if (element == CE_HeaderSection) {
        painter->fillRect(option->rect, QColor::fromRgba(Ground));
        painter->setPen(QColor::fromRgba(PaleLine));
        painter->drawLine(option->rect.bottomLeft(), option->rect.bottomRight());
        return painter->drawLine(option->rect.topRight(), option->rect.bottomRight());
    }
    if (element == CE_ProgressBarGroove) return Draw(*painter, option->rect, {.line = PaleLine});
    if (element == CE_ProgressBarContents) {
        const auto* bar = qstyleoption_cast<const QStyleOptionProgressBar*>(option);
        // A bar at its minimum shows no filling at all.
        if (!bar || bar->progress <= bar->minimum) return;
        // The divisor is at least 1, so an empty range cannot divide by zero. For 50 in a range of
        // 0 to 200 the part is 0.25, and an inner width of 200 pixels is filled up to 50.
        const double part = double(bar->progress - bar->minimum) / std::max(bar->maximum - bar->minimum, 1);
        QRect done = option->rect.adjusted(2, 2, -2, -2);
        done.setWidth(int(done.width() * part));
        return Draw(*painter, done, {.fill = Accent, .width = 0, .round = 2});
    }
    if (element == CE_TabBarTabShape) {
        if (const auto* tab = qstyleoption_cast<const QStyleOptionTab*>(option)) return DrawTab(*tab, *painter);
    } else if (element == CE_ItemViewItem && HasState(*option, State_Selected)) {
        if (const auto* item = qstyleoption_cast<const QStyleOptionViewItem*>(option); item && !item->icon.isNull()) {
            // The option is const, so a copy carries the white icon. Selected lines have the
            // accent colour behind them, which BuildPalette sets as the highlight.
            QStyleOptionViewItem onAccent = *item;
            onAccent.icon = DrawLinesInWhite(item->icon, item->decorationSize);
            return QProxyStyle::drawControl(element, &onAccent, painter, widget);
        }
    } else if (element == CE_PushButtonLabel) {
        if (const auto* button = qstyleoption_cast<const QStyleOptionButton*>(option);
            button && button->features & QStyleOptionButton::DefaultButton && HasState(*option, State_Enabled)) {
            // DrawButton fills enabled default buttons with the accent colour under the same
            // condition as here. If one of the two changes alone, white text can end up on a white
            // button.
            QStyleOptionButton onAccent = *button;
            onAccent.palette.setColor(QPalette::ButtonText, QColor::fromRgba(Paper));
            if (!button->icon.isNull()) onAccent.icon = DrawLinesInWhite(button->icon, button->iconSize);
            return QProxyStyle::drawControl(element, &onAccent, painter, widget);
        }
    }
    // Also reached if a cast above fails or an element needs no special treatment, such as a
    // selected line without an icon.
    QProxyStyle::drawControl(element, option, painter, widget);
}

void SuiteStyle::drawComplexControl(ComplexControl control, const QStyleOptionComplex* option, QPainter* painter,
                                    const QWidget* widget) const {
    // Only the frame and the arrow are drawn here; QComboBox has its label painted as a separate
    // element.
    if (control == CC_ComboBox) {
        Draw(*painter, option->rect, FieldFrame(*option, false));
        const QRect arrow = proxy()->subControlRect(CC_ComboBox, option, SC_ComboBoxArrow, widget);
        return DrawArrow(*painter, arrow, HasState(*option, State_Enabled));
    }
    if (const auto* group = control == CC_GroupBox ? qstyleoption_cast<const QStyleOptionGroupBox*>(option) : nullptr)
        return DrawGroup(*group, *painter);
    if (control == CC_SpinBox) {
        Draw(*painter, option->rect, FieldFrame(*option, false));
        const auto* spin = qstyleoption_cast<const QStyleOptionSpinBox*>(option);
        for (const SubControl part : {SC_SpinBoxUp, SC_SpinBoxDown}) {
            // The option lists the parts that are wanted, so a spin box without buttons gets no
            // arrows.
            if (!(option->subControls & part)) continue;
            const auto step =
                part == SC_SpinBoxUp ? QAbstractSpinBox::StepUpEnabled : QAbstractSpinBox::StepDownEnabled;
            const QRect rect = proxy()->subControlRect(CC_SpinBox, option, part, widget);
            // At the maximum the flag for stepping up is missing, so the upper arrow turns pale
            // while the lower one stays dark.
            const bool can = spin && spin->stepEnabled & step && HasState(*option, State_Enabled);
            DrawArrow(*painter, rect, can, part == SC_SpinBoxUp);
        }
        return;
    }
    QProxyStyle::drawComplexControl(control, option, painter, widget);
}

int SuiteStyle::pixelMetric(PixelMetric metric, const QStyleOption* option, const QWidget* widget) const {
    switch (metric) {
        case PM_IndicatorWidth:
        case PM_IndicatorHeight:
        case PM_ExclusiveIndicatorWidth:
        // One pixel more on each side than the mark that is drawn.
        case PM_ExclusiveIndicatorHeight: return MarkSize + 2;
        // As wide as the thick focus line of FieldFrame, so the line does not run into the
        // contents.
        case PM_DefaultFrameWidth: return 2;
        case PM_ButtonShiftHorizontal:
        // The label of a pressed button stays in place; only the fill shows the press.
        case PM_ButtonShiftVertical: return 0;
        case PM_TabBarTabHSpace: return 24;
        default: return QProxyStyle::pixelMetric(metric, option, widget);
    }
}

QSize SuiteStyle::sizeFromContents(ContentsType type, const QStyleOption* option, const QSize& size,
                                   const QWidget* widget) const {
    // Fusion's size comes first, and the cases below mostly raise its height to a minimum. A
    // larger font can therefore still make a control higher.
    QSize wanted = QProxyStyle::sizeFromContents(type, option, size, widget);
    switch (type) {
        case CT_LineEdit:
        case CT_ComboBox:
        case CT_SpinBox: wanted.setHeight(qMax(wanted.height(), Look::FieldHeight)); break;
        // Starts from the bare contents instead of Fusion's result. Contents of 60 by 16 give a
        // width of 84, and a height of 24 unless FieldHeight + 2 is more.
        case CT_PushButton: wanted = QSize(size.width() + 24, qMax(size.height() + 8, Look::FieldHeight + 2)); break;
        // TCustomListBox::PreferredSize uses the same minimum for its lines, so both must change
        // together.
        case CT_ItemViewItem: wanted.setHeight(qMax(wanted.height(), Look::FieldHeight - 4)); break;
        case CT_HeaderSection: wanted.setHeight(qMax(wanted.height(), Look::FieldHeight)); break;
        // A fixed height, whatever the font needs.
        case CT_ProgressBar: wanted.setHeight(MarkSize); break;
        case CT_CheckBox:
        case CT_RadioButton: wanted.setHeight(qMax(wanted.height(), MarkSize + 4)); break;
        default: break;
    }
    return wanted;
}

int SuiteStyle::styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                          QStyleHintReturn* returned) const {
    switch (hint) {
        case SH_UnderlineShortcut: return 1;
        // With 0 the combo box opens a drop-down list instead of a popup like a menu.
        case SH_ComboBox_Popup: return 0;
        case SH_EtchDisabledText:
        case SH_DitherDisabledText: return 0;
        default: return QProxyStyle::styleHint(hint, option, widget, returned);
    }
}

// Draws the icon of a message box: a sign in a coloured circle.
QIcon CreateMessageIcon(const QString& sign, QRgb color) {
    constexpr int size = 48;
    QPixmap picture(size, size);
    // A new pixmap has undefined contents, so the corners outside the circle must be cleared
    // first.
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    Draw(painter, picture.rect(), {.fill = color, .width = 0, .round = size / 2.0});
    QFont font = QApplication::font();
    // Set in pixels, 32 of the 48, so the sign keeps its proportion to the circle at any font
    // resolution.
    font.setPixelSize(size * 2 / 3);
    font.setBold(true);
    painter.setFont(font);
    painter.setPen(QColor::fromRgba(Paper));
    painter.drawText(picture.rect(), Qt::AlignCenter, sign);
    return picture;
}

// Message boxes get their signs from here; a question shares the accent colour with plain
// information.
QIcon SuiteStyle::standardIcon(StandardPixmap icon, const QStyleOption* option, const QWidget* widget) const {
    switch (icon) {
        case SP_MessageBoxInformation: return CreateMessageIcon(u"i"_qs, Accent);
        case SP_MessageBoxQuestion: return CreateMessageIcon(u"?"_qs, Accent);
        case SP_MessageBoxWarning: return CreateMessageIcon(u"!"_qs, Caution);
        case SP_MessageBoxCritical: return CreateMessageIcon(u"×"_qs, Danger);
        default: return QProxyStyle::standardIcon(icon, option, widget);
    }
}

QPalette BuildPalette() {
    // Qt derives the remaining roles from these two colours, for buttons and for windows. The
    // calls below then replace the roles that matter here.
    QPalette palette(QColor::fromRgba(Paper), QColor::fromRgba(Ground));
    const auto set = [&](QPalette::ColorRole role, QRgb color, QRgb disabled) {
        // Without a group this sets the colour for all states, so the colour for disabled widgets
        // must be written after it.
        palette.setColor(role, QColor::fromRgba(color));
        palette.setColor(QPalette::Disabled, role, QColor::fromRgba(disabled));
    };
    set(QPalette::WindowText, Ink, PaleInk);
    set(QPalette::Text, Ink, PaleInk);
    set(QPalette::ButtonText, Ink, PaleInk);
    set(QPalette::Base, Paper, Ground);
    set(QPalette::AlternateBase, Stripe, Ground);
    set(QPalette::PlaceholderText, PaleInk, PaleInk);
    set(QPalette::Highlight, Accent, PaleLine);
    set(QPalette::HighlightedText, Paper, Ink);
    set(QPalette::Mid, PaleLine, PaleLine);
    set(QPalette::Link, Accent, PaleInk);
    set(QPalette::ToolTipBase, Note, Note);
    set(QPalette::ToolTipText, Ink, Ink);
    return palette;
}

}  // namespace

// A font 15 pixels high needs 23, so FieldHeight decides unless it is smaller than that.
int Look::LineHeight(const QWidget& widget) { return std::max(FieldHeight, widget.fontMetrics().height() + 8); }

QColor Look::ColorOf(Code part) {
    switch (part) {
        case Code::Word: return QColor::fromRgba(Accent);
        case Code::Function: return QColor::fromRgba(Caution);
        case Code::Text: return QColor::fromRgba(Danger);
        case Code::Comment: return QColor::fromRgba(PaleInk);
    }
    // Reached by any part that the switch does not name.
    return QColor::fromRgba(Ink);
}

void Look::Apply(QApplication& application) {
    // The application takes ownership of the style and deletes it.
    application.setStyle(new SuiteStyle);
    application.setPalette(BuildPalette());
    QFont font;
    // Qt tries the families in this order and takes the first that is installed.
    font.setFamilies({u"Segoe UI"_qs, u"Noto Sans"_qs, u"DejaVu Sans"_qs});
    font.setPointSize(9);
    application.setFont(font);
}
