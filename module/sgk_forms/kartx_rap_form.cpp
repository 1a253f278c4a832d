/*
 * Lists monthly payroll cards from KARTXRAP, by month or added up by year, for each selected
 * employee. The button handler packs the form's choices into CardOptions and starts the report
 * thread. The thread prints the heading, then one card per employee, or one for each linked
 * employment when all companies are wanted. For each card ReadLines gathers the amounts within the
 * employment and the chosen years, and PrintLine writes them in the order of Columns.
 */
#include "module/sgk_forms/kartx_rap_form.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/reports/list_report_thread.h"
#include "framework/reports/rapor_form.h"
#include "module/common/months.h"
#include "module/common/payroll_settings.h"
#include "module/payslips/list_reports.h"
#include "module/sgk_forms/form_texts.h"
#include "module/sgk_forms/selected_employees.h"
#include "platform/controls/standard.h"

#include "module/sgk_forms/kartx_rap_form.form.inc"

namespace {

const ProgramForm<TKartxRapForm> registration;

struct CardColumn {
    QStringView column, caption;
};
// The single source for heading and amounts: the first text is the column read from KARTXRAP, the
// second its caption. The position also indexes Line::values, so a new entry here is read, summed
// and printed without other changes.
constexpr CardColumn Columns[] = {{u"TAS_MAT", u"TAS.MAT."},
                                  {u"TASISCI", u"TAS.İŞÇİ"},
                                  {u"TASISVR", u"TAS.İŞVR"},
                                  {u"NORMAL_MAT", u"SGK N.MAT."},
                                  {u"IZIN_MAT", u"SGK İ.MAT."},
                                  {u"NORMAL_GUN", u"SGK N.GÜN"},
                                  {u"IZIN_GUN", u"SGK İ.GÜN"},
                                  {u"SSKISCI", u"SGK İŞÇİ"},
                                  {u"SSKISVR", u"SGK İŞVR"},
                                  {u"GV", u"GELİR VRG."},
                                  {u"DV", u"DAMGA VRG."},
                                  {u"UCRET", u"ÜCRET"},
                                  {u"BRUT", u"BRÜT"},
                                  {u"NORMALKAZ", u"NORM.KAZ."},
                                  {u"NET", u"NET"},
                                  {u"KUMGVMAT", u"KÜM.VRG.MAT."},
                                  {u"AYGVMAT", u"VRG.MAT."}};

struct CardOptions {
    int firstYear = 0, lastYear = 0;  // 0 for no limit
    bool ofAllCompanies = false;
    bool byYears = false;
};

// Builds the list on the report thread, so messages to the user have to go through Synchronize.
class TKartxRapThread : public TListReportThread {
public:
    TKartxRapThread(TRaporForm& form, CardOptions options) : TListReportThread(form), options_(options) {}

private:
    struct Line {
        YearMonth month;  // year 0 holds what was before the first card
        std::array<double, std::size(Columns)> values{};
    };

    void FinishReport() override {
        constexpr int namingColumns = 2;
        FinishWideList(*RapFrm, 1, namingColumns);
    }

    void BuildReport() override {
        TXQuery employees(nullptr);
        // The left join keeps employees without a matching GIRCIK row. Their ILKISYERI is then
        // empty, which PrintAllEmployments checks before it searches for linked employments.
        OpenSelected(employees,
                     Sql(u"SELECT SICILAYOTR.*, G.ILKISYERI, G.ILKSICILNO FROM SICILAYOTR LEFT JOIN GIRCIK G ON "
                         "G.ISYERI = SICILAYOTR.ISYERI AND G.SICILNO = SICILAYOTR.SICILNO AND "
                         "G.GIRISTAR = SICILAYOTR.GIRISTARIHI WHERE SICILAYOTR.ISYERI = %1",
                         CurrentCompany()));
        if (!employees.Found())
            return Synchronize([] { ShowMessageBox(u"Kısıtlara Uygun Kayıt Bulunamadı !..."_s, InformationMessage); });
        // Read once for the whole run; PrintEmploymentCard checks each company against this list
        // before it reads any cards.
        for (const TXQuery& company : Rows(u"SELECT ISYERI FROM TBLSIRKET"_s)) companies_ += Text(company, u"ISYERI");
        PrintCardHeading();
        for (const TXQuery& employee : Rows(employees)) {
            // A cancelled report stops between two employees, so the current one is still
            // finished.
            if (Terminated()) return;
            if (options_.ofAllCompanies)
                PrintAllEmployments(employee);
            else
                PrintEmploymentCard(employee, employee, DateOf(employee, u"GIRISTARIHI"),
                                    DateOf(employee, u"CIKISTARIHI"));
        }
    }

    void PrintCardHeading() {
        // The columns must match the values of PrintLine in number and order: the year, the month
        // unless lines are yearly, then the amounts.
        std::vector<ReportColumn> heading = {{u"YIL"_s}};
        if (!options_.byYears) heading.push_back({u"AY"_s});
        for (const CardColumn& each : Columns) heading.push_back({each.caption.toString(), zdstTutar});
        WriteHeader(heading);
    }

