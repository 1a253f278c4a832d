/*
 * Fills a workbook of three sheets in a single pass over the employees. Each employee with
 * research work gets a row with the same sequence number on all three sheets, while two vectors
 * collect the column totals. Closing text, titles and totals are written after the pass, since
 * their rows or figures depend on it. Cells go to the active sheet, and the handler set in the
 * constructor styles them by sheet, row and column. So the sheet must be chosen, and the closing
 * and totals rows set, before the cells that depend on them are written.
 */
#include "module/tax/reports/arge_gv_excel_rapor.h"

#include "framework/data/sql.h"
#include "module/common/file_text.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/payslips/list_reports.h"
#include "module/payslips/report_texts.h"
#include "module/tax/reports/research_shares.h"
#include "module/common/row_texts.h"

namespace {

// Employee n stands in row StaffTitleRow + n of the form, and in row TitleRow + n of the other two
// sheets.
constexpr int FormColumns = 9, StaffTitleRow = 18, TitleRow = 2, FirstAmountColumn = 4;
constexpr int TaxColumns = 16, ShareColumns = 32;
enum Caption { Sequence = 172, Name = 284, Total = 528, InsuranceNumber = 1952 };
enum Shade { LightGrey = 15, Grey = 16, Yellow = 36, Tan = 40, Gold = 44, Orange = 46 };

// Returns the index in a row's `Amounts` for a column of the sheet.
constexpr size_t AmountIndex(int column) { return size_t(column - FirstAmountColumn); }

QString CellName(int row, int col) { return GetExcelColumnName(col) + QString::number(row); }
QString AmountText(double amount) { return FormatAmountField(15, AmountDecimals(), true, amount); }

QStringList Texts(std::initializer_list<int> numbers) {
    QStringList texts;
    for (const int number : numbers) texts.append(PayrollText(number));
    return texts;
}

// The titles follow the order of the amounts in WriteEmployee. The last title of the first two
// lists already belongs to the next group: 1996 is the days of other work and 1997 the days of
// both together.
QStringList ShareTitles() {
    return Texts({1995}) << u"Argeli Brüt Mat."_s << Texts({1998, 2001, 2004, 2007, 2010, 2014, 1996})
                         << u"Argesiz Brüt Mat."_s << Texts({1999, 2002, 2005, 2008, 2011, 2015, 1997})
                         << u"Toplam Brüt Mat."_s
                         << Texts({2000, 2003, 2006, 2009, 2012, 2016, 623, 1978, 1977, 772, 755});
}

// The shorter range ends the addition, so a column added to a row needs a larger TaxColumns or
// ShareColumns too, or its total is lost without an error.
void Add(std::vector<double>& totals, const std::vector<double>& amounts) {
    std::ranges::transform(totals, amounts, totals.begin(), std::plus());
}

}  // namespace

TArgeGVExcelRapor::TArgeGVExcelRapor(TXQuery& employees, Order order)
    : employees_(employees),
      order_(std::move(order)),
      taxTotals_(AmountIndex(TaxColumns) + 1),
      shareTotals_(AmountIndex(ShareColumns) + 1) {
    // The handler keeps a pointer to this object, so the object must not be copied or moved while
    // EW writes.
    EW.OnWritingToCell = [this](int row, int col, ExcelRange& cell) { DoWritingToCell(row, col, cell); };
}

void TArgeGVExcelRapor::BuildWorkbook(const BatchRun::Progress& show) {
    const QString code = CurrentCompany();
    ResultsOfCompanies payrolls(employees_);
    const TDataSet& company = payrolls.Of(code).Row();
    LayOut();
    WriteHeading(company);
    int n = 0;
    for (const TXQuery& employee : Rows(employees_)) {
        const QString number = Text(employee, u"SICILNO");
        show(WorkingOnText(number));
        const MonthResults& payroll = payrolls.Of(code);
        const puantaj_record closed = ClosedPartsWithResearch(payroll, number);
        puantaj_record pj = closed;
        // The closed parts plus the open part make the whole month. The closed parts stay separate
        // as well, because WriteEmployee has to take them out of the year's sums.
        AddInWholeCents(pj, payroll.OpenPart(number));
        // The number rises only for employees with research work, so the rows have no gaps.
        if (pj.Arge) WriteEmployee(++n, pj, closed, payroll);
    }
    // With 3 employees, the staff fill rows 19 to 21, row 22 stays empty and the closing text
    // begins in row 23.
    closingRow_ = StaffTitleRow + n + 2;
    // With 3 employees in rows 3 to 5, the totals go to row 6. Without employees the value stays
    // -1, and WriteTitlesAndTotals leaves the totals out.
    if (n > 0) totalsRow_ = TitleRow + n + 1;
    WriteClosingText(company);
    WriteTitlesAndTotals(TaxSheet, Texts({555, 1980, 621, 1976, 1329, 1981, 1982, 1983, 1984, 1985, 623, 1978, 1977}),
                         taxTotals_);
    WriteTitlesAndTotals(SharesSheet, ShareTitles(), ShareTotals());
    UseSheet(FormSheet);
}

