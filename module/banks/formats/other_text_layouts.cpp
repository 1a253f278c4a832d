/*
 * Builds the fixed-width payment files of several banks, one class per layout, each independent of
 * the others. A class switches off window inputs, may choose how amounts are rounded, and
 * overrides those of the header, detail and footer records that its bank's file has. Where a class
 * has no header or footer of its own, the base class decides. Payee codes go through checks that
 * refuse a payment rather than cut a code that identifies the payee, while names and descriptions
 * are simply cut. Widths and order of the fields are the format itself, so neither can change
 * alone.
 */
#include <algorithm>
#include <cmath>

#include "module/banks/formats/layout_fields.h"
#include "module/common/payroll_settings.h"
#include "platform/runtime/clock.h"

using namespace LayoutFields;

class THalkbank : public TBanka {
public:
    THalkbank() { TurnOff({OdemeTuru, UygulamaAdi, FirmaEkHesapKodu, BankaSifresi, BordroNo, Referans, GondermeTar}); }
    QString GetFormatName() const override { return GetIdText(1563); }
    double AmountToWrite(double amount) const override { return RoundAmount(amount); }

    QString GetDetailLine(const BankPayment& payment) override {
        // The payee's branch and account raise an exception if they don't fit, so Left only pads
        // them. The amount has room for 8 whole digits, so 100000000 raises ERangeError.
        return Record({
            Date(u"yyyymmdd", Info.OdemeTarihi),
            Left(FirmCode(8), 8),
            Left(FirmBranch(4), 4),
            Left(FirmAccount(8), 8),
            Left(Branch(payment, 4), 4),
            Left(Account(payment, 8), 8),
            Amount(payment.amount, 8),
            Left(payment.identityNo, 11),
            Left(payment.FullName(), 25),
            Left(Info.BankaAciklama, 50),
        });
    }
};

class THSBC : public TBanka {
public:
    // GondermeTar is not in this list because the detail line writes that date, where THalkbank
    // writes the payment date.
    THSBC() { TurnOff({OdemeTuru, UygulamaAdi, FirmaEkHesapKodu, BankaSifresi, Referans}); }
    QString GetFormatName() const override { return GetIdText(1524); }
    double AmountToWrite(double amount) const override { return RoundAmount(amount); }

    QString GetDetailLine(const BankPayment& payment) override {
        // The name gets 35 characters and the amount 12 digits, a point and two decimals, which
        // makes a record of 129 characters.
        return Record({
            Left(FirmBranch(3), 3),
            Left(FirmAccount(12), 12),
            Left(Branch(payment, 3), 3),
            Left(Account(payment, 12), 12),
            Date(u"ddmmyyyy", Info.GondermeTar),
            Left(payment.FullName(), 35),
            Amount(payment.amount, 12),
            Left(Info.BankaAciklama, 30),
            Left(payment.identityNo, 11),
        });
    }
};

// Şekerbank's file identifies employees only by their employee number.
class TSekerbank : public TBanka {
public:
    // Neither a name nor an account or branch appears in this file, so the inputs for them are
    // switched off, AdGizle included.
    TSekerbank() {
        TurnOff({OdemeTuru, UygulamaAdi, FirmaSubeKodu, FirmaHesapKodu, FirmaEkHesapKodu, FirmaIBAN, BankaSifresi,
                 BordroNo, Referans, BAciklama, GondermeTar, AdGizle});
    }
    QString GetFormatName() const override { return GetIdText(1658); }
    bool ChangeFileName() const override { return true; }
    double AmountToWrite(double amount) const override { return RoundAmount(amount); }

    // Employee numbers are unique only within a company, so a file shared by companies must not
    // contain the same number from two of them. Number 17 twice in company A passes; 17 in A and
    // then in B raises the warning, which names both companies.
    void CheckCanShareFile(const std::vector<BankPayment>& payments) const override {
        std::map<QString, QString> companyOf;
        for (const BankPayment& payment : payments) {
            // try_emplace leaves an existing entry alone and returns it, so this is the company in
            // which the number was first seen.
            const QString& first = companyOf.try_emplace(payment.employee, payment.company).first->second;
            if (first == payment.company) continue;
            RaiseWarning(
                u"Dosya oluşturulmadı: %1 sicil numarası hem %2 hem %3 işyerinde var, banka bu iki kişiyi "
                "ayıramaz. Her işyeri için ayrı dosya oluşturunuz."_s.arg(payment.employee, first, payment.company));
        }
    }
    QString GetDetailLine(const BankPayment& payment) override {
        // Without the time of day, this is the plain payment day. The fifteenth of a month is
        // written as the fourteenth below, and other days stay as they are.
        const TDateTime day = std::floor(Info.OdemeTarihi);
        // The employee number is the only thing that tells the bank whom to pay, so it is checked
        // like an account number and never cut.
        return Record({
            Left(CodeThatFits(payment.employee, 10, u"sicil numarası"_s), 10),
            Amount(payment.amount, 12),
            Date(u"ddmmyyyy", DecodeDate(day).day == 15 ? day - 1 : day),
        });
    }
};

