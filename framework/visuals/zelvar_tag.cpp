/*
 * Stores tags with the items that carry them, and reads them back. PrepareData fills an item;
 * SaveOrUpdate then writes the tag and passes its items to SaveItem, which finds or inserts the
 * item's row and rewrites its table views. GetTag and GetTags build a condition for ReadTags,
 * which folds the flat rows of a join into tags, items and table views. A stored item is
 * recognized by its values, not by its Inckeyno, so the same record must yield the same texts on
 * each save.
 */
#include "framework/visuals/zelvar_tag.h"

#include "framework/data/conn_transactions.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "platform/runtime/string_list.h"
#include "platform/services/json.h"

namespace {

constexpr int AnyNumber = -1;
constexpr int MaxTagLength = 100;

QChar TypeLetterOf(TZelvarTagType type) { return type == zttData ? u'D' : u'M'; }
// An empty letter counts as data, and a text that doesn't start with D as menu.
TZelvarTagType TypeOf(const QString& letter) { return letter.isEmpty() || letter.startsWith(u'D') ? zttData : zttMenu; }

QString DisplayJson(const QString& text) { return JsonText(Json{{"DisplayText", text}}); }

QString JoinTexts(const QStringList& values, const QString& separator) {
    QString text;
    for (const QString& value : values) text += text.isEmpty() ? value : separator + value;
    return text;
}

// Returns the key that the database gave the row.
int InsertRow(const QString& table, const QString& key, std::initializer_list<std::pair<QStringView, Variant>> values) {
    TXQuery query(nullptr);
    query.TableName = table;
    query.MasterFields()->Add(key);
    query.SequenceName = table + u"_SEQ"_s;
    query.GetLastRecordId = true;
    query.RightChecking = false;
    // The condition is false for each row, so this fetches the columns without data for the insert
    // below.
    query.SQL()->SetText(Sql(u"SELECT * FROM %1 WHERE 1=2", Raw{table}));
    query.Open();
    query.Insert();
    for (const auto& [column, value] : values) query.FieldByName(column)->SetValue(value);
    query.Post();
    return query.LastRecordId;
}

void SaveItem(int tag, TZelvarTagDetailItem& item) {
    const QString letter(TypeLetterOf(item.TagType));
    // Overwrites the key that the caller had in Inckeyno. 0 means that no row has these six
    // values.
    item.Inckeyno =
        int(ReadNumber(Sql(u"SELECT INCKEYNO FROM TBLHASHTAGTRA WHERE TAGID=%1 AND TAGGEDDATA=%2 AND "
                           "MODULID=%3 AND PROGRAMID=%4 AND PARAMVALUE=%5 AND TAGTYPE=%6",
                           tag, item.TaggedData, item.ModulNo, item.ProgramNo, item.ParamVal, letter)));
    // A row that was found already equals the item, so just its table views are replaced. Without
    // the delete, the loop below would add them again on each save.
    if (item.Inckeyno != 0)
        TZelvarTag::DeleteTagTraTableViews(item.Inckeyno);
    else
        item.Inckeyno = InsertRow(u"TBLHASHTAGTRA"_s, u"INCKEYNO"_s,
                                  {{u"TAGID", tag},
                                   {u"TAGGEDDATA", item.TaggedData},
                                   {u"MODULID", item.ModulNo},
                                   {u"PROGRAMID", item.ProgramNo},
                                   {u"PARAMVALUE", item.ParamVal},
                                   {u"TAGTYPE", letter}});
    for (const auto& [table, view] : item.TableViewList)
        InsertRow(u"TBLHASHTAGTRATABLEVIEW"_s, u"INCKEYNO"_s,
                  {{u"TAGTRAID", item.Inckeyno}, {u"TABLENAME", table}, {u"VIEWNAME", view}});
}

// Each part begins with AND, so the result can follow another condition. It is empty if both
// numbers are AnyNumber.
QString ProgramCondition(int module, int program) {
    return (module == AnyNumber ? QString() : Sql(u" AND HT.MODULID=%1", module)) +
           (program == AnyNumber ? QString() : Sql(u" AND HT.PROGRAMID=%1", program));
}

TZelvarTagList ReadTags(const QString& condition) {
    TZelvarTagList tags;
    // The join gives one row per table view, and one for an item without any. The sort keeps the
    // rows of a tag and of an item together, so comparing with the last entry is enough. Item 8
    // with two views and item 9 with none give three rows, which become two items.
    for (const TXQuery& row : Rows(Sql(u"SELECT HT.*,TRAT.TABLENAME,TRAT.VIEWNAME FROM HASHTAG HT LEFT JOIN "
                                       "HASHTAGTRATABLEVIEW TRAT ON TRAT.TAGTRAID=HT.TAGTRAID WHERE %1 "
                                       "ORDER BY HT.TAG,HT.TAGID,HT.TAGTRAID,TRAT.INCKEYNO",
                                       Raw{condition}))) {
        const auto text = [&](QStringView column) { return row.FieldByName(column)->AsString(); };
        const auto number = [&](QStringView column) { return int(row.FieldByName(column)->AsInteger()); };
        if (tags.empty() || tags.back().TagId != number(u"TAGID")) tags.push_back({number(u"TAGID"), text(u"TAG"), {}});
        // Take this reference after the push_back above, which may move the tags in memory.
        std::vector<TZelvarTagDetailItem>& items = tags.back().Items;
        if (items.empty() || items.back().Inckeyno != number(u"TAGTRAID"))
            items.push_back({.TaggedData = text(u"TAGGEDDATA"),
                             .TagType = TypeOf(text(u"TAGTYPE")),
                             .ModulNo = number(u"MODULID"),
                             .ProgramNo = number(u"PROGRAMID"),
                             .ParamVal = text(u"PARAMVALUE"),
                             .Inckeyno = number(u"TAGTRAID")});
        if (!text(u"TABLENAME").isEmpty())
            items.back().TableViewList.push_back({text(u"TABLENAME"), text(u"VIEWNAME")});
    }
    return tags;
}

}  // namespace

