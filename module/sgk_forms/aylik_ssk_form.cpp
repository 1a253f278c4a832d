/*
 * Reports premium days, bases and premiums as a wide table of employee groups, followed by a
 * smaller table of premium branches. The button handler starts a report thread with the document
 * letter and the choice whether companies are added together. The thread first sums all rows into
 * one InsuranceSummary per table, and only then hands the writing of each table to RunLater. The
 * printing methods share the current sheet row, so their calls must keep the order in which the
 * lines are to appear.
 */
#include "module/sgk_forms/aylik_ssk_form.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/reports/rapor_form.h"
#include "framework/reports/rapor_thread.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/engine/incentives/k5510m80.h"
#include "module/payslips/list_reports.h"
#include "module/sgk_forms/form_texts.h"
#include "module/sgk_forms/insurance_summary.h"
#include "module/sgk_forms/selected_employees.h"
#include "platform/controls/standard.h"

#include "module/sgk_forms/aylik_ssk_form.form.inc"

namespace {

const ProgramForm<TAylikSskForm> registration;

// A text number with two uses: the upper heading of many columns, and the mark by which
// PrintGroups recognises the total lines in GroupTexts.
constexpr int Total = 528;

// Describes one column of the group table. A text number of 0 leaves that heading empty. The
// member pointer lets the same entry read its value from the record of any group, so a new column
// needs only a new entry.
struct SummaryColumn {
    int upperText, lowerText;
    double rap_rec::*value;
    // Amounts are the default; the first six columns give zdstNone instead.
    TZDSType kind = zdstTutar;
    QStringView caption;  // heading of a column without a numbered text
};
// The summary has no columns for the taxes that are written off for research: ArgeGVTerkin and ARGE_DV_TERKIN.
constexpr SummaryColumn Columns[] = {
    {683, 1359, &rap_rec::once, zdstNone},
    {684, 1359, &rap_rec::giren, zdstNone},
    {685, 1359, &rap_rec::buay, zdstNone},
    {686, 1359, &rap_rec::cikan, zdstNone},
    {Total, 536, &rap_rec::topgun, zdstNone},
    {Total, 1360, &rap_rec::izingun, zdstNone},
    {Total, 1361, &rap_rec::izinmat},
    {Total, 1362, &rap_rec::normmat},
    {1363, 1364, &rap_rec::ifark},
    {Total, 700, &rap_rec::topmat},
    {1365, 1367, &rap_rec::iscipri},
    {1366, 1367, &rap_rec::isvrpri},
    {Total, 701, &rap_rec::toppri},
    {Total, 1800, &rap_rec::GVTerkin},
    {Total, 1801, &rap_rec::IsvrTerkin},
    {Total, 771, &rap_rec::K5763M20Terkin},
    {Total, 772, &rap_rec::K5763M24Terkin},
    {Total, 774, &rap_rec::K4857M30Terkin},
    {Total, 1872, &rap_rec::K5921GM9Terkin},
    {Total, 2021, &rap_rec::K6111GM10Terkin},
    {Total, 755, &rap_rec::ArgeTerkin},
    {Total, 2030, &rap_rec::K5921EM2Terkin},
    {Total, 14324, &rap_rec::K6486_Terkin_Tutar},
    {0, 14363, &rap_rec::K6322_Terkin_Isveren_Tutar},
    {0, 14364, &rap_rec::K6322_Terkin_Isci_Tutar},
    {0, 14366, &rap_rec::K6322_GV_Terkin_Tutar},
    {0, 781, &rap_rec::K6645_Terkin_Tutar},
    {0, 787, &rap_rec::KHK687_TERKIN_TUTAR},
    {0, 788, &rap_rec::KHK687_GV_TERKIN_TUTAR},
    {0, 789, &rap_rec::KHK687_DV_TERKIN_TUTAR},
    {0, 14468, &rap_rec::K4447GM19Terkin},
    {0, 14469, &rap_rec::K4447GM19_GV_Terkin},
    {0, 14470, &rap_rec::K4447GM19_DV_Terkin},
    {0, 14476, &rap_rec::K4447GM19IssizlikTerkin},
    {0, 14485, &rap_rec::K7166M8Terkin},
    {0, 14585, &rap_rec::K4447GM26SgkTerkin},
    {0, 14586, &rap_rec::K4447GM26IszTerkin},
    {0, 0, &rap_rec::K7256M28Terkin, zdstTutar, u"Kanun 7256 Madde 28 Terkini"},
    {0, 0, &rap_rec::K4447GM30SgkTerkin, zdstTutar, u"Kanun 4447 Geçici Madde 30 SGK Terkini"},
    {0, 0, &rap_rec::K4447GM30IszTerkin, zdstTutar, u"Kanun 4447 Geçici Madde 30 İşsizlik Terkini"},
#define ONLY_NEW_LAWS
#define REMISSION(amount, carried, total, line, lessens, item, name) {0, name, &rap_rec::line},
#include "module/engine/incentives/laws.inc"
};
// Row labels, matched by position to the groups in totals.mats, whose size controls the loop in
// PrintGroups. The two must keep the same length and order. The entries at indexes 3 and 5 are
// totals.
constexpr int GroupTexts[] = {209, 212, 211, Total, 210, Total, 308, 696};

class TAylikSSKRapThread : public TRaporThread {
public:
    TAylikSSKRapThread(TRaporForm& form, char document, bool cumulates)
        : TRaporThread(form), document_(document), cumulates_(cumulates) {}

private:
    enum Part { HeaderPart, RowPart, TotalPart };
    using Cells = std::vector<std::pair<Variant, TZDSType>>;
    // The group table has its labels in column 1, so column 11 is that of topmat, the tenth entry
    // of Columns. The branch labels start there, which puts the branch premiums in column 14,
    // under toppri.
    static constexpr int BranchColumn = 11;

