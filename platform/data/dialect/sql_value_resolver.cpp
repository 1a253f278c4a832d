/*
 * Gives types to the values of a statement and inserts conversions where types that don't fit
 * meet. Resolve works from the inside out, because a node's type depends on its parts; ResolveCall
 * takes over for calls, since some of their arguments are no values. ConvertTo brings one value to
 * a wanted type, and MakeComparable fits two to each other. Nodes may be replaced in place, which
 * is why many methods take a reference to the owning pointer.
 */
#include "platform/data/dialect/sql_errors.h"
#include "platform/data/dialect/sql_functions.h"
#include "platform/data/dialect/sql_resolver.h"

namespace {

bool IsLiteralOrParameter(const SqlNode& node) {
    return node.kind == SqlNodeKind::Literal || node.kind == SqlNodeKind::Parameter;
}

// Builds a call that counts as resolved: `word` is already the engine's name, so it must not pass
// through ResolveCall, which looks up names as the statement writes them.
SqlNodePtr NewCall(const QString& engineName, SqlType type, qsizetype place) {
    auto call = std::make_unique<SqlNode>(SqlNodeKind::Call);
    call->word = engineName;
    call->type = type;
    call->place = place;
    return call;
}

SqlNodePtr WrapInCall(SqlNodePtr value, const QString& engineName, SqlType type) {
    SqlNodePtr call = NewCall(engineName, type, value->place);
    call->parts.push_back(std::move(value));
    return call;
}

SqlNodePtr NewCast(SqlNodePtr value, const QString& engineType, SqlType type) {
    auto cast = std::make_unique<SqlNode>(SqlNodeKind::Cast);
    cast->word = engineType;
    cast->type = type;
    cast->place = value->place;
    cast->parts.push_back(std::move(value));
    return cast;
}

SqlNodePtr NewTextConstant(const QString& text) {
    auto constant = std::make_unique<SqlNode>(SqlNodeKind::Constant);
    constant->word = text;
    constant->type = {ftString, int(text.size())};
    return constant;
}

bool IsComparison(QStringView sign) {
    return sign == u"=" || sign == u"<>" || sign == u"<" || sign == u">" || sign == u"<=" || sign == u">=";
}

// Maps the spellings of a date part to one name, so YY and YYYY both give YEAR. M means the month,
// while MI and N mean the minute. An unknown word gives an empty text, which ResolveCall refuses.
QString DatePart(QStringView word) {
    static constexpr std::pair<const char16_t*, const char16_t*> names[] = {
        {u"YEAR", u"YEAR"},       {u"YY", u"YEAR"},         {u"YYYY", u"YEAR"},
        {u"QUARTER", u"QUARTER"}, {u"QQ", u"QUARTER"},      {u"MONTH", u"MONTH"},
        {u"MM", u"MONTH"},        {u"M", u"MONTH"},         {u"DAYOFYEAR", u"DAYOFYEAR"},
        {u"DY", u"DAYOFYEAR"},    {u"DAY", u"DAY"},         {u"DD", u"DAY"},
        {u"D", u"DAY"},           {u"WEEK", u"WEEK"},       {u"WK", u"WEEK"},
        {u"WW", u"WEEK"},         {u"WEEKDAY", u"WEEKDAY"}, {u"DW", u"WEEKDAY"},
        {u"HOUR", u"HOUR"},       {u"HH", u"HOUR"},         {u"MINUTE", u"MINUTE"},
        {u"MI", u"MINUTE"},       {u"N", u"MINUTE"},        {u"SECOND", u"SECOND"},
        {u"SS", u"SECOND"},       {u"S", u"SECOND"}};
    for (const auto& [name, part] : names)
        if (SameName(word, QStringView(name))) return QString::fromUtf16(part);
    return {};
}

// Dates count too, so arithmetic has to deal with them before it asks this.
bool IsNumberLike(const SqlNode& node) { return !node.type.IsText() && node.type.field != ftUnknown; }

}  // namespace

