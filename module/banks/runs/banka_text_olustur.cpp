/*
 * Lets the clerk choose a bank and a file layout, edit the parameters for that bank and write the
 * payment file. The current row of BTEXTQ holds the parameters, and the handlers read and change
 * it through Parameter and SetParameter. ShowBank moves to another bank's row, while the entry
 * chosen in BankList decides which inputs are enabled and how SetFileName adapts the file's name.
 * RaporBtn1Click checks the inputs, has WriteFile produce the file from the selected employees,
 * reports the result and only then posts the row.
 */
#include "module/banks/runs/banka_text_olustur.h"

#include <QDir>
#include <QScopeGuard>
#include <QScopedValueRollback>
#include <cmath>

#include "framework/controls/db_date_time.h"
#include "framework/controls/key_edit.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/record_json.h"
#include "framework/data/sql.h"
#include "framework/data/unsaved_input.h"
#include "framework/forms/bas_gfrm_dm.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/text_routines.h"
#include "framework/messaging/dizayn_basim_obj.h"
#include "module/banks/online/frm_personel_maas_online.h"
#include "module/banks/runs/bank_names.h"
#include "module/banks/runs/mir_bank_script_manager.h"
#include "module/banks/runs/payment_run.h"
#include "module/banks/runs/salary_file.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/common/running_rights.h"
#include "module/common/stored_password.h"
#include "module/shell/batch_window.h"
#include "module/shell/iban_edits.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/refusal.h"
#include "platform/controls/dialogs.h"
#include "platform/controls/screen.h"
#include "platform/controls/standard.h"
#include "platform/data/data_source.h"
#include "platform/runtime/clock.h"
#include "platform/services/folders.h"
#include "platform/services/json.h"

#include "module/banks/runs/banka_text_olustur.form.inc"

