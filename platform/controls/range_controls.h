/*
 * Declares two controls for a number in a range. TProgressBar has no fields, as its widget holds
 * the numbers, while TUpDown keeps its own range and shares the number with an edit.
 */
#pragma once

#include "platform/controls/edit.h"

// Shows how much of some work is done.
class TProgressBar : public TWinControl {
    Q_OBJECT
    Q_PROPERTY(int Min READ Min WRITE SetMin)
    Q_PROPERTY(int Max READ Max WRITE SetMax)
    Q_PROPERTY(int Position READ Position WRITE SetPosition)

public:
    explicit TProgressBar(TComponent* owner = nullptr);

    int Min() const;
    void SetMin(int min);
    int Max() const;
    void SetMax(int max);
    int Position() const;
    void SetPosition(int position);
};

// Two arrows that change the whole number in the associated edit.
class TUpDown : public TWinControl {
    Q_OBJECT
    Q_PROPERTY(int Min MEMBER Min)
    Q_PROPERTY(int Max MEMBER Max)
    Q_PROPERTY(int Increment MEMBER Increment)
    Q_PROPERTY(int Position READ Position WRITE SetPosition)
    Q_PROPERTY(TCustomEdit* Associate READ Associate WRITE SetAssociate)

public:
    explicit TUpDown(TComponent* owner = nullptr);

    // Setting Min or Max doesn't change the position or the text in the edit; the next SetPosition
    // applies them.
    int Min = 0;
    int Max = 100;
    // With 5, a click at 98 stops at 100, not 103.
    int Increment = 1;
    int Position() const;
    void SetPosition(int position);
    TCustomEdit* Associate() const { return edit_; }
    void SetAssociate(TCustomEdit* edit);

protected:
    QSize PreferredSize() const override;
    void Paint(TCanvas& canvas) override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void Notification(TComponent* component, Operation operation) override;

private:
    // Not owned; null without an edit.
    TCustomEdit* edit_ = nullptr;
    // The last number set. It is the position while there is no edit.
    int position_ = 0;
};
