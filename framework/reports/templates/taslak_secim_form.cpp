/*
 * Lets the user choose or delete one of the templates that an engine has already listed. Choose
 * sorts the engine's list and shows the form; a line's position is the index of its template in
 * that list, so the lines must be rebuilt whenever the list changes. Deletion goes through the
 * engine, and ShowList then does this.
 */
#include "framework/reports/templates/taslak_secim_form.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/foundation/messages.h"
#include "platform/controls/standard.h"

#include "framework/reports/templates/taslak_secim_form.form.inc"

RaporTaslak TTaslakSecimForm::Choose(TRaporTaslakEngine& engine) {
    // Sorts the engine's own list, not a copy, because ChosenTemplate looks templates up there by
    // line. Descriptions decide only within equal groups.
    std::ranges::stable_sort(engine.UserRaporTaslakBilgiList, [](const RaporTaslak& a, const RaporTaslak& b) {
        const int groups = CompareAsDatabase(a->GrupAciklama, b->GrupAciklama);
        return (groups != 0 ? groups : CompareAsDatabase(a->RapForDataAciklama, b->RapForDataAciklama)) < 0;
    });
    const std::unique_ptr<TTaslakSecimForm> form(CreateComponent<TTaslakSecimForm>(nullptr, -1, -1));
    form->engine_ = &engine;
    form->ShowList();
    return form->ShowModal() == mrOk ? form->ChosenTemplate() : nullptr;
}

void TTaslakSecimForm::ShowList() {
    Taslaklar->Clear();
    for (const RaporTaslak& taslak : engine_->UserRaporTaslakBilgiList) {
        TListItem* const line = Taslaklar->Add(taslak->RapForDataAciklama);
        for (int column = 0; const QString& text : {taslak->ProgramAd, taslak->GrupAciklama, taslak->KullaniciAdi,
                                                    taslak->YetkilendirmeTipiEkr(), taslak->VarsayilanTaslakEkr()})
            line->SetSubItem(column++, text);
    }
    if (Taslaklar->Count() > 0) Taslaklar->Item(0)->SetSelected(true);
    for (TControl* button : {Sec, Sil}) button->SetEnabled(Taslaklar->Count() > 0);
}

RaporTaslak TTaslakSecimForm::ChosenTemplate() const {
    return Taslaklar->Selected() ? engine_->UserRaporTaslakBilgiList.at(size_t(Taslaklar->Selected()->Index()))
                                 : nullptr;
}

void TTaslakSecimForm::SecClick(TObject*) {
    if (ChosenTemplate()) ModalResult = mrOk;
}

void TTaslakSecimForm::SilClick(TObject*) {
    // This copy of the shared pointer keeps the template alive after the engine has erased it from
    // the list.
    const RaporTaslak taslak = ChosenTemplate();
    if (!taslak) return;
    if (ShowMessageBox(u"\"%1\" taslağı silinsin mi?"_s.arg(taslak->RapForDataAciklama), ConfirmationMessage) != mrYes)
        return;
    // RaiseWarning leaves the method, so after a refusal the lines and the selection stay as they
    // were.
    if (const auto result = engine_->RaporTaslakBilgiSil(taslak); !result.IsOk()) RaiseWarning(result.MessageString);
    ShowList();
}

#include "moc_taslak_secim_form.cpp"
