#include "module/pension/frm_bem_sirket.h"

#include <QScopedValueRollback>

#include "framework/foundation/installation_settings.h"
#include "module/pension/pension_companies.h"
#include "module/shell/table_editor_parts.h"
#include "module/common/stored_password.h"

#include "module/pension/frm_bem_sirket.form.inc"

namespace {

const ProgramForm<TfrmBEMSirket> registration;

// The online services of the firms, beginning with firm type 1. The installation's settings hold the server's address
// and the key.
constexpr struct {
    QStringView rootSetting, service, login, keySetting;
} Services[] = {
    {u"BesAgesaSunucusu", u"/apiman-gateway/agesamaf/corporate-services/1.0/application/",
     u"/apiman-gateway/agesamaf/yuzo-auth-services/1.0", u"BesAgesaAnahtari"},
    {u"BesAnadoluHayatSunucusu", u"/api", u"/api/token"},
    {u"BesAllianzSunucusu", u"/OnewebAutoEnrollment/yuzo-rest/", u"/OnewebAutoEnrollment/yuzo-rest/login"},
};

}  // namespace

void TfrmBEMSirket::FormCreate(TObject*) {
    EditTable({.source = DSBemSirket,
               .select = u"Select * From BemSirket"_s,
               .list = XGBemSirket,
               .newRow = {{u"UCRETODEMEGUNU"_s, 1}}});
}

// Shows the row's login. This also happens for a new row, which must not take over the login of the company that was
// shown before.
void TfrmBEMSirket::DSBemSirketDataChange(TObject*, TField* Field) {
    if (Field || !QBemSirket->Active()) return;
    proposedValues_.clear();
    const QScopedValueRollback showing(showsCredentials_, true);
    for (TZelEdit* edit : {UYGANAHTARI, kulisim, kulsifre})
        if (const QString stored = CredentialOf(*QBemSirket, edit->Name()); stored != edit->Text())
            edit->SetText(stored);
}

// Writes the typed text into the row at once, so that it counts as unsaved input like any other field.
void TfrmBEMSirket::CredentialChange(TObject* Sender) {
    const auto& edit = dynamic_cast<TZelEdit&>(*Sender);
    if (showsCredentials_ || !QBemSirket->Active() || edit.Text() == CredentialOf(*QBemSirket, edit.Name())) return;
    QString text = edit.Text();
    ConvertStoredPassword(text, true);
    const QScopedValueRollback showing(showsCredentials_, true);
    QBemSirket->FieldByName(edit.Name())->SetAsString(text);
}

// Proposes the addresses and the key of the chosen firm. Those of a firm that the clerk only passed in the list are
// removed again.
void TfrmBEMSirket::firmatipiChange(TObject*) {
    if (!QBemSirket->Active()) return;
    const auto put = [this](const QString& column, const QString& from, const QString& to) {
        const bool isKey = column == u"UYGANAHTARI";
        if ((isKey ? UYGANAHTARI->Text() : ::Text(*QBemSirket, column)) != from) return false;
        isKey ? UYGANAHTARI->SetText(to) : QBemSirket->FieldByName(column)->SetAsString(to);
        return true;
    };
    for (const auto& [column, text] : std::exchange(proposedValues_, {})) put(column, text, {});
    const int type = firmatipi->ItemIndex();
    if (type < 1) return;
    const auto propose = [&](const QString& column, const QString& text) {
        if (!text.isEmpty() && put(column, {}, text)) proposedValues_.emplace_back(column, text);
    };
    const auto& firm = Services[type - 1];
    if (!firm.keySetting.isEmpty()) {
        QString key = InstallationSetting(firm.keySetting);
        ConvertStoredPassword(key, false);
        propose(u"UYGANAHTARI"_s, key);
    }
    const QString root = InstallationSetting(firm.rootSetting);
    if (root.isEmpty()) return;
    propose(u"URLADRESI"_s, root + firm.service.toString());
    propose(u"OTURUMADRESI"_s, root + firm.login.toString());
}

void TfrmBEMSirket::CheckPayDay() {
    if (const int day = Count(*QBemSirket, u"UCRETODEMEGUNU"); day < 1 || day > 30)
        RefuseQuietly(*UCRETODEMEGUNU, u"Ücret ödeme günü 1 ile 30 arasında olmalı."_s);
}

void TfrmBEMSirket::UCRETODEMEGUNUExit(TObject*) {
    if (QBemSirket->Modified()) CheckPayDay();
}

void TfrmBEMSirket::QBemSirketBeforePost(TObject*) { CheckPayDay(); }

// A pension company with participants can't be deleted, since their contributions would be reported to nobody.
void TfrmBEMSirket::QBemSirketBeforeDelete(TObject*) {
    if (HasRow(Sql(u"SELECT SICILNO FROM TBLBEMKATILIM WHERE SIGORTASIRKETI = %1", ::Text(*QBemSirket, u"KODU"))))
        Refuse(*kodu, u"Bu sigorta şirketinin katılımcıları var; silinemez."_s);
}

#include "moc_frm_bem_sirket.cpp"
