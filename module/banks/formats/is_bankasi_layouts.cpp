/*
 * Builds the fixed-width text records of one bank in several variants: a header, a detail line for
 * a payment and a footer. TIsBankasi supplies the common set, and the IBAN variants inherit from
 * it and replace records, while TIsBankasiSerbest stands apart on another base class. The
 * constructors switch the window's inputs to suit what the records read from Info. Fields are
 * found by position, so a changed width moves whatever follows it. The footers take count and
 * total from Info, so both must be complete before a footer is requested.
 */
#include "module/banks/formats/layout_fields.h"

using namespace LayoutFields;

class TIsBankasi : public TBanka {
public:
    TIsBankasi() {
        TurnOff({OdemeTuru, UygulamaAdi, FirmaHesapKodu, FirmaEkHesapKodu, FirmaIBAN, BankaSifresi, BordroNo, Referans,
                 GondermeTar, OdemeTar, BankaKodu, OdemeSaat});
    }
    QString GetFormatName() const override { return GetIdText(1520); }

    QString GetHeaderLine() override {
        return Record({
            u"106"_s, Left(FirmBranch(4), 4), ZeroFilled(FirmCode(12), 12), Left(Info.Unvan, 25),
            Left(CurrencyOr(u"TRY"_s), 3),
            u"F"_s,  // the detail lines have a description
        });
    }
    QString GetDetailLine(const BankPayment& payment) override {
        // The description is cut to 60 characters but fills 70, so at least ten blanks follow it.
        // Amount adds a point and two decimals to its 12 digits, so 1234.5 takes 15 characters:
        // 000000001234.50.
        return Record({
            u"2H"_s,
            Left(Branch(payment, 4), 4),
            ZeroFilled(Account(payment, 7), 7),
            Blanks(1),
            Amount(payment.amount, 12),
            Left(payment.FullName(), 25),
            Left(Info.BankaAciklama.left(60), 70),
        });
    }
    QString GetFooterLine() override {
        return Record({
            u"3"_s,
            ZeroFilledNumber(Info.TopAdet, 18),
            Amount(Info.Toplam, 12),
        });
    }

protected:
    // An empty payment type becomes M, so the headers that use this letter keep their width and
    // don't get a blank for a missing input.
    QString PaymentTypeLetter() const { return Info.OdemeTuru.isEmpty() ? u"M"_s : Left(Info.OdemeTuru, 1); }
    // The count has five digits here, so 100000 payments raise ERangeError, while the footer of
    // TIsBankasi has room for 18 digits.
    QString ShortFooter() const {
        return Record({
            u"T"_s,
            ZeroFilledNumber(Info.TopAdet, 5),
            Amount(Info.Toplam, 12),
        });
    }
};

class TIsBankasiIBAN : public TIsBankasi {
public:
    // The base constructor has already run and switched this input off, so it must be switched on
    // again for the header below.
    TIsBankasiIBAN() { TurnOn({FirmaIBAN}); }
    QString GetFormatName() const override { return u"IBAN - İş Bankası"_s; }

    QString GetHeaderLine() override {
        // The IBAN follows the 48 characters of the inherited header, so a change there moves it
        // too. An empty IBAN becomes 26 zeros.
        return Record({
            TIsBankasi::GetHeaderLine(),
            ZeroFilled(Info.FirmaIBAN.trimmed(), 26),
        });
    }
    QString GetDetailLine(const BankPayment& payment) override {
        // With an IBAN, a branch or account number that is too long is simply cut here; without
        // one, it stops the payment. The amount keeps the 15 characters it has in TIsBankasi, but
        // not the two fixed decimals: 1234.5 becomes 0000000001234,5.
        return Record({
            u"2H"_s,
            Left(BranchBesideIban(payment, 4), 4),
            ZeroFilled(AccountBesideIban(payment, 7), 7),
            Blanks(1),
            ZeroFilledNumber(payment.amount, 15),
            Left(payment.FullName(), 25),
            Left(Info.BankaAciklama.left(60), 70),
            Blanks(2),
            Iban(payment.Account().iban),
        });
    }
    QString GetFooterLine() override {
        return Record({
            u"3"_s,
            ZeroFilledNumber(Info.TopAdet, 18),
            ZeroFilledNumber(Info.Toplam, 15),
        });
    }
};

class TIsBankasiIBAN2 : public TIsBankasi {
public:
    TIsBankasiIBAN2() {
        // The header needs these inputs for its account, date, time and type letter, and the base
        // constructor has switched them off. The firm code is switched off because no record of
        // this layout contains it.
        TurnOn({FirmaHesapKodu, OdemeTar, OdemeSaat, OdemeTuru});
        TurnOff({FirmaKodu});
    }
    QString GetFormatName() const override { return u"IBAN - İş Bankası 2"_s; }