class TYapiKredi : public TBanka {
public:
    TYapiKredi() { TurnOff({UygulamaAdi, FirmaEkHesapKodu, BankaSifresi, BordroNo, BAciklama, GondermeTar}); }
    QString GetFormatName() const override { return GetIdText(1521); }

    QString GetHeaderLine() override {
        // The type is one character, and an empty one becomes a blank, since there is no default
        // letter as in some other layouts.
        return Record({
            Left(FirmCode(10), 10),
            Date(u"ddmmyyyy", Info.OdemeTarihi),
            Left(Info.OdemeTuru, 1),
            Left(CurrencyOr(u"TRL"_s), 3),
        });
    }
    QString GetDetailLine(const BankPayment& payment) override {
        // The account number identifies the payee here, so the employee number may be cut to 9
        // characters without an exception. First and last name are cut separately, so a long first
        // name can't push out the last name.
        return Record({
            ZeroFilled(Account(payment, 8), 8),
            ZeroFilled(payment.identityNo, 11),
            Left(payment.firstName, 12),
            Left(payment.lastName, 13),
            Left(payment.employee, 9),
            Amount(payment.amount, 12),
        });
    }
};

class TYapiKrediSerbest : public TSerbestBanka {
public:
    TYapiKrediSerbest() {
        TurnOff({OdemeTuru, UygulamaAdi, FirmaEkHesapKodu, BankaSifresi, BordroNo, Referans, BAciklama, GondermeTar});
    }
    QString GetFormatName() const override { return GetIdText(1518); }
    // The detail line writes amounts without a separator, so they have to be whole hundredths:
    // 1234.5 in the target currency becomes 000000000123450.
    double AmountToWrite(double amount) const override { return ToKurus(ConvertToCurrency(amount)); }

    QString GetHeaderLine() override {
        return Record({
            Left(FirmCode(4), 4),
            ZeroFilled(FirmBranch(4), 4),
            ZeroFilled(FirmAccount(7), 7),
            Date(u"ddmmyyyy", Info.OdemeTarihi),
            u"M"_s,
            Left(Info.DovAdi, 3),
        });
    }
    QString GetDetailLine(const BankPayment& payment) override {
        // Slots count from 1. A payment to slot 4 or higher passes only if one of the first three
        // accounts is at the same bank, since otherwise all three account fields would consist of
        // zeros.
        const auto isAtPaidBank = [&](const BankAccount& account) { return IsAtPaidBank(account, payment); };
        if (payment.slot > 3 && std::none_of(payment.accounts.begin(), payment.accounts.begin() + 3, isAtPaidBank))
            throw EPaymentNotWritable(u"bu banka tipinde personelin yalnız ilk üç hesabına ödeme yapılabilir"_s);
        // The three fields always take 11 characters each, used or not, so the amount begins at
        // the same place. payment.accounts must have at least three entries.
        return Record({
            AccountField(payment, 1),
            AccountField(payment, 2),
            AccountField(payment, 3),
            ZeroFilledNumber(payment.amount, 15),
            u"00000"_s,
            Blanks(30),
        });
    }

private:
    static bool IsAtPaidBank(const BankAccount& account, const BankPayment& payment) {
        // An account without a number doesn't count, so an unused slot becomes zeros instead of
        // raising in Account. Bank codes are compared by the database's rules, not character by
        // character.
        return !account.number.isEmpty() && CompareAsDatabase(account.bank, payment.Account().bank) == 0;
    }

    // The record lists three accounts, but names neither the paid one nor a bank. Accounts at other banks are therefore
    // left out, since their numbers could belong to somebody else here. The first digit of an account number is moved
    // to its end.
    static QString AccountField(BankPayment payment, int slot) {
        // The paid slot skips the bank check, so a missing number there raises an exception in
        // Account instead of turning into zeros.
        if (slot != payment.slot && !IsAtPaidBank(payment.accounts[size_t(slot - 1)], payment))
            return ZeroFilled({}, 11);
        // The payment was passed by value, so the changed slot makes Account and Branch use the
        // listed account without affecting the caller's payment. A code that is too long in one of
        // these other accounts also stops the payment.
        payment.slot = slot;
        const QString number = Account(payment, 7);
        // Account 1234567 of branch 45 gives 00452345671. The digit is moved before the zeros are
        // added, so 123 becomes 231 and then 0000231.
        return ZeroFilled(Branch(payment, 4), 4) + ZeroFilled(number.mid(1) + number.left(1), 7);
    }
};

