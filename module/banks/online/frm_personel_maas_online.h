#pragma once

#include "module/banks/online/frm_personel_maas_online.form.h"
#include "module/banks/online/zel_bank_process.h"
#include "module/shell/pchild_form.h"

// Shows a salary packet, sends it when the clerk says so, and shows the bank's answer.
class TfrmPersonelMaasOnline : public TPFormChild, public TfrmPersonelMaasOnlineComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    void ShowPacket(TSupportedBank bank, const XmlDocument& packet);

    void btnSenkronizeClick(TObject* Sender);
    void btnCevirClick(TObject* Sender);
    void btnSaklaClick(TObject* Sender);

private:
    void PersonelMaasMainForSending();
    void CompleteLog(const OnlineBankLogRow& row, const QString& answer, const QString& errType) const;
    void WarnThatBankMayHavePaid();
    void DosyaSakla(int choice);

    TSupportedBank ActiveBanka = sbTEB;
    std::optional<XmlDocument> objZelvarMAAS, answer_;
    int sentBeforeCount_ = 0;  // payments of the packet that had already been sent when the clerk was asked
};