void SqlResolver::Resolve(SqlNodePtr& node, const Scope& scope) {
    if (!node) return;
    if (node->kind == SqlNodeKind::Call) return ResolveCall(node, scope);
    for (SqlNodePtr& part : node->parts) Resolve(part, scope);
    if (node->select) {
        node->select->isOnlyTestedForRows = node->kind == SqlNodeKind::Exists;
        // The current scope becomes the outer one, so the subselect can name columns of the tables
        // around it.
        Resolve(*node->select, &scope);
    }

    switch (node->kind) {
        case SqlNodeKind::Column: ResolveColumn(*node, scope); break;
        case SqlNodeKind::Star: Refuse(SqlSyntax, u"'*' burada kullanılamaz"_s, node->place);
        case SqlNodeKind::Sign:
            if (!IsNumberLike(*node->parts[0])) ConvertTo(node->parts[0], {ftFloat});
            node->type = node->parts[0]->type;
            break;
        case SqlNodeKind::Operation: ResolveOperation(node); break;
        case SqlNodeKind::Case: ResolveCase(*node); break;
        case SqlNodeKind::Cast: ResolveCast(node); break;
        case SqlNodeKind::Between:
            // The first comparison can change the type of the tested value, and the second builds
            // on that. For ? BETWEEN 1 AND '5' with an untyped parameter, the parameter takes the
            // type of 1, and then '5' is bound as that type too.
            MakeComparable(node->parts[0], node->parts[1]);
            MakeComparable(node->parts[0], node->parts[2]);
            break;
        case SqlNodeKind::In:
            for (size_t i = 1; i < node->parts.size(); ++i) MakeComparable(node->parts[0], node->parts[i]);
            if (node->select && node->select->columns.size() != 1)
                Refuse(SqlWrongValueCount, u"IN içindeki sorgunun tek sütunu olmalı"_s, node->place);
            break;
        case SqlNodeKind::Like:
            for (SqlNodePtr& part : node->parts) ConvertTo(part, {ftString});
            break;
        case SqlNodeKind::Subselect:
            if (node->select->columns.size() != 1)
                Refuse(SqlWrongValueCount, u"Değer olarak kullanılan sorgunun tek sütunu olmalı"_s, node->place);
            node->type = {node->select->columns[0].type, node->select->columns[0].size};
            if (node->select->columns[0].name.isEmpty()) node->select->columns[0].name = u"value"_s;
            break;
        default: break;
    }
}

void SqlResolver::ResolveColumn(SqlNode& column, const Scope& scope) {
    // Already resolved. A second run would overwrite `written` with the name from the table.
    if (column.source) return;
    column.written = column.word;
    if (column.qualifier.isEmpty() && SameName(column.word, u"@@IDENTITY")) {
        column.kind = SqlNodeKind::Call;
        column.word = u"last_insert_rowid"_s;
        column.type = {ftInteger};
        return;
    }
    bool tableSeen = false;
    // Searches from the innermost select outwards, and the first level with a match wins. With A
    // in both an inner and an outer table, A means the inner one; only two matches within one
    // level are ambiguous.
    for (const Scope* from = &scope; from; from = from->outer) {
        const SqlColumn* found = nullptr;
        for (const auto& source : *from->sources) {
            if (!column.qualifier.isEmpty() && !SameName(source->visibleName, column.qualifier)) continue;
            tableSeen = true;
            for (const SqlColumn& each : source->columns) {
                if (!SameName(each.name, column.word)) continue;
                if (found) Refuse(SqlAmbiguousColumn, u"Belirsiz sütun adı '%1'"_s.arg(column.word), column.place);
                found = &each;
                column.source = source.get();
            }
        }
        if (found) {
            column.word = found->name;
            column.type = {found->type, found->size};
            return;
        }
        // Once a qualified name has met its table, a missing column is an error, even if an outer
        // table of the same name has it. An unqualified name is still searched for further out.
        if (tableSeen && !column.qualifier.isEmpty()) break;
    }
    // For X.A, the first error means that no table is known as X, the second that X has no column
    // A.
    if (!column.qualifier.isEmpty() && !tableSeen)
        Refuse(4104, u"'%1.%2' hiçbir tabloya bağlanamadı"_s.arg(column.qualifier, column.word), column.place);
    Refuse(SqlUnknownColumn, u"Geçersiz sütun adı '%1'"_s.arg(column.word), column.place);
}

// ---- Types that meet

