#pragma once

#include <optional>

#include "framework/data/xquery.h"
#include "module/banks/online/supported_banks.h"
#include "platform/services/xml.h"

class TCustomMemo;

enum TBankXMLMasterDetail { bnkxmlNone, bnkxmlMas, bnkxmlTra };

// Functions that the processes of all banks share with the window that sends salaries.
struct BankOnlineBusinessLogic {
    // --- Packets ---

    static QString CreateErrNoneXML(TZelBankFunctions function);
    static QString CreateErrorXML(const QString& message, const QStringList& lines = {});
    // Returns nothing if the text is no valid XML document or contains a DOCTYPE, since no bank's answer needs
    // entities.
    static std::optional<XmlDocument> LoadAnswer(const QString& text);
    // Whether the answer has no errType at all, or "errNone" directly below its root.
    static bool IsGoodAnswer(const XmlDocument& answer);
    // Returns a copy to show, save or log, which has asterisks in place of the bank's password.
    static XmlDocument WithMaskedPassword(const XmlDocument& packet);
    static QString GetIbanAttribute() { return uR"( IBAN="1" )"_s; }

    // --- Showing answers to the clerk ---

    // Shows the result in the memo. Depending on the errType, the wait window closes or also shows a message. Returns
    // false only for "errNone".
    static bool ParseResultXML(TCustomMemo& memo, const XmlDocument& answer, TSupportedBank bank);
    static void DisplayXMLContent(TCustomMemo& view, const XmlDocument& document);
    static QString GetXMLHeaderString();

    // --- Dates and numbers. A blank text becomes an empty one, an invalid date raises EConvertError ---

    static QString sentDateFormat(const QString& date);   // converts a date to "ddmmyyyy"
    static QString getDateFormat(const QString& digits);  // converts "ddmmyyyy" to a date
    static QString FormOnlineBankStandartDateStr(const QString& date, TSupportedBank bank);
    static QString ZelvarTarihFormati(const QString& date, TSupportedBank bank, TBankXMLMasterDetail place);
    static QString GetDotDoubleFormat(const QString& number);

    // --- Banks ---

    static QString FormOnlineBankBilgi(const QString& text, TSupportedBank bank);
    static QString GetKurumKodForBank();
    static bool CanUseOnlineBank();
    static bool IsValidVerNoBank(TSupportedBank bank, QString& message);
    static bool IsValidVerNoForNewBanks(int position);  // place in TSupportedBank, from 1
    static bool CheckVerValidityForNewBanks(const QString& bankCode);
    static QString GetOnlineSupportedBankIDs() { return GetRelatedFuncSupportedBankIDs(zbfMaasOdemeleri); }
    static QString GetRelatedFuncSupportedBankIDs(TZelBankFunctions function);
    static bool OnlineProcessActive(const QString& bankCode);

    // --- Files ---

    static void SaveFile(const QString& text, const QString& name, const QString& extension);
    static void SaveXML(const QString& xml, const QString& name) { SaveFile(xml, name, u"xml"_s); }
    static QString GetXMLAsStrFromFile(QString fileName);
};

// The row of ONLINEBANKLOG for one packet. It is written before the packet is sent, so even if the program ends
// unexpectedly, the log shows what may have been paid. The constructor and SaveXMLLog raise the database's errors.
class OnlineBankLogRow {
public:
    explicit OnlineBankLogRow(const XmlDocument& packet);
    void SaveXMLLog(const QString& answer, const QString& errType) const;
    // How many of the packet's payments were also sent in the last two weeks, and for how many others another amount
    // went to the same account. Orders that ended with one of the `unpaidTypes` don't count.
    struct Sent {
        int sameAmountCount = 0, otherAmountCount = 0;
    };
    static Sent CountSentLately(const XmlDocument& packet, const QStringList& unpaidTypes);

private:
    QString condition_;
};

// Reads and writes values by their keys, in BNKONLINEPRM or another table.
class TBankOnlineParamRW {
public:
    QString SrcName, ValueField;
    QStringList MasterFields;

    void PrepareParams();  // opens BNKONLINEPRM
    void Initialize();
    QString ReadParam(const std::vector<Variant>& key);  // empty if no row has this key
    void WriteParam(const std::vector<Variant>& key, const QString& value);

    static QString IfEmpty(const QString& value, const QString& replacement);
    static void SeperateSizes(const QString& text, QString& X, QString& Y);  // splits "210x297"

private:
    TXQuery XQ{nullptr};
};
