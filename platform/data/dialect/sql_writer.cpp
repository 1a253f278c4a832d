/*
 * Turns a resolved statement tree, or a single value, into text in the engine's dialect, with the
 * bindings for its `?` marks and the database it writes to. Both Write functions clear the shared
 * out_, then the statement functions work down through sources and values, each appending to the
 * end of the text. The order of calls is therefore the order of the text, which keeps the bindings
 * in step with the `?` marks. Brackets follow from PrecedenceOf. Some constructs that would behave
 * differently from SQL Server are rewritten or refused with an error.
 */
#include "platform/data/dialect/sql_writer.h"

#include "platform/data/dialect/sql_errors.h"

namespace {

// Starts with a space so that it can follow a value directly. CreateTable and Source spell out the
// same collation in their own texts, so a new name must be changed there too.
const QString CollateClause = u" COLLATE TRSQL"_s;

// The precedence of an expression's operator in the engine. Other expressions need no brackets.
int PrecedenceOf(const SqlNode& node) {
    // A higher number binds tighter. NOT and AND/OR chains come lowest, so as an operand of
    // anything else they get brackets.
    if (node.kind == SqlNodeKind::Not || node.kind == SqlNodeKind::Chain) return 0;
    if (node.kind == SqlNodeKind::Between || node.kind == SqlNodeKind::In || node.kind == SqlNodeKind::Like ||
        node.kind == SqlNodeKind::IsNull)
        return 1;
    // Literals, columns, calls and the like rank above each operator, so Operand never puts them
    // in brackets.
    if (node.kind != SqlNodeKind::Operation) return 9;
    if (node.word == u"||") return 5;
    if (node.word == u"*" || node.word == u"/" || node.word == u"%") return 4;
    if (node.word == u"+" || node.word == u"-") return 3;
    if (node.word == u"&" || node.word == u"|") return 2;
    // What remains is taken for a comparison such as = or <. Operation recognises comparisons by
    // this 1, so a new operator of another sort needs its own line above.
    return 1;
}

// Whether a value may be a text for which the engine doesn't know the collation.
bool LacksCollation(const SqlNode& node) {
    // A column brings its own collation, so it is left out. An unknown type counts as a possible
    // text, so a parameter without a known type gets the clause as well.
    return node.kind != SqlNodeKind::Column && node.kind != SqlNodeKind::Null &&
           (node.type.IsText() || node.type.field == ftUnknown);
}

}  // namespace

SqlText SqlWriter::Write(const SqlStatement& statement) {
    // The last call moved out_ away, or left it half written if it raised an error, so each call
    // has to start from an empty one.
    out_ = {};
    switch (statement.kind) {
        case SqlStatementKind::Select: Select(*statement.select, statement.rowLimit); break;
        case SqlStatementKind::Insert: Insert(statement); break;
        case SqlStatementKind::Update: Update(statement); break;
        case SqlStatementKind::Delete: Delete(statement); break;
        case SqlStatementKind::CreateTable: CreateTable(statement); break;
        case SqlStatementKind::Call:
        case SqlStatementKind::If: break;  // the driver runs these itself
    }
    // This comes after the switch, so it also refuses a row limit for Call and If, which write no
    // text here. A rowLimit of 0 means that there is no limit.
    if (statement.rowLimit && statement.kind != SqlStatementKind::Select)
        RaiseSqlError(SqlNotUnderstood, u"SET ROWCOUNT yalnız SELECT ile kullanılabilir (%1)."_s.arg(
                                            QuoteSqlPlace(source_, statement.place, 6)));
    return std::move(out_);
}

SqlText SqlWriter::Write(const SqlNode& value) {
    // A subselect inside the value can still set writesTo, if it reads a locked table.
    out_ = {};
    out_.text = u"SELECT "_s;
    Value(value);
    return std::move(out_);
}

// ---- Statements that write

void SqlWriter::TargetTable(const SqlSource& target, const QString& alias) {
    // Set before any source is written. Source fills writesTo only while it is empty, so a locked
    // table in the same statement can't replace the target.
    out_.writesTo = target.engineDatabase;
    Name(target.engineDatabase);
    out_.text += u'.';
    Name(target.engineTable);
    if (alias.isEmpty()) return;
    out_.text += u" AS "_s;
    Name(alias);
}

