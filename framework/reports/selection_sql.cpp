/*
 * Translates a selection into the WHERE and ORDER BY of a report's statement, and single values
 * between what the user types and SQL. For the WHERE, GroupLines first decides which lines belong
 * together, then ConditionOf writes each condition, with ColumnCondition for comparisons and
 * BuildHashtagFilter for tags. FormatRestrictionValue produces the SQL values that a selection
 * stores, and ReadRestrictionValues turns them back for editing. The sorting goes to the end of
 * the statement, so it has to be added after the restrictions.
 */
#include "framework/reports/selection_sql.h"

#include <QRegularExpression>

#include "framework/data/filter_text.h"
#include "framework/data/sql.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/sql_dialect.h"
#include "platform/data/sql_quotes.h"
#include "platform/runtime/grouped_number.h"
#include "platform/runtime/string_list.h"

namespace {

// Indexed by TKisitTuru, so the order must match that enum. IsEqualOrEmpty also uses " = ", as
// NullOrClause adds the empty case. IsTagged has no entry and must be handled before.
constexpr QStringView Operators[] = {u" = ",       u" < ",    u" <= ", u" > ",  u" >= ",
                                     u" BETWEEN ", u" LIKE ", u" = ",  u" <> ", u" IN "};

bool IsWholeType(int type) { return type == ftSmallint || type == ftInteger || type == ftWord; }
bool IsFractionType(int type) { return type == ftFloat || type == ftCurrency; }

// Returns the statement in capitals, without comments and quoted texts. `hidesBrackets` also replaces everything in
// brackets by blanks.
QString CodeInCapitals(QString statement, bool hidesBrackets) {
    statement = MaskTextsAndComments(std::move(statement));
    int depth = 0;
    for (QChar& c : statement) {
        if (c == u'(') ++depth;
        // Tested between the two depth changes, so the brackets themselves are blanked too:
        // "A(B)C" becomes "A   C".
        const bool hidden = hidesBrackets && depth > 0;
        if (c == u')') --depth;
        if (hidden) c = u' ';
    }
    return UpperAscii(std::move(statement));
}

// Returns "OR column IS NULL" if an empty column meets the comparison, too. It counts as the least value.
QString NullOrClause(const QString& column, int type, int kind, const QString& value) {
    const auto holdsForEmpty = [&] {
        if (kind == IsGreater || kind == IsAtLeast) return false;
        if (kind == IsLess || kind == IsAtMost || kind == IsEqualOrEmpty || kind == IsNotEqual) return true;
        const QString empty = GetEmptyValueSQL(type, false);
        // A range includes empty columns if one of its two ends is the empty value of the type.
        return kind == IsBetween ? value.split(u" And "_s).contains(empty) : value == empty;
    };
    return holdsForEmpty() ? u" OR "_s + column + u" IS NULL "_s : QString();
}

// Sort columns are compared by this key, without table and in capitals: "T.Name" gives "NAME".
QString ColumnKey(const QString& expression) { return UpperAscii(expression.mid(expression.indexOf(u'.') + 1)); }

// Compares employee numbers as numbers; those that begin with a letter come last. Only the digits at the beginning
// count for the length, so 1005A and 1005-1 lie between 1005 and 1006.
QString EmployeeNumberCondition(const QString& column, bool isLeast, const QString& number) {
    // Checks that the first `count` characters are all digits. COALESCE turns a place behind the
    // end into a blank, so the check yields false instead of NULL and can be negated.
    const auto beginsWithDigits = [&](qsizetype count) {
        QStringList places;
        for (qsizetype place = 1; place <= count; ++place)
            places.append(Sql(u"COALESCE(%1(%2, %3, 1), ' ') BETWEEN '0' AND '9'",
                              Raw(IsSqlServer() ? u"SUBSTRING"_s : u"SUBSTR"_s), Raw(column), place));
        return Raw(u'(' + places.join(u" AND ") + u')');
    };
    // For "at least 1005", 20 fails although it is greater as text, because it lacks four digits;
    // 10050 passes because it has five. For "at most 1005", 999 passes because it has fewer than
    // four digits, and 1005A fails because it is greater as text.
    return Sql(isLeast ? u"((%1 >= %2 AND %3) OR %4 OR %1 >= 'A')" : u"(%1 < 'A' AND NOT %4 AND (%1 <= %2 OR NOT %3))",
               Raw(column), number, beginsWithDigits(number.size()), beginsWithDigits(number.size() + 1));
}

QString ConditionOf(const ReportSelection& selection, int row) {
    const int field = selection.GetSelectInfo(row);
    const QString value = selection.GetSelectInfoDetail(row);
    int kind = selection.GetSelectTypeInfo(row);
    bool negated = !selection.GetSelectInfoNot(row);
    // A tag has no column to compare and no entry in Operators, so it must leave before the check
    // below.
    if (kind == IsTagged) {
        const QString filter = BuildHashtagFilter(selection.StQueryViewName(), value);
        return negated ? u"( Not ("_s + filter + u"))"_s : filter;
    }
    const QString column = selection.GetColumnNames(field);
    // Also keeps the index into Operators within its range. A line whose kind was never set holds
    // 255 and ends here.
    if (column.isEmpty() || kind < IsEqual || kind > IsOneOf)
        throw Exception(u"%1. kısıt geçersiz. Kısıtı silip yeniden giriniz."_s.arg(row + 1));
    // "Not (column = 5)" would lose the records where the column is NULL. As "<>" the condition
    // gets "OR column IS NULL" and keeps them.
    if (negated && (kind == IsEqual || kind == IsNotEqual)) {
        kind = IsNotEqual;
        negated = false;
    }
    const QString comparison = kind == IsOneOf
                                   ? column + u' ' + Operators[kind].toString() + WrapParenLines(value)
                                   : ColumnCondition(column, kind, value) +
                                         NullOrClause(column, selection.GetColumnDataTypes(field), kind, value);
    // Without the outer brackets, "a = 1 And b < 3 OR b IS NULL" would accept a record with an
    // empty b whatever its a is.
    return negated ? u"( Not ("_s + comparison + u"))"_s : u'(' + comparison + u')';
}

// The line before a bracket may have been removed since the bracket was added. So "And" or "Or" is only written if a
// condition now precedes it.
QString OpeningBracketSql(int bracket, bool followsCondition) {
    if (bracket == NotBracket) return followsCondition ? u" And Not ( "_s : u" Not ( "_s;
    if (!followsCondition) return u" ( "_s;
    return bracket == OrBracket ? u" Or ( "_s : u" And ( "_s;
}

bool IsUsed(const ReportSelection& selection, int row) {
    return selection.GetParantezler(row) != NoBracket || selection.GetSelectInfo(row) != ReportSelection::NoField;
}
bool IsJoinedByOr(const ReportSelection& selection, int row) {
    // An opening bracket carries its own "and" or "or" in its code; the flag counts only for lines
    // with a condition.
    const int bracket = selection.GetParantezler(row);
    return bracket == OrBracket || (bracket == NoBracket && !selection.GetSelectInfoAndOr(row));
}

// The numbers of restriction lines that belong together. Every group but the first is put in brackets.
using Lines = std::vector<int>;

// An "or" that the user adds must not include records that the form's pages exclude, such as employees of another
// company. So it joins only his own lines. An "or" in the first of them joins them to what he typed on a page.
std::vector<Lines> GroupLines(const ReportSelection& selection) {
    Lines all, standing, chosen, own;
    for (int row = 0; row < ReportSelection::RestrictionCount; ++row) {
        if (!IsUsed(selection, row)) continue;
        all.push_back(row);
        (selection.GetAddedByUser(row) ? own : selection.GetChosenOnPage(row) ? chosen : standing).push_back(row);
    }
    const auto isOr = [&selection](int row) { return IsJoinedByOr(selection, row); };
    const bool isBelowPages = !own.empty() && own.size() < all.size() && own.front() == all[all.size() - own.size()];
    if (!isBelowPages || std::ranges::none_of(own, isOr)) return {all};
    // For example, a page's company = 1 with the user's dept = 2 or dept = 3 gives "company = 1
    // And ( dept = 2 OR dept = 3 )".
    if (!isOr(own.front())) return {Lines(all.begin(), all.end() - std::ssize(own)), own};
    // Here the user's first line is an alternative to what was typed on a page, so both go into
    // one group and only the standing lines remain outside.
    chosen.insert(chosen.end(), own.begin(), own.end());
    if (standing.empty()) return {chosen};
    return {standing, chosen};
}

// "10.000" is ten thousand, as in every report. Where the point can't separate thousands, as in "7.5" or "0.125", it is
// the decimal separator from the number pad.
QString NormalizeSeparators(QString typed) {
    const FormatSettings& format = ProcessFormat();
    // With a point for thousands and a comma for decimals, "10.000" becomes "10000" and "7.5"
    // becomes "7,5".
    return IsGroupedByThousands(typed) ? typed.remove(format.thousandSeparator)
                                       : typed.replace(format.thousandSeparator, format.decimalSeparator);
}

QString NumberToSQL(int type, const QString& typed) {
    const QString plain = NormalizeSeparators(typed);
    const auto number = ParseFloat(plain);
    if (!number) throw EConvertError(u"'%1' geçerli bir sayı değil."_s.arg(typed));
    if (IsFractionType(type)) return FloatToDisplayStr(*number);
    // Text such as "7.5" passed the test above as a number, but is refused here for a whole type.
    const auto whole = ParseInt(plain);
    if (!whole) throw EConvertError(u"'%1' geçerli bir tam sayı değil."_s.arg(typed));
    return QString::number(*whole);
}

QString ValueFromSQL(int type, const QString& value) {
    if (IsDayFieldType(type)) return ParseDateByDBFormat(value);
    if (!IsFractionType(type)) return value;
    // Accepts a comma or a point as the decimal separator. Text that is no number is returned
    // unchanged.
    const auto number = ParseFloat(QString(value).replace(u',', u'.'), FormatSettings::Invariant());
    return number ? FloatToText(*number) : value;
}

}  // namespace

