/*
 * Connects a date or time picker with a database field through link_. When the field changes,
 * ShowField puts its value into the picker. When the user changes the picker, Change() starts
 * editing and marks the link as modified, and OnUpdateData later writes the value into the field.
 */
#include "framework/controls/db_date_time.h"

namespace {

const ClassRegistration<TDBDateTime> registration;

QString DateTimeText(TDateTime value) {
    return DateToText(value) + u' ' + FormatDateTime(ProcessFormat().longTimeFormat, value);
}

}  // namespace

TDBDateTime::TDBDateTime(TComponent* owner) : TDateTimePicker(owner) {
    SetDateTime(0);
    link_->OnDataChange = [this] { ShowField(); };
    link_->OnUpdateData = [this] { Field()->SetAsDateTime(DateTime()); };
}

void TDBDateTime::ShowField() {
    // No field and an empty one both count as 0. Then only the part that the picker's kind shows
    // is reset.
    const TDateTime value = Field() ? Field()->AsDateTime() : 0;
    if (value > 0)
        SetDateTime(value);
    else if (Kind() == dtkTime)
        SetTime(0);
    else
        SetDate(0);
}

void TDBDateTime::Change() {
    if (DataSource()) {
        const TDateTime chosen = DateTime();
        // If the record cannot be edited, the picker returns to the field's value and the
        // inherited Change() is not run.
        if (!link_->Edit()) return ShowField();
        SetDateTime(chosen);  // if Edit() began a new record, that has emptied this control
        link_->Modify();
    }
    TDateTimePicker::Change();
}

void TDBDateTime::Exit() {
    if (!ReadOnly()) link_->UpdateRecord();
    lastValue_.Keep(DateTimeText(DateTime()));
    TDateTimePicker::Exit();
}

void TDBDateTime::KeyDown(quint16& key, TShiftState shift) {
    if (!ReadOnly() && lastValue_.IsRecalledBy(key, shift)) {
        SetDateTime(TextToDate(lastValue_.Text()));
        Change();
        GoToNextControl(*this);
        // The key is used up here, so the inherited handler does not act on it as well.
        key = Key::None;
    }
    TDateTimePicker::KeyDown(key, shift);
    // A read-only picker must not be changed by these keys, so they are dropped once the inherited
    // handler has run.
    if (ReadOnly() && (key == Key::Up || key == Key::Down || key == Key::Delete)) key = Key::None;
}

void TDBDateTime::KeyPress(QChar& key) {
    TDateTimePicker::KeyPress(key);
    if (ReadOnly()) key = QChar();
}

void TDBDateTime::EnabledChanged() {
    TDateTimePicker::EnabledChanged();
    EnableLabelOf(*this);
}

#include "moc_db_date_time.cpp"