void SqlWriter::Insert(const SqlStatement& statement) {
    out_.text += u"INSERT INTO "_s;
    TargetTable(*statement.target, {});
    // Without a column list the statement ends here, and neither rows nor select are looked at.
    if (statement.columns.empty()) {
        out_.text += u" DEFAULT VALUES"_s;
        return;
    }
    for (size_t i = 0; i < statement.columns.size(); ++i) {
        out_.text += i ? u"," : u" (";
        Name(statement.columns[i]);
    }
    out_.text += u") "_s;
    // The select follows the column list without brackets. Otherwise the rows go into one VALUES
    // list, for example VALUES (?,?),(?,?) for two rows of two literals.
    if (statement.select) return Select(*statement.select);
    for (size_t i = 0; i < statement.rows.size(); ++i) {
        out_.text += i ? u",(" : u"VALUES (";
        List(statement.rows[i]);
        out_.text += u')';
    }
}

void SqlWriter::FromAndWhere(const SqlStatement& statement) {
    Sources(statement.sources);
    // The view's filter is copied as it stands, so it must already be in the engine's dialect. The
    // brackets around both parts keep an OR inside one of them from taking in the AND between
    // them.
    const QString& filter = statement.targetSource->viewFilter;
    if (filter.isEmpty() && !statement.condition) return;
    out_.text += u" WHERE "_s;
    if (!filter.isEmpty()) out_.text += u'(' + filter + u')';
    if (!filter.isEmpty() && statement.condition) out_.text += u" AND "_s;
    if (statement.condition) ValueInBrackets(*statement.condition);
}

// SQL Server calculates all new values before it changes a row. The engine only does so when they come from a select.
void SqlWriter::Update(const SqlStatement& statement) {
    // One subselect in the condition or in an assigned value is enough to need the other form,
    // because it might read rows that this statement has already changed.
    const bool readsTables = (statement.condition && ReadsTables(*statement.condition)) ||
                             std::any_of(statement.assignments.begin(), statement.assignments.end(),
                                         [](const SqlAssignment& each) { return ReadsTables(*each.value); });
    if (readsTables || statement.sources.size() > 1) return UpdateFromSelect(statement);

    out_.text += u"UPDATE "_s;
    // The target keeps its alias from the statement here, because Column writes that alias in
    // front of the columns in the values and the condition.
    TargetTable(*statement.targetSource, statement.targetSource->alias);
    for (size_t i = 0; i < statement.assignments.size(); ++i) {
        out_.text += i ? u"," : u" SET ";
        Name(statement.assignments[i].column);
        out_.text += u'=';
        Value(*statement.assignments[i].value);
    }
    const QString& filter = statement.targetSource->viewFilter;
    if (!filter.isEmpty()) out_.text += u" WHERE ("_s + filter + u')';
    if (!statement.condition) return;
    out_.text += filter.isEmpty() ? u" WHERE "_s : u" AND "_s;
    ValueInBrackets(*statement.condition);
}

// The inner select finds the rowid and all new values of the rows first, and the outer update only
// copies them. Two assignments give SET "a"=found.v0,"b"=found.v1, so the numbers in both loops
// must match. The target is renamed to changed, because its own alias is used inside the select.
void SqlWriter::UpdateFromSelect(const SqlStatement& statement) {
    out_.text += u"UPDATE "_s;
    TargetTable(*statement.targetSource, u"changed"_s);
    for (size_t i = 0; i < statement.assignments.size(); ++i) {
        out_.text += i ? u"," : u" SET ";
        Name(statement.assignments[i].column);
        out_.text += u"=found.v%1"_s.arg(i);
    }
    out_.text += u" FROM (SELECT "_s;
    Name(statement.targetSource->alias);
    out_.text += u".rowid AS id"_s;
    for (size_t i = 0; i < statement.assignments.size(); ++i) {
        out_.text += u',';
        Value(*statement.assignments[i].value);
        out_.text += u" AS v%1"_s.arg(i);
    }
    FromAndWhere(statement);
    out_.text += u") AS found WHERE changed.rowid=found.id"_s;
}

// The rows are chosen by rowid in a subselect, which allows joins in the statement. A row that a
// join finds several times is still deleted once, since IN only asks whether its rowid occurs.
void SqlWriter::Delete(const SqlStatement& statement) {
    out_.text += u"DELETE FROM "_s;
    TargetTable(*statement.targetSource, u"changed"_s);
    out_.text += u" WHERE rowid IN (SELECT "_s;
    Name(statement.targetSource->alias);
    out_.text += u".rowid"_s;
    FromAndWhere(statement);
    out_.text += u')';
}

