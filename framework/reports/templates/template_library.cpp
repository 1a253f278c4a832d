/*
 * Saves the state of a selection form as a template and fills a form from a saved one. The
 * functions at the end of the namespace are offered to other code through the static library
 * object. Each of them loads the user's templates for the form's report anew with TemplatesOf and
 * looks one up with Find. Saving builds a Draft and repeats the entry dialog until the engine
 * accepts it or the user cancels. Reading ends in Fill, which also notes the template's number in
 * the form.
 */
#include "framework/reports/templates/template_library.h"

#include <QScopedValueRollback>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"
#include "framework/reports/on_sorgu_form.h"
#include "framework/reports/templates/form_state.h"
#include "framework/reports/templates/frm_zelvar_rapor_dinamik_tarih.h"
#include "framework/reports/templates/rapor_taslak_bilgi_girisi_form.h"
#include "framework/reports/templates/taslak_secim_form.h"
#include "framework/reports/templates/template_dates.h"

namespace {

TRaporTaslakEngine TemplatesOf(const TOnSorguForm& form) {
    TRaporTaslakEngine engine;
    engine.FillUserRaporTaslakBilgiListForModulRaporlari(form.GetData(TOnSorguForm::ReportKey).ToText());
    return engine;
}

// Returns the first match in the engine's order, or null. The result shares ownership, so it can
// outlive the engine it came from.
RaporTaslak Find(const TRaporTaslakEngine& engine, const std::function<bool(const TRaporTaslakBilgi&)>& matches) {
    for (const RaporTaslak& taslak : engine.UserRaporTaslakBilgiList)
        if (matches(*taslak)) return taslak;
    return nullptr;
}

RaporTaslak Find(const TRaporTaslakEngine& engine, int sirano) {
    return Find(engine, [sirano](const TRaporTaslakBilgi& taslak) { return taslak.RapForDataSirano == sirano; });
}

bool IsOwn(const TRaporTaslakBilgi& taslak) { return taslak.KullaniciNo == Session().Zelvar_User(); }

// Lists the dates that the form has now. A date that was already in the template keeps its calendar rule.
TRaporTaslakDinamikTarihList UpdateDates(TOnSorguForm& form, TRaporTaslakDinamikTarihList before) {
    TRaporTaslakDinamikTarihList dates = ListDateFields(form);
    for (TRaporTaslakDinamikTarih& entry : dates) {
        // The row isn't compared, so a restriction keeps its rule even if it has moved to another
        // line of the list.
        const auto same = std::ranges::find_if(before, [&entry](const TRaporTaslakDinamikTarih& old) {
            return old.ControlName == entry.ControlName && old.Description == entry.Description && old.Tag == entry.Tag;
        });
        if (same == before.end()) continue;
        entry.SetDatePolicy(same->DatePolicy());
        entry.SetDayPolicy(same->DayPolicy());
        entry.SetConstValue(same->ConstValue());
        // An old entry is used up once it has matched. Two restrictions with the same caption and
        // Tag therefore take over their two old rules in order, instead of both getting the first.
        // The list is a copy, so the loaded template doesn't change.
        before.erase(same);
    }
    return dates;
}

// Builds the template to be saved from the form's present state. Without a loaded template it gets
// no texts and no dates; otherwise it starts with the texts and calendar rules of the loaded one.
RaporTaslak Draft(TOnSorguForm& form, const RaporTaslak& loaded) {
    const auto draft = std::make_shared<TRaporTaslakBilgi>(rttModulRaporlari);
    draft->RapForDataRapno = form.GetData(TOnSorguForm::ReportKey).ToText();
    draft->ModulNo = form.ZelMdlNo();
    draft->ProgramNo = form.ZelPrgNo();
    draft->RapForDataOnSorgu() = WriteFormState(form);
    if (!loaded) return draft;
    if (loaded->DinamikTarih) draft->DinamikTarih = UpdateDates(form, *loaded->DinamikTarih);
    draft->RapForDataAciklama = loaded->RapForDataAciklama;
    draft->GrupAciklama = loaded->GrupAciklama;
    // Permissions, the default mark and the sharing with branches are taken over only from the
    // user's own template. A copy of another user's template starts without them.
    if (!IsOwn(*loaded)) return draft;
    draft->YetkilendirmeTipi = loaded->YetkilendirmeTipi;
    draft->YetkiliKullanicilar = loaded->YetkiliKullanicilar;
    draft->VarsayilanTaslak = loaded->VarsayilanTaslak;
    draft->SubelerOrtak = loaded->SubelerOrtak;
    return draft;
}

// Saves a template. If the user already has one with this name, the new one replaces it and keeps its number, so that
// tasks and results still find it.
void OnSorguSakla(DataGlobal, IZelvarDataBridge* bridge) {
    auto& form = dynamic_cast<TOnSorguForm&>(*bridge);
    TRaporTaslakEngine engine = TemplatesOf(form);
    // The draft is built once, before the loop, so what the user typed is still there when the
    // dialog is shown again.
    const RaporTaslak draft = Draft(form, Find(engine, form.ReportIncKeyNo));
    // The global points to this form while the dialogs are open and gets its old value back on
    // every way out, including the Abort at the end.
    const QScopedValueRollback active(OnSorguFormAktifMi, &form);
    while (ShowRaporTaslakBilgiGirisi({.TaslakBilgi = draft.get()})) {
        // Looks only among the user's own templates, so a template of the same name that belongs
        // to somebody else is never replaced.
        const RaporTaslak replaced = Find(engine, [&](const TRaporTaslakBilgi& taslak) {
            return IsOwn(taslak) && CompareAsDatabase(taslak.RapForDataAciklama, draft->RapForDataAciklama) == 0;
        });
        const QString question = u"\"%1\" taslağı zaten var. Üzerine yazılsın mı?"_s.arg(draft->RapForDataAciklama);
        // Refusing to overwrite leads back to the loop's condition, which shows the entry dialog
        // again, so that another name can be entered.
        if (replaced && ShowMessageBox(question, ConfirmationMessage) != mrYes) continue;
        // Set anew on every pass. Otherwise, if saving failed under an existing name and the user
        // then entered a new one, the draft would still carry the numbers of the other template.
        draft->Inckeyno = replaced ? replaced->Inckeyno : 0;
        draft->RapForDataSirano = replaced ? replaced->RapForDataSirano : 0;
        draft->WebNavigatorRaportId = replaced ? replaced->WebNavigatorRaportId : 0;
        if (replaced && !draft->DinamikTarih) draft->DinamikTarih = ListDateFields(form);  // else the old dates stay
        const TRaporTaslakBilgiKayitResult result = engine.RaporTaslakBilgiKaydet(draft);
        if (result.IsOk()) return form.SetData(TOnSorguForm::TemplateRowKey, draft->RapForDataSirano);
        ShowMessageBox(result.MessageString, ErrorMessage);
    }
    // Reached only when the entry dialog is cancelled; a successful save has returned from inside
    // the loop.
    Abort();
}

// Null, for example after a cancelled choice, leaves the form as it is and gives false.
bool Fill(TOnSorguForm& form, const RaporTaslak& taslak) {
    if (!taslak) return false;
    ReadFormState(form, taslak->RapForDataOnSorgu());
    form.SetData(TOnSorguForm::TemplateRowKey, taslak->RapForDataSirano);
    return true;
}

// A template that is requested by its number must also be one that the user may see.
bool OnSorguOku(DataGlobal, IZelvarDataBridge* bridge) {
    auto& form = dynamic_cast<TOnSorguForm&>(*bridge);
    TRaporTaslakEngine engine = TemplatesOf(form);
    // The sources are tried in a fixed order: a requested number, then the default template, then
    // the user's choice. A number that isn't found raises a warning and never falls through to the
    // other two.
    if (const int wanted = int(form.GetData(TOnSorguForm::TemplateKey).ToInt()); wanted > 0) {
        if (!Fill(form, Find(engine, wanted)))
            RaiseWarning(u"Rapor taslağı silinmiş ya da onu kullanma yetkiniz yok."_s);
        return true;
    }
    // A missing default isn't an error: the result is false and no message appears.
    if (form.GetData(TOnSorguForm::ReadsDefaultKey).ToInt() == 1)
        return Fill(form, Find(engine, &TRaporTaslakBilgi::VarsayilanTaslak));
    if (!engine.UserRaporTaslakBilgiList.empty()) return Fill(form, TTaslakSecimForm::Choose(engine));
    ShowMessageBox(u"Bu rapor için saklanmış taslak yok. Önce \"Sakla\" düğmesiyle bir taslak saklayınız."_s,
                   InformationMessage);
    return false;
}

void OnSorguDoldur(DataGlobal, IZelvarDataBridge* bridge, int sirano) {
    auto& form = dynamic_cast<TOnSorguForm&>(*bridge);
    // An unknown number changes nothing and isn't reported.
    Fill(form, Find(TemplatesOf(form), sirano));
}

// The constructor runs during static initialization, so the functions are exported without any
// call from elsewhere.
const struct TemplateLibrary : OfferedLibrary {
    TemplateLibrary() : OfferedLibrary(ReportLibraryName) {
        Export<OnSorguSaklaExport>("OnSorguSakla", OnSorguSakla);
        Export<OnSorguOkuExport>("OnSorguOku", OnSorguOku);
        Export<OnSorguDoldurExport>("OnSorguDoldur", OnSorguDoldur);
    }
} library;

}  // namespace
