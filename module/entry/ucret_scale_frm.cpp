/*
 * Edits the wage scale of the company's current month and applies one code of it to the employees.
 * FormCreate hands the table editor its query, its list and the values of a new row; the exit and
 * change handlers keep the key and the displayed names in step with the input. YansitClick works
 * on stored rows only: it checks the row, unsaved input, consent and the right, in that order,
 * before ApplyScaleCode runs.
 */
#include "module/entry/ucret_scale_frm.h"

#include "module/common/payroll_session.h"
#include "module/common/questions.h"
#include "module/entry/employee_wage.h"
#include "module/entry/wage_scale_runs.h"
#include "module/shell/batch_window.h"
#include "module/shell/mir_main_form.h"
#include "module/shell/table_editor_parts.h"

#include "module/entry/ucret_scale_frm.form.inc"

namespace {
const ProgramForm<TUcretScaleFrm> registration;
}

void TUcretScaleFrm::FormCreate(TObject*) {
    const TXQuery& company = *MirMainForm->xqPerGenel;
    if (const auto grouping = ScaleGrouping::Of(Letter(company, u"UCRETSCALEKOD", 'G')))
        KodReh->LUTableName = grouping->codeTable;
    NameItems(*UcretNevi->Items(), {160, 161, 162});
    const CompanyMonth month = CompanyMonth::Current(company);
    EditTable({.source = ScaleSource,
               .select = Sql(u"Select * from UCRETSKALA where %1", month.ConditionOfAllParts()),
               .list = ScaleGrid,
               .newRow = {{u"ISYERI"_s, month.company},
                          {u"YIL"_s, month.year},
                          {u"AY"_s, month.month},
                          {u"YILSAY"_s, 0},
                          {u"UCRET"_s, 0},
                          {u"DOVIZTIPI"_s, 0},
                          {u"UCRETNEVI"_s, u"A"_s},
                          {u"NETANLASMA"_s, u"H"_s},
                          {u"KORU"_s, u"H"_s}}});
}

// An empty code, a company without a code table and an unknown code all clear the name, so the
// name of an earlier code never stays beside a new one.
void TUcretScaleFrm::KODChange(TObject*) {
    const QString code = KOD->Text().trimmed();
    std::optional<QString> name;
    if (!code.isEmpty() && !KodReh->LUTableName.isEmpty())
        name = ReadText(Sql(u"Select Grup_isim from %1 where Grup_kod=%2", Raw(KodReh->LUTableName), code));
    KodAdi->SetText(name.value_or(QString()));
}

// Years of service are part of what identifies a step, so a field left empty becomes 0, the step
// that applies from the first day.
void TUcretScaleFrm::YilSayExit(TObject*) {
    if (YilSay->Typed().isEmpty()) YilSay->SetTyped(u"0"_s);
}

void TUcretScaleFrm::PanUstExit(TObject*) { ShowStoredRowOfKey(); }

void TUcretScaleFrm::DovTipChange(TObject*) { DovizAdi->SetText(CurrencyName(DovTip->Text())); }

// Leaving the panel runs PanUstExit, which looks up the stored row of the key. Saving while the
// focus is still inside would skip that lookup.
void TUcretScaleFrm::ScaleQBeforePost(TObject*) {
    if (PanUst->ContainsControl(ActiveControl()))
        RefuseQuietly(*ActiveControl(), u"Tab'a basınız, sonra kaydediniz."_s);
}

// The selected row only supplies the code and proves that a wage was entered. The run then applies
// all steps of that code, not just this one.
void TUcretScaleFrm::YansitClick(TObject*) {
    const QString code = Text(*ScaleQ, u"KOD").trimmed();
    if (code.isEmpty() || Amount(*ScaleQ, u"UCRET") <= 0)
        RefuseQuietly(*Yansit, u"Önce listede ücreti girilmiş bir kademeye çift tıklayınız."_s);
    // ApplyScaleCode reads the scale from the database, so a change still in the fields would be
    // left out of the wages.
    if (HasUnsavedInput()) Refuse(*Ucret, u"Ücretlere yansıtmadan önce skaladaki değişikliği kaydediniz."_s);
    const QString question = code + u" Kodlu ücret skalası personel ücretlerine yansıtılacaktır.Devam Edilsin mi?"_s;
    if (!Agrees(question)) return;
    const CompanyMonth month = MirMainForm->Month();
    if (!CheckProgramRight(Session().Zelvar_Modul(), Session().Zelvar_Program(), ChangeKind::Change, true, month.year,
                           month.month))
        return;
    RunBatch(*this, {},
             [&](BatchRun& run) { run.Together([&] { ApplyScaleCode(run, MirMainForm->GetGlobalQueries(), code); }); });
}

#include "moc_ucret_scale_frm.cpp"
