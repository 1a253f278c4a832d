/*
 * Stores the definition of user columns as JSON and adds these columns to a filled report.
 * Validate collects key values cell by cell, UpdateValidatedResult adds the values carried down
 * from earlier rows, SaveValidatedResultToDB loads both into the key table, and
 * WriteResultsToRaporBook runs the user's query and writes its fields into the rows. The steps
 * must run in this order, because the query finds only keys that are already stored. SessionId
 * ties them together: it marks the stored keys, limits the query to them and lets the destructor
 * delete them.
 */
#include "framework/reports/user_columns/user_defined_report_fields_manager.h"

#include "framework/data/conn_transactions.h"
#include "framework/data/sql.h"
#include "framework/foundation/error_text.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/text_routines.h"
#include "framework/messaging/rest/base64_ansi.h"
#include "framework/reports/rapor_book.h"
#include "framework/reports/user_columns/column_query.h"
#include "framework/reports/user_columns/frm_rapor_user_defined_columns_wizard.h"
#include "framework/reports/user_columns/zel_sql_bulk_insert_engine.h"
#include "platform/components/guarded.h"
#include "platform/data/ado.h"
#include "platform/services/json.h"
#include "platform/workbook/cell_area.h"

namespace {

// Longer values are cut before they are stored, so a join sees only their first 255 characters.
constexpr int MaxKeyLength = 255;

// RuleOf reads the same member names, so the two must change together. Definitions that are
// already stored keep the old names.
Json JsonOf(const TDefinedColumnsRule& rule) {
    return {{"Column", rule.Column}, {"Operand", rule.Operand}, {"Value", rule.Value}};
}

TDefinedColumnsRule RuleOf(const Json& json) {
    return {JsonMember<int>(json, "Column"), JsonMember<TRuleOperand>(json, "Operand"), JsonMemberText(json, "Value")};
}

// Appends to the lists, so the definition must be empty before. A field stored without a color
// gets the default of TResultField.
void ReadDefinition(const Json& json, UserColumnsDefinition& definition) {
    definition.QueryText = JsonMemberText(json, "QueryText");
    for (const Json& field : JsonMember<Json>(json, "ResultFields"))
        definition.ResultFields.push_back({.Id = JsonMember<int>(field, "Id"),
                                           .FieldName = JsonMemberText(field, "FieldName"),
                                           .Caption = JsonMemberText(field, "Caption"),
                                           .Color = JsonMember(field, "Color", TResultField().Color),
                                           .ZDSType = JsonMember<TZDSType>(field, "ZDSType"),
                                           .Rule = JsonMember<bool>(field, "Rule"),
                                           .Bold = JsonMember<bool>(field, "Bold"),
                                           .Italic = JsonMember<bool>(field, "Italic"),
                                           .CaptionRule = RuleOf(JsonMember<Json>(field, "CaptionRule")),
                                           .DataRule = RuleOf(JsonMember<Json>(field, "DataRule"))});
    for (const Json& key : JsonMember<Json>(json, "UserDefinedKeyFieldList"))
        definition.UserDefinedKeyFieldList.push_back({.Id = JsonMember<int>(key, "Id"),
                                                      .ColumnUsedQuery = JsonMember<int>(key, "ColumnUsedQuery"),
                                                      .ValuationType = JsonMember<TValuationType>(key, "ValuationType"),
                                                      .SearchOperand = JsonMember<TRuleOperand>(key, "SearchOperand"),
                                                      .SearchValue = JsonMemberText(key, "SearchValue"),
                                                      .ReturnValueColumn = JsonMember<int>(key, "ReturnValueColumn")});
}

// Column 0 means that no column was chosen and reads as an empty text. So a rule with neither
// column nor value holds in each row if its operand is rEqual.
QString TextAt(IRaporBook& book, int row, int column) { return column < 1 ? QString() : book.GetTextRC(row, column); }

// Writes one result field into the rows of the book.
class ColumnWriter {
public:
    // Keeps references to the definition and to the query's field, so both must outlive the
    // writer. value_ follows the query and gives the value of its current row.
    ColumnWriter(IRaporBook& book, const TResultField& field, const TXQuery& query)
        : book_(book),
          field_(field),
          value_(*query.FieldByName(field.FieldName)),
          color_(HtmlToColor(field.Color.right(6))) {}