class TZiraatBankasi : public TBanka {
public:
    TZiraatBankasi() {
        TurnOff({OdemeTuru, UygulamaAdi, FirmaSubeKodu, FirmaHesapKodu, FirmaEkHesapKodu, BankaSifresi, OdemeSaat,
                 AdGizle});
    }
    QString GetFormatName() const override { return u"TL - Ziraat Bankası"_s; }
    TBankType GetBankType() const override { return btZiraat; }

    QString GetHeaderLine() override {
        // The last four characters of the IBAN are used only if it has exactly 26; otherwise the
        // field is 0000. The first date is the moment of creation, so two files with the same
        // payments can differ here.
        return Record({
            u"H"_s,
            ZeroFilled(FirmCode(12), 12),
            ZeroFilled(Info.FirmaIBAN.size() == 26 ? Info.FirmaIBAN.right(4) : QString(), 4),
            ZeroFilled(Info.BordroNo, 3),
            Date(u"yymmddhhnn", Now()),
            Date(u"yyyymmdd", Info.GondermeTar),
            Date(u"yyyymmdd", Info.OdemeTarihi),
            u"2"_s,
            Left(Info.Referans, 100),
        });
    }
    QString GetDetailLine(const BankPayment& payment) override {
        // The amount has a comma and 18 characters in all: 1234.5 becomes 000000000001234,50. An
        // account without an IBAN leaves 26 blanks at the end, and then branch and account number
        // must fit their fields.
        return Record({
            u"DH"_s,
            ZeroFilled(BranchBesideIban(payment, 4), 4),
            ZeroFilled(AccountBesideIban(payment, 15), 15),
            Amount(payment.amount, 15, u","_s),
            Left(payment.firstName, 50),
            Left(payment.lastName, 50),
            Left(Info.BankaAciklama, 100),
            Left(payment.Account().iban, 26),
        });
    }
    QString GetFooterLine() override {
        // The total has the same form as the amounts of the detail lines. The count has seven
        // digits, so ten million payments would raise ERangeError.
        return Record({
            u"T"_s,
            ZeroFilledNumber(Info.TopAdet, 7),
            Amount(Info.Toplam, 15, u","_s),
        });
    }
};

class TIngBank : public TBanka {
public:
    TIngBank() { TurnOff({OdemeTuru, UygulamaAdi, FirmaEkHesapKodu, BankaSifresi, BordroNo, Referans, GondermeTar}); }
    QString GetFormatName() const override { return GetIdText(1517); }
    // The amount is deliberately left unrounded here, and the detail line writes as many decimals
    // as FloatToText gives: 1234.5 becomes fourteen zeros followed by 1234,5.
    double AmountToWrite(double amount) const override { return amount; }

    QString GetDetailLine(const BankPayment& payment) override {
        // The record has no branch and no IBAN, so Account is called directly and a payment
        // without an account number is refused.
        return Record({
            Left(Account(payment, 20), 20),
            Left(payment.FullName(), 60),
            ZeroFilledNumber(payment.amount, 20),
        });
    }
};

class TFinansbankIBAN : public TBanka {
public:
    QString GetFormatName() const override { return u"IBAN - Finansbank"_s; }

    QString GetHeaderLine() override {
        // This creates two records in one text, separated by NextRecord. Count and total stand
        // before the payments, so they come from values that must be known in advance, not from
        // TopAdet and Toplam, which the footers of other layouts use. The second record has 132
        // characters, like a detail line.
        return Record({
            u"START-OF-FILE"_s,
            ZeroFilled(FirmCode(8), 8),
            ZeroFilled(Info.BordroNo, 6),
            ZeroFilledNumber(Info.AktarilacakKisiSayisi, 6),
            NextRecord,
            Left(Info.OdemeTuru, 1),
            Date(u"yyyymmdd", Info.OdemeTarihi),
            Iban(Info.FirmaIBAN),
            Amount(Info.AktarilacakTutar, 44),
            Left(Info.Unvan, 50),
        });
    }
    QString GetDetailLine(const BankPayment& payment) override {
        // The constant part fills 26 characters, the width of an IBAN. The payee's own IBAN is
        // required, because the record contains no account number or branch that could replace it.
        return Record({
            Left(Info.OdemeTuru, 1),
            Date(u"yyyymmdd", Info.OdemeTarihi),
            u"TR"_s + ZeroFilled({}, 24),
            RequiredIban(payment),
            Amount(payment.amount, 18),
            Left(payment.FullName(), 50),
        });
    }
    // The totals are already in the header, so the last record is only an end mark.
    QString GetFooterLine() override { return u"END-OF-FILE"_s; }
};