    void BuildReport() override {
        // Amounts of companies whose current months differ are never added up; each month gets a table of its own.
        std::map<std::pair<QString, YearMonth>, InsuranceSummary> tables;
        TXQuery rows(nullptr);
        SelectionOf(*RapFrm).Open(rows, InsuranceSummary::RowsSql());
        CompanyPayrolls payrolls(rows);
        for (const TXQuery& row : Rows(rows)) {
            // Stopping here leaves no partial report, because no table is handed to RunLater until
            // all rows are read.
            if (Terminated()) return;
            CompanyPayroll& payroll = payrolls.Of(row);
            // With cumulation the company part of the key is empty, so companies share a table if
            // their months agree. Companies 1 and 2 in March and 3 in April give two tables, and
            // three without cumulation. try_emplace makes a summary only for a new key, while Add
            // runs for each row.
            tables.try_emplace({cumulates_ ? QString() : payroll.month.company, payroll.month}, document_)
                .first->second.Add(payroll, row);
        }
        // Month and totals are copied into the lambda because `tables` ends with this method. The
        // map's order, by company and then by month, is the order of the tables. A cumulated table
        // has an empty company heading.
        for (const auto& [of, table] : tables)
            RunLater([this, month = CompanyMonth{of.second, of.first}, totals = table.Totals()] {
                PrintGroups(month, totals.mats);
                PrintBranches(month, totals);
            });
    }

    void FinishReport() override {
        RapFrm->RaporBook->SetPrintTitles({});
        FinishWideList(*RapFrm, 1, 1);
    }

    void PrintGroups(const CompanyMonth& month, const mats_rec& groups) {
        // Number 0 stands for "no text" and must not be looked up.
        const auto text = [](int number) { return number ? PayrollText(number) : QString(); };
        Cells upper = {{month.company, zdstNone}}, lower = {{month.Caption(), zdstNone}};
        for (const SummaryColumn& column : Columns) {
            upper.emplace_back(text(column.upperText), zdstNone);
            // An entry has either a numbered lower text or a caption, and the other is empty, so
            // joining them gives the one that exists.
            lower.emplace_back(text(column.lowerText) + column.caption.toString(), zdstNone);
        }
        PrintLine(1, upper, HeaderPart);
        PrintLine(1, lower, HeaderPart);
        for (size_t i = 0; i < groups.size(); ++i) {
            Cells line = {{text(GroupTexts[i]), zdstNone}};
            for (const SummaryColumn& column : Columns) line.emplace_back(groups[i].*column.value, column.kind);
            PrintLine(1, line, GroupTexts[i] == Total ? TotalPart : RowPart);
        }
    }

