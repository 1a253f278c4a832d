#pragma once

#include <QHash>
#include <QSet>

#include "platform/runtime/text.h"

enum TKontrolTipi { tipEposta, tipSMS };

// Parts addresses or phone numbers into those who may be written to and those who refused, or whose consent is over.
// Lists are parted by ";".
class TIletisimIzinKontrol {
public:
    // When a record is required, whoever has none is withheld as well.
    TIletisimIzinKontrol(TKontrolTipi pKontrolTipi, QString pAdressStr, QString pCCAdressStr, bool pIzinKaydiZorunlu);

    void GetKontrolSonuc();

    // What is left after the check, and what is not.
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
    QHash<QString, bool> FKontrolDict;  // by the records that hold today: whether permitted
    QSet<QString> FExpireDateDict;      // consents that don't hold today
};

struct TKvkkIzinArr {
    QString To;
    QString CC;
    QString Withheld;  // only where the sender shall be warned
};

// The recipients of a mail that may get it; each of the others gets a row in the mail log. Only the general product
// line keeps consents.
TKvkkIzinArr CheckKvkkIzin(const QString& to, const QString& cc, const QString& sender, const QString& subject,
                           const QString& attachments);
