/*
 * Removes from a mail's To and CC the addresses that the consent records don't permit.
 * CheckKvkkIzin decides whether the check applies, runs it and logs what was withheld. Inside the
 * class, GetKontrolSonuc first loads the records into two tables keyed by normalised address and
 * then splits both lists in place; splitting before loading would judge every address as one
 * without a record. With tipSMS the class reads the records for phone numbers instead.
 */
#include "framework/messaging/iletisim_izin_kontrol.h"

#include "framework/data/xquery.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/text_routines.h"
#include "framework/foundation/thread_session.h"
#include "framework/messaging/mail_log.h"
#include "platform/runtime/clock.h"
#include "platform/runtime/string_list.h"

namespace {

constexpr int NoConsentText = -6233;

QStringList SplitAddresses(const QString& text) {
    TStringList list;
    SplitText(u';', text, list);
    QStringList addresses;
    // Empty items are dropped, so a trailing ";" doesn't count as an address.
    for (int i = 0; i < list.Count(); ++i)
        if (!list[i].isEmpty()) addresses.append(list[i]);
    return addresses;
}

// Turkish rules for capital letters don't hold for addresses: a refusal of ali@… also counts for ALI@….
QString KeyOf(const QString& address) { return UpperCaseForDB(address).replace(u'İ', u'I'); }

}  // namespace

TIletisimIzinKontrol::TIletisimIzinKontrol(TKontrolTipi pKontrolTipi, QString pAdressStr, QString pCCAdressStr,
                                           bool pIzinKaydiZorunlu)
    : NewAdressStr(std::move(pAdressStr)),
      NewCCAdressStr(std::move(pCCAdressStr)),
      FKontrolTipi(pKontrolTipi),
      FIzinKaydiZorunlu(pIzinKaydiZorunlu) {}

void TIletisimIzinKontrol::GetKontrolSonuc() {
    LoadIzinKayitlari();
    AyirAdresler(NewAdressStr, InhibitedAdressList);
    AyirAdresler(NewCCAdressStr, InhibitedCCAdressList);
}

void TIletisimIzinKontrol::LoadIzinKayitlari() {
    const TDateTime today = Today();
    TXQuery row(nullptr);
    row.RecSQL(
        u"SELECT EMAIL_TELNO, IZIN_DURUMU, BASLANGIC_TARIHI, BITIS_TARIHI FROM ILETISIMGONDERIKONTROL "
        "WHERE IZIN_TIPI = "_s +
        QuotedSQLStr(FKontrolTipi == tipEposta ? u"E" : u"T"));
    for (; !row.Eof(); row.Next()) {
        const QString state = row.FieldByName(u"IZIN_DURUMU")->AsString();
        // Both ends are included: a record that ends today still holds today.
        const bool holds = row.FieldByName(u"BASLANGIC_TARIHI")->AsDateTime() <= today &&
                           today <= row.FieldByName(u"BITIS_TARIHI")->AsDateTime();
        for (const QString& address : SplitAddresses(row.FieldByName(u"EMAIL_TELNO")->AsString())) {
            const QString key = KeyOf(address);
            // One valid "Y" row outweighs all other valid rows, in whatever order they come. "V"
            // then "Y" gives true, then false; "Y" then "V" gives false and stays false.
            if (holds)
                FKontrolDict.insert(key, FKontrolDict.value(key, true) && CompareTextDB(state, u"Y"_s) != 0);
            else if (state == u"V")
                FExpireDateDict.insert(key);
        }
    }
}

void TIletisimIzinKontrol::AyirAdresler(QString& addresses, QStringList& inhibited) const {
    QStringList permitted;
    for (const QString& address : SplitAddresses(addresses))
        (IsPermitted(address) ? permitted : inhibited).append(address);
    // The list keeps its order and loses its empty items; it is empty if nobody is permitted.
    addresses = permitted.join(u';');
}

bool TIletisimIzinKontrol::IsPermitted(const QString& address) const {
    const QString key = KeyOf(address);
    // A record valid today decides alone. Without one, an outdated consent always withholds the
    // address, while an unknown address passes unless a record is required.
    return FKontrolDict.value(key, !FIzinKaydiZorunlu && !FExpireDateDict.contains(key));
}

TKvkkIzinArr CheckKvkkIzin(const QString& to, const QString& cc, const QString& sender, const QString& subject,
                           const QString& attachments) {
    TXQuery settings(nullptr);
    const auto isOn = [&](QStringView field) { return settings.FieldByName(field)->AsString() == u"E"; };
    // isOn() reads the row that RecSQL() fetched, so it must stay behind it in this condition. If
    // the check doesn't apply, both lists go back exactly as they came.
    if (Session().ZelvarPrg() != npProf || !settings.RecSQL(u"SELECT * FROM KVKKPARAM"_s) || !isOn(u"EPOSTAIZIN"))
        return {to, cc};

    TIletisimIzinKontrol check(tipEposta, to, cc, ReadPrgParamFlag(u"KVKK"_s, u"ILETISIM_IZNI_ZORUNLU"_s));
    check.GetKontrolSonuc();
    const QStringList withheld = check.GlobalInhibitedAdressList();
    // Each withheld address gets its own row, whether or not the sender is to be warned. The row
    // has no body.
    for (const QString& address : withheld)
        WriteMailLog({.From = sender,
                      .To = address,
                      .Subject = subject,
                      .Attachments = attachments,
                      .Error = GetIdText(NoConsentText)});
    return {check.NewAdressStr, check.NewCCAdressStr, isOn(u"EPOSTAUYARI") ? withheld.join(u';') : QString()};
}
