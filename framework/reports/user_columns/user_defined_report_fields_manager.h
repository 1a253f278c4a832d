#pragma once

#include <array>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "framework/foundation/session_types.h"
#include "platform/runtime/event.h"

class IRaporBook;
class TXQuery;

enum TRuleOperand { rEqual, rNotEqual, rLike };
enum TValuationType { vCellValue, vUpForward };

QString ReportColumnLetters(int column);  // "A" to "IV"; empty for any other

// A question to the text of one cell of a row. Case does not count.
struct TDefinedColumnsRule {
    int Column = 0;
    TRuleOperand Operand = rEqual;
    QString Value;

    bool CompareValue(const QString& text) const;
};

// A column that is added to the report.
struct TResultField {
    int Id = -1;
    QString FieldName;  // of the query
    QString Caption;
    QString Color = u"#000000"_s;
    TZDSType ZDSType = zdstNone;
    // With rules: a caption above each row whose row before meets the first, values where the second is met.
    bool Rule = false;
    bool Bold = false, Italic = false;
    TDefinedColumnsRule CaptionRule, DataRule;
};

// Where a row has the value by which the query finds its data: in a cell of its own, or in the last row above that
// matched the search.
struct TUserDefinedKeyField {
    int Id = -1;
    int ColumnUsedQuery = -1;
    TValuationType ValuationType = vCellValue;
    TRuleOperand SearchOperand = rEqual;
    QString SearchValue;
    int ReturnValueColumn = -1;

    QString SearchOperandDesc() const;
    QString ValuationTypeDesc() const;
};

struct UserColumnsDefinition {
    static constexpr size_t MaxKeyCount = 10;

    std::vector<TUserDefinedKeyField> UserDefinedKeyFieldList;  // the first travels in ANAHTAR1, and so on
    std::vector<TResultField> ResultFields;
    QString QueryText;  // see column_query.h

    bool isEmpty() const { return QueryText.isEmpty() || UserDefinedKeyFieldList.empty() || ResultFields.empty(); }
    void ClearItems() { *this = {}; }
};

// The columns that a user adds to the report of a template. The keys of all rows go into the key table in one load,
// and one query of his joins them to what he wants to see.
class TUserDefinedReportFieldsManager : public UserColumnsDefinition {
public:
    TUserDefinedReportFieldsManager();
    ~TUserDefinedReportFieldsManager();  // takes its keys out of the table
    TUserDefinedReportFieldsManager(const TUserDefinedReportFieldsManager&) = delete;

    QString Serialize(bool asBase64) const;
    // Null for an empty text. Raises EConvertError.
    static std::unique_ptr<TUserDefinedReportFieldsManager> Deserialize(const QString& text, bool isBase64);
    void ShowWizard();
    Event<> OnSaveItem, OnDeleteItem;

    // The steps of a run: the first for each value that is written, the others once, in their order.
    void Validate(int sheet, int column, const QString& value, int row);
    void UpdateValidatedResult(IRaporBook& book);
    void SaveValidatedResultToDB();
    void WriteResultsToRaporBook(IRaporBook& book);

    const QString SessionId;
    bool ValidateSql();
    std::unique_ptr<TXQuery> DataQuery();  // null when it may not run or fails; LastError says why
    QString LastError;

private:
    using Keys = std::array<std::optional<QString>, MaxKeyCount>;
    std::map<std::pair<int, int>, Keys> keys_;  // by sheet and row
    bool hasStoredKeys_ = false;
};