void SqlResolver::ConvertTo(SqlNodePtr& node, SqlType type) {
    if (type.field == ftUnknown || !node) return;
    if (IsLiteralOrParameter(*node)) {
        node->targetType = type;
        node->type = type;
        return;
    }
    if (node->kind == SqlNodeKind::Null) return;
    if (type.IsDate() && !node->type.IsDate()) {
        node = WrapInCall(std::move(node), u"srv_date"_s, {ftDateTime});
    } else if (type.IsNumber() && node->type.IsText()) {  // the engine would read a text without digits as 0
        node = WrapInCall(std::move(node), type.IsWhole() ? u"srv_to_whole"_s : u"srv_number"_s, type);
    } else if (type.IsText() && node->type.field == ftFloat) {  // the engine would write 5 as 5.0
        SqlNodePtr call = NewCall(u"srv_to_text"_s, {ftString}, node->place);
        call->parts.push_back(NewTextConstant({}));
        call->parts.push_back(NewTextConstant(u"0"_s));
        call->parts.push_back(std::move(node));
        node = std::move(call);
    } else if (type.field == ftFloat && node->type.IsWhole()) {
        node = NewCast(std::move(node), u"REAL"_s, type);  // otherwise a division would lose its decimals
    }
}

// If either side is a date, both become one. Otherwise a literal or parameter adapts to the other
// side, since its type is still open until it is bound.
void SqlResolver::MakeComparable(SqlNodePtr& left, SqlNodePtr& right) {
    // The engine converts a text to a number only if it is compared with a numeric column or cast, so add a cast.
    const auto asNumber = [](SqlNodePtr& node) {
        const SqlType type = node->type;
        // A column or an earlier cast is left alone, so the value before IN isn't wrapped again
        // for each text in the list. The new cast keeps the node's type, so later comparisons
        // still see a number.
        if (node->kind != SqlNodeKind::Column && node->kind != SqlNodeKind::Cast)
            node = NewCast(std::move(node), u"NUMERIC"_s, type);
    };
    const SqlType a = left->type;
    const SqlType b = right->type;
    if (a.IsDate() || b.IsDate()) {
        ConvertTo(left, {ftDateTime});
        ConvertTo(right, {ftDateTime});
    } else if (a.IsNumber() && b.IsText()) {
        // N = '5' binds '5' as the type of N. For N+1 = T with a text column T, the number gets
        // the cast, as CAST(N+1 AS NUMERIC) = T, and the engine converts T.
        IsLiteralOrParameter(*right) ? ConvertTo(right, a) : asNumber(left);
    } else if (a.IsText() && b.IsNumber()) {
        IsLiteralOrParameter(*left) ? ConvertTo(left, b) : asNumber(right);
    } else if (a.field == ftUnknown && IsLiteralOrParameter(*left)) {
        ConvertTo(left, b);
    } else if (b.field == ftUnknown && IsLiteralOrParameter(*right)) {
        ConvertTo(right, a);
    }
}

void SqlResolver::ResolveOperation(SqlNodePtr& node) {
    SqlNodePtr& left = node->parts[0];
    SqlNodePtr& right = node->parts[1];
    if (IsComparison(node->word)) return MakeComparable(left, right);

    // A plus sign joins texts only if one side is a text and neither is a number or a date: 'a'+?
    // with an untyped parameter joins, while '5'+1 adds.
    const bool areTexts = (left->type.IsText() || right->type.IsText()) && !left->type.IsNumber() &&
                          !right->type.IsNumber() && !left->type.IsDate() && !right->type.IsDate();
    if (node->word == u"||" || (node->word == u"+" && areTexts)) {
        node->word = u"||"_s;
        ConvertTo(left, {ftString});
        ConvertTo(right, {ftString});
        // Columns of sizes 10 and 5 give 15. If either size is 0, so is the sum; this includes a
        // literal, because ConvertTo has just set its type without a size.
        node->type = {ftString, left->type.size && right->type.size ? left->type.size + right->type.size : 0};
        return;
    }
    if (left->type.IsDate() || right->type.IsDate()) return ResolveDateArithmetic(node);

    for (SqlNodePtr* side : {&left, &right})
        if (!IsNumberLike(**side)) ConvertTo(*side, {ftFloat});
    node->type = FindCommonType(left->type, right->type);
    if (!node->type.IsNumber()) node->type = {ftFloat};
    if (node->word == u"/" || node->word == u"%") {
        SqlNodePtr divisor = NewCall(u"srv_divisor"_s, right->type, right->place);
        divisor->parts.push_back(std::move(right));
        right = std::move(divisor);
    }
}

