#include "module/banks/formats/layout_fields.h"

using namespace LayoutFields;

// Gets header, details and footer like any layout, but no file is written and the clerk is told of no transfer: that
// is for the layout to do, from its footer.
class TOnlineBanka : public TBanka {
public:
    TBankFileType GetBankFileType() const override { return bftOnline; }
    void CheckInstalled() const override {
        RaiseWarning(u"Bankanın aktarım bileşeni kurulu değil. Ödeme gönderilmedi."_s);
    }

protected:
    TOnlineBanka() {
        TurnOff({FirmaKodu, OdemeTuru, UygulamaAdi, FirmaEkHesapKodu, BordroNo, Referans, BAciklama, GondermeTar,
                 OdemeSaat, TextIsmi, Button1});
    }
};

class THSBCOnline : public TOnlineBanka {
public:
    QString GetFormatName() const override { return u"Online - HSBC"_s; }
};

class TAkbankOnline : public TOnlineBanka {
public:
    TAkbankOnline() { TurnOff({BankaSifresi}); }
    QString GetFormatName() const override { return u"Online - Akbank"_s; }
};

class TTekstilOnline : public TOnlineBanka {
public:
    TTekstilOnline() { TurnOff({BankaSifresi}); }
    QString GetFormatName() const override { return u"Online - Tekstil Bank"_s; }
};

template std::unique_ptr<TBanka> CreateLayout<THSBCOnline>();
template std::unique_ptr<TBanka> CreateLayout<TAkbankOnline>();
template std::unique_ptr<TBanka> CreateLayout<TTekstilOnline>();
