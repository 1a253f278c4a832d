/*
 * Finds the employees marked for the remission, calculates their amounts from the payroll results,
 * and leaves the layout of the list to a subclass. BuildReport goes through the rows company by
 * company, and calls BeginCompany, AddEmployee for each employee, and EndCompany. A company begins
 * only when its first employee with days appears, so the subclass never gets an empty one.
 */
#include "module/tax/reports/khk687_thread.h"

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/reports/rapor_form.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/common/workplace_number.h"
#include "module/payslips/list_reports.h"
#include "module/payslips/report_texts.h"
#include "platform/runtime/string_list.h"

namespace {

// The text ends inside its WHERE, so what follows must begin with AND. The list and the count of
// insured employees share it, and so apply the same conditions to an employee.
const Raw InsuredTablesAndCondition{
    u"SICILAYOTRBORDRO SICILAYOTR INNER JOIN HESAP ON HESAP.ISYERI = SICILAYOTR.ISYERI AND HESAP.HESAPKODU = "
    "SICILAYOTR.HESAPKODU AND HESAP.YIL = SICILAYOTR.YIL AND HESAP.AY = SICILAYOTR.AY WHERE HESAP.AYICI = 0 AND "
    "HESAP.SSK = 'E'"_s};

}  // namespace

TKHK687Thread::TKHK687Thread(TRaporForm& form, YearMonth period)
    : TTaxReportThread(form), period_(period), isHeadOffice_(PayrollSession().MerkezMi) {}

void TKHK687Thread::BuildReport() {
    TXQuery StQuery(nullptr);
    OpenByCompany(StQuery,
                  Sql(u"SELECT SICILAYOTR.* FROM %1 AND SICILAYOTR.KHK687_GV_TERKIN = 'E'", InsuredTablesAndCondition));
    ResultsOfCompanies payrolls(StQuery);
    QString tested, begun;
    bool isListed = false;
    ForEachRow(StQuery, [&] {
        const QString code = Text(StQuery, u"ISYERI"), number = Text(StQuery, u"SICILNO");
        const MonthResults& payroll = payrolls.Of(code);
        // The company is checked once, at its first row, and the answer holds for its other rows.
        // This relies on the rows being sorted by company.
        if (std::exchange(tested, code) != code) isListed = IsListed(payroll);
        if (!isListed) return;
        ShowStatus(WorkingOnText(number));
        const puantaj_record pj = payroll.Of(number);
        const double days = pj.ssk_norm_gun + pj.ssk_izin_gun;
        // This stands before the company's heading, so a company whose employees all have no days
        // leaves no trace in the report.
        if (days == 0) return;
        if (code != begun) {
            // The previous company can be closed only now, since it isn't known earlier whether
            // another one will be listed.
            if (!begun.isEmpty()) {
                EndCompany(begun);
                PrepareNextCompany(1);
            }
            begun = code;
            WriteCompanyHeading(payroll.Row());
            BeginCompany();
        }
        // The minimum wage is taken for the days worked, reduced by the worker's premium, and
        // taxed at the first rate. For example, 60 a day for 30 days is 1,800; a premium of 15
        // percent leaves 1,530, and a rate of 15 percent gives a tax of 229.50.
        const double wage = DailyAmount(Amount(payroll.queries.Glob(), u"ASG_UCRET")) * days;
        const double wageTax = Amount(payroll.queries.Gelir(), u"ORAN1") * (wage - wage * pj.ssk_isci_oran / 100) / 100;
        // What is remitted is the smaller of the actual tax and the tax on the minimum wage, less
        // the allowance. With 200, 229.50 and an allowance of 130 it is 70; with an allowance of
        // 210 it is 0.
        Remission remission{days,
                            {Amount(StQuery, u"UCRETI"), pj.gv_mat_hes, pj.gv_tut, wageTax, pj.vi_mat,
                             ZeroIfNegative(std::min(pj.gv_tut, wageTax) - pj.vi_mat)}};
        for (double& amount : remission.amounts) amount = RoundAmount(amount);
        AddEmployee(StQuery, remission);
    });
    // No further row closes the last company. If nobody was listed, there is nothing to close.
    if (!begun.isEmpty()) EndCompany(begun);
}

bool TKHK687Thread::IsListed(const MonthResults& payroll) const {
    const QString& code = payroll.month.company;
    // In the head office, a company is left out if its results are for another month than the
    // report's, or if it is marked as hidden.
    if (isHeadOffice_ && (YearMonth(payroll.month) != period_ || IsYes(payroll.Row(), u"GIZLI"))) return false;
    if (!HasRow(Sql(u"SELECT ISYERI FROM AYORTASI WHERE ISYERI = %1", code)))
        RaiseWarning(code + u" iş yerine ait AyOrtasi parametre kaydı bulunamadı"_s);
    const TBordroGlobalQueries& queries = payroll.queries;
    for (const TXQuery* row : {&queries.Glob(), &queries.Gelir(), &queries.OzGelir(), &queries.VergiIade()})
        if (row->IsEmpty()) return false;
    return HasRow(Sql(u"SELECT ISYERI FROM KODPRM WHERE ISYERI = %1", code));
}

void TKHK687Thread::WriteCompanyHeading(const TDataSet& company) {
    // Only a code of four characters is split: 0612 gives 06 and 12. With another length both
    // lines stay empty.
    const QString unit = Text(company, u"SSK_SUBE").size() == 4 ? Text(company, u"SSK_SUBE") : QString();
    WriteCaption({PayrollText(14430) + u':', WorkplaceNumber(company).RegistryWithCheckDigits()}, 1);
    WriteCaption({PayrollText(14431), Text(company, u"SSK_IL")}, 1);
    WriteCaption({PayrollText(14432), unit.left(2)}, 1);
    WriteCaption({PayrollText(14433), unit.right(2)}, 1);
    WriteCaption({PayrollText(14434), Text(company, u"SSK_DOSYANO")}, 1);
    WriteCaption({PayrollText(14435), Text(company, u"TASERON")}, 1);
}

QString TKHK687Thread::MonthText() const { return QString::number(period_.month).rightJustified(2, u'0'); }

int TKHK687Thread::CountInsuredEmployees(const QString& company) const {
    TXQuery count(nullptr);
    count.SQL()->SetText(
        Sql(u"SELECT COUNT(*) FROM %1 AND SICILAYOTR.ISYERI = %2", InsuredTablesAndCondition, company));
    RapFrm->SetWhereClause(count);
    count.Open();
    return int(count.Field(0)->AsInteger());
}