// Adds a number of days to a date, or subtracts it.
void SqlResolver::ResolveDateArithmetic(SqlNodePtr& node) {
    SqlNodePtr left = std::move(node->parts[0]);
    SqlNodePtr right = std::move(node->parts[1]);
    // In 3 + D the date moves to the left, where the call expects it.
    if (right->type.IsDate() && node->word == u"+") std::swap(left, right);
    // A date still on the right means that two dates are added or that a date is subtracted. Both
    // are refused, as is any sign but plus and minus.
    if (right->type.IsDate() || (node->word != u"+" && node->word != u"-"))
        Refuse(SqlNotUnderstood, u"Tarihlerle bu işlem yapılamıyor"_s, node->place);
    if (!IsNumberLike(*right)) ConvertTo(right, {ftFloat});
    // Subtracting becomes adding a negative number: D - 2 turns into srv_add_days(D, -2).
    if (node->word == u"-") {
        auto sign = std::make_unique<SqlNode>(SqlNodeKind::Sign);
        sign->word = u"-"_s;
        sign->type = right->type;
        sign->parts.push_back(std::move(right));
        right = std::move(sign);
    }
    SqlNodePtr sum = WrapInCall(std::move(left), u"srv_add_days"_s, {ftDateTime});
    sum->parts.push_back(std::move(right));
    node = std::move(sum);
}

void SqlResolver::ResolveCase(SqlNode& node) {
    // Part 0 is the operand or null, so five parts are two pairs without ELSE: (5-1)/2 = 2. With
    // six parts the division still gives 2, and the even count shows that the last part is the
    // ELSE.
    const size_t pairs = (node.parts.size() - 1) / 2;
    const bool hasElse = node.parts.size() % 2 == 0;
    if (node.parts[0])
        for (size_t i = 0; i < pairs; ++i) MakeComparable(node.parts[0], node.parts[1 + 2 * i]);

    // The pointers lead into `parts`, so ConvertTo can replace a result in its slot. `parts` must
    // not grow or shrink meanwhile.
    std::vector<SqlNodePtr*> results;
    for (size_t i = 0; i < pairs; ++i) results.push_back(&node.parts[2 + 2 * i]);
    if (hasElse) results.push_back(&node.parts.back());
    // Two passes, because the common type is settled only by the last result, and the earlier ones
    // have to be converted to it as well.
    for (SqlNodePtr* result : results) node.type = FindCommonType(node.type, (*result)->type);
    for (SqlNodePtr* result : results) ConvertTo(*result, node.type);
}

void SqlResolver::ResolveCast(SqlNodePtr& node) {
    SqlNodePtr& value = node->parts[0];
    const SqlType type = node->type;
    const bool hasStyle = node->parts.size() > 1;
    if (hasStyle) ConvertTo(node->parts[1], {ftInteger});
    // These are function calls, not casts: SQL Server raises an error for a text that is no number, while the engine's
    // CAST would return 0.
    SqlNodePtr call;
    if (type.IsDate()) {
        call = NewCall(u"srv_to_date"_s, type, node->place);
    } else if (type.IsText()) {
        call = NewCall(u"srv_to_text"_s, type, node->place);
        call->parts.push_back(NewTextConstant(value->type.IsDate() ? u"D"_s : QString()));
        call->parts.push_back(NewTextConstant(QString::number(type.size)));
    } else if (type.IsWhole()) {
        call = NewCall(u"srv_to_whole"_s, type, node->place);
    } else if (type.field == ftFloat) {
        // FLOAT and REAL pass no number of decimals, while other types pass theirs, such as 2 for
        // DECIMAL(10,2).
        const bool exact = node->word != u"FLOAT" && node->word != u"REAL";
        call = NewCall(u"srv_to_number"_s, {ftFloat}, node->place);
        call->parts.push_back(NewTextConstant(exact ? QString::number(type.size) : QString()));
    } else {
        Refuse(SqlNotUnderstood, u"Bu türe çevirme desteklenmiyor"_s, node->place);
    }
    call->parts.push_back(std::move(value));
    if (hasStyle) call->parts.push_back(std::move(node->parts[1]));
    // A plain date takes two calls, srv_store_date around srv_to_date, while a date with a time
    // takes only the inner one.
    node = type.field == ftDate ? WrapInCall(std::move(call), u"srv_store_date"_s, type) : std::move(call);
}

// ---- Functions

