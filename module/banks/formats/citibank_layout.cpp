/*
 * Writes Citibank's detail lines, whose fields end with '#', and gets the text to append to the
 * finished file from the bank's own library. The class adds no header or footer of its own.
 */
#include "module/banks/formats/citibank_cipher.h"
#include "module/banks/formats/layout_fields.h"
#include "module/common/file_text.h"
#include "platform/libraries/outside_libraries.h"

using namespace LayoutFields;

namespace {

// A missing library and a library without the expected function lead to the same warning. The
// library is looked up on each call.
std::function<CitibankCipher> Cipher() {
    const LibraryHandle library = LoadOutsideLibrary(CitibankCipherLibrary.toString());
    const auto cipher = library ? FindExport<CitibankCipher>(library, CitibankCipherExport) : nullptr;
    if (!cipher)
        RaiseWarning(
            u"Dosya oluşturulmadı: bankanın şifreleme programı kurulu değil. Sistem yöneticinize başvurunuz."_s);
    return cipher;
}

// Ends a field; more of them are empty fields.
QString Ends(int fields) { return QString(fields, u'#'); }
// A '#' within a name or account would end its field early and shift all the fields after it.
QString Inside(QString field) { return field.replace(u'#', u' '); }

}  // namespace

class TCitibankIBAN : public TBanka {
public:
    QString GetFormatName() const override { return u"IBAN - Citibank"_s; }
    bool GetSifreli() const override { return true; }
    int GetSifreUzunluk() const override { return 8; }
    void CheckInstalled() const override { Cipher(); }
    QString Sifrele(const QString& path) const override { return Cipher()(Info.BankaSifresi, path); }

    QString GetDetailLine(const BankPayment& payment) override {
        const QString& iban = payment.Account().iban;
        // Needed even if there is an IBAN, because the "/SALARY" reference below contains it.
        const QString account = Inside(ZeroFilled(AccountBesideIban(payment, 10), 10));
        // A number above 1 in Ends leaves empty fields: Ends(5) closes the date and adds four. The
        // currency can be fixed to TRY because this class keeps the default AmountToWrite, which
        // only rounds.
        return ToAsciiText(Record({
            Ends(1),
            u"TR"_s + Ends(1),
            u"BKT"_s + Ends(1),
            Date(u"yyyymmdd", Info.OdemeTarihi) + Ends(5),
            u"TRY"_s + Ends(1),
            Amount(payment.amount, 15) + Ends(2),
            Inside(Info.FirmaIBAN.isEmpty() ? Right(FirmAccount(10), 10) : Iban(Info.FirmaIBAN)) + Ends(32),
            (iban.isEmpty() ? account : Inside(Iban(iban))) + Ends(1),
            Inside(AtMost(payment.FullName(), 70)) + Ends(2),
            Blanks(35) + Ends(1),
            Blanks(35) + Ends(24),
            Inside(AtMost(payment.FullName(), 35)) + Ends(1),
            account + u"/SALARY"_s + Ends(3),
            u"830"_s,
        }));
    }
};

template std::unique_ptr<TBanka> CreateLayout<TCitibankIBAN>();
