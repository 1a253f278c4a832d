/*
 * Writes the selected insured employees to one schedule file for each company. The report button
 * checks the file name, runs the base handler and opens the selection; AddPersons then sorts the
 * rows into schedules by company and turns employments into entry and exit records. Each schedule
 * is saved, and a closing message names the files and the employees who were left out. The combo
 * filled at creation decides which column supplies the reason of hire.
 */
#include "module/sgk_forms/isgucu_ciz_top_mir_bil_form.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_combo_box.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/payslips/list_reports.h"
#include "module/selection/graphic_form.h"
#include "module/sgk_forms/company_payroll.h"
#include "module/sgk_forms/form_texts.h"
#include "module/sgk_forms/selected_employees.h"
#include "module/sgk_forms/xml_isgucu_cizelge.h"
#include "module/sgk_online/declarations.h"
#include "module/shell/refusal.h"
#include "platform/controls/dialogs.h"
#include "platform/controls/speed_button.h"
#include "platform/controls/standard.h"

#include "module/sgk_forms/isgucu_ciz_top_mir_bil_form.form.inc"

namespace {

const ProgramForm<TIsgucuCizTopMirBilForm> registration;

// Only one status can be reported, so the order decides: an employee with a disability degree who
// is also an ex-convict is reported as Disabled.
int SocialStatusCode(const TDataSet& row) {
    if (Count(row, u"SAKATLIKDERECE") > 0) return TXMLKisiType::Disabled;
    if (Count(row, u"ESKIHUKUMLU") == 1) return TXMLKisiType::ExConvict;
    return Count(row, u"TERORLEMUCADELE") == 1 ? TXMLKisiType::TerrorVictim : TXMLKisiType::Ordinary;
}

using ScheduleOfCompanies = std::map<QString, TXMLIsgucuCizelgeType>;

// Returns the employees who were left out because the date of their hire isn't recorded.
QStringList AddPersons(ScheduleOfCompanies& schedules, TXQuery& rows, const QString& hireReason, bool onlyMovements) {
    const QHash<QString, QString> reasons = ReadCodeNames(u"CIKNEDEN"_s);
    CompanyPayrolls payrolls;
    QStringList leftOut;
    for (const TXQuery& row : Rows(rows)) {
        CompanyPayroll& payroll = payrolls.Of(row);
        const CompanyMonth& month = payroll.month;
        // Indexing creates the schedule before the row is filtered, so a company whose employees
        // are all skipped below still gets a file.
        TXMLIsgucuCizelgeType& schedule = schedules[month.company];
        const Employments& works = payroll.EmploymentsOf(Text(row, u"SICILNO"));
        // With onlyMovements, a row is kept if its hire or exit date lies in the month, or if an
        // employment ended in it. Rows dropped here don't appear among the left-out employees
        // either.
        if (onlyMovements && !month.Contains(DateOf(row, u"GIRISTARIHI")) &&
            !month.Contains(DateOf(row, u"CIKISTARIHI")) && !works.LastExitIn(month))
            continue;
        const auto latest = works.LatestBegunBy(month.LastDay());
        if (!latest || latest->entry == 0) {
            leftOut += Text(row, u"SICILNO") + u' ' + NameOf(row);
            continue;
        }
        // Each call adds one record with the next number in the schedule, so an employee with an
        // entry and an exit takes two numbers.
        const auto add = [&](int status, TDateTime day, const QString& reason, int dismissal) {
            schedule.Add({schedule.Count() + 1, Text(row, u"TCKIMLIK"), Text(row, u"ADI"), Text(row, u"SOYADI"),
                          SocialStatusCode(row), status, Text(row, u"MESLEGI"), day, reason, dismissal});
        };
        for (const Employment& work : works) {
            // Earlier employments are only reported if they ended in this month.
            if (work.entry != latest->entry && !month.Contains(work.exit)) continue;
            // An employment still running on the last day gives an entry record, and one that has
            // ended gives an exit record. If it began and ended in the same month it gives both:
            // entry on 3 May and exit on 20 May are two records, while entry in January and exit
            // on 20 May is only the exit.
            const bool hasLeft = work.HasEndedBy(month.LastDay());
            if (!hasLeft || YearMonth::Of(work.entry).Contains(work.exit))
                add(0, work.entry, Text(row, hireReason), -1);
            // The reason is the text listed for the code; a code that isn't in the list falls back
            // to the reason stored with the employment.
            if (hasLeft)
                add(1, work.exit, reasons.value(work.reasonCode.trimmed(), work.reason),
                    work.reasonCode == u"15" ? 0 : 1);
        }
    }
    return leftOut;
}

}  // namespace