void TZelvarTagDetailItem::PrepareData(const QStringList& pLogKeyData,
                                       const TZelvarTagDetailItemTableViewInfos& pTagMasterTableData) {
    if (TagType != zttData) return;
    // The key fields 15 and 7 give 15#$$#7 here, and "15 7" as the text to show.
    TaggedData = JoinTexts(pLogKeyData, u"#$$#"_s);
    ParamVal = DisplayJson(JoinTexts(pLogKeyData, u" "_s));
    TableViewList = pTagMasterTableData;
}

void TZelvarTagDetailItem::PrepareData(const QString& pMenuCaption) {
    if (TagType != zttMenu) return;
    TaggedData = pMenuCaption;
    ParamVal = DisplayJson(pMenuCaption);
}

std::optional<TZelvarTag> TZelvarTag::GetTag(const QString& ATagValue, bool ALoadDetails, int pModulNo, int pProgNo) {
    TZelvarTagList tags = ReadTags(Sql(u"HT.TAG=%1", ATagValue) + ProgramCondition(pModulNo, pProgNo));
    if (tags.empty()) return {};
    // The items had to be read to know that the tag is in use. After this, an empty list doesn't
    // mean that the tag has no items.
    if (!ALoadDetails) tags.front().Items.clear();
    return std::move(tags.front());
}

TZelvarTagList TZelvarTagList::GetTags(int AmodulNo, int AProgNo, std::optional<TZelvarTagType> ATagType,
                                       const QString& ATagValue, const QString& ATaggedData,
                                       const QString& AparamValues) {
    const QString program = ProgramCondition(AmodulNo, AProgNo);
    QString wanted = program;
    if (ATagType) wanted += Sql(u" AND HT.TAGTYPE=%1", TypeLetterOf(*ATagType));
    if (!ATagValue.isEmpty()) wanted += Sql(u" AND HT.TAG=%1", ATagValue);
    if (!ATaggedData.isEmpty()) wanted += Sql(u" AND HT.TAGGEDDATA=%1", ATaggedData);
    if (!AparamValues.isEmpty()) wanted += Sql(u" AND HT.PARAMVALUE=%1", AparamValues);
    // The subquery picks tags with at least one item that meets the whole condition. The outer
    // query then reads their items in that module and program, even those that didn't match: if
    // records A and B have the tag and ATaggedData is A, both come back.
    return ReadTags(Sql(u"HT.TAGID IN (SELECT HT.TAGID FROM HASHTAG HT WHERE 1=1%1)%2", Raw{wanted}, Raw{program}));
}

void TZelvarTag::SaveOrUpdate() {
    if (TagValue.size() > MaxTagLength) RaiseWarning(u"Bir etiket en çok %1 harf olabilir."_s.arg(MaxTagLength));
    TXQuery query(nullptr);
    TagId = int(ReadNumber(query, Sql(u"SELECT TAGID FROM TBLHASHTAGMAS WHERE TAG=%1", TagValue)));
    ConnTransaction transaction(query.DataBase());
    if (TagId < 1) TagId = InsertRow(u"TBLHASHTAGMAS"_s, u"TAGID"_s, {{u"TAG", TagValue}});
    // Stored items that aren't in the list stay as they are. SaveItem works on a reference, so the
    // caller's item receives its key.
    for (TZelvarTagDetailItem& item : Items) SaveItem(TagId, item);
    transaction.Commit();
}

void TZelvarTag::DeleteTagTra(int pTagTraId) {
    TXQuery query(nullptr);
    query.OpenForTestConnection();
    ConnTransaction transaction(query.DataBase());
    query.Execute(Sql(u"DELETE HASHTAGTRA WHERE INCKEYNO=%1", pTagTraId));
    // Must follow the delete above, or the tag would still count as used. It removes whatever tags
    // have no items, not just the one of this item.
    query.Execute(u"DELETE FROM TBLHASHTAGMAS WHERE TAGID NOT IN (SELECT DISTINCT TAGID FROM TBLHASHTAGTRA)"_s);
    transaction.Commit();
}

void TZelvarTag::DeleteTagTraTableViews(int pTagTraId) {
    ExecuteSql(Sql(u"DELETE HASHTAGTRATABLEVIEW WHERE TAGTRAID=%1", pTagTraId));
}
