/*
 * Shows a text in a half-transparent label near the mouse. Instance creates the window at its
 * first call and FreeAndNil deletes it, so a reference from before that must not be used again.
 */
#include "framework/reports/zelvar_hint_window.h"

#include <QCursor>
#include <QLabel>

namespace {

constexpr QPoint OffsetFromMouse(-70, 10);
constexpr double Opacity = 220.0 / 255;

TZelvarHintWindow* instance = nullptr;

}  // namespace

TZelvarHintWindow::TZelvarHintWindow() : label_(std::make_unique<QLabel>(nullptr, Qt::ToolTip)) {
    label_->setTextFormat(Qt::PlainText);
    label_->setStyleSheet(u"color: red; background: #FFFFE1; border: 1px solid gray; padding: 2px"_s);
    label_->setWindowOpacity(Opacity);
}

TZelvarHintWindow::~TZelvarHintWindow() = default;

TZelvarHintWindow& TZelvarHintWindow::Instance() {
    if (!instance) instance = new TZelvarHintWindow;
    return *instance;
}

void TZelvarHintWindow::FreeAndNil() { delete std::exchange(instance, nullptr); }

void TZelvarHintWindow::ShowHintWindow(const QString& AhintMessage, int Awitdh, int Aheight) {
    label_->setText(AhintMessage);
    // Takes the offset into account, so that the size counts from the mouse: 100 by 30 gives a
    // label of 170 by 20, which ends 100 to the right of the mouse and 30 below it.
    const QSize least(Awitdh - OffsetFromMouse.x(), Aheight - OffsetFromMouse.y());
    label_->setGeometry({QCursor::pos() + OffsetFromMouse, label_->sizeHint().expandedTo(least)});
    label_->show();
}
