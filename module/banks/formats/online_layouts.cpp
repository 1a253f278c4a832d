/*
 * Collects salary payments in an XML packet and hands it to a window instead of writing text,
 * which is why the record methods return empty strings. GetHeaderLine creates the packet with the
 * sender's data, GetDetailLine adds an element for a payment, and GetFooterLine adds the totals
 * and gives the packet away. They share fObjMAASMain, so the header must come first and the footer
 * last. The bank classes adjust the packet through small virtual functions and, where needed,
 * stricter checks.
 */
#include "framework/controls/zel_edit.h"
#include "module/banks/formats/layout_fields.h"
#include "module/banks/online/frm_personel_maas_online.h"
#include "module/shell/mir_main_form.h"

using namespace LayoutFields;

// A layout that creates a packet instead of a file. After the last payment it opens the window from which the clerk
// sends the packet.
class TOnlineBanka : public TBanka {
public:
    TBankFileType GetBankFileType() const override { return bftOnline; }

    // The packet can't contain an IBAN, so each payment needs an account number.
    void CheckPayee(const BankPayment& payment) override { Account(payment, MaxAccountLength); }

    QString GetHeaderLine() override {
        // The three empty sections must exist from the start, because Section looks them up by
        // name later. The assignment also discards a packet left by a run that never reached its
        // footer.
        fObjMAASMain = XmlDocument::Parse(
            uR"(<?xml version="1.0"?><ZELBANKPACKET><PACKETTYPE>MaasOdemeleri</PACKETTYPE>)"
            "<PERMAAS><GONDEREN/><MAASLIST/><MAASTRAIL/></PERMAAS></ZELBANKPACKET>"_s);
        const QString pattern = GetOdemeTarDateFormat();
        const XmlElement sender =
            Fill(Section(u"GONDEREN"), {{u"UNVAN", Info.Unvan},
                                        {u"BANKA", Info.BankaKodu},
                                        {u"SUBE", BranchToSend(Info.FirmaSubeKodu)},
                                        {u"MUSTERINO", GetMusteriNo()},
                                        {u"HESAPNO", Info.FirmaHesapKodu},
                                        {u"ODEMETARIH", pattern.isEmpty() ? DateToText(Info.OdemeTarihi)
                                                                          : FormatDateTime(pattern, Info.OdemeTarihi)},
                                        {u"ODEMESAAT", {}}});
        // The password element is added only if there is a password, so the packet has no empty
        // SIFRE.
        if (!Info.BankaSifresi.isEmpty()) sender.Add(u"SIFRE", Info.BankaSifresi);
        return {};
    }

    QString GetDetailLine(const BankPayment& payment) override {
        // The number relies on TopAdet not yet including this payment: with TopAdet at 0, the
        // first one gets 1. The branch goes through BranchToSend, so a bank can change its form.
        Fill(Section(u"MAASLIST").Add(u"MAAS"), {{u"PERSONELNO", QString::number(Info.TopAdet + 1)},
                                                 {u"HEDEFBANKA", payment.Account().bank},
                                                 {u"HEDEFSUBE", BranchToSend(payment.Account().branch)},
                                                 {u"HEDEFHESAP", payment.Account().number},
                                                 {u"PARAKODU", MainCurrency()},
                                                 {u"TUTAR", FloatToText(payment.amount)},
                                                 {u"ACIKLAMA", payment.FullName() + u" MAAŞ ÖDEMESİ"_s},
                                                 {u"FIRMREF", payment.employee}});
        return {};
    }

    QString GetFooterLine() override {
        // The totals go in before the packet is handed over below, since this object no longer has
        // it afterwards.
        Fill(Section(u"MAASTRAIL"), {{u"ADET", QString::number(Info.TopAdet)}, {u"TOPLAM", FloatToText(Info.Toplam)}});
        auto* window = CreateComponent<TfrmPersonelMaasOnline>(MirMainForm, -1, -1);
        window->neBanka->SetText(Info.BankaKodu);
        window->neBankaAciklama->SetText(Info.BankaAdi);
        window->neSube->SetText(Info.FirmaSubeKodu);
        window->neHesapKodu->SetText(Info.FirmaHesapKodu);
        // The exchange leaves fObjMAASMain empty, so this layout can't change the packet once the
        // window has it. The temporary lives until ShowPacket returns.
        window->ShowPacket(FActiveBank, *std::exchange(fObjMAASMain, std::nullopt));
        window->Show();
        return {};
    }

protected:
    explicit TOnlineBanka(TSupportedBank bank) : FActiveBank(bank) {
        TurnOff({FirmaKodu, OdemeTuru, UygulamaAdi, FirmaEkHesapKodu, BordroNo, Referans, BAciklama, GondermeTar,
                 OdemeSaat, TextIsmi, Button1});
    }
    // These three functions are the points where a bank departs from the common packet. By default
    // the customer number is empty and the branch is sent as entered.
    virtual QString GetMusteriNo() const { return {}; }
    virtual QString BranchToSend(const QString& branch) const { return branch; }
    virtual QString GetOdemeTarDateFormat() const { return {}; }  // empty for the session's date format

private:
    static constexpr int MaxAccountLength = 255;