QString ColumnCondition(const QString& column, int kind, const QString& value) {
    static const QRegularExpression digits(uR"(^\s*'(\d+)'(?:\s+AND\s+'(\d+)')?\s*$)"_s,
                                           QRegularExpression::CaseInsensitiveOption);
    // Matches only quoted digits, alone or as a range, such as '4' AND '58'. A number like '1005A'
    // is compared as plain text.
    if (const auto numbers = digits.match(value); numbers.hasMatch() && ColumnKey(column) == u"SICILNO") {
        const auto compare = [&](bool isLeast, int number) {
            return EmployeeNumberCondition(column, isLeast, numbers.captured(number));
        };
        switch (kind) {
            case IsAtLeast: return compare(true, 1);
            case IsAtMost: return compare(false, 1);
            // The opposite of "at least". NOT covers the whole condition because
            // EmployeeNumberCondition returns it in brackets.
            case IsLess: return u"NOT "_s + compare(true, 1);
            case IsGreater: return u"NOT "_s + compare(false, 1);
            case IsBetween: return compare(true, 1) + u" AND "_s + compare(false, 2);
            default: break;
        }
    }
    return column + u' ' + Operators[kind].toString() + value;
}

bool IsDayFieldType(int fieldType) { return fieldType == ftDate || fieldType == ftDateTime; }

