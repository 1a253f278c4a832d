/*
 * Fills a check list with companies and their current months, reads back the ticked ones, checks a
 * typed wage code and runs a copy as a batch. Fill has to run before Chosen: it stores the list
 * and adds one month per row, so that a row number is also the index in months_. RunCopy doesn't
 * use this state.
 */
#include "module/termination/target_companies.h"

#include "framework/forms/basis_zel_form.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/common/running_rights.h"
#include "module/shell/batch_window.h"
#include "module/shell/company_list.h"
#include "module/shell/refusal.h"
#include "module/termination/company_copies.h"
#include "platform/controls/list_box.h"

void TargetCompanies::Fill(TCheckListBox& list, Offer offer) {
    list_ = &list;
    const CompanyMonth own = CompanyMonth::Current();
    for (const TXQuery& company :
         Rows(Sql(u"SELECT ISYERI, SIMDIKIYIL, SIMDIKIAY, GIZLI, UNVAN FROM %1 ORDER BY ISYERI",
                  Raw(offer == OthersAlone ? u"TBLSIRKET"_s : u"SIRKET"_s)))) {
        const CompanyMonth month = CompanyMonth::Current(company);
        const bool isOwn = CompareTextForDb(month.company, own.company) == 0;
        if (isOwn && offer == OthersAlone) continue;
        // Comes after the `continue`, so that a skipped company gets neither a month nor a row.
        // Otherwise Chosen would pair a row with the month of another company.
        months_.push_back(month);
        const bool isHidden = !isOwn && IsYes(company, u"GIZLI");
        const bool isClosed = !UserMayWorkIn(month, InsertOrEdit);
        const QString name = isClosed   ? u"(Çalışma yetkiniz yok)"_s
                             : isHidden ? QString()
                                        : company.FieldByName(u"UNVAN")->AsString();
        const int item = list.Items()->Add(CompanyLine(month, name));
        // Unless the offer is AnyMonth, a company in February can't be ticked while the own one is
        // in January. A missing right disables the row in any case.
        list.SetItemEnabled(item, !isClosed && (offer == AnyMonth || month.Number() == own.Number()));
        list.SetChecked(item, isOwn && !PayrollSession().MerkezMi);
    }
}

std::vector<CompanyMonth> TargetCompanies::Chosen() const {
    std::vector<CompanyMonth> chosen;
    for (size_t i = 0; i < months_.size(); ++i)
        if (list_->Checked(int(i))) chosen.push_back(months_[i]);
    if (chosen.empty()) RefuseQuietly(*list_, u"En az bir hedef işyeri seçiniz."_s);
    return chosen;
}

QString SourceWageCode(TZelEdit& edit) {
    const QString code = edit.Text().trimmed();
    if (!HasWageCode(CompanyMonth::Current(), code))
        Refuse(edit, code + u" hesap kodu tanımlı değil.Lütfen tanımlı bir hesap kodu seçiniz!"_s);
    return code;
}

bool RunCopy(TBasisZelForm& form, const QString& doneText, const std::function<void(BatchRun&)>& steps) {
    QString notes;
    const BatchEnd end = RunBatch(form, {.right = InsertOrEdit, .doneText = BatchJob::OwnMessage}, [&](BatchRun& run) {
        steps(run);
        // Copied here because `run` exists only inside this callback, and after the steps so that
        // their notes are included.
        notes = ListedNotes(run.Notes());
    });
    if (end == BatchEnd::Done) ShowMessageBox(doneText + notes, InformationMessage);
    return end == BatchEnd::Done;
}
