/*
 * Turns the calls that a report makes from its own thread into rows of the report book. The
 * writing functions only capture their values there and pass the work to RunLater; the captured
 * code then uses SatirNo and columns_, which belong to the window thread. A header has to come
 * before its rows, because its columns decide which values are summed. WriteTotals or EndGroups
 * closes the list.
 */
#include "framework/reports/list_report_thread.h"

#include <QScopedValueRollback>

#include "framework/data/xquery.h"
#include "framework/reports/rapor_form.h"
#include "platform/runtime/string_list.h"

namespace {

constexpr int ListSection = 1;
enum Part { HeaderPart, RowPart, TotalPart };
constexpr int RightAligned = 4;

// Converts dates to texts, because reports show a date as the user reads it.
Variant CellValueOf(const Variant& value) {
    if (value.VarType() != Variant::Type::Date) return value;
    // A date of 0 or less stands for no date and gives an empty cell.
    return value.Number() > 0 ? Variant(DateToText(value.Number())) : Variant();
}

}  // namespace

TListReportThread::TListReportThread(TRaporForm& form) : TRaporThread(form) { form.BreakInfoFieldByName = true; }

void TListReportThread::OpenSelected(TXQuery& query, const QString& select) const {
    query.Close();
    query.SQL()->SetText(select);
    // Both clauses change the statement just set, so they have to follow SetText and precede Open.
    RapFrm->SetWhereClause(query);
    RapFrm->SetOrderByClause(query);
    query.Open();
}

void TListReportThread::ForEachRow(TXQuery& query, const std::function<void()>& write) {
    // Only the outermost call sets rows_, so rows written in a nested loop still take their group
    // from the outer record. The rollback restores null afterwards, even if `write` throws.
    const QScopedValueRollback<const TXQuery*> outermost(rows_, rows_ ? rows_ : &query);
    for (; !query.Eof() && !Terminated(); query.Next()) write();
}

TListReportThread::Values TListReportThread::ValuesOf(const TXQuery& query, std::initializer_list<QStringView> fields) {
    Values values;
    values.reserve(fields.size());
    for (const QStringView field : fields) values.push_back(query.FieldByName(field)->Value());
    return values;
}

void TListReportThread::WriteHeader(std::vector<ReportColumn> columns) {
    RunLater([this, columns = std::move(columns)] {
        // columns_ is empty only before the first header. With that header in row 3, the repeated
        // range is A1:IV3, which includes the two rows above it.
        if (columns_.empty()) RapFrm->RaporBook->SetPrintTitles(u"A1:IV"_s + QString::number(SatirNo));
        columns_ = columns;
        RapFrm->RaporBook->SetBaslikBas(true);
        // A further sheet gets the header without the titles, so just row 1 repeats there. The
        // handler reads columns_ when the sheet begins and therefore writes the latest header.
        RapFrm->OnNewSheet = [this](int& row) {
            RapFrm->RaporBook->SetPrintTitles(u"A1:IV1"_s);
            PutHeader(row);
        };
        PutHeader(SatirNo);
    });
}

void TListReportThread::PutHeader(int& row) {
    IRaporBook& book = *RapFrm->RaporBook;
    int col = 0;
    for (const ReportColumn& column : columns_) {
        RapFrm->Write({.value = column.caption, .col = ++col}, row);
        RapFrm->ColZDS(col, column.kind, TRaporForm::WholeColumn);
        // Captions over numbers and sums are aligned to the right; the others keep the alignment
        // of the book.
        if (column.kind == zdstNone && !column.summed) continue;
        book.SetSelection(row, col, row, col);
        book.SetHAlign(RightAligned);
    }
    Style(row, col, HeaderPart);
    RapFrm->NewSheetControl(row, true);
}

void TListReportThread::WriteRow(Values values) {
    hasRows_ = true;
    // The group is read here and not inside the captured code, because the query may have moved on
    // to another record by the time that code runs. Outside ForEachRow the row has an empty group.
    RunLater([this, values = std::move(values), group = rows_ ? RapFrm->GroupOf(*rows_) : TRaporForm::Group()] {
        for (size_t i = 0; i < values.size(); ++i) {
            // Values beyond the last column of the header are written, but not summed.
            const bool summed = i < columns_.size() && columns_[i].summed;
            RapFrm->Write({.value = CellValueOf(values[i]),
                           .col = int(i) + 1,
                           .sumPos = summed ? TRaporForm::InTotalsOnly : 0,
                           .roundsAmount = summed},
                          SatirNo, &group);
        }
        const TRaporYapisiPart& look = RapFrm->RaporYapisi.Bolum[ListSection][RowPart];
        if (!RapFrm->Kumule && !look.IsDefaultIn(*RapFrm->RaporBook)) Style(SatirNo, int(values.size()), RowPart);
        RapFrm->NewSheetControl(SatirNo);
    });
}

void TListReportThread::WriteTitle(Values values) {
    RunLater([this, values = std::move(values)] { PutLine(values, HeaderPart, false); });
}

void TListReportThread::WriteOverflowingTitle(Values values) {
    // Queued before the title, so that SatirNo is still the title's row when this runs. The size
    // has to be taken before the values are moved away below.
    RunLater([this, col = int(values.size())] { RapFrm->LetTextOverflow(SatirNo, col); });
    WriteTitle(std::move(values));
}

void TListReportThread::WriteSummary(Values values) {
    RunLater([this, values = std::move(values)] { PutLine(values, TotalPart, false); });
}

void TListReportThread::WriteTotals(const QString& label) {
    RunLater([this, label] {
        // This and the sums are read before EndList, after which the totals start at 0 again.
        const bool groupsHaveTotal = RapFrm->HasGrandTotal();
        // At least one cell is needed for the label, even if no header was written.
        Values totals(std::max<size_t>(columns_.size(), 1));
        totals[0] = label;
        for (size_t i = 0; i < columns_.size(); ++i)
            if (columns_[i].summed) totals[i] = RapFrm->GetToplam_Genel(int(i) + 1);
        RapFrm->EndList(SatirNo);
        // If the groups have a grand total, EndList has dealt with it, and a line here would
        // repeat it.
        if (!groupsHaveTotal) PutLine(totals, TotalPart, true);
    });
}

void TListReportThread::EndGroups() {
    RunLater([this] { RapFrm->EndList(SatirNo); });
}

void TListReportThread::PutLine(const Values& values, int part, bool scaled) {
    int col = 0;
    for (const Variant& value : values)
        RapFrm->Write({.value = CellValueOf(value), .col = ++col, .isAlreadyScaled = scaled}, SatirNo);
    Style(SatirNo, col, part);
    RapFrm->NewSheetControl(SatirNo, true);
}

void TListReportThread::Style(int row, int columns, int part) {
    ApplyRaporYapisi(*RapFrm->RaporBook, row, row, 1, columns, ListSection, part, RapFrm->RaporYapisi);
}

// A report with only a header and totals of 0 counts as empty.
bool TListReportThread::HasFoundNothing() const {
    return columns_.empty() ? TRaporThread::HasFoundNothing() : !hasRows_;
}

void TListReportThread::BreakPage() {
    // SatirNo is read when this runs, so the break takes the rows queued earlier into account.
    RunLater([this] { RapFrm->RaporBook->AddRowPageBreak(SatirNo); });
}

void TListReportThread::ShowStatus(const QString& text) {
    RunLater([this, text] { RapFrm->ShowStatus(text); });
}