void SqlWriter::CreateTable(const SqlStatement& statement) {
    // New tables go into main, whatever database the statement's other names belong to.
    out_.writesTo = u"main"_s;
    out_.text += u"CREATE TABLE main."_s;
    Name(statement.target->name);
    for (size_t i = 0; i < statement.definitions.size(); ++i) {
        const SqlColumn& column = statement.definitions[i];
        out_.text += i ? u"," : u" (";
        Name(column.name);
        switch (column.type) {
            // The collation is part of the column, so later comparisons with it need no clause.
            // That is what LacksCollation counts on when it leaves out columns.
            case ftString: out_.text += u" varchar(%1) COLLATE TRSQL"_s.arg(column.size); break;
            case ftMemo: out_.text += u" text COLLATE TRSQL"_s; break;
            case ftInteger: out_.text += u" int"_s; break;
            case ftSmallint: out_.text += u" smallint"_s; break;
            case ftFloat: out_.text += u" float"_s; break;
            case ftDate: out_.text += u" date"_s; break;
            case ftDateTime: out_.text += u" datetime"_s; break;
            default: out_.text += u" blob"_s; break;
        }
        if (!column.nullable) out_.text += u" NOT NULL"_s;
    }
    out_.text += u')';
}

// ---- Selects

void SqlWriter::Select(const SqlSelect& select, int rowLimit) {
    // The limit of the first part must be written inside that part if a union follows, as a LIMIT
    // at the end would cut the whole union. Without a union it is written below instead, after
    // ORDER BY, so that the sorting decides which rows remain.
    SelectWithoutOrder(select, !select.unions.empty());
    for (const auto& [word, next] : select.unions) {
        out_.text += u' ' + word + u' ';
        // A part with its own unions or order becomes a subselect. This keeps its grouping, and
        // its ORDER BY doesn't end up in the middle of the outer union.
        if (next->unions.empty() && next->order.empty()) {
            SelectWithoutOrder(*next, true);
        } else {
            out_.text += u"SELECT * FROM ("_s;
            Select(*next);
            out_.text += u')';
        }
    }
    Order(select.order);
    // With unions, the TOP has already been written by SelectWithoutOrder, and only the row limit
    // applies to the whole result.
    const bool hasTop = select.top && select.unions.empty();
    if (!hasTop && !rowLimit) return;
    out_.text += u" LIMIT "_s;
    // The smaller limit wins: a row limit of 5 and TOP 10 give LIMIT min(5,10). The minimum is
    // left to the engine, because TOP may be a parameter whose value isn't known here.
    if (hasTop && rowLimit) out_.text += u"min(%1,"_s.arg(rowLimit);
    if (hasTop)
        Value(*select.top);
    else
        out_.text += QString::number(rowLimit);
    if (hasTop && rowLimit) out_.text += u')';
}

// Writes a select without its ORDER BY. In a union, a part with its own limit must be put into another select.
void SqlWriter::SelectWithoutOrder(const SqlSelect& select, bool withLimit) {
    const bool limited = withLimit && select.top;
    if (limited) out_.text += u"SELECT * FROM ("_s;
    out_.text += select.distinct ? u"SELECT DISTINCT "_s : u"SELECT "_s;
    for (size_t i = 0; i < select.items.size(); ++i) {
        if (i) out_.text += u',';
        // The clause on the item also decides how DISTINCT and unions compare its texts. The
        // entries of columns must match those of items one by one, because the name for AS comes
        // from there.
        ValueWithCollation(*select.items[i].value);
        if (select.columns[i].name.isEmpty()) continue;
        out_.text += u" AS "_s;
        Name(select.columns[i].name);
    }
    Sources(select.sources);
    if (select.where) {
        out_.text += u" WHERE "_s;
        Value(*select.where);
    }
    for (size_t i = 0; i < select.group.size(); ++i) {
        out_.text += i ? u"," : u" GROUP BY ";
        ValueWithCollation(*select.group[i]);
    }
    if (select.having) {
        out_.text += u" HAVING "_s;
        Value(*select.having);
    }
    if (!limited) return;
    out_.text += u" LIMIT "_s;
    Value(*select.top);
    out_.text += u')';
}

