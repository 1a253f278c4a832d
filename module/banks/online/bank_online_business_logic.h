#pragma once

#include <optional>

#include "framework/data/xquery.h"
#include "module/banks/online/supported_banks.h"
#include "platform/services/xml.h"

class TCustomMemo;

enum TBankXMLMasterDetail { bnkxmlNone, bnkxmlMas, bnkxmlTra };

// What the processes of all banks and the window that sends share.
struct BankOnlineBusinessLogic {
    // --- Packets ---

    static QString CreateErrNoneXML(TZelBankFunctions function);
    static QString CreateErrorXML(const QString& message, const QStringList& lines = {});
    // Nothing for what is no whole document, or has a document type: no bank's answer needs entities.
    static std::optional<XmlDocument> LoadAnswer(const QString& text);
    // Without an errType anywhere, or with "errNone" under its root.
    static bool IsGoodAnswer(const XmlDocument& answer);
    // A copy that may be shown, saved and logged: the bank's password is eight asterisks.
    static XmlDocument WithMaskedPassword(const XmlDocument& packet);
    static QString GetIbanAttribute() { return uR"( IBAN="1" )"_s; }

    // --- For the clerk ---

    // Tells the answer in the memo and in the wait window. True for any but "errNone".
    static bool ParseResultXML(TCustomMemo& memo, const XmlDocument& answer, TSupportedBank bank);
    static void DisplayXMLContent(TCustomMemo& view, const XmlDocument& document);
    static QString GetXMLHeaderString();

    // --- Dates and numbers. A blank text gives an empty one, a wrong date EConvertError ---

    static QString sentDateFormat(const QString& date);   // to day, month and year in eight digits
    static QString getDateFormat(const QString& digits);  // and back
    static QString FormOnlineBankStandartDateStr(const QString& date, TSupportedBank bank);
    static QString ZelvarTarihFormati(const QString& date, TSupportedBank bank, TBankXMLMasterDetail place);
    static QString GetDotDoubleFormat(const QString& number);

    // --- Banks ---

    static QString FormOnlineBankBilgi(const QString& text, TSupportedBank bank);
    static QString GetKurumKodForBank();
    static bool CanUseOnlineBank();
    static bool IsValidVerNoBank(TSupportedBank bank, QString& message);
    static bool IsValidVerNoForNewBanks(int position);  // from 1
    static bool CheckVerValidityForNewBanks(const QString& bankCode);
    static QString GetOnlineSupportedBankIDs() { return GetRelatedFuncSupportedBankIDs(zbfMaasOdemeleri); }
    static QString GetRelatedFuncSupportedBankIDs(TZelBankFunctions function);
    static bool OnlineProcessActive(const QString& bankCode);

    // --- Files, in the user's documents unless he is asked ---

    static void SaveFile(const QString& text, const QString& name, const QString& extension);
    static void SaveXML(const QString& xml, const QString& name) { SaveFile(xml, name, u"xml"_s); }
    static QString GetXMLAsStrFromFile(QString fileName);
};

// The row of ONLINEBANKLOG for one packet. It is there before the bank hears of the order, so that whatever ends the
// program leaves a trace of what may have been paid. Both raise what the database says.
class OnlineBankLogRow {
public:
    explicit OnlineBankLogRow(const XmlDocument& packet);
    void SaveXMLLog(const QString& answer, const QString& errType) const;
    // How many of the packet's payments went out in the last two weeks, with another outcome than these; and how many
    // others go where another amount went.
    struct Sent {
        int sameAmountCount = 0, otherAmountCount = 0;
    };
    static Sent CountSentLately(const XmlDocument& packet, const QStringList& unpaidTypes);

private:
    QString condition_;
};

// Values of BNKONLINEPRM, or of another table, by their keys.
class TBankOnlineParamRW {
public:
    QString SrcName, ValueField;
    QStringList MasterFields;

    void PrepareParams();  // for BNKONLINEPRM
    void Initialize();
    QString ReadParam(const std::vector<Variant>& key);  // empty without such a row
    void WriteParam(const std::vector<Variant>& key, const QString& value);

    static QString IfEmpty(const QString& value, const QString& replacement);
    static void SeperateSizes(const QString& text, QString& X, QString& Y);  // "210x297"

private:
    TXQuery XQ{nullptr};
};