class TFortisIBAN : public TBanka {
public:
    TFortisIBAN() { TurnOff({FirmaKodu, OdemeTuru, Referans}); }
    QString GetFormatName() const override { return u"IBAN - Fortis"_s; }

    // The first record is one character longer than all others.
    QString GetHeaderLine() override {
        // The first record has 127 characters and the second 126, the length of the detail and
        // footer records. The blanks at the end make up these lengths, so a changed field needs a
        // matching change there.
        return Record({
            u"00000"_s,
            ZeroFilled(FirmBranch(3), 3),
            Right(Info.BankaSifresi, 10),
            Right(Info.BordroNo, 5),
            Right(Info.UygulamaAdi, 10),
            Date(u"yymmdd", Info.OdemeTarihi),
            Blanks(88),
            NextRecord,
            u"0000120"_s,
            Right(FirmAccount(15), 15),
            Right(FirmExtraAccount(15), 15),
            Right(Info.Unvan, 25),
            Blanks(64),
        });
    }
    QString GetDetailLine(const BankPayment& payment) override {
        // The empty separator leaves 15 digits, the last two being the decimals: 1234.5 becomes
        // 000000000123450. Without an IBAN, its field stays blank and the account number and
        // branch must fit.
        return Record({
            u"0000121"_s,
            Right(AccountBesideIban(payment, 15), 15),
            Amount(payment.amount, 13, {}),
            Date(u"yymmdd", Info.OdemeTarihi),
            Right(Info.BankaAciklama, 25),
            ZeroFilled(BranchBesideIban(payment, 3), 3),
            u"99"_s,
            Iban(payment.Account().iban),
            Blanks(27),
        });
    }
    QString GetFooterLine() override {
        // The three extra records are the two of the header and this footer, so 10 payments give
        // 00013. The five digits of this field are exhausted at 99997 payments, before those of
        // the payment count.
        return Record({
            u"99999"_s,
            Amount(Info.Toplam, 13, {}),
            ZeroFilledNumber(Info.TopAdet + 3, 5),  // number of all records
            ZeroFilledNumber(Info.TopAdet, 5),
            Blanks(96),
        });
    }
};

class TVakifbankIBAN : public TBanka {
public:
    TVakifbankIBAN() {
        // OdemeTuru is left out of this list, because the detail line writes its first character.
        TurnOff({UygulamaAdi, FirmaHesapKodu, FirmaEkHesapKodu, FirmaIBAN, BankaSifresi, BordroNo, Referans, BAciklama,
                 GondermeTar, OdemeTar});
    }
    QString GetFormatName() const override { return u"IBAN - Vakıfbank"_s; }

    QString GetDetailLine(const BankPayment& payment) override {
        // The employee number is checked, not cut, while branch and account number may be cut if
        // the payee has an IBAN. The IBAN is right-aligned at the end, and a missing one gives 26
        // blanks.
        return Record({
            ZeroFilled(BranchBesideIban(payment, 3), 3),
            ZeroFilled(FirmCode(2), 2),
            ZeroFilled(AccountBesideIban(payment, 17), 17),
            ZeroFilled(CodeThatFits(payment.employee, 12, u"sicil numarası"_s), 12),
            ZeroFilledNumber(Info.SimdikiAy, 2),
            Amount(payment.amount, 15),
            Left(Info.OdemeTuru, 1),
            Iban(payment.Account().iban),
        });
    }
};

// A layout class added above also needs a line here, since its definition is not visible outside
// this file.
template std::unique_ptr<TBanka> CreateLayout<THalkbank>();
template std::unique_ptr<TBanka> CreateLayout<THSBC>();
template std::unique_ptr<TBanka> CreateLayout<TSekerbank>();
template std::unique_ptr<TBanka> CreateLayout<TYapiKredi>();
template std::unique_ptr<TBanka> CreateLayout<TYapiKrediSerbest>();
template std::unique_ptr<TBanka> CreateLayout<TZiraatBankasi>();
template std::unique_ptr<TBanka> CreateLayout<TIngBank>();
template std::unique_ptr<TBanka> CreateLayout<TFinansbankIBAN>();
template std::unique_ptr<TBanka> CreateLayout<TFortisIBAN>();
template std::unique_ptr<TBanka> CreateLayout<TVakifbankIBAN>();