void BuildWhereClauseFromArray(TStrings& sql, const ReportSelection& selection) {
    QString lines;
    const auto add = [&](const QString& line) { lines += line + u"\r\n"_s; };
    const std::vector<Lines> groups = GroupLines(selection);
    for (const Lines& group : groups) {
        // Compares addresses to recognise the first group. GroupLines returns at least one group,
        // even if no line is used, so front() exists.
        const bool isBelow = &group != &groups.front();
        if (isBelow) add(u" And ( "_s);
        // Tells whether "And" or "Or" may be written next. It is false at the start of a group and
        // after an opening bracket, where a joining word would be a syntax error. So the flag of a
        // group's first line has no effect here.
        bool followsCondition = false;
        for (const int row : group) {
            if (const int bracket = selection.GetParantezler(row); bracket != NoBracket) {
                add(bracket == ClosingBracket ? u" ) "_s : OpeningBracketSql(bracket, followsCondition));
                // A closed bracket counts as a condition. The lines "(", A, or B, ")", and C
                // become "( (A) OR (B) ) And (C)".
                followsCondition = bracket == ClosingBracket;
            } else {
                if (followsCondition) add(selection.GetSelectInfoAndOr(row) ? u" And "_s : u" OR "_s);
                add(ConditionOf(selection, row));
                followsCondition = true;
            }
        }
        if (isBelow) add(u" ) "_s);
    }
    // The brackets keep an "or" among the restrictions from widening what is permitted: P And ( A
    // OR B ). Without restrictions the permitted condition stands alone.
    if (const QString permitted = selection.PermittedCondition(); !permitted.isEmpty())
        lines = lines.isEmpty() ? permitted : permitted + u" And ( "_s + lines + u" ) "_s;
    if (lines.isEmpty()) return;
    // Quoted texts and comments are masked, so the word WHERE inside them doesn't count. Brackets
    // are needed behind an existing WHERE, as an "or" would otherwise bypass its conditions.
    sql.Add(CodeInCapitals(sql.Text(), false).contains(u"WHERE") ? u" And ( "_s + lines + u" ) "_s
                                                                 : u"WHERE "_s + lines);
}