void SqlWriter::Sources(const std::vector<std::unique_ptr<SqlSource>>& sources) {
    // Stays true for the rest of the list: in FROM a, b INNER JOIN c RIGHT JOIN d the last join is
    // refused, although the comma is two sources back.
    bool afterComma = false;
    for (const auto& source : sources) {
        switch (source->join) {
            case SqlJoin::First: out_.text += u" FROM "_s; break;
            case SqlJoin::Comma: out_.text += u","_s; break;
            case SqlJoin::Inner: out_.text += u" INNER JOIN "_s; break;
            case SqlJoin::Left: out_.text += u" LEFT JOIN "_s; break;
            case SqlJoin::Right: out_.text += u" RIGHT JOIN "_s; break;
            case SqlJoin::Full: out_.text += u" FULL JOIN "_s; break;
            case SqlJoin::Cross: out_.text += u" CROSS JOIN "_s; break;
        }
        // SQL Server evaluates joins before commas, the engine evaluates both from left to right. After a comma, a
        // RIGHT or FULL JOIN would therefore return other rows.
        afterComma = afterComma || source->join == SqlJoin::Comma;
        if (afterComma && (source->join == SqlJoin::Right || source->join == SqlJoin::Full))
            RaiseSqlError(SqlNotUnderstood, u"Virgüllü tablo listesinde RIGHT ve FULL JOIN desteklenmiyor (%1)."_s.arg(
                                                QuoteSqlPlace(source_, source->place, 1)));
        Source(*source);
        if (!source->on) continue;
        out_.text += u" ON "_s;
        Value(*source->on);
    }
}

// A source is a subselect, a call that returns a list, or a table. Each gets its alias, because
// Column refers to sources by nothing else.
void SqlWriter::Source(const SqlSource& source) {
    if (source.select) {
        out_.text += u'(';
        Select(*source.select);
        out_.text += u')';
    } else if (source.call) {
        // json_each returns one row for each element of the list. Its value column gets the
        // collation here, since it has none from a table definition.
        out_.text += u"(SELECT value COLLATE TRSQL AS VALUE FROM json_each("_s;
        Value(*source.call);
        out_.text += u"))"_s;
    } else {
        // A select that locks a table counts as writing to that table's database. If several
        // tables are locked, the first one written decides.
        if (source.isLocked && out_.writesTo.isEmpty()) out_.writesTo = source.engineDatabase;
        Name(source.engineDatabase);
        out_.text += u'.';
        Name(source.engineTable);
    }
    out_.text += u" AS "_s;
    Name(source.alias);
}

void SqlWriter::Order(const std::vector<SqlOrderTerm>& order) {
    for (size_t i = 0; i < order.size(); ++i) {
        out_.text += i ? u"," : u" ORDER BY ";
        // A term without a value is a position in the select list, such as ORDER BY 2, and is
        // written as a plain number. A `?` there would be a constant and sort nothing.
        if (order[i].value)
            ValueWithCollation(*order[i].value);
        else
            out_.text += QString::number(order[i].position);
        if (order[i].descending) out_.text += u" DESC"_s;
    }
}

// If a subselect used as a value returns several rows, the engine takes the first. SQL Server raises an error, because
// nobody knows which row is meant, and srv_single does the same.
void SqlWriter::SingleValue(const SqlSelect& select) {
    const SqlNode& value = *select.items[0].value;
    // A select without tables, or with an aggregate but no GROUP BY, can't return several rows, so
    // it needs no check. A union can add rows to any of these, so it is always wrapped.
    const bool one = select.top || select.sources.empty() || (select.group.empty() && HasAggregate(value));
    if (one && select.unions.empty()) return Select(select);
    out_.text += u"SELECT srv_single("_s;
    Name(select.columns[0].name);
    out_.text += u") FROM ("_s;
    Select(select);
    out_.text += u')';
}

// ---- Values

void SqlWriter::Name(QStringView name) {
    out_.text += u'"';
    for (const QChar c : name) {
        if (c == u'"') out_.text += u'"';
        out_.text += c;
    }
    out_.text += u'"';
}

void SqlWriter::Column(const SqlNode& node) {
    Name(node.source->alias);
    out_.text += u'.';
    Name(node.word);
}

void SqlWriter::ValueInBrackets(const SqlNode& node) {
    out_.text += u'(';
    Value(node);
    out_.text += u')';
}

