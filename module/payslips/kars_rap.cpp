/*
 * Compares one payroll figure of the selected employees between two periods of equal length, month
 * by month, where the second period may belong to another company. The click handler checks the
 * input and the user's rights, gathers all choices in a Comparison and runs the analyses if
 * wanted. Then it starts the thread, which works on its own copy of the Comparison. The analyses
 * must come before the thread, because the open month's card figures are calculated from their
 * totals.
 */
#include "module/payslips/kars_rap.h"

#include <QScopeGuard>

#include "framework/controls/code_name.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/versions.h"
#include "framework/reports/list_report_thread.h"
#include "framework/reports/rapor_form.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/common/questions.h"
#include "module/common/running_rights.h"
#include "module/engine/results/puan_analizi.h"
#include "module/payslips/list_reports.h"
#include "module/payslips/report_texts.h"
#include "module/shell/mir_main_form.h"
#include "module/shell/refusal.h"
#include "platform/controls/combo_box.h"
#include "platform/controls/standard.h"
#include "platform/workbook/header_sections.h"

#include "module/payslips/kars_rap.form.inc"

namespace {

const ProgramForm<TF_KarsRap> registration;

enum Caption { Done = 488, Total = 528, EmployeeNumber = 1125, Name = 1148, Difference = 1276 };

struct Period {
    YearMonth first;
    CompanyMonth open;  // the company, with the month that is open there
    QString cardTable;

    // Tells whether the open month is among the `months` months from `first`. With a start in
    // April and 3 months, June is inside and July is not. Comparing the year once is enough, since
    // a period stays within its year.
    bool HasOpenMonth(int months) const {
        return open.year == first.year && open.month >= first.month && open.month < first.month + months;
    }
};

// `x_ays` is the number of months that was entered, and MonthCount() is what fits into the year.
// With 6 months and starts in March and October, it gives min(6, 13 - 10) = 3 for both periods.
struct Comparison {
    CardInformation information;
    Period firstPeriod, secondPeriod;
    int x_ays = 0;
    bool x_fark = false;

    // The number of months to compare. Neither period continues into the next year.
    int MonthCount() const { return std::min(x_ays, 13 - std::max(firstPeriod.first.month, secondPeriod.first.month)); }
};

class TKarsRapT : public TListReportThread {
public:
    TKarsRapT(TRaporForm& form, Comparison comparison) : TListReportThread(form), c_(std::move(comparison)) {}

private:
    void BuildReport() override {
        WriteHeader(Columns());
        TXQuery SicilAyOtr(nullptr);
        // The employees come from the first period's company. In the second one, figures are
        // looked up by the same employee number, so somebody who is found only there isn't listed.
        OpenSelected(SicilAyOtr, Sql(u"select * from sicilayotr where isyeri = %1", c_.firstPeriod.open.company));
        ForEachRow(SicilAyOtr, [&] { WriteComparisonRow(SicilAyOtr); });
        WriteTotals(PayrollText(Total));
    }

    void FinishReport() override {
        constexpr int namingColumns = 2;
        RapFrm->ShowStatus(PayrollText(Done));
        FinishWideList(*RapFrm, 1, namingColumns);
    }

    // The order must match the cells of WriteComparisonRow: first period, second period and
    // difference for each month, then the same three for the sums. Two months from January 2023
    // and January 2024 give 1/2023, 1/2024, difference, 2/2023, 2/2024, difference and the three
    // totals.
    std::vector<ReportColumn> Columns() const {
        std::vector<ReportColumn> columns{{PayrollText(EmployeeNumber)}, {PayrollText(Name)}};
        const auto add = [&](const QString& caption) { columns.push_back({caption, c_.information.ZDS, true}); };
        for (int i = 0; i < c_.MonthCount(); ++i) {
            for (const YearMonth first : {c_.firstPeriod.first, c_.secondPeriod.first})
                add(QString::number(first.month + i) + u'/' + QString::number(first.year));
            add(PayrollText(Difference));
        }
        // WriteComparisonRow drops the sums by the same test on `x_ays`. If only one of the two
        // changed, the cells would no longer stand under their captions.
        if (c_.x_ays < 2) return columns;
        for (const int month : {c_.firstPeriod.first.month, c_.secondPeriod.first.month})
            add(QString::number(month) + u'-' + QString::number(month + c_.MonthCount() - 1) + u".Ay Toplam"_s);
        add(PayrollText(Difference) + u" Toplam"_s);
        return columns;
    }

