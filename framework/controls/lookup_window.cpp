#include "framework/controls/lookup_window.h"

#include "framework/data/xquery.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_text.h"
#include "platform/controls/standard.h"
#include "framework/controls/lookup_window.form.inc"

namespace {

constexpr int MaxColumnWidth = 280;
constexpr int CellMargin = 16;

QString FoldCase(const QString& text) { return UpperTurkish(text); }

}  // namespace

QStringList LookupTitles(const TLookup& lookup) {
    QStringList titles;
    for (const TLookupColumn& column : lookup.columns)
        if (!column.field.isEmpty()) titles.append(column.caption.isEmpty() ? column.field : column.caption);
    return titles;
}

std::vector<QStringList> ReadLookupRows(const TLookup& lookup) {
    QStringList fields;
    for (const TLookupColumn& column : lookup.columns)
        if (!column.field.isEmpty()) fields.append(column.field);
    QString statement = u"SELECT "_s + fields.join(u", "_s) + u" FROM "_s + lookup.table;
    if (const QString restriction = lookup.restriction.trimmed(); !restriction.isEmpty())
        statement += u" WHERE ("_s + restriction + u')';
    TXQuery query(nullptr);
    if (const auto& login = lookup.login)
        query.SwitchMultiLogin(login->line, login->type, login->database, login->user, login->password);
    std::vector<QStringList> rows;
    for (query.RecSQL(statement + u" ORDER BY 1"_s); !query.Eof(); query.Next()) {
        QStringList& row = rows.emplace_back();
        for (int i = 0; i < fields.size(); ++i) row.append(query.Field(i)->DisplayText());
    }
    return rows;
}

QString TLookupWindow::Pick(const TLookup& lookup, std::vector<QStringList> rows) {
    const QStringList titles = LookupTitles(lookup);
    const std::unique_ptr<TLookupWindow> window(CreateComponent<TLookupWindow>());
    window->SetCaption(lookup.title);
    window->returnCount_ = std::clamp(lookup.returnCount, 1, int(titles.size()));
    window->ShowTitles(titles);
    window->rows_ = std::move(rows);
    window->ShowRows();
    if (window->ShowModal() != mrOk || window->shown_.empty()) return {};
    return window->shown_[size_t(window->Liste->Row() - 1)]->first(window->returnCount_).join(u';');
}

void TLookupWindow::ShowRecord(const TQuickView& view) {
    TXQuery query(nullptr);
    QString condition = view.condition.trimmed();
    // A form's condition may end in AND, so that more can follow. That AND is removed here.
    if (condition.endsWith(u" AND", Qt::CaseInsensitive)) condition.chop(4);
    const QString fields = view.fields.isEmpty() ? u"*"_s : view.fields;
    if (!query.RecSQL(Sql(u"SELECT %1 FROM %2 %3", Raw{fields}, Raw{view.tables}, Raw{condition}))) return;
    const std::unique_ptr<TLookupWindow> window(CreateComponent<TLookupWindow>());
    window->SetCaption(u"Kayıt"_s);
    window->ShowTitles({u"Alan"_s, u"Değer"_s});
    // Captions are read from the list of fields ("ADI [Adı]"), because a database may change the letters of column
    // names.
    const QStringList named = view.fields.split(u',');
    for (int i = 0; i < query.GetFieldCount(); ++i) {
        const TField& field = *query.Field(i);
        const QString caption = named.value(i).section(u'[', 1).section(u']', 0, 0);
        if (const QString text = field.DisplayText(); !text.isEmpty())
            window->rows_.push_back({caption.isEmpty() ? field.DisplayLabel() : caption, text});
    }
    window->ShowRows();
    window->ShowModal();
}

void TLookupWindow::ShowTitles(const QStringList& titles) {
    Liste->SetColCount(int(titles.size()));
    for (int i = 0; i < titles.size(); ++i) Liste->SetCells(i, 0, titles[i]);
}

// Shows only the rows that contain every typed word.
void TLookupWindow::ShowRows() {
    const QStringList words = FoldCase(Ara->Text()).split(u' ', Qt::SkipEmptyParts);
    const auto matches = [&](const Row& row) {
        const QString text = FoldCase(row.join(u'\n'));
        return std::ranges::all_of(words, [&](const QString& word) { return text.contains(word); });
    };
    shown_.clear();
    for (const Row& row : rows_)
        if (matches(row)) shown_.push_back(&row);
    Liste->SetRowCount(std::max(int(shown_.size()), 1) + 1);
    Liste->ClearRow(1);
    for (size_t i = 0; i < shown_.size(); ++i)
        for (int column = 0; column < shown_[i]->size(); ++column)
            Liste->SetCells(column, int(i) + 1, shown_[i]->at(column));
    Liste->SetRow(1);
    Sayi->SetCaption(u"%1 kayıt"_s.arg(shown_.size()));
    Tamam->SetEnabled(!shown_.empty());
    if (words.isEmpty()) SizeColumns();
}

void TLookupWindow::SizeColumns() {
    for (int column = 0; column < Liste->ColCount(); ++column) {
        int width = TextWidth(Liste->Cells(column, 0));
        for (const Row* row : shown_) width = std::max(width, TextWidth(row->at(column)));
        const bool hasNextColumn = column + 1 < Liste->ColCount();
        Liste->SetColWidths(column, (hasNextColumn ? std::min(width, MaxColumnWidth) : width) + CellMargin);
    }
    lastColumn_ = Liste->ColWidths(Liste->ColCount() - 1);
    ListeResize(nullptr);
}

// Widens the last column so that the rows fill the list's width.
void TLookupWindow::ListeResize(TObject*) {
    const int last = Liste->ColCount() - 1;
    int room = Liste->ClientWidth();
    for (int column = 0; column < last; ++column) room -= Liste->ColWidths(column) + Liste->GridLineWidth();
    Liste->SetColWidths(last, std::max(lastColumn_, room));
}

void TLookupWindow::AraChange(TObject*) { ShowRows(); }

// Arrow and page keys move through the list while the search field has the focus.
void TLookupWindow::AraKeyDown(TObject*, quint16& key, TShiftState shift) {
    if (!shift.HasNoModifiers()) return;
    const int page = Liste->VisibleRowCount();
    const int step = key == Key::Down       ? 1
                     : key == Key::Up       ? -1
                     : key == Key::PageDown ? page
                     : key == Key::PageUp   ? -page
                                            : 0;
    if (step == 0) return;
    Liste->SetRow(std::clamp(Liste->Row() + step, 1, std::max(int(shown_.size()), 1)));
    key = Key::None;
}

void TLookupWindow::ListeDblClick(TObject*) { TamamClick(nullptr); }

void TLookupWindow::TamamClick(TObject*) {
    if (!shown_.empty()) ModalResult = mrOk;
}

#include "moc_lookup_window.cpp"