void SqlWriter::ValueWithCollation(const SqlNode& node) {
    if (!LacksCollation(node)) return Value(node);
    // COLLATE binds tighter than the operators, so without brackets a||b COLLATE would apply to b
    // alone.
    PrecedenceOf(node) < 9 ? ValueInBrackets(node) : Value(node);
    out_.text += CollateClause;
}

// In and Call pass 1 as from when they have already written the first part themselves.
void SqlWriter::List(const std::vector<SqlNodePtr>& values, size_t from) {
    for (size_t i = from; i < values.size(); ++i) {
        if (i > from) out_.text += u',';
        Value(*values[i]);
    }
}

void SqlWriter::Value(const SqlNode& node) {
    switch (node.kind) {
        case SqlNodeKind::Literal:
        case SqlNodeKind::Parameter:
            // The mark and its binding must be added together. A parameter that occurs twice gets
            // two marks and two bindings with the same index.
            out_.text += u'?';
            out_.bindings.push_back(
                {node.kind == SqlNodeKind::Literal, node.index, node.targetType, node.isForColumn, node.written});
            break;
        case SqlNodeKind::Null: out_.text += u"NULL"_s; break;
        // Quotes are doubled, so it's becomes 'it''s'. The copy is needed because replace changes
        // the string it is called on.
        case SqlNodeKind::Constant: out_.text += u'\'' + QString(node.word).replace(u'\'', u"''"_s) + u'\''; break;
        case SqlNodeKind::Column: Column(node); break;
        case SqlNodeKind::Star: out_.text += u'*'; break;
        case SqlNodeKind::Sign:
            out_.text += node.word;
            // Without the brackets, a minus before another minus would give --, which starts a
            // comment in SQL.
            ValueInBrackets(*node.parts[0]);
            break;
        case SqlNodeKind::Operation: Operation(node); break;
        case SqlNodeKind::Chain: Chain(node.parts, 0, node.parts.size(), node.word); break;
        case SqlNodeKind::Not:
            out_.text += u"NOT "_s;
            ValueInBrackets(*node.parts[0]);
            break;
        case SqlNodeKind::Call: Call(node); break;
        case SqlNodeKind::Cast:
            out_.text += u"CAST("_s;
            Value(*node.parts[0]);
            out_.text += u" AS "_s + node.word + u')';
            break;
        case SqlNodeKind::Case: Case(node); break;
        case SqlNodeKind::Between:
            // Both bounds are compared with the first operand, so its clause covers them.
            // Precedence 2 puts brackets around comparisons and anything weaker, which keeps the
            // AND of BETWEEN apart from an AND in an operand.
            LacksCollation(*node.parts[0]) ? ValueWithCollation(*node.parts[0]) : Operand(*node.parts[0], 2, false);
            out_.text += node.negated ? u" NOT BETWEEN "_s : u" BETWEEN "_s;
            Operand(*node.parts[1], 2, true);
            out_.text += u" AND "_s;
            Operand(*node.parts[2], 2, true);
            break;
        case SqlNodeKind::In: In(node); break;
        case SqlNodeKind::Like:
            Operand(*node.parts[0], 2, false);
            out_.text += node.negated ? u" NOT LIKE "_s : u" LIKE "_s;
            Operand(*node.parts[1], 2, true);
            if (node.parts.size() == 2) break;
            out_.text += u" ESCAPE "_s;
            Operand(*node.parts[2], 2, true);
            break;
        case SqlNodeKind::IsNull:
            Operand(*node.parts[0], 2, false);
            out_.text += node.negated ? u" IS NOT NULL"_s : u" IS NULL"_s;
            break;
        case SqlNodeKind::Exists:
            out_.text += u"EXISTS ("_s;
            Select(*node.select);
            out_.text += u')';
            break;
        case SqlNodeKind::Subselect:
            out_.text += u'(';
            SingleValue(*node.select);
            out_.text += u')';
            break;
    }
}

// Operators of equal rank are read from left to right, so only a right operand of equal rank needs
// brackets: a-(b-c) keeps them, while (a-b)-c becomes a-b-c. A weaker operand gets them on either
// side, as in (a+b)*c.
void SqlWriter::Operand(const SqlNode& node, int precedence, bool right) {
    const int own = PrecedenceOf(node);
    own < precedence || (right && own == precedence) ? ValueInBrackets(node) : Value(node);
}

