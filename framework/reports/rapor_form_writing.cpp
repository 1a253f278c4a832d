// Writes the cells, groups and sheets of a report.

#include "framework/controls/form_link.h"
#include "framework/data/xquery.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/calendar.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/thread_session.h"
#include "framework/reports/rapor_form.h"
#include "framework/reports/selection_sql.h"

namespace {

// Indexed by group level, outermost first, so each level in use needs an entry here.
constexpr TColor LevelColors[] = {clBlack, clNavy, clPurple};
constexpr int CountText = -1260;

// Columns count from 1, so element 0 stays unused. Adding to column 7 of an empty list makes 8
// elements, and the new ones start at zero.
void Add(std::vector<double>& sums, int col, double number) {
    if (size_t(col) >= sums.size()) sums.resize(size_t(col) + 1);
    sums[size_t(col)] += number;
}

}  // namespace

void TRaporForm::SetWhereClause(TXQuery& query) const { SetWhereClausePrm(query, *this); }
void TRaporForm::SetOrderByClause(TXQuery& query) const { SetOrderByClausePrm(query, *this); }

void TRaporForm::SetWhereClausePrm(TXQuery& query, const ReportSelection& selection) {
    BuildWhereClauseFromArray(*query.SQL(), selection);
}

void TRaporForm::SetOrderByClausePrm(TXQuery& query, const ReportSelection& selection) {
    BuildOrderByClauseFromArray(query, selection);
}

// --- Cells ---

void TRaporForm::RaporBas(int Reserved, const QString& FieldVal, int FieldType, int& Row, int Col, int SumPos,
                          const TXQuery* StQuery, TZDSType ZDSType, std::unique_ptr<TZelFormLink> link) {
    Cell cell{FieldVal, Col, SumPos, ZDSType, TRaporForm::Reserved(Reserved)};
    if (FieldType == NumberField)
        cell.value = TextToFloat(FieldVal);
    else if (Session().ZelvarCulture() == ncIran && DataCheck::IsDate(FieldVal))
        cell.value = LocalizationConvert::StrDateToStrFarsi(FieldVal);
    // The group is taken from the record on which the query stands now, so call this before moving
    // to the next record.
    const Group group = StQuery ? GroupOf(*StQuery) : Group();
    Write(cell, Row, StQuery ? &group : nullptr);
    // The link comes after Write, because Write may have moved `Row` below new group rows. A
    // cumulative report has no cell for the record, so it gets no link.
    if (link && !Kumule) AddLink(Row, Col, std::move(link));
}

void TRaporForm::Write(const Cell& cell, int& row, const Group* group) {
    IRaporBook& book = *RaporBook;
    if (cell.reserved != InCurrentSheet && book.Sheet() != book.NumSheets()) book.SetSheet(book.NumSheets());
    // This must come before the cell is written and added up: the old group's subtotal has to be
    // finished without this number, and `row` may move.
    if (group && !HeaderWriting) MoveToGroup(*group, row);
    const bool inGroup = group && !levels_.empty() && !HeaderWriting;
    // A record is counted once, at the first cell of its row: three cells in row 8 add 1. The row
    // is remembered even if that first cell is NotCounted, so such a cell keeps the whole row out
    // of the count.
    if (inGroup && std::exchange(countedRow_, row) != row && cell.reserved != NotCounted)
        for (Level& level : levels_) ++level.count;

    // In a cumulative report the cell isn't shown, but its number still goes into the sums below.
    const bool isShown = !inGroup || !Kumule;
    if (cell.value.IsText() && isShown) book.SetTextRC(row, cell.col, ToBookText(cell.value.Text()));
    if (!cell.value.IsNumber()) return;
    const double number = cell.value.ToDouble();
    const TZDSType kind = cell.kind != zdstNone ? cell.kind : GetZDSKolon(cell.col);
    double scaled = cell.isAlreadyScaled ? number : ScaleNumber(number, cell.kind, cell.col);
    // Rounding comes before adding up. With two decimals, 1.004 twice is shown as 1.00 and 1.00,
    // and the total is then 2.00 and not 2.01.
    if (cell.roundsAmount && kind == zdstTutar) scaled = RoundDecimal(scaled, Decimals().at(kind));
    // In the classic book the first kind given to a column stays; in the other book a later cell
    // can change it.
    if (cell.kind != zdstNone && (!book.IsClassic() || GetZDSKolon(cell.col) == zdstNone))
        SetZDSKolon(cell.col, cell.kind);
    if (isShown) {
        book.SetNumberRC(row, cell.col, scaled);
        ColZDS(cell.col, cell.kind, row);
    }
    if (cell.sumPos == 0) return;
    // InTotalsOnly is one above SumCount, so it skips Agg_Genel and reaches only the column
    // totals. Agg_Genel takes the unscaled number, while the column totals take the scaled one
    // that is shown.
    if (cell.sumPos <= SumCount)
        Agg_Genel.at(size_t(cell.sumPos)) += RoundsSums() ? RoundDecimal(number, Decimals().at(kind)) : number;
    if (group) Add(totals_, cell.col, scaled);
    if (inGroup)
        for (Level& level : levels_) Add(level.totals, cell.col, scaled);
}

