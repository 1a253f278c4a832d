/*
 * Copies an employee's card into the human-resources tables as a person row with the rows it
 * refers to. The constructor turns the PERSICMATCH rows of a business unit into a tree of fields,
 * and Transfer walks that tree for an employee. FindPerson looks for an existing key, Write
 * handles nested objects before the row that needs their keys, and the person's key goes back onto
 * the card. Names read from tables pass through CheckedIdentifier while the tree is built, since
 * Write later puts them into statements as raw text.
 */
#include "module/termination/hr_transfer.h"

#include <QRegularExpression>

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/employee_locks.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"

namespace {

const QString PersonTable = u"TPERSONEL"_s;
constexpr int PersonObjectId = 9;
// Raw, so that the word goes into a statement without quotes.
const Raw Null{u"NULL"_s};

// Checks a name before it goes into a statement, since the names come from tables that anybody may fill.
QString CheckedIdentifier(const QString& name, const QString& fieldId) {
    // An empty name fails the pattern as well, so a field that the list doesn't know ends in the
    // same warning as a malformed name.
    static const QRegularExpression plain(u"^[A-Za-z_][A-Za-z0-9_]*$"_s);
    if (!plain.match(name.trimmed()).hasMatch())
        RaiseWarning(
            u"Aktarma yapılamadı. Sistem yöneticinize başvurunuz: insan kaynakları eşleştirmesindeki %1 "
            "numaralı alan tanımlı değil ya da adı geçersiz."_s.arg(fieldId));
    return name.trimmed();
}

// A key of 0 or less stands for "no row", so the reference is stored as NULL.
SqlValue KeyValue(int key) { return key > 0 ? SqlValue(key) : SqlValue(Null); }

// Translates a payroll code into the key of a scale entry. The column's name limits the search to
// the scales that belong to that field, since the same code may occur in several scales.
SqlValue ScaleValue(const QString& column, const QString& text) {
    if (text.isEmpty()) return Null;
    return KeyValue(int(ReadNumber(
        Sql(u"SELECT T.INTCODE FROM TSCALETRA T, TSCLSICIL S WHERE S.OBJ_TSCALETRA1=T.INTCODE AND S.SICILSCLVAL=%1 AND "
            "T.MASINTCODE IN (SELECT SCALEID FROM IKOBJSAHALAR WHERE FLDNAME=%2)",
            text, column))));
}

SqlValue PlainValue(const TField& field) {
    if (IsDateTimeFieldType(field.DataType))
        return IsDateSet(field.AsDateTime()) ? SqlValue(SqlDate(field.AsDateTime())) : SqlValue(Null);
    if (field.DataType == ftSmallint || field.DataType == ftInteger) return field.AsInteger();
    if (field.IsNumber()) return field.AsFloat();
    // Blank text becomes NULL, but other text keeps its outer spaces: the trimming is only for the
    // test.
    return field.AsString().trimmed().isEmpty() ? SqlValue(Null) : SqlValue(field.AsString());
}

// Inserts the row by a procedure of the human-resources module, which also gives it its key.
int InsertRow(const QString& table, const QStringList& columns, const QStringList& values) {
    // The tail of an INSERT statement, which goes to HRINSERT as one argument. For table T,
    // columns A and B and values 1 and NULL it reads " T (A,B) Values (1,NULL)".
    const QString row = Sql(u" %1 (%2) Values (%3)", Raw(table), Raw(columns.join(u',')), Raw(values.join(u',')));
    if (IsSqlServer()) return int(ReadNumber(Sql(u"-- Select \nExec HRINSERT %1", row)));
    ExecuteSql(Sql(u"BEGIN\nHRINSERT (%1);\nEnd;", row));
    // CURRVAL gives the last value drawn in the same session, so this must run on the connection
    // that did the insert. For TPERSONEL the sequence is TBLTPERSONEL_SEQ.
    return int(ReadNumber(Sql(u"SELECT TBL%1_SEQ.CURRVAL FROM DUAL", Raw(table))));
}

// Documents are filed under a text key: company and number joined by an underscore for the card,
// and for person 57 "TPERSONEL_57". A file name that the person already has is skipped, so a
// repeated transfer doesn't add it twice, but doesn't refresh its contents either.
void CopyEmployeeDocumentsToHr(const TDataSet& employee, int person) {
    ExecuteSql(
        Sql(u"INSERT INTO EVRAK (KOD,%1) SELECT %2,%1 FROM EVRAK WHERE KOD=%3 AND EVRAKTIPI=0 AND NOT EXISTS "
            "(SELECT H.KOD FROM EVRAK H WHERE H.KOD=%2 AND H.DOSYAADI=EVRAK.DOSYAADI)",
            Raw(u"TABLOTIPI,EVRAKTIPI,ACIKLAMA,KAYITTAR,DUZELTTAR,KULID,DOSYAADI,BILGIBOYUT,BILGI"_s),
            QString(PersonTable + u'_' + QString::number(person)),
            QString(Text(employee, u"ISYERI") + u'_' + Text(employee, u"SICILNO"))));
}

}  // namespace

// The tree must be complete before the names are resolved, because a node counts as an object only
// once it has fields below it. A bad match raises its warning here, before any employee is
// transferred.
HrTransfer::HrTransfer(int businessUnit) : businessUnit_(businessUnit) {
    person_.table = PersonTable;
    for (const TXQuery& match :
         Rows(Sql(u"SELECT * FROM PERSICMATCH WHERE ISLETME_KODU=%1 ORDER BY SIRA", businessUnit)))
        AddFieldPath(person_, Text(match, u"FIELDADR").trimmed().split(u'.'), Text(match, u"SICILFIELD").trimmed());
    ResolveHrFieldNames(person_);
}

