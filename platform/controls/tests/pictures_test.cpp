/*
 * Shows two forms and hands them to KeepPicture, the first built in code from panels and fields,
 * the second a ready-made gallery with pages. Both tests keep to one order: create the form, show
 * it, call Settle, then KeepPicture. The gallery test repeats the last two steps after each page
 * change, so every picture name stands for a different page.
 */
#include <gtest/gtest.h>

#include "platform/controls/button.h"
#include "platform/controls/edit.h"
#include "platform/controls/form.h"
#include "platform/controls/label.h"
#include "platform/controls/panel.h"
#include "platform/controls/standard.h"
#include "platform/controls/tests/gallery.h"
#include "tests/support/user.h"

namespace {

using Layout = TWinControl::TLayout;

// The form becomes the owner and `parent` the container that deletes the control, so callers don't
// delete the result. A type without SetCaption compiles too, and its caption is then ignored.
template <class T>
T* Add(TWinControl* parent, const QString& caption = {}) {
    T* control = new T(parent->ParentForm());
    control->SetParent(parent);
    if constexpr (requires { control->SetCaption(caption); }) control->SetCaption(caption);
    return control;
}

// The limit is set before the text, so it already applies when the text arrives.
TEdit* AddField(TWinControl* parent, const QString& caption, const QString& text, int maxLength, bool beside = false) {
    Add<TLabel>(parent, caption)->SetBeside(beside);
    auto* edit = Add<TEdit>(parent);
    edit->SetMaxLength(maxLength);
    edit->SetText(text);
    return edit;
}

TEST(Pictures, EntryForm) {
    const std::unique_ptr<TForm> form(CreateComponent<TForm>());
    form->SetCaption(u"Sicil Girişi"_s);
    auto* head = Add<TPanel>(form.get());
    head->SetAlign(TControl::alTop);
    head->SetLayout(Layout::rows);
    AddField(head, u"&Sicil No"_s, u"0001234"_s, 8);
    AddField(head, u"Adı"_s, u"AYŞEGÜL ÇİĞDEM"_s, 20);
    AddField(head, u"Soyadı"_s, u"İĞNECİOĞLU"_s, 20, true);
    // The date has exactly the 10 characters that the limit allows.
    AddField(head, u"Vergi İndirimi Başlangıç Tarihi"_s, u"01.03.2024"_s, 10)->SetEnabled(false);
    AddField(head, u"Açıklama"_s, u"Kıdem tazminatı hesabına dâhil"_s, 60)->SetReadOnly(true);
    auto* line = Add<TPanel>(form.get());
    line->SetAlign(TControl::alBottom);
    line->SetLayout(Layout::buttons);
    Add<TLabel>(line, u"3 kayıt"_s);
    Add<TButton>(line, u"&Kaydet"_s)->SetDefault(true);
    Add<TButton>(line, u"Gelir Vergisini &Hesapla"_s);
    Add<TButton>(line, u"&Vazgeç"_s)->SetEnabled(false);
    form->Show();
    Settle();
    KeepPicture(*form, "entry_form");
}

TEST(Pictures, Gallery) {
    const std::unique_ptr<TGalleryForm> form(CreateComponent<TGalleryForm>());
    form->Show();
    Settle();
    KeepPicture(*form, "gallery_1");
    form->Sayfalar->SetActivePage(form->Kazanc);
    Settle();
    KeepPicture(*form, "gallery_2");
    form->Sayfalar->SetActivePage(form->Agac);
    Settle();
    KeepPicture(*form, "gallery_3");
}

}  // namespace