bool TRaporForm::RoundsSums() {
    // The setting is read at the first use and then kept, because this is asked for each number
    // that is added up.
    if (!roundsSums_) roundsSums_ = ReadPrgParamFlag(u"RAPOR"_s, u"YUVARLAMA"_s);
    return *roundsSums_;
}

void TRaporForm::RenkAyari(int Row1, int Col1, int Row2, int Col2, TColor Color) {
    if (Row1 < 1 || Col1 < 1 || Row2 < Row1 || Col2 < Col1) return;
    RaporBook->SetSelection(Row1, Col1, Row2, Col2);
    RaporBook->SetFontColor(Color);
    RaporBook->SetFontBold(true);
    RaporBook->SetFontUnderline(true);
    if (!RaporBook->IsClassic()) RaporBook->SetFontSize(9);
}

void TRaporForm::KirilimSatiriHucresiYap(int Row, int Col) {
    RaporBook->SetSelection(Row, Col, Row, Col);
    const auto format = RaporBook->GetCellFormat();
    if (!format) return;
    format->ProtectionHidden = true;
    RaporBook->SetCellFormat(*format);
}

// --- Rows and sheets ---

void TRaporForm::NewSheetControl(int& Row) {
    // In a cumulative report the next record has the same row number. Without this reset Write
    // would take it for the same record and not count it.
    countedRow_ = 0;
    NewSheetControl(Row, !Kumule);
}

void TRaporForm::NewSheetControl(int& Row, bool Kontrollu) {
    // The row advances only if the first two conditions are false. With 100 rows to a sheet, row
    // 99 becomes 100 and stays on it; row 100 becomes 101, which adds a sheet and starts again at
    // row 1.
    if (!Kontrollu || HeaderWriting || ++Row <= MaxRow()) return;
    AddSheet();
    Row = 1;
    if (OnModifyColumns) OnModifyColumns();
    if (OnNewSheet) OnNewSheet(Row);
}

void TRaporForm::AddSheet() {
    IRaporBook& book = *RaporBook;
    if (book.IsClassic()) {
        book.SetNumSheets(book.NumSheets() + 1);
        book.SetSheet(book.NumSheets());
    } else {
        book.AddSheet();
    }
    // These settings belong to the sheet, so they are repeated for each new one, after it has
    // become the current sheet.
    book.SetPrintHeader(PrintHeaderNS);
    book.SetPrintFooter(PrintFooterNS);
    book.SetPrintGridLines(false);
    UseWholeNumbers();
    MakeItLocalizedFont();
    KilitKontrol(false);
}

void TRaporForm::UseWholeNumbers() {
    RaporBook->SetSelection(1, 1, MaxRow(), RaporBook->IsClassic() ? 256 : 1000);
    RaporBook->SetNumberFormat(u"#,##0"_s);
    RaporBook->SetSelection(1, 1, 1, 1);
}

// --- Groups ---

QString TRaporForm::ValueOf(const TXQuery& query, int field) const {
    // A tag has no value in the query. As its text is always empty, it never begins a new group.
    if (GetColumnFieldSourceType(field) == fstTag) return {};
    if (!BreakInfoFieldByName) return query.Field(field)->AsString();
    const QString column = ColumnOf(field);
    return column.isEmpty() ? QString() : query.FieldByName(column)->AsString();
}

TRaporForm::Group TRaporForm::GroupOf(const TXQuery& query) const {
    Group group;
    // Without groups, or past the last record, the group stays unknown, and MoveToGroup leaves the
    // open groups alone.
    if (!IsGrouped() || query.Eof()) return group;
    group.isKnown = true;
    // Upper and lower case are one group, because the database sorts them as one value.
    for (int level = 0; level < OrderSahaSay; ++level)
        group.values.at(size_t(level)) = UpperTurkish(ValueOf(query, GetBreakInfo(level)).trimmed());
    // The heading is only for display and isn't compared. From BaslikSaha it keeps its upper and
    // lower case; otherwise it is the upper-case group value.
    group.heading = BaslikSaha >= 0 ? ValueOf(query, BaslikSaha) : group.values[0];
    return group;
}

