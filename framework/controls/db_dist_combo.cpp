/*
 * Fills a combo box with the distinct values of its own column, but only when the user first opens
 * the list. ClearItems resets filled_, so a new filter leads to a new query at the next opening.
 * Text that the user enters joins the list when he leaves the control.
 */
#include "framework/controls/db_dist_combo.h"

#include "framework/data/xquery.h"
#include "framework/foundation/sql_text.h"

namespace {
const ClassRegistration<TDBDistCombo> registration;
}

TDBDistCombo::TDBDistCombo(TComponent* owner) : TZelComboBox(owner) {
    SetSorted(true);
    link_->OnDataChange = [this] {
        // The field's size becomes the limit only while none is set, so a limit from the form
        // stays.
        if (MaxLength() == 0 && Field() && Field()->Size > 0) SetMaxLength(Field()->Size);
        ShowField();
    };
}

void TDBDistCombo::SetFilter(const QString& filter) {
    if (filter == filter_) return;
    filter_ = filter;
    ClearItems();
}

void TDBDistCombo::ClearItems() {
    Clear();
    filled_ = false;
}

// For the field CITY of table T, the filter "A=1 OR B=2" and MaxDistincts 50, SQL Server gets
// "Select Top 50 CITY From T Where (CITY IS NOT NULL) AND (A=1 OR B=2) Group By CITY Order By
// CITY", spread over lines. The parentheses keep an OR in the filter from bypassing the null test.
QString TDBDistCombo::Statement(const QString& table, TDataBaseType database) const {
    const QString field = DataField();
    QStringList lines = {u"Select "_s};
    if (database == dtMsSQL && MaxDistincts > 0) lines.append(u"Top %1"_s.arg(MaxDistincts));
    lines.append(field + u" From "_s + table);
    lines.append(Sql(u"Where (%1 IS NOT NULL)", Raw{field}));
    if (!filter_.isEmpty()) lines.append(u"AND ("_s + filter_ + u')');
    lines.append(u"Group By "_s + field);
    lines.append(u"Order By "_s + field);
    return lines.join(u"\r\n"_s);
}

void TDBDistCombo::ReadItems() {
    const auto* const bound = qobject_cast<const TXQuery*>(link_->DataSet());
    if (!bound || bound->TableName.isEmpty()) return;
    const QString table = TableName.trimmed().isEmpty() ? bound->TableName : TableName.trimmed();
    TXQuery query(nullptr);
    query.SQL()->SetText(Statement(table, bound->DataBaseType()));
    query.Open();
    // Databases without "Top" in the statement are limited here. Rows are counted, not added
    // items, so a value that is already listed uses up a place too.
    for (int row = 0; !query.Eof() && (MaxDistincts <= 0 || row < MaxDistincts); ++row, query.Next())
        if (const QString text = query.Field(0)->DisplayText(); Items()->IndexOf(text) < 0) Items()->Add(text);
}

void TDBDistCombo::DropDown() {
    // The flag is set before reading, so an attempt that finds no table is not repeated until
    // ClearItems is called.
    if (!std::exchange(filled_, true)) ReadItems();
    TZelComboBox::DropDown();
}

void TDBDistCombo::DoExit() {
    QString text = Text();
    // Shortened before it is listed, so the list holds what fits into the field: with size 5,
    // "Ankara" becomes "Ankar".
    if (Field() && Field()->Size > 0) text.truncate(Field()->Size);
    if (!text.isEmpty() && Items()->IndexOf(text) < 0) Items()->Add(text);
    if (text != Text()) SetText(text);
    TZelComboBox::DoExit();
    lastValue_.Keep(Text());
}

void TDBDistCombo::KeyDown(quint16& key, TShiftState shift) {
    TZelComboBox::KeyDown(key, shift);
    if (key == Key::Down && shift.ctrl) ShowQuickViewOf(Text(), Field());
    if (!lastValue_.IsRecalledBy(key, shift)) return;
    if (Field() && link_->Edit()) Field()->SetAsString(lastValue_.Text());
    GoToNextControl(*this);
}

#include "moc_db_dist_combo.cpp"
