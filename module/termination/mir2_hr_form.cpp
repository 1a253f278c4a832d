/*
 * Runs the transfer of the selected employees to human resources as a batch and reports the
 * outcome. RaporBtn1Click lets the base class act first, takes the employees in the order set by
 * SelectEmployees and gives each one a transaction of his own, so that one failure does not undo
 * the others. Failures are gathered during the batch and shown after it.
 */
#include "module/termination/mir2_hr_form.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/data/conn_transactions.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_session.h"
#include "module/shell/batch_window.h"
#include "module/termination/hr_transfer.h"
#include "platform/controls/standard.h"

#include "module/termination/mir2_hr_form.form.inc"

namespace {

const ProgramForm<TMir2HrForm> registration;

constexpr int DoneText = 713;
constexpr qsizetype MostFailuresShown = 10;

}  // namespace

void TMir2HrForm::FormActivate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormActivate(Sender);
    PayrollSession().SetZelvar_Program(209);
}

// An employee who changed the company has two cards. The one on which he worked last is transferred last, so that its
// values stay.
QString TMir2HrForm::SelectEmployees() const {
    // This query is never opened. It only carries the text through SetWhereClause_NoSheet into the
    // EXISTS subquery, which is tied to J by company and number.
    TXQuery chosen(nullptr);
    chosen.SQL()->SetText(u"Select sicilno from sicilayotr where isyeri=J.ISYERI and sicilno=J.SICILNO"_s);
    SetWhereClause_NoSheet(chosen);
    // A card without an exit date counts as ending on 31 December 2078. Of one card closed on 30
    // June 2023 and one still open, the open one therefore goes last.
    return Sql(
        u"SELECT J.* FROM HRBORDROJOIN J WHERE EXISTS (%1) ORDER BY (SELECT COALESCE(S.CIKISTAR, %2) FROM "
        "TBLSICIL S WHERE S.ISYERI=J.ISYERI AND S.SICILNO=J.SICILNO), J.ISYERI, J.SICILNO",
        Raw(chosen.SQL()->Text()), SqlDate(EncodeDate(2078, 12, 31)));
}

void TMir2HrForm::RaporBtn1Click(TObject* Sender) {
    TZuvuOnSorguFormEk::RaporBtn1Click(Sender);
    // Stays without a value if the batch returns before its loop is done. That differs from an
    // empty list, which means success: without a value the form shows no result and stays open.
    std::optional<QStringList> failures;
    RunBatch(*this, {}, [&](BatchRun& run) {
        const HrTransfer transfer(PayrollSession().Isletme_Kodu);
        if (!transfer.HasMatches()) {
            ShowMessageBox(
                u"Kimse aktarılmadı: sicil bilgilerinin insan kaynaklarındaki karşılıkları tanımlı değil. "
                "Sistem yöneticinize başvurunuz."_s,
                InformationMessage);
            return;
        }
        QStringList failed;
        run.ForEachEmployee(SelectEmployees(), [&](const TXQuery& employee) {
            try {
                // Declared inside the try block, so that it ends with this employee: an exception
                // skips Commit, and the next employee starts with a new transaction.
                ConnTransaction transaction;
                HoldCompanies({Text(employee, u"ISYERI")});
                transfer.Transfer(employee);
                transaction.Commit();
            } catch (const Exception& error) {
                failed.append(Text(employee, u"SICILNO") + u" Nolu sicil aktarilamadi\r\n"_s + error.Message());
            }
        });
        failures = failed;
    });
    if (!failures) return;
    QStringList lines = failures->mid(0, MostFailuresShown);
    // With 13 failures, 10 are listed and this line speaks of 3 more; with 10 or fewer the
    // difference is 0 and no line is added.
    if (const qsizetype more = failures->size() - lines.size()) lines.append(u"... ve %1 personel daha."_s.arg(more));
    lines.isEmpty() ? ShowMessageBox(GetIdText(DoneText), InformationMessage)
                    : ShowMessageBox(lines.join(u"\r\n"), ErrorMessage);
    Close();
}

#include "moc_mir2_hr_form.cpp"
