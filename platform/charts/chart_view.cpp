/*
 * Paints either a chart or a centred notice on a white background, and turns a control into a
 * bitmap with an optional title. The setters store their value and then invalidate the control, so
 * the choice between chart and notice is made in Paint, from chart_ alone.
 */
#include "platform/charts/chart_view.h"

#include <QPainter>
#include <QWidget>

#include "platform/controls/bitmap.h"
#include "platform/controls/canvas.h"

static const ClassRegistration<TChartView> registration;

TChartView::TChartView(TComponent* owner) : TWinControl(owner, new QWidget) { EnableOwnPainting(); }

void TChartView::SetChart(Chart chart) {
    chart_ = std::move(chart);
    Invalidate();
}

void TChartView::SetNotice(const QString& notice) {
    notice_ = notice;
    Invalidate();
}

void TChartView::Paint(TCanvas& canvas) {
    QPainter& painter = *canvas.Painter();
    painter.fillRect(ClientRect(), Qt::white);
    painter.setFont(Widget()->font());
    if (!chart_.IsEmpty()) return PaintChart(painter, ClientRect(), chart_);
    painter.setPen(Qt::darkGray);
    painter.drawText(ClientRect(), Qt::AlignCenter | Qt::TextWordWrap, notice_);
}

TBitmap PictureWithTitle(const TControl& control, const QString& title) {
    QWidget& widget = *control.Widget();
    // The title strip is two text lines high. Without a title it has no height, and the picture is
    // exactly as large as the widget.
    const int above = title.isEmpty() ? 0 : 2 * widget.fontMetrics().height();
    QImage image(widget.width(), widget.height() + above, QImage::Format_RGB32);
    image.fill(Qt::white);
    QPainter painter(&image);
    QFont font = widget.font();
    font.setBold(true);
    painter.setFont(font);
    painter.drawText(QRect(0, 0, image.width(), above), Qt::AlignCenter, title);
    painter.drawPixmap(0, above, widget.grab());
    // The painter must let go of the image before the image is passed on.
    painter.end();
    return TBitmap(image);
}

#include "moc_chart_view.cpp"
