#include "platform/controls/date_time_picker.h"

#include <QCalendarWidget>
#include <QDateTimeEdit>
#include <QKeyEvent>
#include <QLineEdit>
#include <algorithm>
#include <cmath>
#include <map>

#include "platform/components/guarded.h"
#include "platform/controls/look.h"
#include "platform/runtime/clock.h"

namespace {

const ClassRegistration<TDateTimePicker> registration;

// Tab leaves it; the arrows move from day to month. Typing is our own: the toolkit takes a separator for Tab, and
// refuses the 31st while the old month is a short one.
class PickerWidget : public QDateTimeEdit {
public:
    PickerWidget() { lineEdit()->installEventFilter(this); }

protected:
    bool focusNextPrevChild(bool next) override { return QAbstractSpinBox::focusNextPrevChild(next); }
    // Who scrolls past it chooses no other day.
    void wheelEvent(QWheelEvent* event) override { event->ignore(); }

    // The first click marks the whole date, the next one chooses a part, a double or triple one marks it all again.
    void focusInEvent(QFocusEvent* event) override {
        QDateTimeEdit::focusInEvent(event);
        isUntouched_ = true;
    }
    bool eventFilter(QObject* line, QEvent* event) override {
        if (event->type() == QEvent::MouseMove) return true;  // a hand that slips marks no digit
        if (event->type() == QEvent::MouseButtonDblClick) isUntouched_ = true;
        if (event->type() == QEvent::MouseButtonRelease) {
            typed_.clear();
            if (std::exchange(isUntouched_, false)) selectAll();
        }
        return QDateTimeEdit::eventFilter(line, event);
    }

    void focusOutEvent(QFocusEvent* event) override {
        typed_.clear();
        QDateTimeEdit::focusOutEvent(event);
    }

    void keyPressEvent(QKeyEvent* event) override {
        isUntouched_ = false;
        const QString text = event->text();
        const bool isDigit = text.size() == 1 && text[0].isDigit();
        if (!isDigit && !(text.size() == 1 && QStringView(u".,/-:").contains(text[0]))) {
            if (event->key() != Qt::Key_Shift) typed_.clear();
            return QDateTimeEdit::keyPressEvent(event);
        }
        const bool begins = typed_.empty();
        if (begins) {
            const bool isAll = lineEdit()->selectedText() == lineEdit()->text();
            index_ = isAll ? 0 : std::clamp(currentSectionIndex(), 0, sectionCount() - 1);
            digits_.clear();
        }
        if (isDigit)
            TakeDigit(text[0]);
        else if (begins || !digits_.isEmpty())
            EndSection();
        setCurrentSectionIndex(index_);
        setSelectedSection(sectionAt(index_));
    }

private:
    void TakeDigit(QChar digit) {
        const Section section = sectionAt(index_);
        digits_ += digit;
        const bool isYear = section == YearSection;
        if (!isYear || digits_.size() != 3)  // 202 is 2020 until the next digit
            typed_[section] = digits_.toInt() + (isYear && digits_.size() < 4 ? 2000 : 0);
        if (digits_.size() == (isYear ? 4 : 2)) EndSection();
        ShowTyped();
    }

    void EndSection() {
        digits_.clear();
        index_ = std::min(index_ + 1, sectionCount() - 1);
    }

    void ShowTyped() {
        const auto part = [this](Section section, int shown, int least, int most) {
            const auto found = typed_.find(section);
            return std::clamp(found == typed_.end() ? shown : found->second, least, most);
        };
        const QDate month(part(YearSection, date().year(), 1, 9999), part(MonthSection, date().month(), 1, 12), 1);
        setDateTime(
            QDateTime(month.addDays(part(DaySection, date().day(), 1, month.daysInMonth()) - 1),
                      QTime(part(HourSection, time().hour(), 0, 23), part(MinuteSection, time().minute(), 0, 59),
                            part(SecondSection, time().second(), 0, 59)),
                      timeSpec()));
    }

    std::map<Section, int> typed_;  // in one go
    int index_ = 0;                 // of the section that gets the next digit
    QString digits_;                // that it has
    bool isUntouched_ = false;      // neither a key nor a click since it was entered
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
    Field(*this).setTimeSpec(Qt::UTC);  // the country's clock has skipped some midnights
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
                                       QTime(time.hour, time.minute, time.second, time.millisecond), Qt::UTC));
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