    void Write(int row) { field_.Rule ? WriteByRules(row) : WritePlainly(row); }

private:
    // Writes the value below its caption, even if the row ends earlier. In a longer row it is written behind the last
    // cell.
    void WritePlainly(int row) {
        // If row 5 ends at column 4 and row 4 at column 6, free is 5, the caption goes to column 7
        // of row 4 and the value below it. A later row that ends at column 9 gets its value in
        // column 10. The caption is written only once, and row 1 has no row above to hold it.
        const int free = book_.GetLastColOfRow(row) + 1;
        if (row > 1 && captionColumn_ == 0) WriteCaption(row - 1, free);
        WriteResultCell(row, std::max(free, captionColumn_), value_.AsString(), color_, false, false);
    }

    void WriteByRules(int row) {
        const auto holds = [this](const TDefinedColumnsRule& rule, int at) {
            return rule.CompareValue(TextAt(book_, at, rule.Column));
        };
        // The caption rule looks at the row above, the data rule at the row itself. Each match of
        // the caption rule writes a new caption and moves the column, so repeated headings are
        // followed. Before the first match no value is written.
        if (row > 1 && holds(field_.CaptionRule, row - 1)) WriteCaption(row - 1, 0);
        if (captionColumn_ > 0 && holds(field_.DataRule, row))
            WriteResultCell(row, captionColumn_, value_.AsString(), color_, field_.Bold, field_.Italic);
    }

    void WriteCaption(int row, int minColumn) {
        captionColumn_ = std::max(book_.GetLastColOfRow(row) + 1, minColumn);
        // Also needed if the caption is empty and no cell is written: the next result field then
        // still gets a column of its own.
        book_.SetLastColOfRow(row, captionColumn_);
        WriteResultCell(row, captionColumn_, field_.Caption, clRed, true, false);
    }

    void WriteResultCell(int row, int column, const QString& text, TColor color, bool bold, bool italic) {
        // An empty text leaves the cell and its format as they are.
        if (text.isEmpty()) return;
        book_.SetTextRC(row, column, text);
        // The font calls below take no cell, so the cell must be selected first.
        book_.SetSelection(row, column, row, column);
        if (book_.IsClassic()) {
            book_.SetFontColor(color);
            book_.SetFontBold(bold);
            book_.SetFontItalic(italic);
        } else if (const auto format = book_.GetCellFormat()) {
            // Only the font values are changed in the format that was read, so its other settings
            // stay.
            format->FontColor = color;
            format->FontBold = bold;
            format->FontItalic = italic;
            book_.SetCellFormat(*format);
        }
    }

    IRaporBook& book_;
    const TResultField& field_;
    const TField& value_;
    TColor color_;
    // 0 until a caption has been written. Then it is kept for the following rows, also on other
    // sheets.
    int captionColumn_ = 0;
};

}  // namespace

// Columns count from 1 here but from 0 in ColumnLetters, so column 3 asks for index 2. Anything
// outside 1 to 256 gives an empty text.
QString ReportColumnLetters(int column) { return column < 1 || column > 256 ? QString() : ColumnLetters(column - 1); }

// Both sides are compared in Turkish capitals, so "toplam" equals "TOPLAM".
bool TDefinedColumnsRule::CompareValue(const QString& text) const {
    const QString cell = UpperTurkish(text), wanted = UpperTurkish(Value);
    switch (Operand) {
        case rEqual: return cell == wanted;
        case rNotEqual: return cell != wanted;
        // Every text contains the empty text, so without this check a rule with no value would
        // hold everywhere.
        case rLike: return !wanted.isEmpty() && cell.contains(wanted);
    }
    // Reached if the operand is none of the three, as a stored definition could contain.
    return false;
}

QString TUserDefinedKeyField::SearchOperandDesc() const {
    return GetIdText(SearchOperand == rEqual ? -1230 : SearchOperand == rNotEqual ? -4214 : -4217);
}

QString TUserDefinedKeyField::ValuationTypeDesc() const {
    return GetIdText(ValuationType == vCellValue ? -7190 : -7191);
}

// Each object gets its own number, which keeps its keys apart from those of other reports in the
// shared key table.
TUserDefinedReportFieldsManager::TUserDefinedReportFieldsManager() : SessionId(NewGuidText()) {}