    // Returns the figure of each month in the period, followed by their sum.
    std::vector<double> FiguresOf(const Period& period, const QString& employee) const {
        const int year = period.first.year;
        // Reads the whole year, from which the loop below picks the months of the period.
        MonthFigures stored =
            ReadFigures(c_.information, {period.open.company, employee, year, year, period.cardTable});
        // Fills in the open month, which has no card yet. Kinds above LastCardFigure are left as
        // read, since ReadOpenMonthFigure knows only the figures of the card.
        if (c_.information.kind <= CardInformation::LastCardFigure && period.HasOpenMonth(c_.MonthCount()))
            stored[period.open] = ReadOpenMonthFigure(c_.information.kind, period.open.Employee(employee));
        std::vector<double> figures;
        double sum = 0;
        for (int i = 0; i < c_.MonthCount(); ++i) {
            // A month without rows gets 0 here, so every month of the period has its place in the
            // result.
            const double figure = stored[period.first.Shifted(i)];
            // Amounts are rounded before they are added, so that the total agrees with the months
            // shown. If two decimals are kept, 10.004 in two months gives 20.00 and not 20.01.
            figures.push_back(c_.information.ZDS == zdstTutar ? RoundAmount(figure) : figure);
            sum += figures.back();
        }
        figures.push_back(sum);
        return figures;
    }

    void WriteComparisonRow(const TDataSet& employee) {
        constexpr double noDifference = 1e-5;  // sums of fractions differ in their last bits
        const QString number = Text(employee, u"SICILNO");
        const std::vector<double> Aylar1 = FiguresOf(c_.firstPeriod, number),
                                  Aylar2 = FiguresOf(c_.secondPeriod, number);
        // The last element is the sum over the period, so this filter compares the periods as a
        // whole.
        if (c_.x_fark && std::abs(Aylar1.back() - Aylar2.back()) < noDifference) return;
        Values row{number, NameOf(employee)};
        // The comparison counts as 1 when it is true and so leaves out the sum at the end. For one
        // month, the vectors hold the month and its sum, and only the month is written. A change
        // from 1000 to 1200 is shown as 200.
        for (size_t i = 0; i < Aylar1.size() - (c_.x_ays < 2); ++i)
            row.insert(row.end(), {Aylar1[i], Aylar2[i], Aylar2[i] - Aylar1[i]});
        WriteRow(std::move(row));
    }

    const Comparison c_;
};

// Runs the analyses whose totals the report reads. After an error, the clerk gets a message, and the report uses the
// totals that exist. A clerk without the right to run them gets no report.
void RunAnalyses(const QString& target) {
    const CompanyMonth month = MirMainForm->Month();
    const BatchRun::Progress status = [](const QString& text) { MirMainForm->YazStatusBar(text); };
    // Clears the status bar however the function ends, also when EAbort passes through.
    const auto end = qScopeGuard([&] { status({}); });
    try {
        TXQuery kykm_tmp(nullptr);
        kykm_tmp.RecSQL(u"select * from TKYKM_TMP"_s);
        const auto run = [&](const QString& company, const QString& failure) {
            KykmAnaliziOlustur(kykm_tmp, {.TumAyIci = true}, month, company, status);
            if (!PuanAnaliziOlustur(company, false, month, status, false)) ShowMessageBox(failure, InformationMessage);
        };
        run(month.company, u"Ek analiz çalıştırılamadı."_s);
        // When both periods belong to the same company, the first run is enough.
        if (target != month.company) run(target, u"Karşılaştırılacak şirkette ek analiz çalıştırılamadı."_s);
    } catch (const EAbort&) {
        // This handler must stand before the one for Exception. EAbort leaves RaporBtn1Click
        // before a report window is created, while other errors are shown and the report goes on.
        throw;
    } catch (const Exception& error) {
        ShowMessageBox(u"İşlem Tamamlanamadı!\n\r"_s + error.Message(), InformationMessage);
    }
}

}  // namespace

void TF_KarsRap::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk2::FormCreate(Sender);
    for (TControl* control :
         std::initializer_list<TControl*>{AySay, AySay_L, hedefsirket, hedefsirket_L, NRHedefsirket, hedefsirket_isim})
        control->SetVisible(IsApprovedVersionAtLeast(3, 0, 12));
    information_ = ListCardInformation({{u"19-Asgari Geçim İndirimi"_s, CardInformation::LivingAllowance}});
    // The list box must keep the order of `information_`, because RaporBtn1Click uses the selected
    // index to look up the figure there.
    for (const CardInformation& information : information_) F_alan->Items()->Add(information.text);
    F_alan->SetItemIndex(0);
    const YearMonth last = CompanyMonth::Current(*sirket).Shifted(-1);
    for (TComboBox* month : {F_Ay1, F_Ay2}) month->SetItemIndex(last.month - 1);
    for (TZelEdit* year : {F_Yil1, F_Yil2}) year->SetText(QString::number(last.year));
    // Brings the analysis check box into line with the dates that were just set.
    F_Yil2Change(Sender);
}