namespace {

// Takes effect by being constructed at program start, so it must stay although nothing here refers
// to it.
const ProgramForm<TBankaTextOlustur> registration;

enum { FirmCodeText = 1038, FirmAccountText = 1049, NoBankText = 1290 };

// Inputs for a chosen script, which has no TBanka to describe its needs. Members that aren't named
// keep the defaults of TAccessibilityOfForm.
constexpr TAccessibilityOfForm ScriptInputs{.UygulamaAdiEnabled = false,
                                            .FirmaEkHesapKoduEnabled = false,
                                            .BankaSifresiEnabled = false,
                                            .BordroNoEnabled = false,
                                            .ReferansEnabled = false,
                                            .GondermeTarEnabled = false,
                                            .BankaKoduEnabled = false,
                                            .OdemeSaatEnabled = false,
                                            .AdGizleEnabled = false,
                                            .KurEnabled = true};

// Replaces only the last ending: MAAS.TXT with .xls gives MAAS.xls, and a.b.txt with .xls gives
// a.b.xls. A name without an ending just gets one, and an empty `ending` yields the bare stem, as
// ShowBank needs it.
QString WithEnding(const QString& name, const QString& ending) {
    const QString suffix = QFileInfo(NativePath(name)).suffix();
    return name.chopped(suffix.isEmpty() ? 0 : suffix.size() + 1) + ending;
}

// A file name without a folder belongs to `usualFolder`, or to the clerk's documents if that folder doesn't exist.
QString FullPath(const QString& name, const QString& usualFolder) {
    // absoluteFilePath returns a name that is already absolute unchanged, so a folder chosen by
    // the clerk is kept.
    return QDir(QFileInfo(usualFolder).isDir() ? usualFolder : DocumentsFolder()).absoluteFilePath(NativePath(name));
}

enum class Owner { ThisCompany, AnotherCompany };

// Whether `owner` already uses this name for a file, since all companies and banks write into the same folder. Stored
// names may begin with that folder. MAAS (wages) and FARK (difference) count as the same name, since SetFileName
// exchanges them.
bool IsFileNameUsedBy(Owner owner, const QString& name) {
    // Drops the leading MAAS or FARK, so `name` must begin with one of them and have no ending.
    // MAAS-12 leaves "-12.%", which is searched as %MAAS-12.% and %FARK-12.%. The dot keeps MAAS
    // from matching MAAS-12.TXT.
    const QString rest = name.mid(4) + u".%"_s;
    return HasRow(Sql(u"SELECT ISYERI FROM BANKA_TEXT WHERE ISYERI %1 %2 AND (TEXT_ISMI LIKE %3 OR TEXT_ISMI LIKE %4)",
                      Raw(owner == Owner::ThisCompany ? u"="_s : u"<>"_s), CurrentCompany(), u"%MAAS"_s + rest,
                      u"%FARK"_s + rest));
}

// Only as many payments as fit on the screen get a line each. Of the others, the employee numbers are listed.
QString LeftOutText(const std::vector<LeftOutPayment>& leftOut) {
    constexpr size_t mostLines = 15;
    constexpr qsizetype mostNumbers = 100;
    QStringList lines{u"Dosyaya alınmayan ödemeler:"_s}, others;
    for (const LeftOutPayment& payment : leftOut) {
        // The heading already counts as one line, so `<=` lets exactly 15 payments through. With
        // 120 payments left out, 105 go to `others`, of which 100 are listed by number and the
        // last line counts the remaining 5.
        if (size_t(lines.size()) <= mostLines)
            lines.append(u"%1 %2: %3"_s.arg(payment.employee, payment.name, payment.why));
        else
            others.append(payment.employee);
    }
    if (!others.isEmpty())
        lines.append(u"Şu personelin ödemesi de dosyaya alınmadı (sicil no): "_s +
                     others.mid(0, mostNumbers).join(u", "));
    if (others.size() > mostNumbers)
        lines.append(u"... ve dosyaya alınmayan %1 ödeme daha."_s.arg(others.size() - mostNumbers));
    return lines.join(u"\r\n");
}

// The total of a script's file is not shown, since only the script knows what it pays.
QString ClosingMessage(const SalaryFile& file, bool withAmount) {
    // Without a path there is no file to report, but remarks and left-out payments still appear.
    // The result is empty if there is nothing to tell, and the caller then shows no message.
    QStringList lines;
    if (!file.path.isEmpty()) {
        lines.append(u"Dosya oluşturma işlemi tamamlandı."_s);
        if (withAmount) lines.append(u"Aktarılan Tutar : "_s + FormatTransferAmount(AmountDecimals(), file.total));
        lines.append(u"Aktarılan Kişi Sayısı : "_s + FormatFloat(u"#,##0"_s, file.count));
        lines.append(u"Dosya : "_s + QDir::toNativeSeparators(file.path));
    }
    if (!file.remarks.isEmpty()) lines.append(u"\r\n"_s + file.remarks.join(u"\r\n"));
    if (!file.leftOut.empty()) lines.append(u"\r\n"_s + LeftOutText(file.leftOut));
    // Trimming removes the blank line in front of the remarks or the left-out payments when no
    // file details precede them.
    return lines.join(u"\r\n").trimmed();
}

}  // namespace

void TBankaTextOlustur::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormCreate(Sender);
    GirCikKisitAt = false;  // includes employees who left in an earlier month, as the payment run may pay them
    needsEmployeeMonth = false;
    // Must be set before a layout is selected, because this is how the manager's choice of inputs
    // reaches the controls.
    fBankTextFileManager.OnArrangeForm = [this](const TAccessibilityOfForm& inputs) { ArrangeForm(inputs); };
    for (const QString& name : fBankTextFileManager.BankList()) BankList->Items()->Add(name);
    // Has to be read between the two loops. Entries below this count are layouts, and those from
    // it onwards are scripts in the order of VBSFilePath, so sorting the list or inserting into it
    // would break ChosenLayout and ChosenScript.
    layoutCount_ = BankList->Items()->Count();
    VBSFilePath = FindBankScripts();
    for (const QString& path : VBSFilePath)
        BankList->Items()->Add(RemoveText(u".MaasOdemeVBS"_s, QFileInfo(path).fileName()) + u"(VBS)"_s);

    if (IsVersionAtLeast4014()) firma_IBAN->SetDataField(u"FIRMA_IBAN"_s);
    firma_IBAN->SetVisible(IsVersionAtLeast4014());
    firma_IBAN_L->SetVisible(IsVersionAtLeast4014());
    Kurtarih->SetDateTime(Today());
    // Puts the inputs into their default state until a layout or script is chosen.
    ArrangeForm({});

    BTEXTQ->OnPluginNotify = [this](TXQuery*, int eventId) { NotifyPlugins(eventId); };
    BTEXTQ->SQL()->SetText(u"SELECT * FROM BANKA_TEXT WHERE "_s + BuildWorkplaceFilter());
    BTEXTQ->Open();
}

