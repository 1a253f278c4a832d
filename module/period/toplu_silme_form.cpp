/*
 * Takes a month from the user and deletes the employees who had left by its end. FormCreate fills
 * in a month, and TamambnClick reads it back, counts the former employees and asks before it
 * deletes. The count, the question and the deletion share the month that is read once at the start
 * of the batch.
 */
#include "module/period/toplu_silme_form.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"
#include "module/common/payroll_session.h"
#include "module/common/questions.h"
#include "module/period/bulk_changes.h"
#include "module/shell/batch_window.h"
#include "module/shell/entered_dates.h"
#include "module/shell/refusal.h"
#include "platform/controls/standard.h"

#include "module/period/toplu_silme_form.form.inc"

namespace {

const ProgramForm<TTopluSilmeForm> registration;

QString Question(const YearMonth& last, const FormerEmployees& former) {
    QString text =
        u"%1 sonuna kadar işten çıkmış %2 personel, bütün bordrolarıyla birlikte silinecek.\r\n"_s.arg(last.Caption())
            .arg(former.all);
    if (former.leftThisYear > 0)
        text += u"Silinecek personelden %1 kişi bu yıl çalışmış.\r\n"_s.arg(former.leftThisYear);
    return text + u"Silinen personel geri getirilemez. Silinsin mi?"_s;
}

}  // namespace

// Proposes the last month of the latest completed third of a year.
void TTopluSilmeForm::FormCreate(TObject* Sender) {
    TPFormChild::FormCreate(Sender);
    const YearMonth now = CompanyMonth::Current();
    // In July, (7 - 1) % 4 is 2, so the shift is -3 and April is proposed. January gives -1,
    // December of the year before.
    ShowMonth(now.Shifted(-1 - (now.month - 1) % 4), *ay, *yil);
}

void TTopluSilmeForm::FormActivate(TObject*) { PayrollSession().SetZelvar_Program(128); }

void TTopluSilmeForm::TamambnClick(TObject*) {
    RunBatch(*this, {.logKind = u"SICIL"_s, .right = DeleteOperation}, [this](BatchRun& run) {
        const YearMonth last = EnteredMonth(*ay, *yil, 1901, 9998);
        const FormerEmployees former = CountFormerEmployees(last);
        // Checked before the question, which would otherwise ask about 0 employees.
        if (former.all == 0) Refuse(*ay, u"%1 sonuna kadar işten çıkmış personel yok."_s.arg(last.Caption()));
        if (Agrees(Question(last, former))) DeleteFormerEmployees(run, last);
    });
}

#include "moc_toplu_silme_form.cpp"
