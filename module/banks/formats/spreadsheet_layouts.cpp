#include "module/banks/formats/excel_banka.h"
#include "module/banks/formats/layout_fields.h"

using namespace LayoutFields;

class TFinansbankExcel : public TExcelBanka {
public:
    TFinansbankExcel() : TExcelBanka(4, 5) {
        TurnOff({FirmaKodu, UygulamaAdi, FirmaSubeKodu, FirmaHesapKodu, FirmaEkHesapKodu, BankaSifresi, BordroNo,
                 Referans, BAciklama, GondermeTar, OdemeSaat, AdGizle});
    }
    QString GetFormatName() const override { return u"IBAN - Finansbank (Excel)"_s; }
    void CheckPayee(const BankPayment& payment) override { RequiredIban(payment); }

private:
    void PrepareColumns() override { SetWidths({12, 12, 27, 15, 25, 11}); }
    void PrepareHeader() override {
        PutAcross(1, {u"Ödeme Tipi"_s, u"Ödeme Tarihi"_s, u"Firma IBAN"_s, u"Toplam Tutar"_s, u"Firma Ünvanı"_s});
        PutAcross(PAGE_DETAIL_HEADER_ROW, {u"Ödeme Tipi"_s, u"Ödeme Tarihi"_s, u"Personel IBAN"_s, u"Tutar"_s,
                                           u"Personel Ad\\Soyad"_s, u"TCKN"_s});
    }
    void PrintHeaderInfo() override {
        PutAcross(2, {Left(Info.OdemeTuru, 1), DateCell(Info.OdemeTarihi), Iban(Info.FirmaIBAN),
                      NumberCell(Info.AktarilacakTutar), Info.Unvan});
    }
    void PrintDetailInfo(const BankPayment& payment) override {
        PutAcross(activeRow, {Left(Info.OdemeTuru, 1), DateCell(Info.OdemeTarihi), RequiredIban(payment),
                              NumberCell(payment.amount), payment.FullName(), payment.identityNo});
    }
    Look OnWritingToCell(int row, int) const override {
        return {.alignment = row == 1 || row == PAGE_DETAIL_HEADER_ROW ? xlLeft : xlCenter};
    }
};

class TIsbankExcel : public TExcelBanka {
public:
    TIsbankExcel() : TExcelBanka(5, 6) {
        TurnOff({UygulamaAdi, FirmaSubeKodu, FirmaHesapKodu, FirmaEkHesapKodu, BankaSifresi, BordroNo, Referans,
                 GondermeTar, AdGizle});
    }
    QString GetFormatName() const override { return u"İş Bankası (Excel)"_s; }
    double AmountToWrite(double amount) const override { return RoundDecimal(ConvertToCurrency(amount), 2); }

private:
    void PrepareColumns() override { SetWidths({25, 10, 10, 30, 25, 25, 17, 35, 30, 25}); }
    void PrepareHeader() override {
        PutDown(1, A, {u"TOPLAM TUTAR"_s, u"FİRMA MÜŞTERİ NO"_s, u"FİRMA ADI"_s, u"FİRMA IBAN NO"_s});
        PutDown(1, F, {u"DÖVİZ KODU"_s, u"VADE TARİHİ"_s, u"DOSYA TİPİ"_s, u"ÖDEME SAATİ"_s});
        PutDown(1, H, {u"İŞYERİ ADRESİ"_s, u"İŞYERİNİN BULUNDUĞU İL KODU"_s});
        PutAcross(PAGE_DETAIL_HEADER_ROW,
                  {u"ADI - SOYADI"_s, u"ŞUBE"_s, u"HESAP"_s, u"IBAN NO"_s, u"ÖDENECEK TUTAR"_s, u"AÇIKLAMA"_s,
                   u"ALICI TCKN"_s, u"İŞYERİ SAHİBİ/ÇALIŞANI"_s, u"MESLEK"_s, u"İŞE BAŞLAMA TARİHİ"_s});
    }
    void PrintHeaderInfo() override {
        PutDown(1, B, {NumberCell(Info.AktarilacakTutar), Info.FirmaKodu, Info.Unvan, Iban(Info.FirmaIBAN)});
        PutDown(1, G,
                {CurrencyOr(u"TRY"_s).left(3), DateCell(Info.OdemeTarihi), u"MAAŞ"_s, Date(u"hh:nn", Info.OdemeSaati)});
        PutDown(1, I, {Info.FirmaAdresi, CodeCell(ZeroFilled(Info.FirmaIlKodu, 3))});
        Merge({u"B1:E1"_s, u"B2:E2"_s, u"B3:E3"_s, u"B4:E4"_s, u"I1:J1"_s, u"I2:J2"_s, u"H3:J4"_s});
        DrawFrame(1, PAGE_DETAIL_HEADER_ROW, J);
    }
    void PrintDetailInfo(const BankPayment& payment) override {
        const BankAccount& account = payment.Account();
        PutAcross(activeRow, {payment.FullName(), account.branch, account.number, Iban(account.iban),
                              NumberCell(payment.amount), Info.BankaAciklama, payment.identityNo, u"İşyeri Çalışanı"_s,
                              GetPersonJobName(payment), DateCell(payment.entryDate)});
        DrawFrame(activeRow, activeRow, J);
    }
    Look OnWritingToCell(int row, int col) const override {
        const bool isDetail = row > PAGE_DETAIL_HEADER_ROW;
        const bool right = isDetail ? col == B || col == C || col == E || col == G || col == J : col == I && row <= 2;
        const bool bold = row == PAGE_DETAIL_HEADER_ROW || (!isDetail && (col == A || col == F || col == H));
        return {.font = {.name = u"Times New Roman"_s, .size = 11, .bold = bold},
                .alignment = right ? xlRight : xlLeft};
    }
};