void TBankaTextOlustur::FormShow(TObject* Sender) {
    TZuvuOnSorguFormEk::FormShow(Sender);
    if (sirket1->CanFocus()) sirket1->SetFocus();
}

// --- The bank's parameters ---

QString TBankaTextOlustur::Parameter(QStringView column) const { return Text(*BTEXTQ, column); }

// Assigns only a value that differs, so that SetFileName and the other helpers can run repeatedly
// without changing a row that is already right.
void TBankaTextOlustur::SetParameter(QStringView column, const QString& value) {
    if (Parameter(column) != value) BTEXTQ->FieldByName(column)->SetAsString(value);
}

// Fills a new row but leaves BANKA_KODU empty, which tells ShowBank that no bank is shown yet. The
// file is called MAAS.TXT, unless another company has that name. Company 5, for example, then gets
// MAAS-5.TXT.
void TBankaTextOlustur::BTEXTQAfterInsert(TObject*) {
    SetParameter(u"ISYERI", CurrentCompany());
    const bool isOthers = IsFileNameUsedBy(Owner::AnotherCompany, u"MAAS"_s);
    SetParameter(u"TEXT_ISMI", isOthers ? u"MAAS-%1.TXT"_s.arg(GetSafeFileName(CurrentCompany())) : u"MAAS.TXT"_s);
    SetParameter(u"ODEME_TURU", u"M"_s);
    BTEXTQ->FieldByName(u"GONDERME_TAR")->SetAsDateTime(Today());
    BTEXTQ->FieldByName(u"ODEME_TAR")->SetAsDateTime(Today());
}

// Some layouts disable the edit of the bank's code, but the clerk can still choose another bank here.
void TBankaTextOlustur::Banka_kodu_rehClick(TObject*) {
    const QString code = Pick(BankLookup());
    if (code.isEmpty()) return;
    ShowBank(code);
    if (banka_kodu->CanFocus()) banka_kodu->SetFocus();
}

// An empty code is refused only if the focus has moved to another control within genel_kisit. The
// clerk can therefore still go elsewhere in the window without naming a bank.
void TBankaTextOlustur::banka_koduExit(TObject*) {
    const QString code = banka_kodu->TypedKey().trimmed();
    if (!code.isEmpty()) return ShowBank(code);
    if (genel_kisit->ContainsControl(ActiveControl())) RefuseQuietly(*banka_kodu, GetIdText(NoBankText));
}

