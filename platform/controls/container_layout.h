#pragma once

#include <QLayout>

#include "platform/controls/win_control.h"

// Puts the controls of a container where they belong. Aligned ones take their edges first; what is left is
// arranged as the container's Layout says.
class ContainerLayout : public QLayout {
public:
    ContainerLayout(TWinControl& container, QWidget* client);

    QSize sizeHint() const override;
    QSize minimumSize() const override;
    Qt::Orientations expandingDirections() const override;
    void setGeometry(const QRect& room) override;
    void invalidate() override;

    // Which controls there are is the container's affair.
    void addItem(QLayoutItem*) override {}
    QLayoutItem* itemAt(int) const override { return nullptr; }
    QLayoutItem* takeAt(int) override { return nullptr; }
    int count() const override { return 0; }
    bool isEmpty() const override { return false; }

private:
    TWinControl& container_;
    mutable QSize wanted_, least_;
    QSize room_;  // that there was the last time
    bool mirrored_ = false;
};