// The writer's sheet and fActiveSheet must change together, because DoWritingToCell picks the
// style by fActiveSheet.
void TArgeGVExcelRapor::UseSheet(Sheet sheet) {
    fActiveSheet = sheet;
    EW.ChangeActiveSheet(sheet);
}

void TArgeGVExcelRapor::LayOut() {
    const auto layOut = [this](Sheet sheet, std::vector<int> widths, int columns, const QString& textColumns) {
        UseSheet(sheet);
        EW.SetRowsHeight(12);
        // Columns without a width of their own get 15.
        widths.resize(size_t(columns), 15);
        for (int col = 1; col <= columns; ++col) EW.SetColumnWidth(col, widths[size_t(col - 1)]);
        // The text format keeps leading zeros, for instance in insurance numbers.
        EW.SetColumnDataType(textColumns, u"@"_s);
        PageSetup& page = EW.Sheet().Setup;
        page.landscape = true;
        page.fitsToPages = true;
        page.pagesWide = sheet == SharesSheet ? 4 : sheet == TaxSheet ? 2 : 1;
        // Row 2 and columns A to C are repeated on each printed page, so that amounts on a later
        // page can still be matched to an employee.
        if (sheet != FormSheet) page.titles = u"A2:IV2,A1:C16384"_s;
    };
    layOut(SharesSheet, {5, 30, 10}, ShareColumns, u"B:C"_s);
    layOut(TaxSheet, {5, 30, 10}, TaxColumns, u"B:C"_s);
    // The form comes last because the row heights below and WriteHeading apply to the sheet that
    // is active then.
    layOut(FormSheet, {5, 30, 10, 15, 15, 10, 15}, 7, u"B:G"_s);
    EW.SetRowHeight(2, 20);
    EW.SetRowHeight(3, 20);
    EW.SetRowHeight(StaffTitleRow, 55);
}

void TArgeGVExcelRapor::WriteHeading(const TDataSet& company) {
    EW.WriteToCell(2, 1, UpperTurkish(FormatText(PayrollText(1942), {Text(company, u"UNVAN"), order_.zone})));
    EW.WriteToCell(3, 1, UpperTurkish(PayrollText(1943)));
    WriteAcross(5, 1, FormColumns, UpperTurkish(PayrollText(1944)));
    // The ten lines fill rows 6 to 15. DoWritingToCell shades the labels of exactly these rows, so
    // its range must change with the number of lines.
    const std::pair<int, QString> lines[] = {
        {1945, Text(company, u"UNVAN")},
        {327, AddressOf(company)},
        {1946, Text(company, u"TELEFON")},
        {1947, Text(company, u"SSK_NO")},
        {1948, Text(company, u"V_DAIRE")},
        {1949, Text(company, u"V_HESAPNO")},
        {1950, JoinedColumns(company, {u"SIMDIKIAY", u"SIMDIKIYIL"}, u"/"_s)},
        {1940, DateToText(order_.contractStart)},
        {1941, DateToText(order_.contractEnd)},
        {1272, DateToText(order_.date)},
    };
    int row = 5;
    for (const auto& [label, value] : lines) {
        WriteAcross(++row, 1, 2, PayrollText(label));
        WriteAcross(row, 3, FormColumns, value);
    }
    WriteAcross(StaffTitleRow - 1, 1, FormColumns, UpperTurkish(PayrollText(1951)));
    int col = 0;
    for (const QString& title : Texts({Sequence, Name, InsuranceNumber, 1953, 1954, 1955, 1956, 1957, 1958}))
        WriteTextCell(StaffTitleRow, ++col, title);
}