// Offers the analysis only if one of the periods starts with the current month. The check mark is
// removed as well, because RaporBtn1Click runs the analyses by the mark alone.
void TF_KarsRap::F_Yil2Change(TObject*) {
    const YearMonth current = MirMainForm->Month();
    Analiz->SetEnabled(current == YearMonth{F_Yil1->Text().toInt(), F_Ay1->ItemIndex() + 1} ||
                       current == YearMonth{F_Yil2->Text().toInt(), F_Ay2->ItemIndex() + 1});
    if (!Analiz->Enabled()) Analiz->SetChecked(false);
}

// An empty field stands for the clerk's own company, so RaporBtn1Click then finds equal companies
// and skips the checks for another one.
CompanyMonth TF_KarsRap::CurrentMonthOfTarget() {
    if (hedefsirket->Text().trimmed().isEmpty()) return MirMainForm->Month();
    TXQuery target(nullptr);
    if (!target.RecSQL(Sql(u"Select ISYERI, SIMDIKIYIL, SIMDIKIAY from TBLSIRKET WHERE ISYERI = %1",
                           hedefsirket->Text().trimmed())))
        RefuseQuietly(*hedefsirket, u"Bu kodda bir işyeri yok."_s);
    return CompanyMonth::Current(target);
}

void TF_KarsRap::RaporBtn1Click(TObject* Sender) {
    const int months = AySay->Text().toInt();
    if (months < 0 || months > 12) RefuseQuietly(*AySay, u"Ay sayısı 0 ile 12 arasında olmalı."_s);
    const CompanyMonth own = MirMainForm->Month(), target = CurrentMonthOfTarget();
    const bool isOther = target.company != own.company;
    if (const QString why = isOther ? WhyUserMayNotWorkIn(target.company, ViewOperation) : QString(); !why.isEmpty())
        Refuse(*hedefsirket, why);
    // With nothing selected, ItemIndex is negative, and the first figure is taken. Cards of
    // another company are read from KARTXRAP instead of KARTX.
    const Comparison comparison{
        .information = information_.at(size_t(std::max(F_alan->ItemIndex(), 0))),
        .firstPeriod = {{EnteredYear(*F_Yil1), F_Ay1->ItemIndex() + 1}, own, u"KARTX"_s},
        .secondPeriod = {{EnteredYear(*F_Yil2), F_Ay2->ItemIndex() + 1}, target, isOther ? u"KARTXRAP"_s : u"KARTX"_s},
        .x_ays = months,
        .x_fark = F_fark->Checked()};
    // Only the head office can read the payroll lines and totals of another company. For anybody else, they would all
    // be 0.
    if (isOther && !PayrollSession().MerkezMi &&
        (comparison.information.kind > CardInformation::LastCardFigure ||
         comparison.secondPeriod.HasOpenMonth(comparison.MonthCount())))
        Refuse(*hedefsirket,
               u"Başka bir işyerinin puantajını ya da açık ayını buradan karşılaştıramazsınız. Bu raporu merkez "
               "işyerinde alınız."_s);

    // The open month may also come later in a period. The window doesn't offer the analysis then, but the clerk must
    // still confirm.
    const bool readsOpenMonth = comparison.firstPeriod.HasOpenMonth(comparison.MonthCount()) ||
                                comparison.secondPeriod.HasOpenMonth(comparison.MonthCount());
    if ((Analiz->Enabled() || readsOpenMonth) && !Analiz->Checked() &&
        !Agrees(
            u"İçinde bulunulan ay için karşılaştırmalı rapor alacaksınız.\r\nEğer analiz çalıştırmadıysanız veya "
            "daha önce çalıştırılan analizden sonra işlemler yaptıysanız rapor hatalı olacaktır.\r\nDevam etmek istiyormusunuz?"_s))
        return;
    TZuvuOnSorguFormEk2::RaporBtn1Click(Sender);
    // Comes after the last question, so that a clerk who declines has started nothing.
    if (Analiz->Checked()) RunAnalyses(target.company);

    TRaporForm& report = CreateReportWindow(*this);
    // The print settings are made before the thread starts to work with the report window.
    SetUpPrinting(report);
    TRaporThread::Run<TKarsRapT>(report, comparison);
}

void TF_KarsRap::SetUpPrinting(TRaporForm& report) {
    // In a print header, an ampersand starts a code, such as &C for the centre section. The title
    // is typed by the clerk, so its own ampersands must be escaped.
    if (BaslikYaz->Checked()) HeaderStr = CompanyHeaderText + u"&C"_s + HeaderSections::EscapeCodes(Baslik->Text());
    if (SirketAdi->ItemIndex() == 1) {
        report.RaporBook->SetPrintHeader(HeaderStr);
        report.PrintHeaderNS = report.RaporBook->PrintHeader();
    }
    report.RaporBook->SetPrintTopMargin(1.37);
}

#include "moc_kars_rap.cpp"
