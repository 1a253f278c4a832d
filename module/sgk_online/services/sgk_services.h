/*
 * Declares the messages for entries and exits and the two clients that exchange them. A caller
 * gets a client from its Get function, fills a request with the user and a list of employees, and
 * receives a structure with SGK's code and message. Queries take the user and an identity number
 * instead of a list. The result types are shared, so the same code can evaluate entries and exits.
 */
#pragma once

#include <optional>

#include "platform/web/soap_client.h"

// SGK's web services for entries and exits. Types and fields have the names that SGK uses in its messages; dates are
// "DD.MM.YYYY". Connection errors and SOAP faults raise EWebError. If SGK refuses a request, the reason is in the
// result. The result is empty if SGK's answer has none.

struct kullaniciBilgileri {
    // These four and the workplace number go out with every request; there is no session that
    // would remember them.
    QString kullaniciAdi, isyeriKodu, sistemSifre, isyeriSifre;
    QString isyeriSicil;  // SGK's number of the workplace, 26 characters
};

// --- Results that both services return ---

struct sigortaliSonuc {
    // 0 means success and is also the default, so an object that wasn't filled from an answer
    // looks like a success.
    qint64 islemSonucu = 0;
    QString islemAciklamasi;
    qint64 tcKimlikNo = 0;
    QString sicilno, adSoyad;
    qint64 referansKodu = 0;
    QString tarih;  // in the message: iseGirisTarihi or istenCikisTarihi
    QString isyeriSicil;
};

// hataKodu belongs to the whole request, islemSonucu in `sonuclar` to a single employee. Callers
// need to check both.
struct sigortaliIslemSonuclari {
    int hataKodu = 0;
    QString hataAciklamasi;
    std::vector<sigortaliSonuc> sonuclar;
};

// A registered entry or exit, as the queries return it.
struct sgkKaydi {
    qint64 tckimlikNo = 0, sicilno = 0;
    QString tarih;                     // in the message: girisTarihi or cikisTarihi
    QString sigortaTuru, istisnaKodu;  // only for an entry
    QString islemTarihi;
    double idariParaCezasi = 0;
};

// The names differ slightly from those in sigortaliIslemSonuclari, as they do in the messages.
struct sgkKayitListesi {
    int hatakodu = 0;
    QString hataAciklama;
    std::vector<sgkKaydi> kayitlar;
};

struct pdfDokumSonuc {
    QString hataAciklama;
    int hatakodu = 0;
    // The decoded document, ready to be written to a file; empty if SGK sent none.
    QByteArray pdfByteArray;
};

// --- Entries ---

struct sigortaliIseGiris {
    qint64 tckimlikNo = 0;
    QString ad, soyad, giristarihi;
    int sigortaliTuru = 0;
    QString gorevkodu, meslekkodu, csgbiskolu, eskihukumlu, ozurlu, ogrenimkodu, mezuniyetbolumu;
    int mezuniyetyili = 0;
    QString kismiSureliCalisiyormu;
    int kismiSureliCalismaGunSayisi = 0;
};

struct sgk4AIseGirisParametre {
    kullaniciBilgileri kullanici;
    std::vector<sigortaliIseGiris> sigortaliIseGirisListesi;
    QString ayniIsverenFarkliIsyeriNakil;
    // Leave this unset if there is no such workplace. A string that is set but empty is still
    // sent.
    std::optional<QString> nakilGeldigiIsyeriSicil;
};

struct WS_SgkIseGiris {
    std::optional<sigortaliIslemSonuclari> iseGirisKaydet(const sgk4AIseGirisParametre& request) const;
    std::optional<sgkKayitListesi> tckimlikNoTarihileiseGirisSorgula(const kullaniciBilgileri& kullanici,
                                                                     qint64 tcKimlikNo, const QString& date) const;
    std::optional<sgkKayitListesi> tckimlikNoileiseGirisSorgula(const kullaniciBilgileri& kullanici,
                                                                qint64 tcKimlikNo) const;
    std::optional<pdfDokumSonuc> iseGirisPdfDokum(const kullaniciBilgileri& kullanici, qint64 referansKodu) const;

    SoapClient Client;
};
WS_SgkIseGiris GetWS_SgkIseGiris();

// --- Exits ---

struct sgkDonem {
    // Sent even when left at the defaults, so a period that isn't filled reports zeros.
    int belgeturu = 0;
    double hakedilenucret = 0, primikramiye = 0;
    int eksikgunsayisi = 0, eksikgunnedeni = 0;
};

struct sigortaliIstenCikis {
    qint64 tckimlikNo = 0;
    QString ad, soyad, istenCikisTarihi, istenCikisNedeni, meslekkodu, csgbiskolu;
    // Both periods have the same type and are told apart only by the names of their elements.
    sgkDonem bulundugumuzDonem, oncekiDonem;
};

struct sgk4AIstenCikisParametre {
    kullaniciBilgileri kullanici;
    std::vector<sigortaliIstenCikis> sigortaliIstenCikisListesi;
    std::optional<QString> nakilGidecegiIsyeriSicil;
};

// The answer to istenCikisDonemVeGunSayisiBul: the two periods that an exit on the given date
// touches, with their days. Here the code is called islemSonucu, and 0 again means success.
struct istenCikisDonemBilgileri {
    struct Donem {
        QString BaslangicTarihi, BitisTarihi;
        int GunSayisi = 0;
    };
    qint64 tckimlikNo = 0;
    int islemSonucu = 0;
    QString islemSonucAciklamasi, istenCikisTarihi, iseGirisTarihi;
    Donem bulundugumuzDonem, oncekiDonem;
};

// Corresponds to WS_SgkIseGiris, with an additional query for the periods, which takes the date of
// the exit.
struct WS_SgkIstenCikis {
    std::optional<sigortaliIslemSonuclari> istenCikisKaydet(const sgk4AIstenCikisParametre& request) const;
    std::optional<istenCikisDonemBilgileri> istenCikisDonemVeGunSayisiBul(const kullaniciBilgileri& kullanici,
                                                                          qint64 tckimlikno, const QString& date) const;
    std::optional<sgkKayitListesi> tckimlikNoTarihileistenCikisSorgula(const kullaniciBilgileri& kullanici,
                                                                       qint64 tcKimlikNo, const QString& date) const;
    std::optional<sgkKayitListesi> tckimlikNoileistenCikisSorgula(const kullaniciBilgileri& kullanici,
                                                                  qint64 tcKimlikNo) const;
    std::optional<pdfDokumSonuc> istenCikisPdfDokum(const kullaniciBilgileri& kullanici, qint64 referansKodu) const;

    SoapClient Client;
};
WS_SgkIstenCikis GetWS_SgkIstenCikis();