// Shows the stored parameters of a bank, or prepares a row for a bank that has none. The code is
// checked before the clerk is asked about unsaved input, so a mistyped code leaves the current row
// as it is.
void TBankaTextOlustur::ShowBank(const QString& code) {
    const QString shown = Parameter(u"BANKA_KODU");
    if (CompareAsDatabase(code, shown) == 0) return;
    const std::optional<QString> storedName = ReadText(
        Sql(u"SELECT BANKA_ISMI FROM BANKA_TEXT WHERE %1 AND BANKA_KODU=%2", Raw(BuildWorkplaceFilter()), code));
    // A stored row may lack the bank's name, so an empty name is looked up just as for a bank
    // without a row.
    const std::optional<QString> name = storedName.value_or(QString()).isEmpty() ? BankNameOf(code) : storedName;
    // The code below relies on Refuse not returning, since it dereferences `name`.
    if (!name) Refuse(*banka_kodu, u"Girdiginiz banka kodu tanimli değil. "_s);
    // With no bank shown there is no other bank's record to leave, so the clerk isn't asked.
    if (!shown.isEmpty() && !MayLeaveRecord(*BTEXTQ)) Abort();

    if (storedName) {
        BTEXTQ->FindKey({CurrentCompany(), code});
    } else {
        // If no bank was shown yet, what the clerk has already entered is kept for this bank.
        if (!shown.isEmpty()) BTEXTQ->State() == TDataSetState::Insert ? BTEXTQ->Cancel() : BTEXTQ->Insert();
        SetParameter(u"BANKA_KODU", code);
        const QString file = Parameter(u"TEXT_ISMI"), stem = WithEnding(file, {});
        // Keeps the files of two banks of one company apart. If MAAS is taken, MAAS.TXT becomes
        // MAAS-62.TXT for bank 62. The prefix must be tested first, because IsFileNameUsedBy
        // blindly cuts off four characters.
        if ((stem.startsWith(u"MAAS") || stem.startsWith(u"FARK")) && IsFileNameUsedBy(Owner::ThisCompany, stem))
            SetParameter(u"TEXT_ISMI", stem + u'-' + GetSafeFileName(code) + file.mid(stem.size()));
    }
    SetParameter(u"BANKA_ISMI", *name);
    // Keeps the code in an edit of its own, from which btnOkuClick later takes the bank to show.
    edtBankaKodu->SetText(code);
    SetFileName();
}

// Ignores the change that banka_text_DSDataChange makes when it displays a row. Otherwise merely
// viewing a bank would write to its record.
void TBankaTextOlustur::banka_sifresiChange(TObject*) {
    if (!isShowingRow_ && BTEXTQ->Active()) StorePassword();
}

// The column holds the password in converted form, and the edit shows the plain one. The flag
// gives the direction: true before storing, false before showing.
void TBankaTextOlustur::StorePassword() {
    QString password = banka_sifresi->Text();
    ConvertStoredPassword(password, true);
    SetParameter(u"BANKA_SIFRESI", password);
}

// Without a field, the whole row has changed and the password edit must be refilled by hand. With
// a field, only the firm code and the payroll number matter, since some layouts build the file's
// name from them.
void TBankaTextOlustur::banka_text_DSDataChange(TObject*, TField* Field) {
    if (!Field) {
        const QScopedValueRollback showing(isShowingRow_, true);
        QString password = Parameter(u"BANKA_SIFRESI");
        ConvertStoredPassword(password, false);
        if (password != banka_sifresi->Text()) banka_sifresi->SetText(password);
        return;
    }
    const TBanka* layout = ChosenLayout();
    const bool isFirmCode = SameName(Field->FieldName, u"FIRMA_KODU");
    if (!layout || !(isFirmCode || SameName(Field->FieldName, u"BORDRO_NO"))) return;
    if (layout->ChangeFileName())
        SetFileName();
    else if (layout->GetBankType() == btZiraat)
        SetParameter(u"TEXT_ISMI", PadLeft(Parameter(u"FIRMA_KODU").left(12), 12, u'0') +
                                       PadLeft(Parameter(u"BORDRO_NO").left(3), 3, u'0') + u".TXT"_s);
}

// Plugins get the record without the bank password. The key to erase is taken from the field
// itself, because it must match the spelling in the record exactly.
void TBankaTextOlustur::NotifyPlugins(int eventId) {
    Json record = ParseJson(RecordToJsonText(*BTEXTQ));
    record.erase(BTEXTQ->FieldByName(u"BANKA_SIFRESI")->FieldName.toStdString());
    GetMainForm()->NotifyDataForPlugins(eventId, JsonText(record));
}

