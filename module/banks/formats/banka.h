#pragma once

#include <QStringList>
#include <map>
#include <memory>
#include <vector>

#include "module/banks/formats/bank_payment.h"
#include "platform/runtime/exceptions.h"

enum TBankFileType { bftText, bftOnline, bftExcel };
enum TBankType { btAny, btZiraat, btVakifbank };

// Which inputs of the salary file's window a layout uses.
struct TAccessibilityOfForm {
    bool FirmaKoduEnabled = true;
    bool OdemeTuruEnabled = true;
    bool UygulamaAdiEnabled = true;
    bool FirmaSubeKoduEnabled = true;
    bool FirmaHesapKoduEnabled = true;
    bool FirmaEkHesapKoduEnabled = true;
    bool FirmaIBANEnabled = true;
    bool BankaSifresiEnabled = true;
    bool BordroNoEnabled = true;
    bool ReferansEnabled = true;
    bool BAciklamaEnabled = true;
    bool GondermeTarEnabled = true;
    bool OdemeTarEnabled = true;
    bool BankaKoduEnabled = true;
    bool BankaAdEnabled = false;
    bool OdemeSaatEnabled = true;
    bool TextIsmiEnabled = true;
    bool Button1Enabled = true;
    bool AdGizleEnabled = true;
    bool DovTipEnabled = false;
    bool DovRehEnabled = false;
    bool KurTarihEnabled = false;
    bool KurEnabled = false;
};

// The parameters of one salary file. An input that the layout doesn't use stays empty.
struct TInfo {
    QString BankaKodu, BankaAdi;
    QString FirmaKodu, FirmaSubeKodu, FirmaHesapKodu, FirmaIBAN, FirmaEkHesapKodu;
    QString FirmaAdresi;
    QString FirmaIlKodu;  // empty unless all companies of the file share it
    QString DovAdi;
    int ZelvarDovSira = -1;
    double Kur = 0;  // above 0, the layouts that can pay in the currency do
    QString OdemeTuru, BankaAciklama, Unvan, Referans, BordroNo, BankaSifresi, DosyaAdi, UygulamaAdi;
    TDateTime GondermeTar = 0, OdemeTarihi = 0, OdemeSaati = 0;
    // Of the details so far, and of all that there will be; both amounts as the layout writes them.
    int TopAdet = 0;
    double Toplam = 0;
    int AktarilacakKisiSayisi = 0;
    double AktarilacakTutar = 0;
    int SimdikiAy = 0;
};

// The layout cannot say whose money it is, so the payment is left out.
EXCEPTION_CLASS(EPaymentNotWritable, Exception);

// The layout in which one bank takes salaries.
class TBanka {
public:
    virtual ~TBanka() = default;

    virtual QString GetFormatName() const = 0;
    virtual TBankFileType GetBankFileType() const { return bftText; }
    virtual TBankType GetBankType() const { return btAny; }
    // The file is called after the firm's code.
    virtual bool ChangeFileName() const { return false; }
    // What the clerk chooses is a folder, and GetFileName the name in it.
    virtual bool WritesIntoFolder() const { return false; }
    virtual int GetSifreUzunluk() const { return 0; }  // 0: any
    virtual bool GetSifreli() const { return false; }

    // --- One file, in this order ---

    // Raises a warning when the layout needs something that this installation lacks.
    virtual void CheckRequiredComponent() const {}
    void PrepareParams(TInfo info);
    virtual QString GetFileName() const { return Info.DosyaAdi; }
    // Rounded, and in the currency or the unit in which it is written. Details get it, and totals are its sums.
    virtual double AmountToWrite(double amount) const;
    // Raises EPaymentNotWritable. The lines of a text layout change nothing, so it simply tries.
    virtual void CheckPayee(const BankPayment& payment);
    // Raises a warning when these payments cannot stand in one file.
    virtual void CheckCanShareFile(const std::vector<BankPayment>&) const {}
    virtual QString GetHeaderLine() { return {}; }
    virtual QString GetDetailLine(const BankPayment&) { return {}; }
    virtual QString GetFooterLine() { return {}; }
    // What is appended to that file.
    virtual QString Sifrele(const QString& /*path*/) const { return {}; }

    QString GetPersonJobName(const BankPayment& payment);

    TAccessibilityOfForm AccessibilityOfForm;
    TInfo Info;
    QStringList CutCodeRemarks;  // a sentence for each code of the firm that this file has cut

protected:
    using Input = bool TAccessibilityOfForm::*;
    void TurnOff(std::initializer_list<Input> inputs);
    void TurnOn(std::initializer_list<Input> inputs);
    void TurnOnCurrencyInputs();

    double ConvertToCurrency(double amount) const { return Info.Kur > 0 ? amount / Info.Kur : amount; }
    QString CurrencyOr(const QString& defaultCode) const { return Info.Kur == 0 ? defaultCode : Info.DovAdi; }

    // The firm's codes, at most that wide. What is cut may be a check digit that the bank doesn't want, or may make the
    // code another customer's: only the clerk can tell, so he hears of it.
    QString FirmCode(int width) { return CutFirmCode(Info.FirmaKodu, width, u"Firma kodu"_s); }
    QString FirmBranch(int width) { return CutFirmCode(Info.FirmaSubeKodu, width, u"Firma şube kodu"_s); }
    QString FirmAccount(int width) { return CutFirmCode(Info.FirmaHesapKodu, width, u"Firma hesap kodu"_s); }
    QString FirmExtraAccount(int width) { return CutFirmCode(Info.FirmaEkHesapKodu, width, u"Firma ek hesap kodu"_s); }

private:
    QString CutFirmCode(const QString& code, int width, const QString& codeName);

    std::map<QString, QString> jobNames_;
};

// For the free zones, which pay in a currency.
class TSerbestBanka : public TBanka {
protected:
    TSerbestBanka() { TurnOnCurrencyInputs(); }
};

// A layout's class stands whole in the source of its bank, which instantiates this for the registry.
template <class Layout>
std::unique_ptr<TBanka> CreateLayout();