void TIsgucuCizTopMirBilForm::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormCreate(Sender);
    sirkum->Hide();
    FillHireReasonCombo();
}

// Fills captions and column names in parallel. RaporBtn1Click uses the chosen index to look up the
// column, so both lists must grow together.
void TIsgucuCizTopMirBilForm::FillHireReasonCombo() {
    constexpr int firstOwnFieldText = 1972, firstOwnCaption = 5;
    const auto offer = [this](const QString& caption, const QString& column) {
        cbPersonelIseAlinmaNedeni->Items()->Add(caption);
        cbPersonelIseAlinmaNedeni->Values()->Add(column);
    };
    int code = 0;
    // The order of the text numbers matters, because the column number is counted along: 275
    // belongs to KOD_1, 269 to KOD_3 and 278 to KOD_5.
    for (const int text : {275, 276, 269, 277, 278}) offer(PayrollText(text), u"KOD_"_s + QString::number(++code));
    const CompanyPayroll payroll(CurrentCompany());
    for (int i = 0; i < 4; ++i) {
        // The captions BASLIK5 to BASLIK8 belong to KUL_STRING_1 to KUL_STRING_4. A company
        // without its own caption gets the standard texts 1972 to 1975.
        const QString own = Text(payroll.Row(), QString(u"BASLIK"_s + QString::number(firstOwnCaption + i)));
        offer(own.isEmpty() ? PayrollText(firstOwnFieldText + i) : own, u"KUL_STRING_"_s + QString::number(i + 1));
    }
    // Preselects an entry, so that the index used for the report is valid even if the user never
    // opens the combo.
    cbPersonelIseAlinmaNedeni->SetItemIndex(0);
}

void TIsgucuCizTopMirBilForm::btnBrowseClick(TObject*) {
    // Cancelling the dialog keeps the name that was typed before.
    if (sdFileName->Execute()) txtFileName->SetText(sdFileName->FileName);
}

void TIsgucuCizTopMirBilForm::RaporBtn1Click(TObject* Sender) {
    constexpr int mostNamed = 20;
    if (txtFileName->Text().trimmed().isEmpty()) RefuseQuietly(*txtFileName, u"Dosya adını giriniz."_s);
    TZuvuOnSorguFormEk::RaporBtn1Click(Sender);
    SelectionOf(*this).Open(*stquery, Sql(u"SELECT SICILAYOTR.* FROM SICILAYOTR JOIN HESAP H ON %1 WHERE H.SSK = 'E'",
                                          WageCodeOfMonthCondition()));
    ScheduleOfCompanies schedules;
    const QString hireReason = (*cbPersonelIseAlinmaNedeni->Values())[cbPersonelIseAlinmaNedeni->ItemIndex()];
    const QStringList leftOut = AddPersons(schedules, *stquery, hireReason, cbSadeceGirenCikanEklensin->Checked());
    // Indexing alone adds an empty schedule, so a file is written for the current company even
    // when the selection finds nobody.
    if (schedules.empty()) schedules[CurrentCompany()];
    QStringList files;
    for (const auto& [company, schedule] : schedules) {
        const QString path = ChosenFile(*txtFileName);
        // The company is only worked into the file name when there are several files, which would
        // otherwise overwrite each other. A single file keeps the chosen name.
        files.append(schedules.size() > 1 ? FileOfCompany(path, company) : path);
        schedule.OwnerDocument.Save(files.last());
    }
    QString message = DeclarationDoneText(files);
    // The count covers everyone left out, but the list stops at mostNamed: with 25 employees the
    // message says 25 and names the first 20.
    if (!leftOut.isEmpty())
        message +=
            u"\nİşe giriş tarihi bulunamayan %1 personel dosyaya yazılmadı. Girişlerini 192 numaralı "
            "programda denetleyiniz:\n"_s.arg(leftOut.size()) +
            leftOut.mid(0, mostNamed).join(u'\n');
    ShowMessageBox(message, InformationMessage);
}

#include "moc_isgucu_ciz_top_mir_bil_form.cpp"