// Some layouts write several files or choose their names themselves, so for these TEXT_ISMI holds
// a folder instead of a file.
void TBankaTextOlustur::Button1Click(TObject*) {
    if (const TBanka* layout = ChosenLayout(); layout && layout->WritesIntoFolder()) {
        TFolderDialog dialog;
        dialog.Title = u"Dosya yolu"_s;
        if (dialog.Execute()) SetParameter(u"TEXT_ISMI", dialog.Folder);
        return;
    }
    TOpenDialog dialog;
    dialog.FileName = FullPath(Parameter(u"TEXT_ISMI"), RapSvDir);
    if (dialog.Execute()) SetParameter(u"TEXT_ISMI", dialog.FileName);
}

// Clears a rate that was looked up for the previous currency, or euros would be paid at the rate of the dollar.
void TBankaTextOlustur::DovTipChange(TObject*) {
    // The rate has passed through the text of the edit, so it is compared with a tolerance. If
    // 32.5 was looked up and the clerk typed 33, the rate counts as his own and stays.
    if (lookedUpRate_ && std::abs(Kur->AsFloat() - *lookedUpRate_) < 1e-4) Kur->SetText(u"0"_s);
    lookedUpRate_.reset();
}

// Fetches the selling rate for the chosen currency and date. If there is none, the rate already
// entered stays. The fetched rate is remembered so that DovTipChange can recognise it.
void TBankaTextOlustur::KurtarihExit(TObject*) {
    const auto rate = SellingRateOn(DovTip->AsInteger(), Kurtarih->Date());
    if (!rate) return;
    lookedUpRate_ = rate;
    Kur->SetText(FloatToText(*rate));
}

// Runs after the base class has handled the button. btnSakla goes straight on to writing the file
// if a bank is shown. Any other sender brings back the bank in edtBankaKodu and then treats the
// list as if the clerk had just left it.
void TBankaTextOlustur::btnOkuClick(TObject* Sender) {
    TZuvuOnSorguFormEk::btnOkuClick(Sender);
    if (Sender == btnSakla) {
        if (!Parameter(u"BANKA_KODU").trimmed().isEmpty()) RaporBtn1->Click();
    } else if (!edtBankaKodu->Text().isEmpty()) {
        ShowBank(edtBankaKodu->Text());
        BankListExit(BankList);
    }
}

// --- The layout ---

TBanka* TBankaTextOlustur::ChosenLayout() const {
    // Gives null both for no choice (-1) and for a script, so callers that must tell these apart
    // check ItemIndex first.
    const int index = BankList->ItemIndex();
    return index >= 0 && index < layoutCount_ ? &fBankTextFileManager.GetBankByIndex(index) : nullptr;
}

// With 30 layouts, entry 31 is the script at position 1. An index outside the list gives an empty
// string.
QString TBankaTextOlustur::ChosenScript() const { return VBSFilePath.value(BankList->ItemIndex() - layoutCount_); }

// Also called for each layout that the clerk only passes in the list, so it adapts the inputs but stores nothing.
void TBankaTextOlustur::BankListSelect(TObject*) {
    if (BankList->ItemIndex() < 0) return;
    const TBanka* layout = ChosenLayout();
    // A layout arranges the form through the OnArrangeForm callback, but a script is unknown to
    // the manager and has to be handled directly.
    layout ? fBankTextFileManager.ChangeSelectedBank(BankList->ItemIndex()) : ArrangeForm(ScriptInputs);
    SetInputCaptions(layout ? layout->GetBankType() : btAny);
}

// Stores what the final choice implies, unlike BankListSelect. That method is repeated here
// because btnOkuClick calls this one without any selection event.
void TBankaTextOlustur::BankListExit(TObject* Sender) {
    if (BankList->ItemIndex() < 0) return;
    BankListSelect(Sender);
    if (BTEXTQ->FieldByName(u"GONDERME_TAR")->AsDateTime() <= 0)
        BTEXTQ->FieldByName(u"GONDERME_TAR")->SetAsDateTime(Today());
    const TBanka* layout = ChosenLayout();
    // Only a new record gets the first payroll number, so a number that was deliberately cleared
    // in a stored record stays empty.
    if (layout && layout->GetBankType() == btZiraat && BTEXTQ->State() == TDataSetState::Insert &&
        Parameter(u"BORDRO_NO").isEmpty())
        SetParameter(u"BORDRO_NO", u"001"_s);
    SetFileName();
}

