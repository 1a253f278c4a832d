#pragma once

#include "platform/controls/bitmap.h"
#include "platform/controls/control.h"

// Controls that only draw something, and a splitter.

class TShape : public TControl {
    Q_OBJECT
    Q_PROPERTY(TShapeType Shape READ Shape WRITE SetShape)
    Q_PROPERTY(TBrush* Brush READ Brush)
    Q_PROPERTY(TPen* Pen READ Pen)

public:
    enum TShapeType { stRectangle, stRoundRect, stEllipse };
    Q_ENUM(TShapeType)

    explicit TShape(TComponent* owner = nullptr);

    TShapeType Shape() const { return shape_; }
    void SetShape(TShapeType shape);
    TBrush* Brush() { return &brush_; }
    TPen* Pen() { return &pen_; }

protected:
    QSize PreferredSize() const override;
    void Paint(TCanvas& canvas) override;

private:
    TShapeType shape_ = stRectangle;
    TBrush brush_;
    TPen pen_;
};

class TImage : public TControl {
    Q_OBJECT
    Q_PROPERTY(TBitmap* Picture READ Picture WRITE SetPicture)
    Q_PROPERTY(bool Stretch MEMBER Stretch)
    Q_PROPERTY(bool Proportional MEMBER Proportional)
    Q_PROPERTY(bool Center MEMBER Center)

public:
    explicit TImage(TComponent* owner = nullptr);

    TBitmap* Picture() { return &picture_; }
    void SetPicture(TBitmap* picture);
    bool Stretch = false;
    bool Proportional = false;  // keeps the picture's proportions and never exceeds the control
    bool Center = false;

protected:
    QSize PreferredSize() const override;
    void Paint(TCanvas& canvas) override;

private:
    QRect Place() const;

    TBitmap picture_;
};

// A control whose contents the OnPaint handler draws.
class TPaintBox : public TControl {
    Q_OBJECT
    Q_PROPERTY(TPaintEvent OnPaint MEMBER OnPaint)

public:
    using TPaintEvent = Event<TObject*, TCanvas&>;

    explicit TPaintBox(TComponent* owner = nullptr);
    TPaintEvent OnPaint;

protected:
    void Paint(TCanvas& canvas) override { OnPaint(this, canvas); }
};

// Lets the user change the size of the aligned control beside it. Both must have the same Align.
class TSplitter : public TControl {
    Q_OBJECT
    Q_PROPERTY(int MinSize MEMBER MinSize)
    Q_PROPERTY(TNotifyEvent OnMoved MEMBER OnMoved)

public:
    explicit TSplitter(TComponent* owner = nullptr);

    int MinSize = 30;  // smallest size of the controls on both sides
    TNotifyEvent OnMoved;

protected:
    QSize PreferredSize() const override;
    void Paint(TCanvas& canvas) override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void MouseMove(TShiftState shift, int x, int y) override;
    void MouseEnter() override;

private:
    bool IsUpright() const { return Align() == alLeft || Align() == alRight; }
    TControl* FindNeighbour() const;

    int start_ = 0;
};
