/*
 * Lists one chosen figure for each selected employee, with a row for each year and a column for
 * each month, and adds totals by employee, company and whole report. The form reads the figure and
 * the range of years and starts the thread, which walks through the selection and sums in its own
 * variables. Output is queued with RunLater and runs in the window thread, so the row number is
 * read and advanced only there. A range of a single year uses a narrower layout, in which name and
 * figures share one row.
 */
#include "module/payslips/yatay_kart.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/reports/rapor_form.h"
#include "framework/reports/rapor_thread.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/payslips/list_reports.h"
#include "module/payslips/report_texts.h"
#include "module/shell/mir_main_form.h"
#include "module/shell/refusal.h"
#include "platform/controls/combo_box.h"
#include "platform/controls/standard.h"

#include "module/payslips/yatay_kart.form.inc"

namespace {

const ProgramForm<TF_YatKart> registration;

enum Caption {
    Year = 204,
    Done = 488,
    Total = 528,
    Name = 577,
    CompanyText = 579,
    EmployeeNumber = 580,
    GrandTotal = 1351,
    ChooseInformation = 1358
};

using Months = std::array<double, 12>;

// The pair of numbers by which ApplyRaporYapisi finds the formatting of a row.
struct Look {
    int section, part;
};
constexpr Look HeaderLook{0, 1}, CompanyLook{2, 0};

// The report writes its own totals, so the user's sorting creates no groups with subtotals.
class TKarsRapT : public TRaporThread {
public:
    TKarsRapT(TRaporForm& form, CardInformation information, int firstYear, int lastYear)
        : TRaporThread(form), information_(std::move(information)), x_fyil(firstYear), x_lyil(lastYear) {}

private:
    using Cells = std::vector<Variant>;

    void ModifyColumns() override {
        for (int col = firstMonth_; col < firstMonth_ + 12; ++col)
            RapFrm->ColZDS(col, information_.ZDS, TRaporForm::WholeColumn);
    }

    void BuildReport() override {
        // Otherwise the code of the first company would be printed at the top of the others' pages.
        RunLater([this] { RapFrm->RaporBook->SetPrintTitles(TekYil ? u"A2:IV2"_s : u"A2:IV3"_s); });
        TXQuery SicilAyOtr(nullptr);
        OpenSelection(SicilAyOtr, u"select sicilno,isyeri,yil,adi,soyadi from sicilayotr "_s, *RapFrm, true);
        // An empty selection ends the report here, without headers or total rows.
        if (SicilAyOtr.Eof()) return;
        QString company = Text(SicilAyOtr, u"ISYERI");
        WriteCompanyHeader(company);
        for (; !SicilAyOtr.Eof() && !Terminated(); SicilAyOtr.Next()) {
            // A company is recognised only by a change from the row before, so its rows must
            // follow one another to form a single block.
            if (Text(SicilAyOtr, u"ISYERI") != company) {
                // The exchange passes on the finished totals and sets them to zero for the next
                // company in one step. GenTop isn't reset and runs on to the end.
                WriteTotalRow(Total, std::exchange(IsyeriGenTop, {}), CompanyLook);
                Put({});
                Put({});
                company = Text(SicilAyOtr, u"ISYERI");
                WriteCompanyHeader(company);
            }
            WriteEmployee(SicilAyOtr);
        }
        // The loop writes totals only when a company changes, so the last company gets its row
        // here.
        WriteTotalRow(Total, IsyeriGenTop, CompanyLook);
        Put({});
        WriteTotalRow(GrandTotal, GenTop, HeaderLook);
    }

    void FinishReport() override {
        RapFrm->ShowStatus(PayrollText(Done));
        RapFrm->RapFormat_Duzenlemesiz();
    }

    void WriteCompanyHeader(const QString& company) {
        Put({QString(PayrollText(CompanyText) + u"  :  "_s + company)}, CompanyLook);
        const Cells names{PayrollText(EmployeeNumber), PayrollText(Name)};
        // With one year, the titles are number, name and year, and January stands in column 4.
        // With several, they are the year and an empty cell, January stands in column 3, and
        // number and name get a second title row.
        Cells titles = TekYil ? Cells{names[0], names[1], PayrollText(Year)} : Cells{PayrollText(Year), Variant()};
        for (int month = 1; month <= 12; ++month) titles.push_back(GetRaporText(month));
        // This is queued before the titles are written, because SatirNo must still point to their
        // row when it runs.
        RunLater([this] { AlignRight(*RapFrm, SatirNo, firstMonth_, firstMonth_ + 11); });
        Put(std::move(titles), HeaderLook);
        if (TekYil) return;
        Put(names, HeaderLook);
        Put({});
    }