class TGarantiExcel : public TExcelBanka {
public:
    TGarantiExcel() : TExcelBanka(12, 13) {
        TurnOff({UygulamaAdi, FirmaEkHesapKodu, FirmaIBAN, BankaSifresi, BordroNo, Referans, GondermeTar, OdemeSaat,
                 AdGizle});
    }
    QString GetFormatName() const override { return u"Garanti Bankası (Excel)"_s; }
    double AmountToWrite(double amount) const override { return RoundDecimal(ConvertToCurrency(amount), 2); }

private:
    void PrepareColumns() override { SetWidths({25, 25, 12, 12, 12, 27, 15, 25, 25}); }
    void PrepareHeader() override {
        PutDown(1, A,
                {u"Kurum Kodu"_s, u"Şube Kodu"_s, u"Hesap"_s, u"Toplam Adet"_s, u"Toplam Tutar"_s, u"Döviz Kodu"_s,
                 u"Ödeme Tarihi"_s, u"Ödeme Tipi"_s, u"Borç İzahat"_s});
        PutAcross(PAGE_DETAIL_HEADER_ROW, {u"İsim"_s, u"TCKN (Opsiyonel)"_s, u"Banka Kodu"_s, u"Şube Kodu"_s,
                                           u"Hesap"_s, u"IBAN"_s, u"Tutar"_s, u"Borç İzahat"_s, u"Alacak İzahat"_s});
    }
    void PrintHeaderInfo() override {
        PutDown(1, B,
                {Info.FirmaKodu, Info.FirmaSubeKodu, Info.FirmaHesapKodu, NumberCell(Info.AktarilacakKisiSayisi),
                 NumberCell(Info.AktarilacakTutar), CurrencyOr(MainCurrency()).left(3), DateCell(Info.OdemeTarihi),
                 Info.OdemeTuru.isEmpty() ? u"M"_s : UpperAscii(Info.OdemeTuru.left(1)), Info.BankaAciklama});
    }
    void PrintDetailInfo(const BankPayment& payment) override {
        const BankAccount& account = payment.Account();
        PutAcross(activeRow, {payment.FullName(), payment.identityNo, account.bank, account.branch, account.number,
                              Iban(account.iban), NumberCell(payment.amount), Info.BankaAciklama, Info.BankaAciklama});
    }
    Look OnWritingToCell(int row, int col) const override {
        return {.alignment = row == PAGE_DETAIL_HEADER_ROW || (col == A && row <= 9) ? xlLeft : xlCenter};
    }
};

