#pragma once

#include <QHash>
#include <QSet>

#include "platform/runtime/text.h"

enum TKontrolTipi { tipEposta, tipSMS };

// Separates the addresses or phone numbers that may be written to from those that refused or whose consent has expired.
// Lists are separated by ";".
class TIletisimIzinKontrol {
public:
    // If a consent record is required, addresses without one are withheld, too.
    TIletisimIzinKontrol(TKontrolTipi pKontrolTipi, QString pAdressStr, QString pCCAdressStr, bool pIzinKaydiZorunlu);

    void GetKontrolSonuc();

    // After the check: the permitted addresses, then the withheld ones.
    QString NewAdressStr;
    QString NewCCAdressStr;
    QStringList InhibitedAdressList;
    QStringList InhibitedCCAdressList;
    QStringList GlobalInhibitedAdressList() const { return InhibitedAdressList + InhibitedCCAdressList; }

private:
    void LoadIzinKayitlari();
    void AyirAdresler(QString& addresses, QStringList& inhibited) const;
    bool IsPermitted(const QString& address) const;

    TKontrolTipi FKontrolTipi;
    bool FIzinKaydiZorunlu;
    QHash<QString, bool> FKontrolDict;  // whether an address is permitted, by the records valid today
    QSet<QString> FExpireDateDict;      // addresses with a consent that isn't valid today
};

struct TKvkkIzinArr {
    QString To;
    QString CC;
    QString Withheld;  // the withheld addresses, only if the sender is to be warned
};

// Returns the recipients who may get the mail; each of the others gets a row in the mail log. Only the general product
// line keeps consents.
TKvkkIzinArr CheckKvkkIzin(const QString& to, const QString& cc, const QString& sender, const QString& subject,
                           const QString& attachments);