void SqlWriter::Operation(const SqlNode& node) {
    const SqlNode& left = *node.parts[0];
    const SqlNode& right = *node.parts[1];
    const int precedence = PrecedenceOf(node);
    const bool isComparison = precedence == 1;
    // If either side is a column, its collation is used. Otherwise the left operand gets the
    // clause, which then holds for the whole comparison.
    if (isComparison && right.kind != SqlNodeKind::Column && LacksCollation(left))
        ValueWithCollation(left);
    else
        Operand(left, isComparison ? 2 : precedence, false);
    out_.text += node.word;
    Operand(right, isComparison ? 2 : precedence, true);
}

// Long chains are split into halves, because the engine limits the depth of an expression.
void SqlWriter::Chain(const std::vector<SqlNodePtr>& parts, size_t from, size_t to, const QString& word) {
    constexpr size_t MaxParts = 400;
    if (to - from > MaxParts) {
        // With 1000 parts this gives two halves of 500, which are split again into 250 each. The
        // order of the parts stays the same, and the result too, because AND and OR can be grouped
        // freely.
        const size_t middle = from + (to - from) / 2;
        out_.text += u'(';
        Chain(parts, from, middle, word);
        out_.text += u") "_s + word + u" ("_s;
        Chain(parts, middle, to, word);
        out_.text += u')';
        return;
    }
    for (size_t i = from; i < to; ++i) {
        if (i > from) out_.text += u' ' + word + u' ';
        // A nested chain may have the other word, so an OR inside an AND must keep its brackets.
        parts[i]->kind == SqlNodeKind::Chain ? ValueInBrackets(*parts[i]) : Value(*parts[i]);
    }
}

void SqlWriter::Case(const SqlNode& node) {
    out_.text += u"CASE "_s;
    if (node.parts[0]) ValueWithCollation(*node.parts[0]);
    // The first part is the value after CASE, or null if there is none, then come pairs of WHEN
    // and THEN. Four parts are thus one pair and an ELSE, since (4-1)/2 is 1 and the count is
    // even. Three parts are one pair without ELSE.
    const size_t pairs = (node.parts.size() - 1) / 2;
    for (size_t i = 0; i < pairs; ++i) {
        out_.text += u" WHEN "_s;
        Value(*node.parts[1 + 2 * i]);
        out_.text += u" THEN "_s;
        Value(*node.parts[2 + 2 * i]);
    }
    if (node.parts.size() % 2 == 0) {
        out_.text += u" ELSE "_s;
        Value(*node.parts.back());
    }
    out_.text += u" END"_s;
}

void SqlWriter::In(const SqlNode& node) {
    LacksCollation(*node.parts[0]) ? ValueWithCollation(*node.parts[0]) : Operand(*node.parts[0], 2, false);
    out_.text += node.negated ? u" NOT IN ("_s : u" IN ("_s;
    // Select is used rather than SingleValue, because a subselect after IN may return many rows.
    if (node.select)
        Select(*node.select);
    else
        List(node.parts, 1);
    out_.text += u')';
}

void SqlWriter::Call(const SqlNode& node) {
    // Names of letters, digits and underscores stay unquoted, others are written like any quoted
    // name.
    const bool plain =
        std::all_of(node.word.begin(), node.word.end(), [](QChar c) { return c.isLetterOrNumber() || c == u'_'; });
    if (plain)
        out_.text += node.word;
    else
        Name(node.word);
    out_.text += node.distinct ? u"(DISTINCT "_s : u"("_s;
    // These calls compare texts with each other, so the collation affects their result. The names
    // are matched in lower case, as they must stand in the tree. The clause on the first argument
    // is enough.
    const bool comparesValues = node.word == u"min" || node.word == u"max" || node.word == u"nullif" || node.distinct;
    if (comparesValues && LacksCollation(*node.parts[0])) {
        ValueWithCollation(*node.parts[0]);
        if (node.parts.size() > 1) out_.text += u',';
        List(node.parts, 1);
    } else {
        List(node.parts);
    }
    out_.text += u')';
    if (!node.window) return;
    out_.text += u" OVER ("_s;
    for (size_t i = 0; i < node.window->partition.size(); ++i) {
        out_.text += i ? u"," : u"PARTITION BY ";
        ValueWithCollation(*node.window->partition[i]);
    }
    Order(node.window->order);
    out_.text += u')';
}
