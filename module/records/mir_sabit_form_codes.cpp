// The codes on the first page of the card. Some must already exist, others are added to their tables when they are new,
// and some are checked in the accounting database.

#include "framework/controls/control_text.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"
#include "module/common/account_codes.h"
#include "module/common/mir_zel_op_obj.h"
#include "module/records/mir_sabit_form.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/table_editor_parts.h"

namespace {

// Reads the bound field rather than the control's text. Because the result is trimmed, a code of
// spaces counts as empty in every test below.
QString CodeIn(const TDBNEdit& edit) { return edit.Field()->AsString().trimmed(); }

void RefuseUnknown(TDBNEdit& edit, const QString& kind) {
    RefuseQuietly(edit, u"%1 %2 tanımlı değil."_s.arg(CodeIn(edit), kind));
}

}  // namespace

// --- Payroll codes ---

// New codes are stored only with the card, so an abandoned card leaves none.
void TMirSabitForm::StoreNewCodes() const {
    // One pair of statements serves all six tables, since each has the columns grup_kod and
    // isletme_kodu. The table name goes in through Raw because it is an identifier, while the code
    // is passed as a value.
    const std::pair<TDBNEdit*, QString> groupings[] = {{grup_kodu, u"PERGRUP"_s}, {kod1, u"PERKOD1"_s},
                                                       {kod2, u"PERKOD2"_s},      {kod3, u"PERKOD3"_s},
                                                       {kod4, u"PERKOD4"_s},      {kod5, u"PERKOD5"_s}};
    // An empty code is skipped, and so is one that its table already has. If kod3 holds A1 and
    // PERKOD3 lacks it, the row (A1, -1) is added there.
    for (const auto& [edit, table] : groupings)
        if (const QString code = CodeIn(*edit);
            !code.isEmpty() && !HasRow(Sql(u"select grup_kod from %1 where grup_kod = %2", Raw(table), code)))
            ExecuteSql(Sql(u"insert into %1 (grup_kod,isletme_kodu) values (%2,-1)", Raw(table), code));
    if (const QString code = CodeIn(*MESLEGI);
        !code.isEmpty() && !HasRow(Sql(u"select kod from meslek where kod = %1", code)))
        ExecuteSql(Sql(u"INSERT INTO MESLEK (KOD) VALUES (%1)", code));
}

void TMirSabitForm::MESLEGIExit(TObject*) { ShowCodeNames(); }

// The names are refreshed before the check, so they already belong to the typed code when
// CheckUnion refuses it.
void TMirSabitForm::sendikaExit(TObject*) {
    ShowCodeNames();
    CheckUnion();
}

void TMirSabitForm::CheckUnion() {
    const QString code = CodeIn(*sendika);
    // This compares text, not numbers: an empty code and "0" mean no union and aren't looked up,
    // while "5" and "05" are.
    if (code > u"0"_s && !HasRow(Sql(u"select ADI from sendika where sendika_kod = %1", code)))
        Refuse(*sendika,
               u"%1 kodlu bir sendika yok. Listeden seçiniz ya da 18 numaralı programda tanımlayınız."_s.arg(code));
}

// Suggests the project that belongs to the detail code. A project that was already entered is
// never replaced, and nothing is written unless the employee month itself is being edited.
void TMirSabitForm::detay_kodExit(TObject*) {
    if (!IsBeingChanged() || !EditsEmployeeMonth() || CodeIn(*detay_kod).isEmpty() || !CodeIn(*Projekodu).isEmpty())
        return;
    if (const auto project = ReadText(Sql(u"select PROJE_KODU from detacik where detaykod = %1", CodeIn(*detay_kod))))
        Projekodu->Field()->SetAsString(*project);
}

// --- Accounting codes ---

bool TMirSabitForm::IsBeingChanged() const { return MirSabitQ->State() != TDataSetState::Browse; }

// Returns no login while the card is only viewed, so that the clerk needn't wait for another database.
std::optional<TLookupLogin> TMirSabitForm::LoginToCheck(const TDBNEdit& edit) const {
    // No login also results when AccountingLogin has none for the company. The exit handlers treat
    // both cases alike and skip their check, so a blank code passes here.
    return IsBeingChanged() && !CodeIn(edit).isEmpty() ? AccountingLogin(Sirket()) : std::nullopt;
}

