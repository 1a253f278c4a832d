/*
 * Lets the user choose an employee in a modal window and treats the choice according to his
 * company. RehberBtn1Click fills the edits from a look-up, and TamamBtnClick compares the company
 * with the session's. The same company gives mrCancel with the number in ChosenHere; another one
 * is written to the registry and gives mrOk. The opener must therefore look at ChosenHere even
 * after mrCancel.
 */
#include "module/shell/sicil_sec_form.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/scramblers.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/sql_text.h"
#include "module/common/payroll_session.h"
#include "platform/controls/standard.h"
#include "platform/services/settings_registry.h"
#include "module/shell/payroll_lookups.h"

#include "module/shell/sicil_sec_form.form.inc"

// Asks the database's catalog for TBLOZLUK, because selecting from a missing table would fail.
bool HasPersonnelFiles() {
    return HasRow(IsSqlServer() ? u"SELECT * FROM sys.tables WHERE NAME='TBLOZLUK'"_s
                                : u"select table_name from user_tables where table_name='TBLOZLUK'"_s);
}

// Only hides the form: the code that opened it deletes it.
void TSicilSecForm::FormClose(TObject*, TCloseAction& Action) { Action = caHide; }

void TSicilSecForm::RehberBtn1Click(TObject*) {
    constexpr int commonPayroll = 300;
    const auto text = [](int number) { return GetTextById(number, commonPayroll); };
    // Limits the look-up to companies that TBLKULLANP lists for this user. Number and scrambled
    // name must both match.
    const QString own = Sql(u"ISYERI IN (SELECT ISYERI FROM TBLKULLANP WHERE KULLANICI_NO=%1 AND KULLANICI_ISIM=%2)",
                            Session().Zelvar_User(), ScrambledUserName(Session().Zelvar_User_Name()));
    // Four of the five columns come back, separated by semicolons; the exit date is only shown.
    const QString picked = Pick({.table = HasPersonnelFiles() ? u"OZLUK_SICIL"_s : u"TBLSICIL"_s,
                                 .columns = {{u"ISYERI"_s, text(45), ftString},
                                             {u"SICILNO"_s, text(46), ftString},
                                             {u"ADI"_s, text(47), ftString},
                                             {u"SOYADI"_s, text(48), ftString},
                                             {u"Cikistar"_s, text(49), ftDate}},
                                 .title = text(44),
                                 .restriction = own,
                                 .returnCount = 4});
    // Splitting an empty text still gives one part, so the test for fewer than two also covers a
    // cancelled look-up.
    const QStringList chosen = picked.split(u';');
    if (chosen.size() < 2) return;
    Isyeri->SetText(chosen[0]);
    sicilno->SetText(chosen[1]);
    isim->SetText(chosen.sliced(2).join(u' '));
}

void TSicilSecForm::TamamBtnClick(TObject*) {
    const QString company = Isyeri->Text().trimmed();
    // An empty company means the current one, so a number typed alone is enough.
    if (company.isEmpty() || company == PayrollSession().IsYeri().trimmed()) {
        ChosenHere = sicilno->Text().trimmed();
        ModalResult = mrCancel;
        return;
    }
    // The choice must be stored before the window ends with mrOk, since the opener then tells the
    // host to change the company.
    StoreChoiceForHost(company);
    ModalResult = mrOk;
}

// ChosenHere isn't set here, so the opener shows nobody.
void TSicilSecForm::IptalBtnClick(TObject*) { ModalResult = mrCancel; }

// ReadOtoSirDegEmployee and ReadOtoSirDegProgram read PerKod and ProgramNo back, so these names
// must stay the same in both places.
void TSicilSecForm::StoreChoiceForHost(const QString& company) const {
    RegistryKey change = RegistryKey::Create(RegistryRoot::User, CompanyChangeKey());
    change.WriteText(u"PerKod"_s, sicilno->Text().trimmed());
    change.WriteText(u"Sirket"_s, company);
    change.WriteInteger(u"HangiModul"_s, Session().Zelvar_Modul());
    change.WriteInteger(u"ProgramNo"_s, Session().Zelvar_Program());
}

#include "moc_sicil_sec_form.cpp"