// Names and the year's sums come from the current row of employees_, so this has to run while the
// query stands on the employee to whom the results belong.
void TArgeGVExcelRapor::WriteEmployee(int n, const puantaj_record& pj, const puantaj_record& closed,
                                      const MonthResults& payroll) {
    const auto begin = [&](Sheet sheet, int row) {
        UseSheet(sheet);
        WriteNumberCell(row, 1, n);
        WriteTextCell(row, 2, NameOf(employees_));
        WriteTextCell(row, 3, Text(employees_, u"SSKNO"));
    };
    const double days = AddIfFullTimeArge(pj, pj.maden_gun, pj.ssk_izin_gun);
    begin(FormSheet, StaffTitleRow + n);
    // Columns 1 to 3 are filled by begin, so the four texts go to columns 4 to 7 and the two day
    // counts to 8 and 9.
    int col = 3;
    for (const QString& column : {order_.professionColumn, u"GOREVI"_s, order_.projectColumn, order_.taskColumn})
        WriteTextCell(StaffTitleRow + n, ++col, Text(employees_, column));
    WriteNumberCell(StaffTitleRow + n, ++col, pj.toplam_gun);
    WriteNumberCell(StaffTitleRow + n, ++col, days);

    const double base = RoundAmount(pj.gv_mat_hes), researchBase = RoundAmount(pj.arge_gv_mat_hes);
    // The year's sums already include the closed parts of the month, so these are subtracted.
    const double carried = Amount(employees_, u"GV_MAT") - closed.gv_mat_hes;
    const double carriedResearch = Amount(employees_, u"ARGE_GV_MAT") - closed.arge_gv_mat_hes;
    const double carriedTax = Amount(employees_, u"GV_KUM") - (closed.gv_tut - closed.gv_fark_tut);
    // If the year's sum is 50,000, of which 4,000 comes from closed parts, 46,000 is carried. A
    // month's base of 10,000, which includes those 4,000, then gives 56,000 instead of 60,000.
    const double before = carried + carriedResearch, cumulative = before + base + researchBase;
    // This is the tax on both bases together, counted from the sum before this month. Its excess
    // over gv_tut is the tax that isn't withheld because of the research.
    const double tax = payroll.TaxOn(before, base + researchBase);
    // The order sets the columns, from 4 to 16. ShareTotals and WriteClosingText pick columns 6, 7
    // and 15 by number, so a new amount in between would shift them.
    const Amounts taxes{carried,
                        carriedResearch,
                        base,
                        researchBase,
                        carried + base,
                        carriedResearch + researchBase,
                        cumulative,
                        payroll.TaxOn(0, cumulative),
                        carriedTax,
                        payroll.TaxOn(0, before) - carriedTax,
                        tax,
                        tax - pj.gv_tut,
                        pj.gv_tut};
    begin(TaxSheet, TitleRow + n);
    WriteAmounts(TitleRow + n, taxes);
    Add(taxTotals_, taxes);

    const PremiumShares worker = PremiumShares::OfWorker(pj), employer = PremiumShares::OfEmployer(pj);
    Amounts shares;
    const auto add = [&](std::initializer_list<double> amounts) { shares.insert(shares.end(), amounts); };
    // Columns 4 to 11 hold research, 12 to 19 other work and 20 to 27 both, each group in the same
    // order. ShareTotals relies on this distance of 8.
    add({days, pj.arge_brut, pj.arge_ssk_mat, RoundAmount(worker.ResearchUnemployment()),
         RoundAmount(worker.ResearchInsurance()), RoundAmount(employer.ResearchUnemployment()),
         RoundAmount(employer.ResearchInsurance()), pj.arge_gv_mat_hes});
    // Other work is the whole less the research: 30 days with 12 of research leave 18.
    add({pj.toplam_gun - days, pj.brut - pj.arge_brut, pj.ssk_isvr_mat_hes - pj.arge_ssk_mat,
         worker.OtherUnemployment(), worker.OtherInsurance(), employer.OtherUnemployment(), employer.OtherInsurance(),
         pj.gv_mat_hes});
    add({pj.toplam_gun, pj.brut, pj.ssk_isvr_mat_hes, worker.unemployment, worker.Insurance(), employer.unemployment,
         employer.Insurance(), pj.gv_mat_hes + pj.arge_gv_mat_hes});
    add({tax, tax - pj.gv_tut, pj.gv_tut, pj.K5763M24_TERKIN_TUTAR, pj.arge_terkin_tutar});
    begin(SharesSheet, TitleRow + n);
    WriteAmounts(TitleRow + n, shares);
    Add(shareTotals_, shares);
}

// Returns the totals of SharesSheet, corrected for rounding: research and other work add up to the whole, and the tax
// bases are those of TaxSheet.
TArgeGVExcelRapor::Amounts TArgeGVExcelRapor::ShareTotals() const {
    constexpr int group = 8;  // research, other work and both together have 8 columns each
    Amounts totals = shareTotals_;
    // For example, column 15 becomes column 23 less column 7. Columns 11, 19 and 27 are left out,
    // since they are set below.
    for (int col = 12; col <= 18; ++col)
        totals[AmountIndex(col)] = totals[AmountIndex(col + group)] - totals[AmountIndex(col - group)];
    // TaxSheet adds up bases rounded per employee, while the rows here add unrounded ones, so the
    // two sums could differ by some cents.
    totals[AmountIndex(11)] = taxTotals_[AmountIndex(7)];
    totals[AmountIndex(19)] = taxTotals_[AmountIndex(6)];
    totals[AmountIndex(27)] = totals[AmountIndex(11)] + totals[AmountIndex(19)];
    return totals;
}

