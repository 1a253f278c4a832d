#include "module/banks/formats/layout_fields.h"
#include "module/common/payroll_settings.h"
#include "platform/runtime/clock.h"

using namespace LayoutFields;

class TTEB : public TBanka {
public:
    bool WritesIntoFolder() const override { return true; }

    // The firm's title and codes are typed by people, so a "/" in them must not lead to another folder.
    QString GetFileName() const override {
        QString firm = ZeroFilled(WithoutSpareZeros(Info.FirmaHesapKodu, 8), 8) +
                       ZeroFilled(WithoutSpareZeros(Info.FirmaSubeKodu, 4), 4) + Info.Unvan.left(8);
        firm.removeIf([](QChar c) { return !c.isLetterOrNumber() && c != u' '; });
        return u"MA"_s + Date(u"mmddhhnnzzz", Now()).left(timeDigits_) + u'G' + firm + u"$.TXT"_s;
    }

    QString GetFooterLine() override {
        return Record({
            u"T"_s,
            ZeroFilledNumber(Info.TopAdet, 12),
            Amount(Info.Toplam, 17),
        });
    }

protected:
    explicit TTEB(int timeDigits) : timeDigits_(timeDigits) {
        TurnOff({OdemeTuru, UygulamaAdi, FirmaEkHesapKodu, BankaSifresi, BordroNo, GondermeTar, TextIsmi});
    }

private:
    int timeDigits_;  // digits of the current time in the file's name
};

class TTEBIBAN : public TTEB {
public:
    TTEBIBAN() : TTEB(10) {}
    QString GetFormatName() const override { return u"IBAN - TEB"_s; }
    double AmountToWrite(double amount) const override { return RoundAmount(amount); }

    QString GetHeaderLine() override {
        const bool byIban = !Info.FirmaIBAN.isEmpty();
        return Record({
            u"H1"_s,
            Date(u"yyyymmdd", Today()),
            u"0032"_s,
            byIban ? u"00000"_s : ZeroFilled(FirmBranch(5), 5),
            ZeroFilled(FirmCode(8), 8),
            byIban ? Iban(Info.FirmaIBAN) : ZeroFilled(FirmAccount(8), 8),
            Date(u"yyyymmdd", Info.OdemeTarihi),
            Date(u"hhnn", Info.OdemeTarihi),
        });
    }
    QString GetDetailLine(const BankPayment& payment) override {
        const QString& iban = payment.Account().iban;
        return Record({
            u"D0032"_s,
            ZeroFilled(BranchBesideIban(payment, 5), 5),
            ZeroFilled(AccountBesideIban(payment, 8), 8),
            Left(MainCurrency(), 3),
            Amount(payment.amount, 17),
            Left(Info.BankaAciklama, 60),
            Left(Info.Referans, 20),
            Left(payment.FullName(), 60),
            iban.isEmpty() ? QString() : Iban(iban),
        });
    }
};

class TTEBSerbestIBAN : public TTEB {
public:
    TTEBSerbestIBAN() : TTEB(6) { TurnOnCurrencyInputs(); }
    QString GetFormatName() const override { return u"IBAN - TEB (Serbest Bölge)"_s; }
    double AmountToWrite(double amount) const override {
        return RoundAmount(RoundDecimal(ConvertToCurrency(amount), 2));
    }

    QString GetHeaderLine() override {
        return Record({
            u"H1"_s,
            Date(u"yyyymmdd", Today()),
            u"0032"_s,
            ZeroFilled(FirmCode(4), 5),
            Info.FirmaIBAN.isEmpty() ? ZeroFilled(FirmBranch(8), 8) + ZeroFilled(FirmAccount(8), 8)
                                     : u"00000000"_s + Iban(Info.FirmaIBAN),
            Date(u"yyyymmdd", Info.OdemeTarihi),
            Date(u"hhnn", Info.OdemeTarihi),
        });
    }
    QString GetDetailLine(const BankPayment& payment) override {
        const QString& iban = payment.Account().iban;
        return Record({
            u"D0032"_s,
            iban.isEmpty() ? ZeroFilled(Branch(payment, 5), 5) + ZeroFilled(Account(payment, 8), 8)
                           : u"00000"_s + Iban(iban),
            Left(Info.DovAdi, 3),
            Amount(payment.amount, 17),
            Left(Info.BankaAciklama, 60),
            Left(Info.Referans, 20),
            Left(payment.FullName(), 50),
            Left(payment.address, 50),
            Left(payment.phone, 10),
        });
    }
};

class TDenizbankIBAN : public TBanka {
public:
    TDenizbankIBAN() { TurnOff({FirmaKodu, OdemeTuru, UygulamaAdi, BankaSifresi, BordroNo}); }
    QString GetFormatName() const override { return u"IBAN - Denizbank"_s; }

    QString GetHeaderLine() override {
        return Record({
            u"H"_s,
            Date(u"yyyymmdd", Info.GondermeTar),
            u"0134"_s,
            Info.FirmaIBAN.isEmpty()
                ? ZeroFilled(FirmBranch(4), 4) + ZeroFilled(FirmAccount(8), 8) + ZeroFilled(FirmExtraAccount(5), 5)
                : Blanks(17),
            Date(u"yyyymmdd", Info.OdemeTarihi),
            ZeroFilled(Info.FirmaIBAN, 26),
        });
    }
    QString GetDetailLine(const BankPayment& payment) override {
        const QString& iban = payment.Account().iban;
        return Record({
            u"D"_s,
            iban.isEmpty() ? u"0134"_s + ZeroFilled(Branch(payment, 5), 5) + ZeroFilled(Account(payment, 8), 8) +
                                 u"00000"_s + Blanks(5)
                           : Iban(iban) + Blanks(1),
            Amount(payment.amount, 15),
            u"TRY"_s,
            Left(Info.BankaAciklama, 60),
            Left(payment.FullName(), 50),
            Left(u"MOS"_s + Info.Referans, 30),
            Left(payment.taxNo, 10),
            Left(payment.identityNo, 11),
            u"00"_s,
            u"0000000000"_s,
        });
    }
    QString GetFooterLine() override {
        return Record({
            u"T"_s,
            ZeroFilledNumber(Info.TopAdet, 5),
            Amount(Info.Toplam, 15),
        });
    }
};

template std::unique_ptr<TBanka> CreateLayout<TTEBIBAN>();
template std::unique_ptr<TBanka> CreateLayout<TTEBSerbestIBAN>();
template std::unique_ptr<TBanka> CreateLayout<TDenizbankIBAN>();
