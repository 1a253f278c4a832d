/*
 * Asks for the data of a new company, checks it and has the company set up. Run shows the form
 * modally and returns the login that KurClick left in made_, or nothing if the form closed with
 * another result than mrOk. KurClick works in a fixed order: check the fields, make the password
 * key, set up the company, and only then set the result.
 */
#include "host/new_company_form.h"

#include "framework/data/database_place.h"
#include "framework/foundation/thread_session.h"
#include "platform/controls/standard.h"
#include "platform/runtime/clock.h"

#include "host/new_company_form.form.inc"

std::optional<Login> TNewCompanyForm::Run() {
    const std::unique_ptr<TNewCompanyForm> form(CreateComponent<TNewCompanyForm>());
    // The sample's name isn't proposed, because SetUpCompany refuses it.
    if (const QString name = Session().DataBaseName(); !SameName(name, SampleDatabase)) form->VeriTabani->SetText(name);
    form->Ay->SetText(FormatDateTime(u"m"_s, Today()));
    form->Yil->SetText(FormatDateTime(u"yyyy"_s, Today()));
    if (form->ShowModal() != mrOk) return {};
    return form->made_;
}

// Returns the condition itself, so checks joined by && stop at the first failure: the user sees
// one warning and the cursor is in the field concerned.
bool TNewCompanyForm::CheckOrWarn(bool condition, TWinControl& field, const QString& warning) {
    if (condition) return true;
    Application().MessageBox(warning, {}, TApplication::Warning);
    field.SetFocus();
    return false;
}

bool TNewCompanyForm::IsFilledIn() {
    for (TEdit* edit : {VeriTabani, Kod, Unvan, Yonetici, Sifre})
        if (!CheckOrWarn(!edit->Text().trimmed().isEmpty(), *edit, u"Bu alan boş bırakılamaz."_s)) return false;
    // toInt gives 0 for text that isn't a number, so the range checks below refuse that too.
    const int month = Ay->Text().toInt();
    const int year = Yil->Text().toInt();
    return CheckOrWarn(month >= 1 && month <= 12, *Ay, u"Ay 1 ile 12 arasında olmalıdır."_s) &&
           CheckOrWarn(year >= 2006 && year <= 2077, *Yil, u"Yıl 2006 ile 2077 arasında olmalıdır."_s) &&
           CheckOrWarn(Sifre->Text() == SifreTekrar->Text(), *SifreTekrar, u"İki şifre aynı değil."_s);
}

void TNewCompanyForm::KurClick(TObject*) {
    if (!IsFilledIn()) return;
    // The password is stored as typed, without trimming, because spaces may belong to it.
    const auto typed = [](const TEdit& edit) { return edit.Text().trimmed(); };
    // This must come before SetUpCompany, which creates the database file: MakePasswordKey makes
    // no key once a folder holds a database.
    if (MakePasswordKey(typed(*VeriTabani)))
        Application().MessageBox(
            u"Bunu veritabanınızı yedekleyen kişiye bildiriniz: ~/.config/zelvar/registry.json dosyası da "
            "yedeklenmeli. Bu dosya kaybolursa program saklanan şifreleri okuyamaz."_s,
            {}, TApplication::Information);
    made_ = {SetUpCompany({.database = typed(*VeriTabani),
                           .code = UpperTurkish(Kod->Text().trimmed()),
                           .title = Unvan->Text().trimmed(),
                           .year = Yil->Text().toInt(),
                           .month = Ay->Text().toInt(),
                           .administrator = UpperTurkish(Yonetici->Text().trimmed()),
                           .password = Sifre->Text(),
                           .isHeadOffice = Merkez->Checked(),
                           .address = {.street = typed(*Cadde),
                                       .sideStreet = typed(*Sokak),
                                       .building = typed(*KapiNo),
                                       .postalCode = typed(*PostaKodu),
                                       .district = typed(*Ilce),
                                       .province = typed(*Il),
                                       .telephone = typed(*Telefon)}}),
             Sifre->Text()};
    // Reached only if SetUpCompany raised no exception. After a refusal, the result stays unset
    // and the user can correct his input.
    ModalResult = mrOk;
    if (!HasLegalParametersOf(made_.account.company))
        Application().MessageBox(
            u"İşyeri kuruldu, ancak %1 yılının yasal parametreleri (asgari ücret, SGK tavanı, vergi dilimleri) "
            "programda yok. Bordro hesaplamadan önce bunları \"Yasal Tanımlamalar\" ve \"Gelir Vergisi Tablosu\" "
            "programlarında giriniz."_s.arg(Yil->Text()),
            {}, TApplication::Warning);
}

#include "moc_new_company_form.cpp"
