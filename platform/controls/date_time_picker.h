#pragma once

#include "platform/controls/win_control.h"
#include "platform/runtime/date_time.h"

// Shows a date, with a calendar that drops down, or a time. It always has a value. Where a date may be empty, use an
// edit with a mask.
class TDateTimePicker : public TWinControl {
    Q_OBJECT
    Q_PROPERTY(TDateTimeKind Kind READ Kind WRITE SetKind)
    Q_PROPERTY(TDateTime DateTime READ DateTime WRITE SetDateTime)
    Q_PROPERTY(TDateTime Date READ Date WRITE SetDate)
    Q_PROPERTY(TDateTime Time READ Time WRITE SetTime)
    Q_PROPERTY(TNotifyEvent OnChange MEMBER OnChange)

public:
    enum TDateTimeKind { dtkDate, dtkTime };
    Q_ENUM(TDateTimeKind)

    explicit TDateTimePicker(TComponent* owner = nullptr);

    TDateTimeKind Kind() const { return kind_; }
    void SetKind(TDateTimeKind kind);
    // Date and time of day together. The user changes the part that is shown, and the other part stays.
    TDateTime DateTime() const;
    void SetDateTime(TDateTime value);
    TDateTime Date() const;
    void SetDate(TDateTime date);
    TDateTime Time() const;
    void SetTime(TDateTime time);

    TNotifyEvent OnChange;  // when the user changes the value

protected:
    virtual void Change() { OnChange(this); }
    QSize PreferredSize() const override;

private:
    TDateTimeKind kind_ = dtkDate;
    bool changedByCode_ = false;
};
