#pragma once

#include "platform/runtime/date_time.h"

// 1 January 1900. In accounting, this date and earlier ones mean that there is no date.
constexpr TDateTime NoBookDate = 2.0;

// The state of a voucher line in the staging table.
enum StagingState { StagedNew = 1, StagedChanged = 2, StagedCancelled = 3, StagedReplacing = 4, StagedLog = 5 };

// A voucher line, as any module of the suite passes it to accounting.
struct Enteg_rec {
    // DD is a plain line. KA and KB belong to a cash box, CA and CB to a customer, SA and SB to a supplier.
    QString MGecDK;
    QString Ks_Kod;  // the cash box
    TDateTime Tarih = 0;
    QString Kod;  // the account
    QString Aciklama;
    double Miktar = 0;
    double Tutar = 0;  // a plain line has debits above 0 and credits below 0
    int Kull_Id = 0;
    TDateTime EvrakTarihi = 0;
    QString MuhRefKod;    // the cost centre
    QString RefKod;       // the type of operation
    QString EntegrefKey;  // names the source of the line, such as a month's payroll
    int KayitTipi = 0;    // a StagingState
    int Doviz_Tipi = 0;   // 0 is the local currency
    double DovTut = 0;
    QChar Update_kodu;
    QString modulchoice;  // origin of the line, by default the caption of its form
    QChar yontem;
    QString yedek;
    QString proje_kodu;
    QString yedek1;
    int VadeGunu = 0;
    int OnayNum = 0;
    QChar OnayTipi;
    QChar Yedek5;  // E: the line belongs to the branch in Yedek9
    int Yedek9 = 0;
    int IslemSiraNo = 0;  // revision number of the voucher
    QChar KayitSekli;     // D: normal line, T: reversal
    QString GUID;         // the same for all revisions of a voucher
    QString CustomErrorDesc;
    QString Sube_Kodu;
    // The next five fields are for the electronic ledger.
    QString Belge_No;
    TDateTime Belge_Tarih = 0;
    QString Belge_Tipi;
    QString Odeme_Turu;
    QString KaynakDovKurBilgisi;
};