void SqlResolver::ResolveCall(SqlNodePtr& node, const Scope& scope) {
    const SqlFunction* own = catalogue_.FindFunction(node->word);
    const ServerFunction* server = own ? nullptr : FindServerFunction(node->word);
    if (!own && !server) Refuse(195, u"'%1' tanınan bir işlev değil"_s.arg(node->word), node->place);

    // The star of COUNT(*) must stay away from Resolve, which refuses a star.
    const bool countsRows = node->parts.size() == 1 && node->parts[0]->kind == SqlNodeKind::Star;
    const bool hasDatePart = server && server->arguments[0] == u'p' && !node->parts.empty();
    if (hasDatePart) {
        const QString part = DatePart(node->parts[0]->word);
        if (part.isEmpty())
            Refuse(155, u"'%1' bir tarih bölümü değil"_s.arg(node->parts[0]->word), node->parts[0]->place);
        // Replacing a date part such as DAY by a constant before the arguments are resolved keeps
        // it from being looked up as a column.
        node->parts[0] = NewTextConstant(part);
    }
    if (!countsRows)
        for (SqlNodePtr& part : node->parts) Resolve(part, scope);
    if (node->window) {
        for (SqlNodePtr& value : node->window->partition) Resolve(value, scope);
        ResolveOrder(node->window->order, nullptr, scope);
    }
    if (server) return ResolveServerFunction(node, *server);

    if (own->argumentCount >= 0 && int(node->parts.size()) != own->argumentCount)
        Refuse(8144, u"'%1' işlevinin %2 bağımsız değişkeni olmalı"_s.arg(own->name).arg(own->argumentCount),
               node->place);
    // The shorter list sets the limit: arguments beyond the declared types stay as they are.
    for (size_t i = 0; i < std::min(own->argumentTypes.size(), node->parts.size()); ++i)
        ConvertTo(node->parts[i], {own->argumentTypes[i]});
    node->word = own->name;
    node->type = {own->resultType};
    node->mayReadTables = true;
}

void SqlResolver::ResolveServerFunction(SqlNodePtr& node, const ServerFunction& function) {
    std::vector<SqlNodePtr>& arguments = node->parts;
    const int count = int(arguments.size());
    if (count < function.minArguments || (function.maxArguments >= 0 && count > function.maxArguments))
        Refuse(174, u"'%1' işlevinin bağımsız değişken sayısı yanlış"_s.arg(QStringView(function.name)), node->place);

    // The result type has to be known before the conversions below, because the kind '=' converts
    // an argument to it.
    switch (function.result) {
        case ServerFunction::Text: node->type = {ftString}; break;
        case ServerFunction::Whole: node->type = {ftInteger}; break;
        case ServerFunction::Number: node->type = {ftFloat}; break;
        case ServerFunction::Date: node->type = {ftDateTime}; break;
        case ServerFunction::TypeOfFirst:
            node->type = arguments[0]->type;
            if (node->type.field == ftUnknown && count > 1) node->type = arguments[1]->type;
            break;
        case ServerFunction::CommonTypeOfAll:
            for (const SqlNodePtr& argument : arguments) node->type = FindCommonType(node->type, argument->type);
            break;
    }
    const QStringView kinds(function.arguments);
    for (int i = 0; i < count && !kinds.isEmpty(); ++i) {
        // The last letter also holds for further arguments: with the kinds tn, four arguments are
        // read as t, n, n, n. Without letters, nothing is converted.
        switch (kinds[std::min<qsizetype>(i, kinds.size() - 1)].unicode()) {
            case u't': ConvertTo(arguments[size_t(i)], {ftString}); break;
            case u'n':
                if (!IsNumberLike(*arguments[size_t(i)])) ConvertTo(arguments[size_t(i)], {ftFloat});
                break;
            case u'd': ConvertTo(arguments[size_t(i)], {ftDateTime}); break;
            case u'=': ConvertTo(arguments[size_t(i)], node->type); break;
            default: break;
        }
    }
    node->word = QString::fromUtf16(function.engineName);
    // With a window, as in SUM(x) OVER (…), the call gives a value for each row instead of
    // combining them into one.
    node->isAggregate = function.isAggregate && !node->window;

    // For whole numbers, these functions of SQL Server return a whole number, so a division of the result drops its
    // decimals.
    const bool returnsWholeNumber = node->word == u"avg" || node->word == u"srv_round" || node->word == u"srv_floor" ||
                                    node->word == u"srv_ceiling";
    // Asked after the conversions, so a text that has become a float doesn't count as whole. The
    // wrapping call isn't marked as an aggregate itself, but HasAggregate still finds the avg
    // among its parts.
    if (returnsWholeNumber && arguments[0]->type.IsWhole()) {
        const SqlType type = arguments[0]->type;
        node = WrapInCall(std::move(node), u"srv_to_whole"_s, type);
    }
}