    void PrintBranches(YearMonth month, const PremiumDocBuffers& totals) {
        const auto label = [](int text) { return std::pair<Variant, TZDSType>(PayrollText(text), zdstNone); };
        // `base` indexes both the base and the rate, `premium` only the premium. They drift apart
        // because sskpri also holds sums: slot 5 is a sum, so base 5 goes with premium 6; slot 7
        // is another, so base 6 goes with premium 8.
        const auto branch = [&](int text, size_t base, size_t premium) {
            PrintLine(BranchColumn,
                      {label(text),
                       {totals.sskmat[base], zdstTutar},
                       {totals.sskora[base], zdstOran},
                       {totals.sskpri[premium], zdstTutar}},
                      RowPart);
        };
        // The two empty cells stand for base and rate and keep the sum in the premium column.
        const auto sum = [&](int text, size_t premium) {
            PrintLine(BranchColumn, {label(text), {}, {}, {totals.sskpri[premium], zdstTutar}}, TotalPart);
        };
        // Changes only the labels; the slots read are the same in both cases.
        const bool isReformed = TK5510M80::DoGetIsVersionOK(month.year, month.month);
        // Leaves an empty row between the two tables.
        PrintLine(1, {}, RowPart);
        PrintLine(BranchColumn, {{}, label(700), label(206), label(701)}, HeaderPart);
        branch(isReformed ? 573 : 1369, 0, 0);
        branch(213, 1, 1);
        branch(isReformed ? 569 : 1370, 2, 2);
        branch(isReformed ? 785 : 1371, 3, 3);
        branch(1372, 4, 4);
        sum(1373, 5);
        // For months before June 2000 these two lines are left out. The slots are fixed, so the
        // last line below still reads base 6 and premium 8.
        if (month >= YearMonth{2000, 6}) {
            branch(1350, 5, 6);
            sum(1351, 7);
        }
        branch(1374, 6, 8);
    }

    // Writes the cells side by side and ends the row. The column starts one before the first, so
    // four cells from column 11 move it from 10 to 14, and columns 11 to 14 are then formatted.
    void PrintLine(int firstColumn, const Cells& cells, Part part) {
        constexpr int listSection = 1;
        int column = firstColumn - 1;
        for (const auto& [value, kind] : cells) RapFrm->Write({.value = value, .col = ++column, .kind = kind}, satirno);
        // Without cells the last column would lie before the first, so there is no range to
        // format.
        if (!cells.empty())
            ApplyRaporYapisi(*RapFrm->RaporBook, satirno, satirno, firstColumn, column, listSection, part,
                             RapFrm->RaporYapisi);
        // The first cell holds the row label's column and keeps its alignment.
        if (part == HeaderPart) AlignRight(*RapFrm, satirno, firstColumn + 1, column);
        // Nothing else in this class changes satirno, so moving on to the next row depends on this
        // call, even for an empty line.
        RapFrm->NewSheetControl(satirno, true);
    }

    const char document_;
    const bool cumulates_;
    // Runs on through all tables, so each starts below the one before.
    int satirno = 1;
};

}  // namespace

void TAylikSskForm::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormCreate(Sender);
    BaslikSirket->SetText(sirket1->Text());
    LandScape->SetItemIndex(1);
    // No click has happened yet, so this brings the two company controls into line with the check
    // box.
    sirkumClick(nullptr);
}

void TAylikSskForm::sirkumClick(TObject*) {
    BaslikSirket->SetEnabled(sirkum->Checked());
    BSrkReh->SetEnabled(sirkum->Checked());
}

void TAylikSskForm::RaporBtn1Click(TObject* Sender) {
    TZuvuOnSorguFormEk::RaporBtn1Click(Sender);
    // A code that has no row in SIRKETAYOTR is replaced by the current company before the report
    // starts.
    if (!HasRow(Sql(u"SELECT ISYERI FROM SIRKETAYOTR WHERE ISYERI = %1", BaslikSirket->Text().trimmed())))
        BaslikSirket->SetText(CurrentCompany());
    RunReport<TAylikSSKRapThread>(DocumentTypeLetter(CBMaden->ItemIndex()), sirkum->Checked());
}

#include "moc_aylik_ssk_form.cpp"