    void WriteEmployee(const TDataSet& employee) {
        const EmployeeYears years{Text(employee, u"ISYERI"), Text(employee, u"SICILNO"), x_fyil, x_lyil};
        const QString name = NameOf(employee);
        // Months without a figure are missing from the map. The remission is therefore subtracted
        // only where a figure exists, so that it can't create a negative month; the loop below
        // reads missing months as 0.
        MonthFigures figures = ReadFigures(information_, years);
        if (information_.kind == CardInformation::EmployerCost)
            for (const auto& [month, remission] : ReadRemissions(years))
                if (figures.contains(month)) figures[month] -= remission;

        if (x_fyil < x_lyil) Put({years.employee, name});
        Months SicTop{};
        for (int year = x_fyil; year <= x_lyil; ++year) {
            Months Aylar{};
            for (size_t k = 0; k < Aylar.size(); ++k) {
                const double figure = figures[{year, int(k) + 1}];
                // Amounts are rounded before they are added, so the totals agree with the printed
                // cells: with two decimals, 10.004 printed twice gives 20.00, not 20.01.
                Aylar[k] = information_.ZDS == zdstTutar ? RoundAmount(figure) : figure;
                // Totals are kept by month and not by year: with 2020 to 2022, the January total
                // of a company contains three Januaries of each employee.
                for (Months* total : {&SicTop, &IsyeriGenTop, &GenTop}) (*total)[k] += Aylar[k];
            }
            const QString jyil = QString::number(year);
            Put(AddMonthCells(TekYil ? Cells{years.employee, name, jyil} : Cells{jyil}, Aylar));
        }
        // With a single year this row would only repeat the one above it.
        if (!TekYil) Put(AddMonthCells({}, SicTop));
    }

    void WriteTotalRow(int caption, const Months& totals, Look look) {
        Put(AddMonthCells({PayrollText(caption)}, totals), look);
        // Put was queued first and has moved SatirNo on by the time this runs, so the row of the
        // totals is SatirNo - 1.
        RunLater([this] { RapFrm->RapFormat_Kisitli(1, 2, firstMonth_ + 11, SatirNo - 1); });
    }

    Cells AddMonthCells(Cells cells, const Months& months) const {
        // Fills up with empty cells to the column before January. A lone caption becomes three
        // cells in the layout for one year, so the first amount lands in column 4.
        cells.resize(size_t(firstMonth_ - 1));
        cells.insert(cells.end(), months.begin(), months.end());
        return cells;
    }

    void Put(Cells cells, std::optional<Look> look = {}) {
        // The cells are moved into the closure, since the caller's values are gone when it runs.
        // An empty list writes no cell but still goes on to the next row, which makes a blank
        // line.
        RunLater([this, cells = std::move(cells), look] {
            for (int col = 0; const Variant& value : cells) RapFrm->Write({.value = value, .col = ++col}, SatirNo);
            if (look)
                ApplyRaporYapisi(*RapFrm->RaporBook, SatirNo, SatirNo, 1, firstMonth_ + 11, look->section, look->part,
                                 RapFrm->RaporYapisi);
            RapFrm->NewSheetControl(SatirNo, true);
        });
    }

    const CardInformation information_;
    const int x_fyil, x_lyil;
    // Members are initialised in the order of their declaration, so this must stay below the years
    // and above firstMonth_, which depends on it.
    const bool TekYil = x_fyil == x_lyil;
    const int firstMonth_ = TekYil ? 4 : 3;  // the column of January
    Months IsyeriGenTop{}, GenTop{};
    int SatirNo = 1;  // the next row, for code that runs in the window thread
};

int CurrentYear() { return Count(*MirMainForm->xqPerGenel, u"SIMDIKIYIL"); }

// An empty field means the current year. Other inputs are checked, since each year in the range adds a row for each
// employee.
int YearIn(TZelEdit& edit) { return edit.Text().trimmed().isEmpty() ? CurrentYear() : EnteredYear(edit); }

}  // namespace

void TF_YatKart::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormCreate(Sender);
    for (TZelEdit* year : {f_yil1, f_Yil2}) year->SetText(QString::number(CurrentYear()));
    information_ = ListCardInformation({{u"19-SGK Günleri"_s, CardInformation::PremiumDays, zdstNone},
                                        {u"20-Net Ücret+AGI"_s, CardInformation::NetWithAllowance}});
    // The items keep the order of information_, because the selected index is later used to look
    // up the entry.
    for (const CardInformation& information : information_) F_alan->Items()->Add(information.text);
    F_alan->SetItemIndex(0);
}

void TF_YatKart::RaporBtn1Click(TObject* Sender) {
    if (F_alan->ItemIndex() < 0) Refuse(*F_alan, ChooseInformation);
    // Both years are read before the inherited handler and the report window, so a refused year
    // opens no window.
    const int first = YearIn(*f_yil1), last = YearIn(*f_Yil2);
    TZuvuOnSorguFormEk::RaporBtn1Click(Sender);
    TRaporThread::Run<TKarsRapT>(CreateReportWindow(*this), information_.at(size_t(F_alan->ItemIndex())), first, last);
}

#include "moc_yatay_kart.cpp"