TUserDefinedReportFieldsManager::~TUserDefinedReportFieldsManager() {
    // Objects that only hold or test a definition have stored nothing and need no statement.
    if (!hasStoredKeys_) return;
    // An exception that leaves a destructor ends the program, so the statement runs inside
    // Guarded.
    Guarded([this] {
        ExecuteSql(Sql(u"DELETE FROM %1 WHERE %2=%3", Raw(KeyTable), Raw(KeyColumn(u"SESSIONID"_s)), SessionId));
    });
}

// --- The definition ---

QString TUserDefinedReportFieldsManager::Serialize(bool asBase64) const {
    // ReadDefinition must read whatever is added here. The wizard also compares this text to
    // detect changes, so a setting that is left out would be neither stored nor noticed.
    Json json = {{"QueryText", QueryText}, {"ResultFields", Json::array()}, {"UserDefinedKeyFieldList", Json::array()}};
    for (const TResultField& field : ResultFields)
        json["ResultFields"].push_back({{"Id", field.Id},
                                        {"Bold", field.Bold},
                                        {"Caption", field.Caption},
                                        {"Color", field.Color},
                                        {"FieldName", field.FieldName},
                                        {"Italic", field.Italic},
                                        {"ZDSType", field.ZDSType},
                                        {"Rule", field.Rule},
                                        {"DataRule", JsonOf(field.DataRule)},
                                        {"CaptionRule", JsonOf(field.CaptionRule)}});
    for (const TUserDefinedKeyField& key : UserDefinedKeyFieldList)
        json["UserDefinedKeyFieldList"].push_back({{"ColumnUsedQuery", key.ColumnUsedQuery},
                                                   {"Id", key.Id},
                                                   {"ReturnValueColumn", key.ReturnValueColumn},
                                                   {"ValuationType", key.ValuationType},
                                                   {"SearchOperand", key.SearchOperand},
                                                   {"SearchValue", key.SearchValue}});
    const QString text = JsonText(json);
    return asBase64 ? QString::fromLatin1(Base64EncodeAnsi(text.toLatin1())) : text;
}

std::unique_ptr<TUserDefinedReportFieldsManager> TUserDefinedReportFieldsManager::Deserialize(const QString& text,
                                                                                              bool isBase64) try {
    // Null means that there is no definition, while a damaged one raises the error below.
    if (text.isEmpty()) return nullptr;
    auto manager = std::make_unique<TUserDefinedReportFieldsManager>();
    ReadDefinition(ParseJson(isBase64 ? QString::fromLatin1(Base64DecodeAnsi(text.toLatin1())) : text), *manager);
    // The key table is filled with MaxKeyCount key columns, so further keys would have no place.
    if (manager->UserDefinedKeyFieldList.size() > MaxKeyCount) manager->UserDefinedKeyFieldList.resize(MaxKeyCount);
    return manager;
} catch (const Json::exception&) {
    throw EConvertError(
        u"Kullanıcı tanımlı kolonlar okunamadı, çünkü tanımları bozuk. Kolonları yeniden tanımlayınız."_s);
}

void TUserDefinedReportFieldsManager::ShowWizard() {
    TfrmRaporUserDefinedColumnsWizard::AlterCreate(*this)->ShowModal();
}

// --- Filling the columns of a report ---

void TUserDefinedReportFieldsManager::Validate(int sheet, int column, const QString& value, int row) {
    // The position of a key decides its column, so i also counts the keys that don't match.
    // Several keys may take the same cell.
    for (size_t i = 0; const TUserDefinedKeyField& key : UserDefinedKeyFieldList) {
        if (key.ValuationType == vCellValue && key.ColumnUsedQuery == column) keys_[{sheet, row}].at(i) = value;
        ++i;
    }
}

// Reads finished cells, so the book must be filled before. If a key searches column 1, returns
// column 3 and matches in rows 4 and 9, rows 4 to 8 get the text from row 4, and the rows from 9
// on that from row 9.
void TUserDefinedReportFieldsManager::UpdateValidatedResult(IRaporBook& book) {
    for (size_t i = 0; i < UserDefinedKeyFieldList.size(); ++i) {
        const TUserDefinedKeyField& key = UserDefinedKeyFieldList[i];
        if (key.ValuationType != vUpForward) continue;
        const TDefinedColumnsRule search{key.ColumnUsedQuery, key.SearchOperand, key.SearchValue};
        for (int sheet = 1; sheet <= book.NumSheets(); ++sheet) {
            book.SetSheet(sheet);
            // Starts empty on each sheet, so no value is carried over from the sheet before.
            QString current;
            for (int row = 1, last = book.LastRow(); row <= last; ++row) {
                if (search.CompareValue(TextAt(book, row, search.Column)))
                    current = TextAt(book, row, key.ReturnValueColumn);
                keys_[{sheet, row}].at(i) = current;
            }
        }
    }
}

