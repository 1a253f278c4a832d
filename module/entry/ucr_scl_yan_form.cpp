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

QString TUcrSclYanForm::SelectOfCodes() const {
    TXQuery codes(nullptr);
    codes.SQL()->SetText(
        Sql(u"Select distinct %1 from sicilayotr", Raw(ScaleGrouping::OfCompany(Company()).listedColumn)));
    SetWhereClause_NoSheet(codes);
    return codes.SQL()->Text();
}

void TUcrSclYanForm::RaporBtn1Click(TObject* Sender) {
    TZuvuOnSorguFormEk::RaporBtn1Click(Sender);
    const auto apply = [this](BatchRun& run) {
        // Without this right the wages would change and their lines would not.
        const CompanyMonth month = CompanyMonth::Current(Company());
        if (!CheckProgramRight(Session().Zelvar_Modul(), Session().Zelvar_Program(), ChangeKind::Change, true,
                               month.year, month.month))
            return;
        const ScaleSelection selection{.companies = {IsyeriKisit()},
                                       .selectOfCodes = {SelectOfCodes()},
                                       .firstCode = UcrScl__1->Text().trimmed(),
                                       .lastCode = UcrScl__2->Text().trimmed(),
                                       .firstYear = YearsIn(*YilAra__1),
                                       .lastYear = YearsIn(*Yilara__2)};
        const QStringList codes = ScaleCodes(Company(), selection);
        if (codes.isEmpty()) Refuse(*UcrScl__1, u"Seçime uyan bir ücret skalası yok."_s);
        // Who has chosen one employee may expect that nobody else's wage changes.
        const QString question =
            u"%1 kodlu ücret skalasındaki personelden, çalışma yılı bir kademenin yılına tam eşit olan "
            "herkesin ücreti değiştirilecek. Ötekilerin ücreti 207 numaralı programda \"Ücretlere "
            "Yansıt\" ile değiştirilir. Devam edilsin mi?"_s;
        if (!Agrees(question.arg(codes.join(u", ")))) return;
        run.Together([&] { ApplyScaleSteps(run, Company(), selection); });
    };
    if (RunBatch(*this, {.right = InsertOperation}, apply) == BatchEnd::Done) Close();
}

#include "moc_ucr_scl_yan_form.cpp"
