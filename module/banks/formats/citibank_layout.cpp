#include "module/banks/formats/citibank_cipher.h"
#include "module/banks/formats/layout_fields.h"
#include "module/common/file_text.h"
#include "platform/libraries/outside_libraries.h"

using namespace LayoutFields;

namespace {

std::function<CitibankCipher> LoadCipher() {
    const LibraryHandle library = LoadOutsideLibrary(CitibankCipherLibrary.toString());
    const auto cipher = library ? FindExport<CitibankCipher>(library, CitibankCipherExport) : nullptr;
    if (!cipher)
        RaiseWarning(
            u"Dosya oluşturulmadı: bankanın şifreleme programı kurulu değil. Sistem yöneticinize başvurunuz."_s);
    return cipher;
}

// Returns `fields` separators. The first ends the current field, each further one adds an empty field.
QString FieldEnds(int fields) { return QString(fields, u'#'); }
QString WithoutFieldEnds(QString field) { return field.replace(u'#', u' '); }

}  // namespace

class TCitibankIBAN : public TBanka {
public:
    QString GetFormatName() const override { return u"IBAN - Citibank"_s; }
    bool GetSifreli() const override { return true; }
    int GetSifreUzunluk() const override { return 8; }
    void CheckRequiredComponent() const override { LoadCipher(); }
    QString Sifrele(const QString& path) const override { return LoadCipher()(Info.BankaSifresi, path); }

    QString GetDetailLine(const BankPayment& payment) override {
        const QString& iban = payment.Account().iban;
        const QString account = WithoutFieldEnds(ZeroFilled(AccountBesideIban(payment, 10), 10));
        return ToAsciiText(Record({
            FieldEnds(1),
            u"TR"_s + FieldEnds(1),
            u"BKT"_s + FieldEnds(1),
            Date(u"yyyymmdd", Info.OdemeTarihi) + FieldEnds(5),
            u"TRY"_s + FieldEnds(1),
            Amount(payment.amount, 15) + FieldEnds(2),
            WithoutFieldEnds(Info.FirmaIBAN.isEmpty() ? Right(FirmAccount(10), 10) : Iban(Info.FirmaIBAN)) +
                FieldEnds(32),
            (iban.isEmpty() ? account : WithoutFieldEnds(Iban(iban))) + FieldEnds(1),
            WithoutFieldEnds(AtMost(payment.FullName(), 70)) + FieldEnds(2),
            Blanks(35) + FieldEnds(1),
            Blanks(35) + FieldEnds(24),
            WithoutFieldEnds(AtMost(payment.FullName(), 35)) + FieldEnds(1),
            account + u"/SALARY"_s + FieldEnds(3),
            u"830"_s,
        }));
    }
};

template std::unique_ptr<TBanka> CreateLayout<TCitibankIBAN>();
