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
    QString FirmaIlKodu;  // province code, empty if the file's companies have different ones
    QString DovAdi;
    int ZelvarDovSira = -1;
    double Kur = 0;  // exchange rate; if it is above 0, layouts that support currencies pay in DovAdi
    QString OdemeTuru, BankaAciklama, Unvan, Referans, BordroNo, BankaSifresi, DosyaAdi, UygulamaAdi;
    TDateTime GondermeTar = 0, OdemeTarihi = 0, OdemeSaati = 0;
    // Count and total of the detail lines: the first two so far, the other two for the whole file. Both totals sum the
    // amounts as the layout writes them.
    int TopAdet = 0;
    double Toplam = 0;
    int AktarilacakKisiSayisi = 0;
    double AktarilacakTutar = 0;
    int SimdikiAy = 0;
};

// Raised when a layout can't tell the bank exactly whom to pay. The payment is then left out.
EXCEPTION_CLASS(EPaymentNotWritable, Exception);

// A format in which one bank accepts salary payments.
class TBanka {
public:
    virtual ~TBanka() = default;

    virtual QString GetFormatName() const = 0;
    virtual TBankFileType GetBankFileType() const { return bftText; }
    virtual TBankType GetBankType() const { return btAny; }
    // Whether the file is named after the firm's code.
    virtual bool ChangeFileName() const { return false; }
    // Whether the clerk chooses a folder instead of a file. GetFileName then returns the name in that folder.
    virtual bool WritesIntoFolder() const { return false; }
    virtual int GetSifreUzunluk() const { return 0; }  // required length of the password, 0 for any
    virtual bool GetSifreli() const { return false; }

    // --- Steps of writing a file, in this order ---

    // Raises a warning when the layout needs something that this installation lacks.
    virtual void CheckRequiredComponent() const {}
    void PrepareParams(TInfo info);
    virtual QString GetFileName() const { return Info.DosyaAdi; }
    // Converts an amount to what the layout writes, for example rounded or in another currency. Detail lines contain
    // the converted amounts, and the totals are their sums.
    virtual double AmountToWrite(double amount) const;
    // Raises EPaymentNotWritable if the layout can't write this payment. For a text layout, it finds out by building
    // the detail line, which writes nothing yet.
    virtual void CheckPayee(const BankPayment& payment);
    // Raises a warning if these payments must not be in the same file.
    virtual void CheckCanShareFile(const std::vector<BankPayment>&) const {}
    virtual QString GetHeaderLine() { return {}; }
    virtual QString GetDetailLine(const BankPayment&) { return {}; }
    virtual QString GetFooterLine() { return {}; }
    // Returns the cipher text that must be appended to the finished file.
    virtual QString Sifrele(const QString& /*path*/) const { return {}; }

    QString GetPersonJobName(const BankPayment& payment);

    TAccessibilityOfForm AccessibilityOfForm;
    TInfo Info;
    QStringList CutCodeRemarks;  // for the clerk, one for each firm code that this file shortens

protected:
    using Input = bool TAccessibilityOfForm::*;
    void TurnOff(std::initializer_list<Input> inputs);
    void TurnOn(std::initializer_list<Input> inputs);
    void TurnOnCurrencyInputs();

    double ConvertToCurrency(double amount) const { return Info.Kur > 0 ? amount / Info.Kur : amount; }
    QString CurrencyOr(const QString& defaultCode) const { return Info.Kur == 0 ? defaultCode : Info.DovAdi; }

    // The firm's codes, cut to `width`. Cutting may only remove a check digit that the bank doesn't want, or may turn
    // the code into another customer's. Only the clerk can tell, so each cut code adds a remark for him.
    QString FirmCode(int width) { return CutFirmCode(Info.FirmaKodu, width, u"Firma kodu"_s); }
    QString FirmBranch(int width) { return CutFirmCode(Info.FirmaSubeKodu, width, u"Firma şube kodu"_s); }
    QString FirmAccount(int width) { return CutFirmCode(Info.FirmaHesapKodu, width, u"Firma hesap kodu"_s); }
    QString FirmExtraAccount(int width) { return CutFirmCode(Info.FirmaEkHesapKodu, width, u"Firma ek hesap kodu"_s); }

private:
    QString CutFirmCode(const QString& code, int width, const QString& codeName);

    std::map<QString, QString> jobNames_;
};

// A layout for companies in free zones, which pay in a foreign currency.
class TSerbestBanka : public TBanka {
protected:
    TSerbestBanka() { TurnOnCurrencyInputs(); }
};

// Creates a layout for the registry. Each layout's class is defined only in its bank's source file, which therefore
// instantiates this function.
template <class Layout>
std::unique_ptr<TBanka> CreateLayout();