// Paths with the same beginning share a node. "12.5" creates object 12 with field 5, and "12.7"
// then finds that object and adds field 7 to it. A plain field with the same id isn't taken for
// the object, since it has no fields of its own.
void HrTransfer::AddFieldPath(Node& object, const QStringList& path, const QString& source) {
    if (path.size() == 1) return object.fields.push_back({.id = path.front(), .source = source});
    const auto known = std::ranges::find_if(
        object.fields, [&](const Node& field) { return field.id == path.front() && !field.fields.empty(); });
    AddFieldPath(known != object.fields.end() ? *known : object.fields.emplace_back(Node{.id = path.front()}),
                 path.mid(1), source);
}

void HrTransfer::ResolveHrFieldNames(Node& object) {
    for (Node& field : object.fields) {
        TXQuery entry(nullptr);
        // An id that isn't a number is searched as -1.
        const bool found =
            entry.RecSQL(Sql(u"SELECT * FROM IKOBJSAHAVIEW WHERE FID=%1", ParseInt(field.id).value_or(-1)));
        field.column = CheckedIdentifier(found ? Text(entry, u"FLDNAME") : QString(), field.id);
        field.isLookedUp = IsYes(entry, u"DIRECTINPUT") && Count(entry, u"OBJID") != PersonObjectId;
        // A marked field marks the object that holds it but nothing further up, because this line
        // has already run for the outer object when the recursion below marks the inner one.
        if (field.isLookedUp) object.isLookedUp = true;
        if (field.fields.empty()) continue;
        field.table = CheckedIdentifier(Text(entry, u"CHILDOBJNAME"), field.id);
        ResolveHrFieldNames(field);
    }
}

// The employee's number finds only a person who belongs to no card yet, since another company may use the same number.
int HrTransfer::FindPerson(const TDataSet& employee) const {
    // The key on the card counts only while that person still exists; otherwise the search goes on
    // by number.
    if (const int known = Count(employee, u"HRINTCODE");
        HasRow(Sql(u"SELECT INTCODE FROM TPERSONEL WHERE INTCODE=%1", known)))
        return known;
    return int(
        ReadNumber(Sql(u"SELECT P.INTCODE FROM TPERSONEL P WHERE P.EXTCODE=%1 AND P.ISLETME_KODU=%2 AND NOT EXISTS "
                       "(SELECT S.SICILNO FROM TBLSICIL S WHERE S.HRINTCODE=P.INTCODE)",
                       Text(employee, u"SICILNO"), businessUnit_)));
}

// Works depth first: a nested object is written or looked up by a recursive call, and the key it
// returns becomes the value of the column that refers to it.
int HrTransfer::Write(const Node& object, const TDataSet& employee, std::optional<int> storedKey) const {
    TXQuery before(nullptr);
    const bool updates = storedKey && !object.isLookedUp;
    // If the row is gone, 0 makes the reference above NULL, or makes Transfer raise its warning
    // for the person itself.
    if (updates && !before.RecSQL(Sql(u"SELECT * FROM %1 WHERE INTCODE=%2", Raw(object.table), *storedKey))) return 0;

    QStringList columns, values, pairs;
    for (const Node& field : object.fields) {
        // Without a stored key the nested objects are inserted too. In an update they get the key
        // that the old row refers to, which is why that row was read first.
        const std::optional<int> referred =
            storedKey ? std::optional(updates && !field.fields.empty() ? Count(before, field.column) : 0)
                      : std::nullopt;
        const SqlValue value = !field.fields.empty() ? KeyValue(Write(field, employee, referred))
                               : field.column.contains(u"SCL_", Qt::CaseInsensitive)
                                   ? ScaleValue(field.column, Text(employee, field.source).trimmed())
                                   : PlainValue(*employee.FieldByName(field.source));
        columns.append(field.column);
        values.append(value.Text());
        pairs.append(field.column + u'=' + value.Text());
    }

    // For a looked-up object the pairs serve as search conditions instead of assignments.
    if (object.isLookedUp)
        return int(ReadNumber(Sql(u"SELECT INTCODE FROM %1 WHERE %2", Raw(object.table), Raw(pairs.join(u" AND ")))));
    if (updates) {
        ExecuteSql(Sql(u"UPDATE %1 SET %2 WHERE INTCODE=%3", Raw(object.table), Raw(pairs.join(u',')), *storedKey));
        return *storedKey;
    }
    // Only an insert sets the business unit; an update leaves the stored one as it is.
    if (object.table.contains(PersonTable)) {
        columns.prepend(u"ISLETME_KODU"_s);
        values.prepend(QString::number(businessUnit_));
    }
    return InsertRow(object.table, columns, values);
}

void HrTransfer::Transfer(const TDataSet& employee) const {
    const int known = FindPerson(employee);
    const int person = Write(person_, employee, known > 0 ? std::optional(known) : std::nullopt);
    if (person <= 0)
        RaiseWarning(u"İnsan kaynaklarında bu personel için kayıt açılamadı. Sistem yöneticinize başvurunuz."_s);
    // A card that already has this key is left alone, so its lock doesn't matter then. Otherwise
    // the lock is checked before the card is changed.
    if (person != Count(employee, u"HRINTCODE")) {
        const QString company = Text(employee, u"ISYERI"), number = Text(employee, u"SICILNO");
        DemandUnlockedCard(company, number);
        ExecuteSql(Sql(u"UPDATE SICIL SET HRINTCODE=%1 WHERE ISYERI=%2 AND SICILNO=%3", person, company, number));
    }
    CopyEmployeeDocumentsToHr(employee, person);
}
