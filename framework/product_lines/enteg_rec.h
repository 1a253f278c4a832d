#pragma once

#include "platform/runtime/date_time.h"

// 1 January 1900. A date of the books counts only when it is later.
constexpr TDateTime NoBookDate = 2.0;

// What becomes of a staging row.
enum StagingState { StagedNew = 1, StagedChanged = 2, StagedCancelled = 3, StagedReplacing = 4, StagedLog = 5 };

// One journal line, as any module of the suite hands it to the books.
struct Enteg_rec {
    // DD a plain line; KA and KB of a cash box, CA and CB of a customer, SA and SB of a supplier.
    QString MGecDK;
    QString Ks_Kod;  // the cash box
    TDateTime Tarih = 0;
    QString Kod;  // the account
    QString Aciklama;
    double Miktar = 0;
    double Tutar = 0;  // of a plain line: debit above 0, credit below
    int Kull_Id = 0;
    TDateTime EvrakTarihi = 0;
    QString MuhRefKod;    // the cost centre
    QString RefKod;       // the type of operation
    QString EntegrefKey;  // ties the line to what it was made of
    int KayitTipi = 0;    // a StagingState
    int Doviz_Tipi = 0;   // 0 is the local currency
    double DovTut = 0;
    QChar Update_kodu;
    QString modulchoice;  // where it comes from
    QChar yontem;
    QString yedek;
    QString proje_kodu;
    QString yedek1;
    int VadeGunu = 0;
    int OnayNum = 0;
    QChar OnayTipi;
    QChar Yedek5;  // E: the line belongs to the branch in Yedek9
    int Yedek9 = 0;
    int IslemSiraNo = 0;  // the revision of its voucher
    QChar KayitSekli;     // D written, T reversed
    QString GUID;         // stays with a voucher through its revisions
    QString CustomErrorDesc;
    QString Sube_Kodu;
    // For the electronic ledger.
    QString Belge_No;
    TDateTime Belge_Tarih = 0;
    QString Belge_Tipi;
    QString Odeme_Turu;
    QString KaynakDovKurBilgisi;
};
