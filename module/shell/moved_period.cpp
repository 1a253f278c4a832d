/*
 * Compares the period in the main form's query with the company's row in TBLSIRKET and stops a
 * store when they differ. The checks build on each other: HasPeriodMoved answers,
 * RefuseMovedPeriod turns a yes into a warning, DemandUnmovedPeriod holds the company first, and
 * StoreInUnmovedPeriod puts that check and the work into one transaction. CloseEntryWindows stands
 * apart and closes the windows that depend on the period.
 */
#include "module/shell/moved_period.h"

#include <QPointer>
#include <QScopeGuard>

#include "framework/data/conn_transactions.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/reports/on_sorgu_form.h"
#include "module/common/batch_run.h"
#include "module/common/months.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/shell/mir_main_form.h"
#include "module/shell/pchild_form.h"
#include "platform/controls/application.h"

bool HasPeriodMoved() {
    // Without a main form or an open query there is nothing to compare, so the period counts as
    // unmoved.
    if (!MirMainForm || !MirMainForm->xqPerGenel->Active()) return false;
    const TDataSet& held = *MirMainForm->xqPerGenel;
    for (const TXQuery& stored :
         Rows(Sql(u"SELECT SIMDIKIYIL, SIMDIKIAY, KACAYICI FROM TBLSIRKET WHERE ISYERI = %1", Text(held, u"ISYERI"))))
        for (const QStringView column : {u"SIMDIKIYIL", u"SIMDIKIAY", u"KACAYICI"})
            if (Count(stored, column) != Count(held, column)) return true;
    return false;
}

void RefuseMovedPeriod() {
    if (HasPeriodMoved())
        RaiseWarning(
            u"Başka bir kullanıcı işyerinin dönemini değiştirdi; hiçbir şey kaydedilmedi. Açık "
            "pencereleri kaydetmeden kapatıp yeniden açınız."_s);
}

void DemandUnmovedPeriod() {
    // The hold must come before the check, or the period could still move between the check and
    // the store.
    HoldCompanies({CurrentCompany()});
    RefuseMovedPeriod();
}

void StoreInUnmovedPeriod(const std::function<void()>& work) {
    ConnTransaction transaction;
    DemandUnmovedPeriod();
    work();
    transaction.Commit();
}

void StoreInUnmovedPeriod(NeededRight needed, const std::function<void()>& work) {
    // Rights are checked before the transaction begins, so a refusal leaves none open.
    DemandWorkIn(CurrentCompany(), needed);
    StoreInUnmovedPeriod(work);
}

bool CloseEntryWindows(const TForm* but) {
    // A window that asks comes to the front, and rights would then go by its program.
    const auto back =
        qScopeGuard([program = PayrollSession().Zelvar_Program()] { PayrollSession().SetZelvar_Program(program); });
    // Closing a window may delete it or change the list of open forms, hence a separate list whose
    // pointers turn null on deletion.
    std::vector<QPointer<TBasisZelForm>> windows;
    for (TBasisZelForm* form : MirMainForm->OpenFormList())
        if (form != but && (dynamic_cast<TPFormChild*>(form) || dynamic_cast<TOnSorguForm*>(form)))
            windows.emplace_back(form);
    for (const QPointer<TBasisZelForm>& window : windows) {
        if (window) window->Close();
        if (window && window->Visible()) return false;
    }
    Application().ProcessMessages();
    return true;
}