    QString GetHeaderLine() override {
        // Day and time both come from Info.OdemeTarihi. The minutes are nn in these patterns,
        // because mm is the month.
        return Record({
            u"B"_s,
            ZeroFilled(FirmBranch(5), 5),
            Left(CurrencyOr(u"TRY"_s), 3),
            Date(u"ddmmyyyy", Info.OdemeTarihi),
            ZeroFilled(FirmAccount(7), 7),
            Date(u"hhnn", Info.OdemeTarihi),
            PaymentTypeLetter(),
        });
    }
    QString GetDetailLine(const BankPayment& payment) override {
        const BankAccount& account = payment.Account();
        // Without an IBAN, its field takes the account number instead, up to 26 characters, and
        // Account raises if there is none. The field of seven before it cuts a longer number
        // without an exception.
        return Record({
            u"D"_s,
            ZeroFilled(BranchBesideIban(payment, 5), 5),
            Left(account.number, 7),
            Left(account.iban.isEmpty() ? Account(payment, 26) : account.iban, 26),
            Amount(payment.amount, 12),
            Left(payment.FullName(), 25),
            Left(Info.BankaAciklama, 70),
            ZeroFilled(payment.identityNo, 11),
        });
    }
    QString GetFooterLine() override { return ShortFooter(); }
};

class TIsBankasiIBAN3 : public TIsBankasi {
public:
    TIsBankasiIBAN3() {
        TurnOn({FirmaIBAN, OdemeTar, OdemeSaat, OdemeTuru});
        // No record here contains the firm's branch; the header has the firm's IBAN instead.
        TurnOff({FirmaSubeKodu});
    }
    QString GetFormatName() const override { return u"IBAN - İş Bankası 3"_s; }

    QString GetHeaderLine() override {
        return Record({
            u"B"_s,
            ZeroFilled(Info.FirmaIBAN.trimmed(), 26),
            Left(CurrencyOr(u"TRY"_s), 3),
            Date(u"ddmmyyyy", Info.OdemeTarihi),
            Date(u"hhnn", Info.OdemeTarihi),
            PaymentTypeLetter(),
            Left(Info.Unvan, 25),
            ZeroFilled(FirmCode(12), 12),
            ZeroFilled(Info.FirmaIlKodu, 3),
            Left(Info.FirmaAdresi, 200),
        });
    }
    QString GetDetailLine(const BankPayment& payment) override {
        // An entry date of zero counts as missing. Formatted as a date it would read 30121899, so
        // eight blanks take its place and keep the width.
        return Record({
            u"D"_s,
            ZeroFilled(BranchBesideIban(payment, 5), 5),
            Left(AccountBesideIban(payment, 7), 7),
            Left(payment.Account().iban, 26),
            Amount(payment.amount, 12),
            Left(payment.FullName(), 25),
            Left(Info.BankaAciklama, 30),
            ZeroFilled(payment.identityNo, 11),
            u"C"_s,  // an employee of the company, not its owner
            Left(GetPersonJobName(payment), 50),
            payment.entryDate > 0 ? Date(u"ddmmyyyy", payment.entryDate) : Blanks(8),
        });
    }
    QString GetFooterLine() override { return ShortFooter(); }
};

class TIsBankasiSerbest : public TSerbestBanka {
public:
    TIsBankasiSerbest() {
        // Referans stays as it is, unlike in TIsBankasi, because this header writes its first
        // character.
        TurnOff({OdemeTuru, UygulamaAdi, FirmaHesapKodu, FirmaEkHesapKodu, FirmaIBAN, BankaSifresi, BordroNo,
                 GondermeTar, OdemeTar, BankaKodu});
    }
    QString GetFormatName() const override { return GetIdText(1519); }
    // Amounts are turned into whole hundredths, so ZeroFilledNumber writes them without a decimal
    // separator: 1234.5 in the target currency becomes 123450.
    double AmountToWrite(double amount) const override { return ToKurus(ConvertToCurrency(amount)); }

    QString GetHeaderLine() override {
        // The blanks extend the 48 characters of content to 250, the length of the footer.
        return Record({
            u"105"_s,
            Left(FirmBranch(4), 4),
            Left(FirmCode(12), 12),
            Left(Info.Unvan, 25),
            Left(CurrencyOr(u"TRL"_s), 3),
            Left(Info.Referans, 1),
            Blanks(202),
        });
    }
    QString GetDetailLine(const BankPayment& payment) override {
        // The filler zeros go behind the account number, not in front of it: 1234567 becomes
        // 123456700000.
        return Record({
            u"2H"_s,
            AtMost(Account(payment, 11), 11).leftJustified(12, u'0'),
            ZeroFilledNumber(payment.amount, 18),
            Left(payment.FullName(), 25),
            Left(Info.BankaAciklama.left(60), 70),
        });
    }
    QString GetFooterLine() override {
        return Record({
            u"3"_s,
            ZeroFilledNumber(Info.TopAdet, 18),
            ZeroFilledNumber(Info.Toplam, 18),
            Blanks(213),
        });
    }
};

// The layout classes are defined only in this file, so CreateLayout has to be instantiated here,
// where they are complete. A new layout needs its own line before code elsewhere can create it.
template std::unique_ptr<TBanka> CreateLayout<TIsBankasi>();
template std::unique_ptr<TBanka> CreateLayout<TIsBankasiIBAN>();
template std::unique_ptr<TBanka> CreateLayout<TIsBankasiIBAN2>();
template std::unique_ptr<TBanka> CreateLayout<TIsBankasiIBAN3>();
template std::unique_ptr<TBanka> CreateLayout<TIsBankasiSerbest>();
