// HSBC's component accepts our packet unchanged, except that its dates have no separators.

#include "module/banks/online/packet_mapper.h"
#include "module/banks/online/zel_bank_process.h"
#include "platform/runtime/number_text.h"

namespace {

// Passes the packet as text together with the login, after changing its dates in place.
class THSBCBankProcess : public TZelBankProcess {
public:
    using TZelBankProcess::TZelBankProcess;

private:
    // Returns elements of the input packet itself, not copies of their text, so the caller's
    // SetText changes what is sent. Cheques add one due date each; functions without a case are
    // queries with a date range.
    std::vector<XmlElement> DateElements() const {
        const PacketMapper in(Input().Root());
        switch (ZelFunctionId()) {
            case zbfMaasOdemeleri: return {in.ElementAt(u"PERMAAS/GONDEREN/ODEMETARIH")};
            case zbfOdemeDetaylari: return {in.ElementAt(u"ODEMEDETAY/MUSTERI/ODEMETAR")};
            case zbfEFT: return {};
            case zbfTahsilatCekleri: {
                std::vector<XmlElement> dates = {in.ElementAt(u"TAHCEK/GONDEREN/TARIH")};
                for (const XmlElement& cheque : in.ElementAt(u"TAHCEK/TAHCEKLIST").Descendants(u"CEK"))
                    dates.push_back(cheque.Child(u"CEKVADE"));
                return dates;
            }
            default: return {in.ElementAt(u"SORGU/TARIH1"), in.ElementAt(u"SORGU/TARIH2")};
        }
    }

    QString Exchange() override {
        // Must run before Input() is turned into text below. With "." as separator, 15.03.2024
        // becomes 15032024.
        for (const XmlElement& date : DateElements()) date.SetText(date.Text().remove(ProcessFormat().dateSeparator));
        const QString operation = IsOrder(ZelFunctionId())    ? u"UPLD"_s
                                  : ZelFunctionId() == zbfEFT ? u"PARAM"_s
                                                              : u"DWNLD"_s;
        // EngineNames lists the UPLD engine for HSBC, so only the other operations replace it, for
        // example with DBVB_XCHG_ONLINE.DWNLD.
        if (!IsOrder(ZelFunctionId())) EngineAdr = CreateEngine(QString(u"DBVB_XCHG_ONLINE."_s + operation));
        const BankLogin& login = Login();
        const QString answer =
            CallEngine(operation, {login.MusteriNo, login.KulId, login.Pwd, login.YeniSifre, Input().ToText()});
        // Only a download must bring content; an empty answer to UPLD or PARAM goes back to the
        // caller.
        if (answer.isEmpty() && operation == u"DWNLD") throw Exception(BankSentEmptyText);
        return answer;
    }
};

// Registers the class for sbHSBC during static initialization; the value itself is not read.
[[maybe_unused]] const bool isRegistered = TZelBankProcess::Register<THSBCBankProcess>(sbHSBC);

}  // namespace