void TRaporForm::MoveToGroup(const Group& group, int& row) {
    if (!group.isKnown) return;
    if (levels_.empty()) {
        for (int level = 0; level < OrderSahaSay; ++level) levels_.push_back({.showsSubtotal = GetOrderSum(level)});
        return OpenGroups(group, 0, row);
    }
    // Finds the outermost level that changed; all levels inside it end too, even with equal
    // values. From A, X, 1 to A, Y, 1 this gives 1, so levels 1 and 2 are closed and opened again.
    int changed = 0;
    while (changed < OrderSahaSay && levels_[size_t(changed)].value == group.values[size_t(changed)]) ++changed;
    if (changed == OrderSahaSay) return;
    CloseGroups(changed, row);
    OpenGroups(group, changed, row);
}

// Works from the innermost level outwards, first all subtotals and then all counts. Each is
// written in `row`, which then moves on, so `row` must be free at the start and is free again at
// the end.
void TRaporForm::CloseGroups(int from, int& row) {
    for (int level = OrderSahaSay - 1; level >= from; --level) {
        if (!levels_[size_t(level)].showsSubtotal) continue;
        WriteSums(levels_[size_t(level)].totals, row, LevelColors[level]);
        NewSheetControl(row, true);
    }
    for (int level = OrderSahaSay - 1; KirKaySay && level >= from; --level) {
        WriteCount(level, row);
        NewSheetControl(row, true);
    }
}

void TRaporForm::EndList(int& row) {
    if (!levels_.empty()) CloseGroups(0, row);
    // HasGrandTotal reads the levels, so they may be cleared only after this. Once they are empty,
    // WriteClosingTotals has nothing to write and the totals don't appear twice.
    if (HasGrandTotal()) {
        WriteSums(totals_, row, clMaroon);
        NewSheetControl(row, true);
    }
    levels_.clear();
    totals_.clear();
}

void TRaporForm::OpenGroups(const Group& group, int from, int& row) {
    for (int n = from; n < OrderSahaSay; ++n) {
        Level& level = levels_[size_t(n)];
        // Sets the count and the totals back to zero and keeps only whether the level shows a
        // subtotal.
        level = {.value = group.values[size_t(n)], .showsSubtotal = level.showsSubtotal};
        if (!level.showsSubtotal) continue;
        RaporBook->SetTextRC(row, 1, ToBookText(n == 0 ? group.heading : level.value));
        RenkAyari(row, 1, row, 1, LevelColors[n]);
        // In a cumulative report the heading of an innermost group is in the same row as its subtotal.
        NewSheetControl(row, !Kumule || n < OrderSahaSay - 1);
    }
    // A new group can begin in the row that was counted last, so forget that row, or the group's
    // first record would be missed.
    countedRow_ = 0;
}

void TRaporForm::WriteSums(const std::vector<double>& sums, int row, TColor color) {
    for (int col = 1; col < int(sums.size()); ++col) {
        // A zero sum leaves its cell alone. In a cumulative report this also keeps the heading,
        // which stands in column 1 of the same row.
        if (sums[size_t(col)] == 0) continue;
        RaporBook->SetNumberRC(row, col, sums[size_t(col)]);
        ColZDS(col, GetZDSKolon(col), row);
    }
    RenkAyari(row, 1, row, RaporBook->LastCol(), color);
}

void TRaporForm::WriteCount(int level, int row) {
    RaporBook->SetTextRC(row, 1,
                         ToBookText(GetTextById(CountText) + u' ' + QString::number(levels_[size_t(level)].count)));
    RenkAyari(row, 1, row, 1, LevelColors[level]);
}

bool TRaporForm::HasGrandTotal() const { return std::ranges::any_of(levels_, &Level::showsSubtotal); }

// Starts from the last row in use and therefore moves on before each write, where CloseGroups
// writes first. The innermost subtotal of a cumulative report doesn't move, because it shares the
// row of its heading.
void TRaporForm::WriteClosingTotals() {
    if (!HasGrandTotal() || Failed) return;
    RaporBook->SetSheet(RaporBook->NumSheets());
    int row = RaporBook->LastRow();
    for (int level = OrderSahaSay - 1; level >= 0; --level) {
        if (!levels_[size_t(level)].showsSubtotal) continue;
        NewSheetControl(row, !Kumule || level < OrderSahaSay - 1);
        WriteSums(levels_[size_t(level)].totals, row, LevelColors[level]);
    }
    for (int level = OrderSahaSay - 1; KirKaySay && level >= 0; --level) {
        NewSheetControl(row, true);
        WriteCount(level, row);
    }
    NewSheetControl(row, true);
    WriteSums(totals_, row, clMaroon);
    RaporBook->SetSelection(1, 1, 1, 1);
    // Without levels a second call returns at once, so RapFormat can follow RapFormat_Kisitli
    // without repeating the totals.
    levels_.clear();
}