void TUserDefinedReportFieldsManager::SaveValidatedResultToDB() {
    // The values of each row below must have the same order: session, sheet, row, then all the
    // keys.
    QStringList columns = {KeyColumn(u"SESSIONID"_s), KeyColumn(u"SHEETNUM"_s), KeyColumn(u"SATIRNO"_s)};
    for (size_t i = 1; i <= MaxKeyCount; ++i) columns += KeyColumn(u"ANAHTAR"_s + QString::number(i));
    TZelSqlBulkInsertEngine loader(KeyTable);
    loader.DestinationColumnMappings = columns.join(u';');
    loader.RebuildIndex = false;
    for (const auto& [place, keys] : keys_) {
        QStringList row = {SessionId, QString::number(place.first), QString::number(place.second)};
        // A key that was never set is stored as NoValue, which differs from a key whose cell was
        // empty.
        for (const auto& key : keys) row += key ? key->left(MaxKeyLength) : TZelSqlBulkInsertEngine::NoValue;
        loader.AddRow(row);
    }
    hasStoredKeys_ = loader.BulkInsertFromFile();
}

bool TUserDefinedReportFieldsManager::ValidateSql() { return DataQuery() != nullptr; }

// Returns null if there is no query text or if something failed. Only in the second case does
// LastError hold a reason.
std::unique_ptr<TXQuery> TUserDefinedReportFieldsManager::DataQuery() try {
    LastError.clear();
    if (QueryText.isEmpty()) return nullptr;
    // ObjectionTo checks the names in the query; this covers the names of the result fields, which
    // are entered separately.
    for (const TResultField& field : ResultFields)
        if (IsSecretColumn(field.FieldName)) RaiseWarning(u"%1 alanı raporlanamaz."_s.arg(field.FieldName));
    auto query = std::make_unique<TXQuery>(nullptr);
    // The transaction is never committed, so a write that gets past the check is undone. All rows are fetched at once,
    // before that.
    std::optional<ConnTransaction> undone;
    // If a transaction is already open, it belongs to the caller, and none is started here.
    if (query->OpenForTestConnection() && !query->DataBase()->InTransaction()) undone.emplace(query->DataBase());
    // BuildKeyedSelect ends with its WHERE clause, so the order can simply be appended. The
    // sorting keeps the rows of a sheet together and in sequence, which the caption column of
    // ColumnWriter relies on.
    query->RecSQL(Sql(u"%1\r\nORDER BY A.%2,A.%3", Raw(BuildKeyedSelect(QueryText, SessionId)),
                      Raw(KeyColumn(u"SHEETNUM"_s)), Raw(KeyColumn(u"SATIRNO"_s))));
    // If the join finds nothing for a row, its numbers are shown as empty instead of 0.
    query->OnFieldExpression = [](TField*, Variant& value, bool) {
        if (value.IsNothing()) value = QString();
    };
    return query;
} catch (const Exception& error) {
    LastError = SplitErrorText(error.Message()).plain;
    return nullptr;
}

void TUserDefinedReportFieldsManager::WriteResultsToRaporBook(IRaporBook& book) {
    const std::unique_ptr<TXQuery> query = isEmpty() ? nullptr : DataQuery();
    if (!query) return;
    std::vector<ColumnWriter> writers;
    // The writers follow the order of the result fields, so captions in the same row stand side by
    // side in that order.
    for (const TResultField& field : ResultFields) writers.emplace_back(book, field, *query);
    int sheet = 0;
    for (const TXQuery& row : Rows(*query)) {
        // Fields 0 and 1 are the sheet and row that BuildKeyedSelect puts first. Sheets count from
        // 1, so the initial 0 makes the first row select its sheet.
        if (const int next = int(row.Field(0)->AsInteger()); std::exchange(sheet, next) != next) {
            book.SetSheet(sheet);
            book.SetSheetSelected(sheet, true);
        }
        for (ColumnWriter& writer : writers) writer.Write(int(row.Field(1)->AsInteger()));
    }
}
