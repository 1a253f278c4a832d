/*
 * Gives employees the wages of the scale steps that a selection picks. FormCreate points both code
 * lookups at the table of the company's grouping. The button hands RunBatch a function that checks
 * the right, turns the input into a ScaleSelection, reads the matching codes, asks for consent and
 * only then lets ApplyScaleSteps write.
 */
#include "module/entry/ucr_scl_yan_form.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/forms/program_forms.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/common/questions.h"
#include "module/entry/wage_scale_runs.h"
#include "module/shell/batch_window.h"
#include "module/shell/mir_main_form.h"
#include "module/shell/refusal.h"
#include "platform/controls/standard.h"

#include "module/entry/ucr_scl_yan_form.form.inc"

namespace {

const ProgramForm<TUcrSclYanForm> registration;

const TXQuery& Company() { return *MirMainForm->xqPerGenel; }

// A blank field means no limit, which differs from an entered 0: as a maximum, 0 would admit only
// steps with no years of service.
std::optional<int> YearsIn(const TZelEdit& edit) {
    return edit.Text().trimmed().isEmpty() ? std::nullopt : std::optional(edit.AsInteger());
}

}  // namespace

void TUcrSclYanForm::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormCreate(Sender);
    sirkum->SetVisible(false);
    if (const auto grouping = ScaleGrouping::Of(Letter(Company(), u"UCRETSCALEKOD")))
        for (TRehberBtn* lookup : {SclKodReh1, SclKodReh2}) lookup->LUTableName = grouping->codeTable;
}

// Returns the text of the query without running it. ConditionOf places it inside "kod in(...)", so
// it must select exactly one column, and the database evaluates it together with the scale.
QString TUcrSclYanForm::SelectedCodesSql() const {
    TXQuery codes(nullptr);
    codes.SQL()->SetText(
        Sql(u"Select distinct %1 from sicilayotr", Raw(ScaleGrouping::OfCompany(Company()).listedColumn)));
    SetWhereClause_NoSheet(codes);
    return codes.SQL()->Text();
}

void TUcrSclYanForm::RaporBtn1Click(TObject* Sender) {
    TZuvuOnSorguFormEk::RaporBtn1Click(Sender);
    const auto apply = [this](BatchRun& run) {
        // Without this right, the wages would change, but not the payroll lines that depend on them.
        const CompanyMonth month = CompanyMonth::Current(Company());
        if (!CheckProgramRight(Session().Zelvar_Modul(), Session().Zelvar_Program(), ChangeKind::Change, true,
                               month.year, month.month))
            return;
        const ScaleSelection selection{.companies = {IsyeriKisit()},
                                       .codesSql = {SelectedCodesSql()},
                                       .firstCode = UcrScl__1->Text().trimmed(),
                                       .lastCode = UcrScl__2->Text().trimmed(),
                                       .minYearsOfService = YearsIn(*YilAra__1),
                                       .maxYearsOfService = YearsIn(*Yilara__2)};
        // Read before anything is written, with the same condition that ApplyScaleSteps uses, so
        // the question names the codes whose steps will be applied.
        const QStringList codes = ScaleCodes(Company(), selection);
        if (codes.isEmpty()) Refuse(*UcrScl__1, u"Seçiminize uyan ücret skalası yok; hiçbir ücret değişmedi."_s);
        // A clerk who selected one employee may expect that nobody else's wage changes, so the question names the
        // codes.
        const QString question =
            u"Çalışma yılı %1 kodlu ücret skalasında yazılı olan personelin ücreti değişecek. Öteki "
            "personelin ücreti değişmeyecek; onlar için 207 numaralı programdaki \"Ücretlere Yansıt\" "
            "düğmesini kullanınız. Devam edilsin mi?"_s;
        if (!Agrees(question.arg(codes.join(u", ")))) return;
        // Both early returns above leave before this call, so a missing right or a "no" changes no
        // wage.
        run.Together([&] { ApplyScaleSteps(run, Company(), selection); });
    };
    // Any end other than Done keeps the window open with its selection.
    if (RunBatch(*this, {.right = InsertOperation}, apply) == BatchEnd::Done) Close();
}

#include "moc_ucr_scl_yan_form.cpp"