void TMirSabitForm::carimuhkoduExit(TObject*) {
    const std::optional<TLookupLogin> login = LoginToCheck(*carimuhkodu);
    if (!login) return;
    const QString typed = CodeIn(*carimuhkodu);
    // The lookups work on this copy and may change it; the typed code is kept for the comparison
    // at the end.
    QString account = typed;
    QString name;
    bool isAccount = false;
    // This branch refuses nothing: a code that it doesn't recognise stays as typed.
    if (UsesZelOpenX()) {
        // The order matters: CheckMuhHesapKodu runs before the query, which then searches for the
        // account as that call left it. With the setting H, only a code that contains a hyphen is
        // tried as an account.
        isAccount =
            (Session().Muh_Ozel().Hes_Sev_Sab() != u'H' || typed.contains(u'-')) && CheckMuhHesapKodu(account) &&
            TMirZelOpObj(Sirket()).Query->Open(Sql(u"select hs_adi,agm from muplan where hesap_kodu=%1", account));
    } else {
        isAccount = GetMuhHesapAdi(account, name, *login);
        // A code that is no ledger account may still be in casabit, so it is refused only when
        // both lookups fail. The second one uses the code as typed.
        if (!isAccount && !HasAccountingRow(*login, Sql(u"select cari_kod from casabit where cari_kod = %1", typed)))
            RefuseUnknown(*carimuhkodu, u"cari ya da muhasebe kodu"_s);
    }
    // The field is written only if the lookup changed the code, so leaving the control otherwise
    // doesn't touch the record.
    if (isAccount && account != typed) carimuhkodu->Field()->SetAsString(account);
}

void TMirSabitForm::MuhrefkodExit(TObject*) {
    const std::optional<TLookupLogin> login = LoginToCheck(*Muhrefkod);
    if (login &&
        !HasAccountingRow(*login, Sql(u"SELECT GRUP_KOD FROM MUHAREF WHERE GRUP_KOD = %1", CodeIn(*Muhrefkod))))
        RefuseUnknown(*Muhrefkod, u"referans kodu"_s);
}

void TMirSabitForm::ProjekoduExit(TObject*) {
    constexpr int noProject = 14612;
    // A missing project is refused only where the setting is E. This needs no accounting login, so
    // it comes before the lookup, which skips empty codes.
    if (IsBeingChanged() && EditsEmployeeMonth() && CodeIn(*Projekodu).isEmpty() &&
        Session().Proje_Uygulamasi() == u'E')
        Refuse(*Projekodu, noProject);
    const std::optional<TLookupLogin> login = LoginToCheck(*Projekodu);
    if (login &&
        !HasAccountingRow(*login, Sql(u"SELECT proje_KODU FROM PROJE WHERE PROJE_KODU = %1", CodeIn(*Projekodu))))
        RefuseUnknown(*Projekodu, u"proje kodu"_s);
}

// Unlike LoginToCheck, this also works while the card is only viewed or the field is empty, and it
// tells the user when there is no login. Callers then open no list.
std::optional<TLookupLogin> TMirSabitForm::LoginToPick(TDBNEdit& edit) {
    if (edit.CanFocus()) edit.SetFocus();
    std::optional<TLookupLogin> login = AccountingLogin(Sirket());
    if (!login)
        ShowMessageBox(
            u"Liste açılamadı: bu işyerinin muhasebe veritabanı tanımlı değil. Sistem yöneticinize başvurunuz."_s,
            InformationMessage);
    return login;
}

// The picker leaves its choice in ThreadLastValue, which is therefore read right after the call
// and only if that returned true.
void TMirSabitForm::carimuhkodu_rehber_btnClick(TObject*) {
    if (const auto login = LoginToPick(*carimuhkodu); login && CallCariMuhasebeRehber(*login))
        SetControlText(carimuhkodu, ThreadLastValue);
}

void TMirSabitForm::MuhrefkodRehberClick(TObject*) {
    constexpr int accounting = 12;
    const auto text = [](int number) { return GetTextById(number, accounting); };
    if (const auto login = LoginToPick(*Muhrefkod))
        PickInto(*Muhrefkod, {.table = u"MUHAREF"_s,
                              .columns = {{u"Grup_Kod"_s, text(539)}, {u"Grup_Isim"_s, text(540)}},
                              .title = text(650),
                              .login = login});
}

// The login only decides whether the list may open; PickProject gets the company row instead.
void TMirSabitForm::ProjeRehClick(TObject*) {
    if (LoginToPick(*Projekodu)) SetControlText(Projekodu, PickProject(Sirket()));
}