// Enabling is more than appearance: CheckInputs skips most disabled inputs, and EnteredInfo passes
// them on as empty or zero. A control missing from this table would keep the state of the previous
// layout.
void TBankaTextOlustur::ArrangeForm(const TAccessibilityOfForm& inputs) {
    const std::pair<TControl*, bool> controls[] = {
        {firma_kodu, inputs.FirmaKoduEnabled},
        {odeme_turu, inputs.OdemeTuruEnabled},
        {uygulama_adi, inputs.UygulamaAdiEnabled},
        {firma_sube_kodu, inputs.FirmaSubeKoduEnabled},
        {firma_hesap_kodu, inputs.FirmaHesapKoduEnabled},
        {firma_ekhesap_kodu, inputs.FirmaEkHesapKoduEnabled},
        {firma_IBAN, inputs.FirmaIBANEnabled},
        {banka_sifresi, inputs.BankaSifresiEnabled},
        {bordro_no, inputs.BordroNoEnabled},
        {referans, inputs.ReferansEnabled},
        {baciklama, inputs.BAciklamaEnabled},
        {gonderme_tar, inputs.GondermeTarEnabled},
        {odeme_tar, inputs.OdemeTarEnabled},
        {banka_kodu, inputs.BankaKoduEnabled},
        {banka_ad, inputs.BankaAdEnabled},
        {odeme_saat, inputs.OdemeSaatEnabled},
        {text_ismi, inputs.TextIsmiEnabled},
        {Button1, inputs.Button1Enabled},
        {AdGizle, inputs.AdGizleEnabled},
        {DovTip, inputs.DovTipEnabled},
        {Dovreh, inputs.DovRehEnabled},
        {Kurtarih, inputs.KurTarihEnabled},
        {Kurtarih_L, inputs.KurTarihEnabled},
        {Kur, inputs.KurEnabled},
    };
    for (const auto& [control, enabled] : controls) control->SetEnabled(enabled);
}

// Sets each caption on every call, so that the wording of one bank doesn't remain after another is
// chosen.
void TBankaTextOlustur::SetInputCaptions(TBankType bank) {
    const bool isZiraat = bank == btZiraat, isVakifbank = bank == btVakifbank;
    bordro_no_L->SetCaption(isZiraat ? u"Ödeme Kodu"_s : u"Bordro No"_s);
    referans_L->SetCaption(isZiraat ? u"Bordro Açıklama"_s : u"Referans"_s);
    firma_kodu_L->SetCaption(isZiraat      ? u"Kurum Müşteri No"_s
                             : isVakifbank ? u"Kurum Kodu"_s
                                           : GetIdText(FirmCodeText));
    firma_hesap_kodu_L->SetCaption(isVakifbank ? u"Müşteri No"_s : GetIdText(FirmAccountText));
}

// Adapts the file's name to the run and the layout. A folder gets no file ending, and a name that already has the right
// ending keeps its spelling, which the bank may require.
void TBankaTextOlustur::SetFileName() {
    if (BankList->ItemIndex() < 0) return;  // without a chosen layout, the clerk may only be viewing the parameters
    // Wages and differences get different names, since the file of the wages may not have been sent yet. A name that
    // the clerk chose himself stays.
    QString from = u"FARK"_s, to = u"MAAS"_s;
    // After a run for differences MAAS.TXT becomes FARK.TXT, and after a run for wages it is
    // changed back. Only a name that begins with the word is touched, not one with a folder in
    // front.
    if (LastRunPaysDifference()) std::swap(from, to);
    if (const QString name = Parameter(u"TEXT_ISMI"); name.startsWith(from))
        SetParameter(u"TEXT_ISMI", to + name.mid(from.size()));
    const TBanka* layout = ChosenLayout();
    if (!layout || layout->WritesIntoFolder()) return;
    // The whole name follows the firm code here, so the MAAS or FARK prefix doesn't survive.
    if (layout->ChangeFileName()) return SetParameter(u"TEXT_ISMI", Parameter(u"FIRMA_KODU") + u".DAT"_s);
    const QString name = Parameter(u"TEXT_ISMI");
    // For a spreadsheet layout MAAS.TXT becomes MAAS.xls, while for the other layouts it already
    // fits, because case is ignored.
    const QString ending = layout->GetBankFileType() == bftExcel ? u".xls"_s : u".txt"_s;
    if (!name.isEmpty() && !name.endsWith(ending, Qt::CaseInsensitive))
        SetParameter(u"TEXT_ISMI", WithEnding(name, ending));
}

