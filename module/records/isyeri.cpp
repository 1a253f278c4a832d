#include "module/records/isyeri.h"

#include "module/common/running_rights.h"
#include "module/common/stored_password.h"
#include "module/engine/incentives/k5510m80.h"
#include "module/records/company_month_row.h"
#include "module/shell/mir_main_form.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/save_transaction.h"
#include "module/shell/table_editor_parts.h"
#include "platform/services/whole_file.h"

#include "module/records/isyeri.form.inc"

namespace {

const ProgramForm<Tisyeri> registration;

constexpr int NoDefaultCodeText = 263;
constexpr int EmptyCodeText = 383;
constexpr int UnknownCodeText = 385;

std::optional<QString> WageCodeName(const QString& code) {
    return ReadText(
        Sql(u"select HESAPACIK from hesap where hesapkodu = %1 AND %2", code, MirMainForm->Month().Condition()));
}

// Employees hired in the next month get this wage code, so it must exist in the current month, or they would be paid
// nothing. A code that is already stored is accepted, so that the card can still be edited.
bool MayBeDefaultCode(const QString& code) {
    return WageCodeName(code) ||
           HasRow(Sql(u"select isyeri from sirket where isyeri = %1 and defhesap = %2", CurrentCompany(), code));
}

void ListTaxOffices(TZelComboBox& offices) {
    QStringList codes, names;
    for (const QString& line : QString::fromUtf8(ReadWholeFile(u":/records/tax_offices.txt"_s)).split(u'\n')) {
        codes.append(line.section(u'\t', 0, 0));
        names.append(line.section(u'\t', 1));
    }
    offices.Values()->Append(codes);
    offices.Items()->Append(names);
}

bool IsDigit(QChar letter) { return letter >= u'0' && letter <= u'9'; }

// An office that isn't in the list can be entered by its code. The message calls the office `name`.
void CheckOfficeCode(TZelComboBox& office, const QString& name, const TDataSet& stored) {
    const QString code = office.Field()->AsString().trimmed();
    const int digits = office.Field()->Size;
    if (code.isEmpty() || code == Text(stored, office.DataField())) return;
    if (code.size() != digits || !std::ranges::all_of(code, IsDigit))
        Refuse(office, u"%1 listeden seçiniz. Listede yoksa %2 haneli kodunu giriniz."_s.arg(name).arg(digits));
}

}  // namespace

void Tisyeri::FormCreate(TObject*) {
    SetItemCaptions(*TEHLIKE->Items(), {209, 251, 252});
    SetItemCaptions(*SINIF_ORAN->Items(), {256, 257});
    ListTaxOffices(*VD_KODU);
    teh_orani_L->SetCaption(GetIdText(TK5510M80::DoGetIsVersionOK() ? 573 : 254));
    // YEDEK2 is stored encrypted, since it holds the SGK login with two passwords.
    kodprm->OnFieldExpression = [](TField* field, Variant& value, bool fromDatabase) {
        if (field->FieldName != u"YEDEK2") return;
        QString text = value.ToText();
        ConvertStoredPassword(text, !fromDatabase);
        value = text;
    };
    kodprm->RecSQL(Sql(u"select * from kodprm where isyeri = %1", CurrentCompany()));
    EditTable({.source = sirket_ds,
               .select = Sql(u"select * from sirket where isyeri = %1", CurrentCompany()),
               .addsRows = false,
               .companion = kodprm_ds});
}

void Tisyeri::sirketAfterInsert(TObject*) {
    sirket->FieldByName(u"GUNLUK_SAAT")->SetAsFloat(7.5);
    sirket->FieldByName(u"CP_YEDEK2")->SetAsString(u"A"_s);
}

// --- Fields ---

void Tisyeri::sirket_dsDataChange(TObject*, TField* Field) {
    if (!Field || Field == defhesap->Field())
        scr_defhesap->SetText(WageCodeName(Text(*sirket, u"DEFHESAP")).value_or(QString()));
}

void Tisyeri::defhesapExit(TObject*) {
    const std::vector<TWinControl*> order = TabControls();
    if (std::ranges::find(order, ActiveControl()) < std::ranges::find(order, defhesap)) return;
    const QString code = defhesap->Text().trimmed();
    if (code.isEmpty()) Refuse(*defhesap, EmptyCodeText);
    if (!MayBeDefaultCode(code)) Refuse(*defhesap, UnknownCodeText);
}

void Tisyeri::hesap_rehberClick(TObject*) { PickInto(*defhesap, WageCodeLookup(MirMainForm->Month())); }

// Only users who may edit the login can show it: this is for checking what one types, not for reading the login.
void Tisyeri::cbKarakterGosterClick(TObject*) {
    if (cbKarakterGoster->Checked() && !CheckRightWithMessage(EditOperation))
        return cbKarakterGoster->SetChecked(false);
    SgkKullanici->SetPasswordChar(cbKarakterGoster->Checked() ? QString() : u"*"_s);
}

void Tisyeri::DigitsKeyPress(TObject*, QChar& Key) {
    constexpr QChar backspace(8), paste(22);
    if (!IsDigit(Key) && Key != backspace && Key != paste) Key = QChar();
}

void Tisyeri::golge_sayfaEnter(TObject*) {
    Sayfalar->SetActivePage(SayfaResmi);
    V_DAIRE->SetFocus();
}

// --- Storing ---

void Tisyeri::CheckCard() {
    TXQuery stored(nullptr);
    stored.RecSQL(Sql(u"select VD_KODU, TIC_SIC_MUD from sirket where isyeri = %1", CurrentCompany()));
    const QString code = Text(*sirket, u"DEFHESAP").trimmed();
    if (code.isEmpty()) Refuse(*defhesap, NoDefaultCodeText);
    if (!MayBeDefaultCode(code)) Refuse(*defhesap, UnknownCodeText);
    if (Amount(*sirket, u"GUNLUK_SAAT") == 0) Refuse(*gunluk_saat, EmptyFieldText);
    CheckOfficeCode(*VD_KODU, u"Vergi dairesini"_s, stored);
    CheckOfficeCode(*TIC_SIC_MUD, u"Ticaret sicili müdürlüğünü"_s, stored);
}

void Tisyeri::sirketBeforePost(TObject*) {
    CheckCard();
    BeginSave(*sirket);
}

void Tisyeri::sirketAfterPost(TObject*) {
    CompleteSave(*sirket, [this] {
        EditCompanyMonthRow(*sirketay, *MirMainForm->xqPerGenel);
        // Copies the card as it is stored now, since another clerk may have changed it after it was shown.
        TXQuery stored(nullptr);
        stored.RecSQL(sirket->SQL()->Text());
        CopyCardToMonthRow(stored, *sirketay);
        sirketay->Post();
        kodprm->Post();
    });
    MirMainForm->ReadParametersAgain();
    Sayfalar->SetActivePage(SayfaBordro);
}

void Tisyeri::kodprmBeforePost(TObject*) {
    if (kodprm->State() == TDataSetState::Insert) kodprm->FieldByName(u"ISYERI")->SetAsString(CurrentCompany());
}

#include "moc_isyeri.cpp"