class TVakifBankExcel : public TExcelBanka {
public:
    TVakifBankExcel() : TExcelBanka(9, 11) {
        TurnOff({UygulamaAdi, FirmaEkHesapKodu, FirmaIBAN, BankaSifresi, BordroNo, Referans, BAciklama, GondermeTar,
                 OdemeSaat, AdGizle});
    }
    QString GetFormatName() const override { return u"Vakıfbank (Excel)"_s; }
    TBankType GetBankType() const override { return btVakifbank; }
    double AmountToWrite(double amount) const override { return RoundDecimal(ConvertToCurrency(amount), 2); }
    void CheckPayee(const BankPayment& payment) override { AccountBesideIban(payment, 17); }

private:
    void PrepareColumns() override { SetWidths({25, 30, 25, 45, 35}); }
    void PrepareHeader() override {
        Put(1, A, u"VAKIFBANK EXCEL DOSYASI"_s);
        Put(4, A, u"VB MÜŞTERİ NUMARASI"_s);
        PutDown(4, B, {u"Ödeme Tarihi"_s, u"Şube Kodu"_s, u"Kurum Kodu"_s, u"Ay"_s, u"Ödeme Türü"_s});
        Put(4, D, u"Toplam Ödenecek Tutar ve Personel Sayısı"_s);
        Put(7, D, u"Para Birimi"_s);
        PutAcross(PAGE_DETAIL_HEADER_ROW, {u"Personel Adı soyadı"_s, u"Personel Hesap No"_s, u"Personel Sicil No"_s,
                                           u"Meblağ"_s, u"Personel Iban No"_s});
        Merge({u"A1:E1"_s, u"A2:E3"_s, u"A4:A7"_s, u"E4:E8"_s});
    }
    void PrintHeaderInfo() override {
        Put(8, A, CodeCell(FirmAccount(12)));
        PutDown(4, C,
                {Date(u"dd.mm.yyyy", Info.OdemeTarihi), CodeCell(ZeroFilled(FirmBranch(3), 3)),
                 CodeCell(ZeroFilled(FirmCode(2), 2)), CodeCell(ZeroFilledNumber(Info.SimdikiAy, 2)),
                 Info.OdemeTuru.isEmpty() ? u"M"_s : Info.OdemeTuru.left(1)});
        PutDown(5, D, {NumberCell(Info.AktarilacakTutar), NumberCell(Info.AktarilacakKisiSayisi)});
        Put(8, D, CurrencyOr(u"TL"_s).left(3));
        DrawFrame(1, PAGE_DETAIL_ROW_START - 1, E);
    }
    void PrintDetailInfo(const BankPayment& payment) override {
        PutAcross(activeRow, {payment.FullName(), ZeroFilled(AccountBesideIban(payment, 17), 17),
                              payment.identityNo.left(12), NumberCell(payment.amount), Iban(payment.Account().iban)});
        DrawFrame(activeRow, activeRow, E);
    }
    Look OnWritingToCell(int row, int col) const override {
        Look look;
        if (row >= PAGE_DETAIL_ROW_START ? col == A || col == B || col == E : row == 8 && col == A)
            look.alignment = xlLeft;
        if (row == 1 || row == PAGE_DETAIL_HEADER_ROW) {
            look.font.bold = true;
            look.font.size = 14;
        }
        if ((col == B && row >= 4 && row <= 8) || (col == A && row == 4) || (col == D && (row == 4 || row == 7)))
            look.font.color = clRed;
        return look;
    }
};

template std::unique_ptr<TBanka> CreateLayout<TFinansbankExcel>();
template std::unique_ptr<TBanka> CreateLayout<TIsbankExcel>();
template std::unique_ptr<TBanka> CreateLayout<TGarantiExcel>();
template std::unique_ptr<TBanka> CreateLayout<TVakifBankExcel>();
