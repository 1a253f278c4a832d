/*
 * Builds the records of the salary files for Akbank and Garanti, each bank with a lira layout and
 * a variant that adds the currency inputs. Firm data, dates and totals come from Info, which must
 * be filled before a record is built, and payee data comes from the payment. AmountToWrite
 * converts amounts beforehand, so the records write them as they are.
 */
#include "module/banks/formats/layout_fields.h"

using namespace LayoutFields;

class TAkbankIBAN : public TBanka {
public:
    TAkbankIBAN() { TurnOff({OdemeTuru, UygulamaAdi, FirmaEkHesapKodu, BankaSifresi, BordroNo, Referans, BAciklama}); }
    QString GetFormatName() const override { return u"IBAN - Akbank"_s; }

    // Without the firm's IBAN, the file can only name the currency by Akbank's code for it. Where there is no such
    // code, the amounts stay in lira.
    double AmountToWrite(double amount) const override {
        // With a rate of 30 and no firm IBAN, 3000 becomes 100 if GetParaKodu knows the currency,
        // and stays 3000 if it falls back to LiraCode. With the IBAN, it becomes 100 in both
        // cases.
        const bool converts = !Info.FirmaIBAN.isEmpty() || GetParaKodu() != LiraCode;
        return RoundDecimal(converts ? ConvertToCurrency(amount) : amount, 2);
    }

    // Count and total are those of the whole file, so they must be known before the first detail
    // line. The firm's branch and account are only read without an IBAN; otherwise the clerk would
    // get remarks about cut codes that aren't in the file.
    QString GetHeaderLine() override {
        return Record({
            ZeroFilled(FirmCode(7), 7),
            u"0"_s,
            Date(u"yymmdd", Info.OdemeTarihi),
            u"0"_s,
            Info.FirmaIBAN.isEmpty() ? AccountFieldFromNumber(FirmBranch(4).trimmed(), FirmAccount(7))
                                     : AccountFieldFromIban(Info.FirmaIBAN),
            u"00"_s,
            Date(u"mmyyyy", Info.GondermeTar),
            Blanks(11),
            Amount(Info.AktarilacakTutar, 13, {}),
            ZeroFilledNumber(Info.AktarilacakKisiSayisi, 5),
            Blanks(2),
            Blanks(40),
            Blanks(20),
        });
    }
    // Has the same sequence of fields as the header, so a change of width in one must be made in
    // the other. Where the header has the number of payees, this line has zeros.
    QString GetDetailLine(const BankPayment& payment) override {
        const QString& iban = payment.Account().iban;
        return Record({
            ZeroFilled(FirmCode(7), 7),
            u"1"_s,
            Date(u"yymmdd", Info.OdemeTarihi),
            u"0"_s,
            iban.isEmpty() ? AccountFieldFromNumber(Branch(payment, 4), Account(payment, 7))
                           : AccountFieldFromIban(iban),
            Blanks(2),
            Blanks(6),
            Right(payment.identityNo, 11),
            Amount(payment.amount, 13, {}),
            u"00000"_s,
            Blanks(2),
            Blanks(40),
            Right(payment.employee, 20),
        });
    }

private:
    static inline const QString LiraCode = u"888"_s;

    QString GetParaKodu() const {
        // Any other position, including the initial -1, counts as lira.
        return Info.ZelvarDovSira == 1 ? u"001"_s : Info.ZelvarDovSira == 20 ? u"036"_s : LiraCode;
    }
    // The seven zeros take the place of the branch (4) and the currency code (3), so this variant
    // names no currency.
    static QString AccountFieldFromIban(const QString& iban) { return u"0000000"_s + Iban(iban); }
    // The parts have 4, 3 and 26 characters, 33 in all, as many as seven zeros and a Turkish IBAN.
    // The account is trimmed first because blanks would take up places meant for zeros.
    QString AccountFieldFromNumber(const QString& branch, const QString& account) const {
        return ZeroFilled(branch, 4) + GetParaKodu() + ZeroFilled(account.left(7).trimmed(), 26);
    }
};

// Writes the same records as its base. The base leaves the rate input off, so its rate stays 0 and
// its amounts aren't converted.
class TAkbankIBANWithFx : public TAkbankIBAN {
public:
    TAkbankIBANWithFx() { TurnOnCurrencyInputs(); }
    QString GetFormatName() const override { return u"IBAN - Akbank (Döviz)"_s; }
};

class TGarantiIBAN : public TBanka {
public:
    TGarantiIBAN() { TurnOff({UygulamaAdi, FirmaEkHesapKodu, BankaSifresi, BordroNo, Referans}); }
    QString GetFormatName() const override { return u"IBAN - Garanti"_s; }
    double AmountToWrite(double amount) const override { return RoundDecimal(ConvertToCurrency(amount), 2); }

    QString GetHeaderLine() override {
        return Record({
            u"H"_s,
            ZeroFilled(FirmCode(9), 9),
            ZeroFilled(FirmBranch(5), 5),
            ZeroFilled(FirmAccount(7), 7),
            Left(CurrencyOr(MainCurrency()), 3),
            Left(Info.OdemeTuru, 1),
            Left(Info.BankaAciklama, 38),
        });
    }
    QString GetDetailLine(const BankPayment& payment) override {
        // The name comes first, so a long one pushes out the explanation: a full name of 30
        // characters and the blank leave 7 of the 38.
        const QString explanation = payment.FullName() + u' ' + Info.BankaAciklama;
        return Record({
            u"D"_s, u"00000"_s, ZeroFilled(BranchBesideIban(payment, 5), 5),
            ZeroFilled(AccountBesideIban(payment, 19), 19), Iban(payment.Account().iban), Left(payment.FullName(), 30),
            Right(payment.identityNo, 11), Blanks(10), Date(u"yyyymmdd", Info.OdemeTarihi), Amount(payment.amount, 13),
            Left(explanation, 38),  // description of the debit
            Left(explanation, 38),  // description of the credit
        });
    }
    // Uses the running count and total, so it must be built after the last detail line.
    QString GetFooterLine() override {
        return Record({
            u"T"_s,
            ZeroFilledNumber(Info.TopAdet, 5),
            Amount(Info.Toplam, 15),
        });
    }
};

class TGarantiIBANWithFx : public TGarantiIBAN {
public:
    TGarantiIBANWithFx() { TurnOnCurrencyInputs(); }
    QString GetFormatName() const override { return u"IBAN - Garanti (Döviz)"_s; }
};

// The registry only knows these classes by name. Without its line here, a layout's CreateLayout
// call wouldn't link.
template std::unique_ptr<TBanka> CreateLayout<TAkbankIBAN>();
template std::unique_ptr<TBanka> CreateLayout<TAkbankIBANWithFx>();
template std::unique_ptr<TBanka> CreateLayout<TGarantiIBAN>();
template std::unique_ptr<TBanka> CreateLayout<TGarantiIBANWithFx>();