    // May be called only between GetHeaderLine and the handover in GetFooterLine, because it
    // dereferences the optional without checking it.
    XmlElement Section(QStringView name) const { return fObjMAASMain->Root().Child(u"PERMAAS").Child(name); }
    // Adds the children in the order of the list and returns the same element, so the caller can
    // append more, as the header does with the password.
    static XmlElement Fill(const XmlElement& element, std::initializer_list<std::pair<QStringView, QString>> children) {
        for (const auto& [name, text] : children) element.Add(name, text);
        return element;
    }

    const TSupportedBank FActiveBank;
    // Holds a packet only from the header to the footer.
    std::optional<XmlDocument> fObjMAASMain;
};

class THSBCOnline : public TOnlineBanka {
public:
    THSBCOnline() : TOnlineBanka(sbHSBC) {}
    QString GetFormatName() const override { return u"Online - HSBC"_s; }
};

class TAkbankOnline : public TOnlineBanka {
public:
    TAkbankOnline() : TOnlineBanka(sbAkBank) { TurnOff({BankaSifresi}); }
    QString GetFormatName() const override { return u"Online - Akbank"_s; }

    // The request to Akbank names no target bank. An account number of another bank would therefore pay somebody else's
    // account at Akbank.
    void CheckPayee(const BankPayment& payment) override {
        // The common check runs first, so a missing account number is reported before a wrong bank
        // or branch.
        TOnlineBanka::CheckPayee(payment);
        bool isNumber = false;
        // Comparing numbers instead of texts makes leading zeros irrelevant: 0012 equals 12. A
        // bank code that isn't a number is not compared.
        const int bank = payment.Account().bank.toInt(&isNumber);
        if (isNumber && bank != OnlineBankCodes[sbAkBank].toInt())
            throw EPaymentNotWritable(u"personelin hesabı Akbank'ta değil"_s);
        if (!FitsInRequest(payment.Account().branch))
            throw EPaymentNotWritable(u"banka şube kodu uzun; en çok üç hane olabilir"_s);
    }
    QString GetHeaderLine() override {
        // A firm branch that doesn't fit only adds a remark, unlike a payee's branch, which stops
        // the payment. For 1234 the remark shows 234, the digits that remain after the first.
        if (!FitsInRequest(Info.FirmaSubeKodu))
            CutCodeRemarks.append(
                u"Bankaya firma şube kodu %1 yerine %2 gönderilecek. Yanlışsa açılan pencereyi ödemeleri göndermeden "
                "kapatınız, \"Firma Şub.Kodu\"nu düzeltip yeniden \"Tamam\"a basınız."_s.arg(
                    Info.FirmaSubeKodu, BranchToSend(Info.FirmaSubeKodu).mid(1, 3)));
        return TOnlineBanka::GetHeaderLine();
    }

private:
    QString GetOdemeTarDateFormat() const override { return u"ddmmyyyy"_s; }
    // The request to Akbank will contain only the last three of these four digits.
    QString BranchToSend(const QString& branch) const override {
        // The code is brought to four digits from either side: 12 becomes 0012 and 00123 becomes
        // 0123. A longer code such as 12345 is not cut, and FitsInRequest then rejects it by its
        // length.
        return LayoutFields::WithoutSpareZeros(branch, 4).rightJustified(4, u'0');
    }
    bool FitsInRequest(const QString& branch) const {
        // Dropping the first of four digits loses nothing only if it is a zero: 0123 fits as 123,
        // but 1234 doesn't. An empty branch would turn into 0000, so it is rejected separately.
        const QString sent = BranchToSend(branch);
        return !branch.isEmpty() && sent.size() == 4 && sent.startsWith(u'0');
    }
};

class TTekstilOnline : public TOnlineBanka {
public:
    TTekstilOnline() : TOnlineBanka(sbTekstilBank) { TurnOff({BankaSifresi}); }
    QString GetFormatName() const override { return u"Online - Tekstil Bank"_s; }

private:
    QString GetOdemeTarDateFormat() const override { return u"ddmmyyyy"_s; }
    QString GetMusteriNo() const override {
        // The customer number is the part of the account before the hyphen: 12345-6 gives 12345.
        // The length is -1 without a hyphen and 0 with nothing before it, and both lead to the
        // warning. The header asks for this number, so the warning comes before any payment is
        // added.
        const qsizetype length = Info.FirmaHesapKodu.indexOf(u'-');
        if (length <= 0) RaiseWarning(u"Tekstilbank hesap numaranız hatalı!"_s);
        return Info.FirmaHesapKodu.left(length);
    }
};

// TOnlineBanka has no line here, since its protected constructor keeps it from being created on
// its own.
template std::unique_ptr<TBanka> CreateLayout<THSBCOnline>();
template std::unique_ptr<TBanka> CreateLayout<TAkbankOnline>();
template std::unique_ptr<TBanka> CreateLayout<TTekstilOnline>();