// Needs closingRow_ and the complete tax totals, so it has to follow the last employee.
void TArgeGVExcelRapor::WriteClosingText(const TDataSet& company) {
    UseSheet(FormSheet);
    EW.WriteToCell(closingRow_, 1, FormatText(PayrollText(1959), {Text(company, u"UNVAN"), order_.zone}));
    EW.WriteToCell(closingRow_ + 1, 1, PayrollText(1960));
    // The two amounts are the total research base and the total tax that wasn't withheld.
    EW.WriteToCell(closingRow_ + 3, 1,
                   FormatText(PayrollText(1961),
                              {AmountText(taxTotals_[AmountIndex(7)]), AmountText(taxTotals_[AmountIndex(15)])}));
    for (const auto& [col, signer] : {std::pair{2, 1962}, {5, 1963}, {8, 1964}}) {
        EW.WriteToCell(closingRow_ + 6, col, PayrollText(signer));
        EW.WriteToCell(closingRow_ + 7, col, PayrollText(1965));
    }
}

void TArgeGVExcelRapor::WriteTitlesAndTotals(Sheet sheet, const QStringList& titles, const Amounts& totals) {
    UseSheet(sheet);
    int col = 0;
    for (const QString& title : Texts({Sequence, Name, InsuranceNumber}) + titles)
        WriteTextCell(TitleRow, ++col, title);
    // No employee was written, so there is no row for totals.
    if (totalsRow_ < 0) return;
    WriteTextCell(totalsRow_, 3, PayrollText(Total));
    WriteAmounts(totalsRow_, totals);
}

// --- Cells ---

void TArgeGVExcelRapor::WriteTextCell(int row, int col, const QString& text) {
    EW.WriteToCell(row, col, text);
    EW.DrawBorder(CellName(row, col));
}

void TArgeGVExcelRapor::WriteNumberCell(int row, int col, double number) {
    EW.WriteToCellAsNumber(row, col, FloatToText(number));
    EW.DrawBorder(CellName(row, col));
}

void TArgeGVExcelRapor::WriteAcross(int row, int firstCol, int lastCol, const QString& text) {
    EW.WriteToCell(row, firstCol, text);
    EW.MergeCells(CellName(row, firstCol), CellName(row, lastCol));
    EW.DrawBorder(CellName(row, firstCol), CellName(row, lastCol));
}

// An amount's place in the vector decides its column, beginning with column 4.
void TArgeGVExcelRapor::WriteAmounts(int row, const Amounts& amounts) {
    int col = FirstAmountColumn;
    for (const double amount : amounts) WriteTextCell(row, col++, AmountText(amount));
}

// The first matching branch decides the style. Branches change only the local font, which is
// applied once at the end.
void TArgeGVExcelRapor::DoWritingToCell(int row, int col, ExcelRange& cell) const {
    CellFont font{.size = 7};
    const auto align = [&](int horizontal, int vertical, bool isBold) {
        cell.SetHorizontalAlignment(horizontal);
        cell.SetVerticalAlignment(vertical);
        font.bold = isBold;
    };
    const bool isForm = fActiveSheet == FormSheet;
    if (isForm && (row == 2 || row == 3)) {
        align(xlLeft, xlCenter, true);
        font.size = 10;
    } else if (isForm ? row == 5 || row == StaffTitleRow - 1 : fActiveSheet == TaxSheet && row == TitleRow) {
        align(xlLeft, xlCenter, true);
        cell.SetInteriorColorIndex(Grey);
    } else if (isForm && row == StaffTitleRow) {
        align(xlLeft, xlBottom, true);
        cell.SetInteriorColorIndex(LightGrey);
        cell.Format([](CellStyle& style) { style.wordWrap = true; });
    } else if (isForm && closingRow_ > 0 && row >= closingRow_ + 6) {
        // The check that closingRow_ is positive matters: at -1, the row comparison would hold
        // from row 5 on and give staff rows the style of the signatures.
        align(xlCenter, xlCenter, row == closingRow_ + 6);
    } else if (isForm && row >= 6 && row <= 15 && col == 1) {
        cell.SetInteriorColorIndex(LightGrey);
    } else if (fActiveSheet == TaxSheet && row == totalsRow_) {
        font.bold = col == 3;
        cell.SetInteriorColorIndex(LightGrey);
    } else if (fActiveSheet == SharesSheet && (row == TitleRow || row == totalsRow_)) {
        // The bands are columns 1 to 3, research up to 11, other work up to 19, both together with
        // the three tax columns up to 30, and the last two columns.
        cell.SetInteriorColorIndex(col < 4 ? LightGrey : col < 12 ? Tan : col < 20 ? Yellow : col < 31 ? Gold : Orange);
    }
    // Amounts are written as text, which would be left-aligned by default.
    if (!isForm && row > TitleRow && col >= FirstAmountColumn) cell.SetHorizontalAlignment(xlRight);
    cell.SetFont(font);
}
