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
        if (event->reason() == Qt::PopupFocusReason) selectAll();  // from the calendar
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
        const bool isBack = event->key() == Qt::Key_Backspace;
        if (!isBack && !(text.size() == 1 && (text[0].isDigit() || QStringView(u".,/-:").contains(text[0])))) {
            if (event->key() != Qt::Key_Shift) typed_.clear();
            const bool drops = calendarPopup() && event->key() == Qt::Key_Down && event->modifiers() & Qt::AltModifier;
            if (drops) return OpenCalendar();
            return QDateTimeEdit::keyPressEvent(event);
        }
        if (typed_.isEmpty() || dateTime() != shownDate_) {
            typed_.clear();
            dateBefore_ = dateTime();
            const bool isAll = lineEdit()->selectedText() == lineEdit()->text();
            firstSection_ = isAll ? 0 : std::clamp(currentSectionIndex(), 0, sectionCount() - 1);
        }
        if (isBack) {
            while (!typed_.isEmpty() && !typed_.back().isDigit()) typed_.chop(1);
            typed_.chop(1);
        } else {
            typed_ += text;
        }
        ShowTypedDate();
    }

private:
    void OpenCalendar() {
        const QPointF arrow(width() - Look::ArrowWidth / 2, height() / 2);
        QMouseEvent press(QEvent::MouseButtonPress, arrow, mapToGlobal(arrow), Qt::LeftButton, Qt::LeftButton, {});
        mousePressEvent(&press);
    }

    // What wasn't typed stays as it was before: the 31st is that again as soon as the month has one.
    void ShowTypedDate() {
        std::map<Section, int> values;
        int index = firstSection_;
        QString digits;
        const auto endSection = [&] {
            digits.clear();
            index = std::min(index + 1, sectionCount() - 1);
        };
        for (qsizetype i = 0; i < typed_.size(); ++i) {
            if (!typed_[i].isDigit()) {
                if (i == 0 || !digits.isEmpty() || !typed_[i - 1].isDigit()) endSection();
                continue;
            }
            digits += typed_[i];
            const Section section = sectionAt(index);
            const bool isYear = section == YearSection;
            if (!isYear || digits.size() != 3)  // 202 is 2020 until the next digit
                values[section] = digits.toInt() + (isYear && digits.size() < 4 ? 2000 : 0);
            if (digits.size() == (isYear ? 4 : 2)) endSection();
        }

        const auto part = [&](Section section, int before, int least, int most) {
            const auto found = values.find(section);
            return std::clamp(found == values.end() ? before : found->second, least, most);
        };
        const QDate date = dateBefore_.date();
        const QTime time = dateBefore_.time();
        const QDate month(part(YearSection, date.year(), 1, 9999), part(MonthSection, date.month(), 1, 12), 1);
        setDateTime(QDateTime(month.addDays(part(DaySection, date.day(), 1, month.daysInMonth()) - 1),
                              QTime(part(HourSection, time.hour(), 0, 23), part(MinuteSection, time.minute(), 0, 59),
                                    part(SecondSection, time.second(), 0, 59)),
                              timeSpec()));
        shownDate_ = dateTime();
        setCurrentSectionIndex(index);
        setSelectedSection(sectionAt(index));
    }

    QString typed_;             // digits and separators, in one go
    int firstSection_ = 0;      // the section that got the first of them
    QDateTime dateBefore_;      // without them
    QDateTime shownDate_;       // with them: another one is another record's
    bool isUntouched_ = false;  // neither a key nor a click since it was entered
};

QDateTimeEdit& Field(const TControl& picker) { return static_cast<QDateTimeEdit&>(*picker.Widget()); }

QDate DayZero() { return QDate(1899, 12, 30); }

// In the toolkit's pattern language: days and hours are written alike, months and minutes are not.
QString ToQtPattern(TDateTimePicker::TDateTimeKind kind) {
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
        if (!changedByCode_) Guarded([this] { Change(); });
    });
}

void TDateTimePicker::SetKind(TDateTimeKind kind) {
    kind_ = kind;
    Field(*this).setDisplayFormat(ToQtPattern(kind));
    Field(*this).setCalendarPopup(kind == dtkDate);
    ReportSizeChange();
}

TDateTime TDateTimePicker::DateTime() const { return Date() + (Date() < 0 ? -Time() : Time()); }

void TDateTimePicker::SetDateTime(TDateTime value) {
    changedByCode_ = true;
    const TimeParts time = DecodeTime(value);
    Field(*this).setDateTime(QDateTime(DayZero().addDays(qint64(std::trunc(value))),
                                       QTime(time.hour, time.minute, time.second, time.millisecond), Qt::UTC));
    changedByCode_ = false;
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
