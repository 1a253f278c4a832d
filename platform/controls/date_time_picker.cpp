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

// Tab leaves the field, and the arrow keys move from day to month. Typed digits are handled here, since Qt treats a
// separator like Tab, and refuses the 31st while the old month is a shorter one.
class PickerWidget : public QDateTimeEdit {
public:
    PickerWidget() { lineEdit()->installEventFilter(this); }

protected:
    bool focusNextPrevChild(bool next) override { return QAbstractSpinBox::focusNextPrevChild(next); }
    // Ignores the mouse wheel, so that scrolling past the field doesn't change the date.
    void wheelEvent(QWheelEvent* event) override { event->ignore(); }

    // The first click selects the whole date, and the next one a part of it. A double or triple click selects the whole
    // date again.
    void focusInEvent(QFocusEvent* event) override {
        QDateTimeEdit::focusInEvent(event);
        isUntouched_ = true;
        if (event->reason() == Qt::PopupFocusReason) selectAll();  // when the calendar closes
    }
    bool eventFilter(QObject* line, QEvent* event) override {
        if (event->type() == QEvent::MouseMove) return true;  // a small movement must not select digits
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

    // Shows the date with the typed digits. The parts that weren't typed come from the old date, so its 31st returns as
    // soon as the typed month has one.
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
            if (!isYear || digits.size() != 3)  // 202 stays 2020 until the fourth digit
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

    QString typed_;             // digits and separators typed without a break
    int firstSection_ = 0;      // the part of the date where typing began
    QDateTime dateBefore_;      // the value before typing
    QDateTime shownDate_;       // the value after the last key; if code sets another one, typing begins anew
    bool isUntouched_ = false;  // no key and no click since the field got the focus
};

QDateTimeEdit& Field(const TControl& picker) { return static_cast<QDateTimeEdit&>(*picker.Widget()); }

QDate DayZero() { return QDate(1899, 12, 30); }

// Converts the program's format to Qt's, which writes months as M, minutes as m and hours as HH.
QString ToQtPattern(TDateTimePicker::TDateTimeKind kind) {
    const FormatSettings& format = ProcessFormat();
    if (kind == TDateTimePicker::dtkTime)
        return QString(format.longTimeFormat).replace(u'n', u'm').replace(u"hh"_s, u"HH"_s);
    return QString(format.shortDateFormat).toLower().replace(u'm', u'M').replace(u'/', format.dateSeparator);
}

}  // namespace

TDateTimePicker::TDateTimePicker(TComponent* owner) : TWinControl(owner, new PickerWidget, true) {
    Field(*this).setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    Field(*this).setTimeSpec(Qt::UTC);  // in local time, clock changes have skipped some midnights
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
