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

// A condition on the text of one cell in a row. Upper and lower case are the same.
struct TDefinedColumnsRule {
    int Column = 0;
    TRuleOperand Operand = rEqual;
    QString Value;

    bool CompareValue(const QString& text) const;
};

// A column that is added to the report.
struct TResultField {
    int Id = -1;
    QString FieldName;  // field of the query
    QString Caption;
    QString Color = u"#000000"_s;
    TZDSType ZDSType = zdstNone;
    // If set, the value is written only into rows that meet DataRule, and the caption into the row above if that meets
    // CaptionRule.
    bool Rule = false;
    bool Bold = false, Italic = false;
    TDefinedColumnsRule CaptionRule, DataRule;
};

// A key by which the query finds the data of a row. Its value comes from a cell of the row, or from the last row up to
// there that matched the search.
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

    std::vector<TUserDefinedKeyField> UserDefinedKeyFieldList;  // values of the first are in ANAHTAR1, and so on
    std::vector<TResultField> ResultFields;
    QString QueryText;  // see column_query.h

    bool isEmpty() const { return QueryText.isEmpty() || UserDefinedKeyFieldList.empty() || ResultFields.empty(); }
    void ClearItems() { *this = {}; }
};

// The columns that a user adds to the report of a template. The keys of all rows are inserted into the key table at
// once, and the user's query joins them with the data that he wants to see.
class TUserDefinedReportFieldsManager : public UserColumnsDefinition {
public:
    TUserDefinedReportFieldsManager();
    ~TUserDefinedReportFieldsManager();  // deletes its keys from the key table
    TUserDefinedReportFieldsManager(const TUserDefinedReportFieldsManager&) = delete;

    QString Serialize(bool asBase64) const;
    // Null for an empty text. Raises EConvertError for an invalid one.
    static std::unique_ptr<TUserDefinedReportFieldsManager> Deserialize(const QString& text, bool isBase64);
    void ShowWizard();
    Event<> OnSaveItem, OnDeleteItem;

    // The steps of a run, in this order. Validate is called for each value that is written to the book, the others
    // once.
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