void BuildOrderByClauseFromArray(TXQuery& query, const ReportSelection& selection) {
    static const QRegularExpression orderBy(uR"(\bORDER\s+BY\b)"_s), notName(uR"([^\w]+)"_s);
    TStrings& sql = *query.SQL();
    // What is in brackets is blanked, so the ORDER BY of a subquery isn't taken for that of the
    // statement.
    const QString outline = CodeInCapitals(sql.Text(), true);
    const QRegularExpressionMatch own = orderBy.match(outline);
    // Splits into words, so "T.NAME DESC, CODE" gives T, NAME, DESC and CODE. That is enough to
    // find out whether a column is already there.
    QStringList sorted = own.hasMatch() ? outline.mid(own.capturedEnd()).split(notName) : QStringList();
    bool hasOrder = own.hasMatch();
    for (int level = 0; level < ReportSelection::SortLevelCount; ++level) {
        const int field = selection.GetBreakInfo(level);
        // The first unused level ends the sorting, so levels must be filled without gaps.
        if (field == ReportSelection::NoField) break;
        const QString column = selection.GetColumnNames(field);
        if (column.isEmpty() || sorted.contains(ColumnKey(column))) continue;
        // Remembered so that a second level with the same column is skipped; SQL Server rejects a
        // column that appears twice in ORDER BY.
        sorted.append(ColumnKey(column));
        // Only the first column may need the keyword. The exchange sets hasOrder, so the later
        // ones get a comma.
        sql.Append({std::exchange(hasOrder, true) ? u","_s : u"ORDER BY "_s, column,
                    selection.GetBreakOrderInfo(level) ? u" ASC"_s : u" DESC"_s});
    }
}

// An empty number becomes the empty value, while an empty date goes on to FieldValueToSQL like a
// text. Texts are passed on untrimmed, so their blanks count.
QString FormatRestrictionValue(int fieldType, const QString& value) {
    const QString typed = value.trimmed();
    if (IsDayFieldType(fieldType) && !typed.isEmpty())
        return QuotedSQLStr(DateToDBStr(TextToDate(QString(typed).remove(u'\''))));
    if (IsWholeType(fieldType) || IsFractionType(fieldType))
        return typed.isEmpty() ? GetEmptyValueSQL(ftFloat, false) : NumberToSQL(fieldType, typed);
    return FieldValueToSQL(value, fieldType, false);
}

QStringList ReadRestrictionValues(int fieldType, const QString& sql) {
    // Group 1 is a quoted text, group 2 a bare number. A doubled quote belongs to the text, and
    // the possessive *+ keeps the match from ending in the middle of one: 'O''Neil' is one value.
    static const QRegularExpression literal(uR"('((?:[^']|'')*+)'|(-?\d+(?:\.\d+)?(?:E[-+]?\d+)?))"_s);
    QStringList values;
    // Just one of the two groups matches, so the last captured one holds the value. For example,
    // '10' And '20' gives 10 and 20.
    for (const QRegularExpressionMatch& match : literal.globalMatch(sql))
        values.append(ValueFromSQL(fieldType, match.captured(match.lastCapturedIndex()).replace(u"''"_s, u"'"_s)));
    return values;
}

QString BuildHashtagFilter(const QString& viewName, const QString& tag) {
    constexpr int mostKeyColumns = 6;
    const QString nobody = u"1 = NULL"_s;  // meets no record, even when it is negated
    TXQuery mapping(nullptr);
    if (!mapping.RecSQL(Sql(u"SELECT * FROM HASHTAGTABLEVIEW_MAPPING TTV WHERE TTV.VIEWNAME=%1", viewName)))
        return nobody;
    QStringList key;
    for (int i = 1; i <= mostKeyColumns; ++i) {
        const QString column = mapping.FieldByName(u"COLUMN"_s + QString::number(i))->AsString().trimmed();
        // Key columns are filled from COLUMN1 on; the first empty one ends the key.
        if (column.isEmpty()) break;
        key.append(viewName + u'.' + column);
    }
    if (key.isEmpty()) return nobody;
    // Joins the key columns into one text to compare with TAGGEDDATA, so their order and the
    // separator must match the stored data. The columns are qualified with the view's name, so the
    // outer statement must know the view by it. The tag is raw because it is already a literal.
    return Sql(
        u"%1 IN (SELECT HT.TAGGEDDATA FROM HASHTAG HT INNER JOIN HASHTAGTRATABLEVIEW TV ON TV.TAGTRAID=HT.TAGTRAID "
        "WHERE HT.TAGTYPE='D' AND HT.TAG = %2 AND TV.VIEWNAME=%3)",
        Raw{key.join(GetConcatOp() + u"'#$$#'"_s + GetConcatOp())}, Raw{tag}, viewName);
}
