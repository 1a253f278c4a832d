/*
 * Shows a page in a scrollable widget and reports when the wheel turns past either end of it.
 * TPageView hands page and zoom to the inner PaperWidget, which derives its scale from them and
 * from its own size. Scroll bars and painting use the same scale, so UpdateScrollBars must run
 * after a change to the page, the zoom or the size. The widget doesn't turn pages itself: it calls
 * OnTurn, whose owner may then call ShowPage.
 */
#include "platform/printing/page_view.h"

#include <QAbstractScrollArea>
#include <QPainter>
#include <QScrollBar>
#include <QWheelEvent>

#include "moc_page_view.cpp"
#include "platform/components/guarded.h"

namespace {

constexpr int Border = 12;
constexpr int ScrollStep = 24;

class PaperWidget : public QAbstractScrollArea {
public:
    PaperWidget() {
        setFrameShape(NoFrame);
        setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOn);  // hiding it would change the width available to the page
    }

    void UpdateScrollBars() {
        const QSize needed = (page.size * Scale()).toSize() + QSize(2 * Border, 2 * Border);
        const QSize room = viewport()->size();
        // With 1000 pixels needed and 600 visible the bar runs from 0 to 400. If everything fits,
        // the range is empty.
        const auto set = [](QScrollBar& bar, int hidden, int seen) {
            bar.setRange(0, std::max(hidden, 0));
            bar.setPageStep(seen);
            bar.setSingleStep(ScrollStep);
        };
        set(*horizontalScrollBar(), needed.width() - room.width(), room.width());
        set(*verticalScrollBar(), needed.height() - room.height(), room.height());
        viewport()->update();
    }

    Page page;
    int zoom = TPageView::FitPageWidth;
    std::function<void(int)> turnPage;

protected:
    void resizeEvent(QResizeEvent*) override { UpdateScrollBars(); }

    void wheelEvent(QWheelEvent* event) override {
        const int down = -event->angleDelta().y();
        const QScrollBar& bar = *verticalScrollBar();
        // Scrolls as usual until the bar has reached the end in the wheel's direction.
        if (down == 0 || bar.value() != (down > 0 ? bar.maximum() : 0)) return QAbstractScrollArea::wheelEvent(event);
        constexpr int notch = 120;  // one step of a mouse wheel; touchpads send many smaller ones
        // Adds up movements in one direction and starts again when it changes. Three touchpad
        // events of 40 make 120 and turn one page.
        scrolledBeyondPage_ = (scrolledBeyondPage_ > 0) == (down > 0) ? scrolledBeyondPage_ + down : down;
        if (std::abs(scrolledBeyondPage_) >= notch)
            Guarded([&] { turnPage(std::exchange(scrolledBeyondPage_, 0) > 0 ? 1 : -1); });
    }

    void paintEvent(QPaintEvent*) override {
        QPainter painter(viewport());
        painter.fillRect(viewport()->rect(), QColor(ColorToRgb(clBtnShadow)));
        const QSizeF paper = page.size * Scale();
        // Centres the paper when there is room to spare, but keeps the border at its left, and
        // then moves it by the scrolled distance.
        const QPointF corner(
            std::max((viewport()->width() - paper.width()) / 2, double(Border)) - horizontalScrollBar()->value(),
            Border - verticalScrollBar()->value());
        painter.fillRect(QRectF(corner, paper), Qt::white);
        // Without this, contents that stick out of the page would be painted on the background.
        painter.setClipRect(QRectF(corner, paper));
        painter.translate(corner);
        painter.scale(Scale(), Scale());
        PaintPage(painter, page);
    }

private:
    // Returns pixels per point. A zoom of 100 on a screen with 96 dots per inch gives 96 / 72 =
    // 1.33, which makes an A4 page about 794 pixels wide.
    double Scale() const {
        if (zoom > 0) return zoom / 100.0 * logicalDpiX() / PointsPerInch;
        // The lower limit of 1 keeps the scale positive when the window is smaller than its
        // borders.
        const double across = std::max(viewport()->width() - 2 * Border, 1) / page.size.width();
        const double down = std::max(viewport()->height() - 2 * Border, 1) / page.size.height();
        return zoom == TPageView::FitPageWidth ? across : std::min(across, down);
    }

    int scrolledBeyondPage_ = 0;
};

// The cast isn't checked; it relies on the constructor below, which creates a PaperWidget.
PaperWidget& PaperOf(QWidget* widget) { return static_cast<PaperWidget&>(*widget); }

}  // namespace

TPageView::TPageView(TComponent* owner) : TWinControl(owner, new PaperWidget, true) {
    // OnTurn is read when the wheel turns, so it may be set or changed at any time after
    // construction.
    PaperOf(Widget()).turnPage = [this](int step) {
        if (OnTurn) OnTurn(step);
    };
}

QSize TPageView::PreferredSize() const { return {900, 600}; }
const Page& TPageView::ShownPage() const { return PaperOf(Widget()).page; }

void TPageView::ShowPage(Page page) {
    PaperWidget& paper = PaperOf(Widget());
    paper.page = std::move(page);
    paper.UpdateScrollBars();
    // A new page starts at its top, even after turning backwards. The sideways position is kept as
    // far as the new range allows.
    paper.verticalScrollBar()->setValue(0);
}

void TPageView::SetZoom(int percent) {
    PaperOf(Widget()).zoom = percent;
    PaperOf(Widget()).UpdateScrollBars();
}
