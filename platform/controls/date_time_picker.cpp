#include "platform/controls/date_time_picker.h"

#include <QCalendarWidget>
#include <QDateTimeEdit>
#include <cmath>

#include "platform/components/guarded.h"
#include "platform/controls/look.h"
#include "platform/runtime/clock.h"

namespace {

const ClassRegistration<TDateTimePicker> registration;

// Tab leaves it; the arrows move from day to month.
class PickerWidget : public QDateTimeEdit {
protected:
    bool focusNextPrevChild(bool next) override { return QAbstractSpinBox::focusNextPrevChild(next); }
};

QDateTimeEdit& Field(const TControl& picker) { return static_cast<QDateTimeEdit&>(*picker.Widget()); }

QDate DayZero() { return QDate(1899, 12, 30); }

// In the toolkit's pattern language: days and hours are written alike, months and minutes are not.
QString Pattern(TDateTimePicker::TDateTimeKind kind) {
    const FormatSettings& format = ProcessFormat();
    if (kind == TDateTimePicker::dtkTime)
        return QString(format.longTimeFormat).replace(u'n', u'm').replace(u"hh"_s, u"HH"_s);
    return QString(format.shortDateFormat).toLower().replace(u'm', u'M').replace(u'/', format.dateSeparator);
}

}  // namespace

TDateTimePicker::TDateTimePicker(TComponent* owner) : TWinControl(owner, new PickerWidget, true) {
    Field(*this).setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    Field(*this).setDateRange(QDate(1, 1, 1), QDate(9999, 12, 31));
    SetKind(dtkDate);
    SetDateTime(Today());
    QObject::connect(&Field(*this), &QDateTimeEdit::dateTimeChanged, this, [this] {
        if (!byCode_) Guarded([this] { Change(); });
    });
}

void TDateTimePicker::SetKind(TDateTimeKind kind) {
    kind_ = kind;
    Field(*this).setDisplayFormat(Pattern(kind));
    Field(*this).setCalendarPopup(kind == dtkDate);
    Resized();
}

TDateTime TDateTimePicker::DateTime() const { return Date() + (Date() < 0 ? -Time() : Time()); }

void TDateTimePicker::SetDateTime(TDateTime value) {
    byCode_ = true;
    const TimeParts time = DecodeTime(value);
    Field(*this).setDateTime(QDateTime(DayZero().addDays(qint64(std::trunc(value))),
                                       QTime(time.hour, time.minute, time.second, time.millisecond)));
    byCode_ = false;
}

TDateTime TDateTimePicker::Date() const { return double(DayZero().daysTo(Field(*this).date())); }
void TDateTimePicker::SetDate(TDateTime date) { SetDateTime(std::trunc(date) + (date < 0 ? -Time() : Time())); }
TDateTime TDateTimePicker::Time() const { return Field(*this).time().msecsSinceStartOfDay() / 86400000.0; }
void TDateTimePicker::SetTime(TDateTime time) {
    const double part = std::abs(time - std::trunc(time));
    SetDateTime(Date() + (Date() < 0 ? -part : part));
}

QSize TDateTimePicker::PreferredSize() const {
    const int letter = Widget()->fontMetrics().horizontalAdvance(u'0');
    return QSize(Look::FieldWidth(10) * letter + Look::FieldPadding + Look::ArrowWidth, Look::LineHeight(*Widget()));
}

#include "moc_date_time_picker.cpp"
