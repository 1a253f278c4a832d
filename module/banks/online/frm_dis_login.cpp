#include "module/banks/online/frm_dis_login.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "platform/controls/standard.h"

#include "module/banks/online/frm_dis_login.form.inc"

BankLogin TfrmDisLogin::Ask(TSupportedBank bank) {
    constexpr int login = -813, cancelled = -1945;
    const std::unique_ptr<TfrmDisLogin> dialog(CreateComponent<TfrmDisLogin>(nullptr, -1, -1));
    dialog->SetCaption(OnlineBankNames[bank].toString() + u' ' + GetIdText(login));
    const bool isHSBC = bank == sbHSBC;
    for (TControl* control : std::initializer_list<TControl*>{dialog->neMusteriNo_L, dialog->neMusteriNo,
                                                              dialog->neYeniSifre_L, dialog->neYeniSifre})
        control->SetVisible(isHSBC);
    if (isHSBC)
        dialog->neMusteriNo->SetText(
            ReadText(Sql(u"SELECT BANKAMUSTERINO FROM BNKSABIT WHERE TCMBBANKAKODU=%1", OnlineBankCodes[bank]))
                .value_or(QString()));
    if (dialog->ShowModal() != mrOk) {
        ShowMessageBox(GetIdText(cancelled), InformationMessage);
        Abort();
    }
    return {dialog->neKulId->Text(), dialog->neSifre->Text(), dialog->neMusteriNo->Text(), dialog->neYeniSifre->Text()};
}

#include "moc_frm_dis_login.cpp"