// --- The file ---

void TBankaTextOlustur::CheckInputs(const TBanka& layout) {
    // Disabled edits are skipped, since the clerk couldn't fill them in.
    for (TCustomEdit* edit : std::initializer_list<TCustomEdit*>{firma_sube_kodu, firma_hesap_kodu, banka_sifresi})
        if (edit->Enabled() && edit->Text().trimmed().isEmpty()) RefuseQuietly(*edit, GetIdText(EmptyFieldText));
    // A length of zero means that the layout sets no fixed length.
    if (const int length = layout.GetSifreUzunluk(); length > 0 && banka_sifresi->Text().size() != length)
        RefuseQuietly(*banka_sifresi, u"Banka şifresi %1 karakter olmalı."_s.arg(length));
    // The whole part of the value is the day and the fraction the time. A value of 0.5 is
    // therefore noon without a date and counts as missing.
    if (odeme_tar->Enabled() && BTEXTQ->FieldByName(u"ODEME_TAR")->AsDateTime() < 1)
        Refuse(*odeme_tar, u"ÖDEME TARİHİ GİRİNİZ ! "_s);
    if (DovTip->Enabled() && DovTip->AsInteger() < 1) RefuseQuietly(*DovTip, u"Döviz tipini giriniz."_s);
    if (Kur->Enabled() && Kur->AsFloat() <= 0) RefuseQuietly(*Kur, u"Döviz kurunu giriniz."_s);
}

// Collects the inputs for the writer. A disabled input may still show a value stored for another
// layout, so it is passed on as empty or zero rather than as shown.
TInfo TBankaTextOlustur::EnteredInfo() const {
    const auto text = [](const TDBNEdit* edit) {
        return edit->Enabled() && edit->Field() ? edit->Field()->AsString() : QString();
    };
    // An empty or negative date becomes 0. ODEME_TAR is read twice below, since the payment date
    // and the payment time share this column.
    const auto date = [this](const TControl* edit, QStringView column) {
        return edit->Enabled() ? std::max(BTEXTQ->FieldByName(column)->AsDateTime(), 0.0) : 0;
    };
    TInfo info{.BankaKodu = Parameter(u"BANKA_KODU").trimmed(),
               .BankaAdi = Parameter(u"BANKA_ISMI"),
               .FirmaKodu = text(firma_kodu),
               .FirmaSubeKodu = text(firma_sube_kodu),
               .FirmaHesapKodu = text(firma_hesap_kodu),
               .FirmaIBAN = text(firma_IBAN),
               .FirmaEkHesapKodu = text(firma_ekhesap_kodu),
               .Kur = Kur->Enabled() ? Kur->AsFloat() : 0,
               .OdemeTuru = text(odeme_turu),
               .BankaAciklama = text(baciklama),
               .Referans = text(referans),
               .BordroNo = text(bordro_no),
               .BankaSifresi = banka_sifresi->Enabled() ? banka_sifresi->Text() : QString(),
               .DosyaAdi = FullPath(Parameter(u"TEXT_ISMI"), RapSvDir),
               .UygulamaAdi = text(uygulama_adi),
               .GondermeTar = date(gonderme_tar, u"GONDERME_TAR"),
               .OdemeTarihi = date(odeme_tar, u"ODEME_TAR"),
               .OdemeSaati = date(odeme_saat, u"ODEME_TAR")};
    CompleteSalaryFileInfo(info, IsyeriKisit(), DovTip->Enabled() ? DovTip->AsInteger() : 0);
    return info;
}

