#pragma once

#include <QLayout>

#include "platform/controls/win_control.h"

// Arranges the controls of a container. Aligned controls are put at their edges first; the container's Layout says how
// the others are arranged in the remaining space.
class ContainerLayout : public QLayout {
public:
    ContainerLayout(TWinControl& container, QWidget* client);

    QSize sizeHint() const override;
    QSize minimumSize() const override;
    Qt::Orientations expandingDirections() const override;
    void setGeometry(const QRect& room) override;
    void invalidate() override;

    // Qt's list of layout items stays empty, since the container itself keeps the list of its controls.
    void addItem(QLayoutItem*) override {}
    QLayoutItem* itemAt(int) const override { return nullptr; }
    QLayoutItem* takeAt(int) override { return nullptr; }
    int count() const override { return 0; }
    bool isEmpty() const override { return false; }

private:
    TWinControl& container_;
    mutable QSize wanted_, least_;
    QSize room_;  // the container's size at the last arrangement
    bool mirrored_ = false;
};