    // Finds all employments that share the employee's ILKISYERI and ILKSICILNO, in any company,
    // and prints a card for each, oldest entry first.
    void PrintAllEmployments(const TDataSet& employee) {
        if (!Text(employee, u"ILKISYERI").isEmpty())
            for (const TXQuery& work :
                 Rows(Sql(u"SELECT * FROM TBLGIRCIK WHERE ILKISYERI = %1 AND ILKSICILNO = %2 ORDER BY GIRISTAR",
                          Text(employee, u"ILKISYERI"), Text(employee, u"ILKSICILNO"))))
                PrintEmploymentCard(employee, work, DateOf(work, u"GIRISTAR"), DateOf(work, u"CIKISTAR"));
        WriteTitle({});
    }

    // The name comes from the employee, but company and number come from the employment, because
    // they can differ between linked employments. For a report on the current company alone, both
    // arguments are the same row.
    void PrintEmploymentCard(const TDataSet& employee, const TDataSet& work, TDateTime entry, TDateTime exit) {
        const QString company = Text(work, u"ISYERI"), number = Text(work, u"SICILNO");
        try {
            if (!companies_.contains(company)) throw Exception(u"İşyerinin kaydı bulunamadı."_s);
            const std::vector<Line> lines = ReadLines(company, number, entry, exit);
            WriteTitle({});
            WriteTitle({u"İŞYERİ"_s, company});
            WriteTitle({u"SİCİL"_s, number, Text(employee, u"ADI"), Text(employee, u"SOYADI"), DateText(entry),
                        DateText(exit)});
            WriteTitle({});
            int lastYear = 0;
            // The exchange stores this line's year and returns the one before, so the flag is true
            // where the year changes. Lines for 11/2019, 12/2019 and 1/2020 give true, false,
            // true.
            for (const Line& line : lines) PrintLine(line, std::exchange(lastYear, line.month.year) != line.month.year);
        } catch (const Exception& error) {
            // Adds the company and number to the message and throws again, so one faulty card ends
            // the whole report and the user sees which one it was.
            throw Exception(u"RAPOR HATALI OLARAK KESİLDİ !... "_s + company + u' ' + number + u'\n' + error.Message());
        }
    }

    std::vector<Line> ReadLines(const QString& company, const QString& number, TDateTime entry, TDateTime exit) const {
        // The later of the entry month and January of the first year wins: entry in May 2010 with
        // first year 2012 starts at January 2012. With no first year, the year 0 lies before any
        // entry. Number() is compared with YIL * 12 + AY in the query, so both must count alike.
        const int first = std::max(YearMonth::Of(entry).Number(), YearMonth{options_.firstYear, 1}.Number());
        const int lastYear = options_.lastYear > 0 ? options_.lastYear : 9999;
        // An employment without an exit date has no upper month; the chosen last year still limits
        // it.
        const int lastMonth = exit > 0 ? YearMonth::Of(exit).Number() : INT_MAX;
        std::vector<Line> lines;
        // Cards of year 0 are read regardless of the limits, since they hold what came before. The
        // order by year and month is needed below, where cards are only compared with the last
        // line and the latest cumulated base has to win.
        for (const TXQuery& card :
             Rows(Sql(u"SELECT * FROM KARTXRAP WHERE ISYERI = %1 AND SICILNO = %2 AND (YIL = 0 OR "
                      "(YIL <= %3 AND YIL * 12 + AY BETWEEN %4 AND %5)) ORDER BY YIL, AY",
                      company, number, lastYear, first, lastMonth))) {
            const YearMonth month{Count(card, u"YIL"), Count(card, u"AY")};
            // By years, a card opens a new line only if its year differs from the last line's;
            // otherwise it is added to that line. By months, every card opens its own.
            if (!options_.byYears || lines.empty() || lines.back().month.year != month.year) lines.push_back({month});
            for (size_t i = 0; i < std::size(Columns); ++i) {
                double& value = lines.back().values[i];
                // The cumulated base holds the months before it already.
                value = Amount(card, Columns[i].column) + (Columns[i].column == u"KUMGVMAT" ? 0 : value);
            }
        }
        return lines;
    }

    void PrintLine(const Line& line, bool beginsYear) {
        const int year = line.month.year;
        // The year is only printed on its first line and left blank on the following ones. The
        // line for year 0 gets a word instead, and no month name.
        Values values = {year == 0 ? u"ÖNCEKİ"_s : beginsYear ? QString::number(year) : QString()};
        if (!options_.byYears) values.push_back(year == 0 ? QString() : PlainMonthName(line.month.month));
        values.insert(values.end(), line.values.begin(), line.values.end());
        WriteRow(std::move(values));
    }

    const CardOptions options_;
    QStringList companies_;
};

}  // namespace

void TKartxRapForm::RaporBtn1Click(TObject* Sender) {
    TZuvuOnSorguFormEk2::RaporBtn1Click(Sender);
    // The values are matched to the fields of CardOptions by position, so their order must follow
    // the struct. The first entry of rapsekli selects all companies.
    RunReport<TKartxRapThread>(
        CardOptions{basyil->AsInteger(), bityil->AsInteger(), rapsekli->ItemIndex() == 0, yiltop->Checked()});
}

#include "moc_kartx_rap_form.cpp"