// Builds the employee query from the clerk's restrictions and sort order, and hands it with the
// inputs to the layout or the script. The caller must have made sure that one of them is chosen.
SalaryFile TBankaTextOlustur::WriteFile() {
    // Clears the status line even if writing ends with an exception.
    const auto cleared = qScopeGuard([this] { ShowStatus(*this, {}); });
    TXQuery employees(nullptr);
    employees.SQL()->SetText(TXQuery::SQLWithNoLock(u"SELECT ISYERI, SICILNO, ADI, SOYADI FROM SICILAYOTR"_s));
    SetWhereClause_NoSheet(employees);
    SetOrderByClause_NoSheet(employees);
    const SalaryFileOrder order{.employees = employees,
                                .info = EnteredInfo(),
                                .hidesNames = AdGizle->Enabled() && AdGizle->Checked(),
                                .progress = [this](const QString& step) { ShowStatus(*this, step); }};
    TBanka* layout = ChosenLayout();
    return layout ? WriteSalaryFile(*layout, order) : WriteSalaryFileByScript(ChosenScript(), order);
}

// Runs the checks, the payment file and the storing of the parameters in that order. A refusal
// therefore leaves no file behind, and the parameters are posted only after an attempt that didn't
// fail.
void TBankaTextOlustur::RaporBtn1Click(TObject* Sender) {
    // Moving the focus makes the control being edited run its exit handling, so its last input is
    // in the record before the checks read it.
    RaporBtn1->SetFocus();
    // Without the right to insert, the changed parameters are dropped and the window closes.
    if (!CheckRightWithMessage(InsertOperation)) {
        BTEXTQ->Cancel();
        return Close();
    }
    if (BankList->ItemIndex() < 0) RefuseQuietly(*BankList, u"Banka tipini seçiniz."_s);
    if (Parameter(u"BANKA_KODU").trimmed().isEmpty()) RefuseQuietly(*banka_kodu, GetIdText(NoBankText));
    const TBanka* layout = ChosenLayout();
    if (layout) CheckInputs(*layout);
    if (text_ismi->Enabled() && Parameter(u"TEXT_ISMI").trimmed().isEmpty())
        RefuseQuietly(*text_ismi, GetIdText(EmptyFieldText));
    // Called only after all checks, since it shows the first page. If a refusal then led to another page, the clerk's
    // restrictions would be lost.
    TZuvuOnSorguFormEk::RaporBtn1Click(Sender);
    ShowMessageBox(
        u"Banka Hesap No ve Kontrol Sayısının Personellerin Banka Hesap Numaralarına Girildiği Varsayılır !.."_s,
        InformationMessage);

    const QString message = ClosingMessage(WriteFile(), layout != nullptr);
    // The file has been written, so the clerk must learn who is missing in it, even if storing the parameters fails.
    if (!message.isEmpty()) ShowMessageBox(message, InformationMessage);
    // The message has brought this window to the front, but the clerk still has to send the online order from its own
    // window.
    if (layout && layout->GetBankFileType() == bftOnline)
        for (TForm* form : Screen().Forms())
            if (dynamic_cast<TfrmPersonelMaasOnline*>(form)) {
                form->BringToFront();
                break;
            }
    StorePassword();
    // Nothing was changed, so there is nothing to post.
    if (BTEXTQ->State() == TDataSetState::Browse) return;
    // Read before Post, so that FindKey can return to this bank's row afterwards.
    const QString code = Parameter(u"BANKA_KODU");
    BTEXTQ->Post();
    BTEXTQ->FindKey({CurrentCompany(), code});
}

#include "moc_banka_text_olustur.cpp"
