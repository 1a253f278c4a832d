#pragma once

#include <QPushButton>

// A push button that can have its picture on any side, wrap its text, and open a menu at its end.
class ButtonWidget : public QPushButton {
public:
    enum class Side { Left, Right, Top, Bottom };

    Side glyphSide = Side::Left;
    int spacing = 4;
    bool wordWrap = false;
    std::function<void(QPoint screenPoint)> openMenu;  // makes it a split button

    QSize sizeHint() const override;
    QSize minimumSizeHint() const override { return sizeHint(); }

protected:
    void paintEvent(QPaintEvent*) override;
    void mousePressEvent(QMouseEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;

private:
    QRect MenuRect() const;
    QSize ContentSize(int width) const;
    bool IsAcross() const { return glyphSide == Side::Left || glyphSide == Side::Right; }
};
