/*
 * Rewrites the SELECT of a formula so that it reads the rows of one company and shared code lists.
 * SelectWithinCompany trims the text; CompanySelect parses it, walks the syntax tree and notes by
 * position which table names to replace. The new text is put together only after the whole walk
 * has passed. CompanyQuery inserts the parameters before this path, so their values are checked as
 * well.
 */
#include "framework/script/company_select.h"

#include <QRegularExpression>
#include <QScopeGuard>
#include <QScopedValueRollback>
#include <map>

#include "framework/data/statement_text.h"
#include "framework/foundation/sql_text.h"
#include "framework/reports/user_columns/column_query.h"
#include "platform/data/dialect/select_parts.h"
#include "platform/data/dialect/sql_functions.h"
#include "platform/data/dialect/sql_parser.h"
#include "platform/data/embedded/definition.h"
#include "platform/runtime/string_list.h"
#include "platform/script/script_limits.h"

namespace {

// Views that formulas may read, besides those that show a table of the company. Each row has its company in ISYERI.
constexpr auto CompanyViews =
    u"AYCALGUN ES_COCUK HESAPCALSURE HRBORDROJOIN IZINAY IZINBAKIYE PUANTAJHESAPDET SICILAYOTR SICILAYOTRBORDRO "
    "SICILUCRET SIRKETAYOTR SRKPARAM TUMSIRKETAYOTR UCRETSKALA";
// Functions that only a database server has and that formulas may call. They read no table.
constexpr auto HarmlessServerFunctions =
    u"ACOS ASCII ASIN ATAN ATN2 CHAR CHOOSE CONCAT CONCAT_WS COS COT DATALENGTH DATEDIFF_BIG DATEFROMPARTS DATENAME "
    "DATETIMEFROMPARTS DEGREES EOMONTH EXP FORMAT ISDATE ISNUMERIC LOG LOG10 NCHAR PATINDEX PI POWER QUOTENAME RADIANS "
    "REPLICATE REVERSE SIGN SIN SPACE SQRT SQUARE STR STUFF TAN TRANSLATE TRIM UNICODE";
// The suite's other functions get a company and an employee as arguments and read tables directly, so they could show
// other companies.
constexpr auto HarmlessSuiteFunctions = u"KURBUL SIFRECOZ TARIH_BUL";

// The filter must contain the text in exactly this form. One written as `.ISYERI =`, with a blank,
// wouldn't match, and its view would be refused unless CompanyViews names it.
bool IsCompanyView(const QString& name) {
    const std::vector<WritableView>& views = FindDatabaseDefinition(u"company")->views;
    return IsInNameList(CompanyViews, name) || std::ranges::any_of(views, [&](const WritableView& view) {
               return SameName(view.name, name) && view.filter.contains(u".ISYERI=");
           });
}

[[noreturn]] void RefuseSelect() {
    throw Exception(u"Formüller veritabanını yalnız okuyabilir: açıklama içermeyen tek bir SELECT ile."_s);
}

class CompanySelect {
public:
    CompanySelect(QString text, const QString& company) : text_(std::move(text)), company_(company) {
        const std::vector<SqlStatementPtr> statements = SqlParser(text_).ParseBatch();
        if (statements.size() != 1 || statements[0]->kind != SqlStatementKind::Select) RefuseSelect();
        Check(*statements[0]->select);
    }

    // Works from the last place to the first, because a replacement moves the text behind it. With
    // names at 14 and 40, the one at 40 goes first, and 14 still points to its name.
    QString Text() const {
        QString text = text_;
        for (auto replacement = replacements_.rbegin(); replacement != replacements_.rend(); ++replacement)
            text.replace(replacement->first, replacement->second.length, replacement->second.text);
        return text;
    }

private:
    struct Replacement {
        qsizetype length;
        QString text;
    };

    // Visits the clauses that can hold an expression or a subquery. A clause left out would go
    // unchecked, so a new one in SqlSelect has to be added here.
    void Check(const SqlSelect& select) {
        Check(select.top);
        for (const SqlItem& item : select.items) Check(item.value);
        for (const auto& source : select.sources) Check(*source);
        for (const SqlNodePtr& value : select.group) Check(value);
        for (const SqlOrderTerm& term : select.order) Check(term.value);
        Check(select.where);
        Check(select.having);
        for (const auto& [word, next] : select.unions) {
            // Columns of a UNION get the names of the first select, so `*` could show a password under another name.
            for (const SqlItem& item : next->items)
                if (item.value->kind == SqlNodeKind::Star)
                    throw Exception(u"Formülde %1 sözünden sonra * yerine alanların adlarını yazınız."_s.arg(word));
            Check(*next);
        }
    }

    void Check(const SqlNodePtr& node) {
        if (!node) return;
        if (node->kind == SqlNodeKind::Column && IsSecretColumn(node->word))
            throw Exception(u"Formülde %1 alanı kullanılamaz. Formülden çıkarınız."_s.arg(node->word));
        // A function must be known to FindServerFunction or stand in one of the two lists.
        // Anything else is refused, so a new function stays barred until it is listed.
        if (node->kind == SqlNodeKind::Call && !FindServerFunction(node->word) &&
            !IsInNameList(HarmlessServerFunctions, node->word) && !IsInNameList(HarmlessSuiteFunctions, node->word))
            throw Exception(u"Formülde %1 işlevi kullanılamaz. Formülden çıkarınız."_s.arg(node->word));
        for (const SqlNodePtr& part : node->parts) Check(part);
        if (node->select) Check(*node->select);
        if (!node->window) return;
        for (const SqlNodePtr& value : node->window->partition) Check(value);
        for (const SqlOrderTerm& term : node->window->order) Check(term.value);
    }

    // A subquery is checked as a select of its own, and a code list passes unchanged. Everything
    // else must be a company view written without a database name.
    void Check(const SqlSource& source) {
        Check(source.on);
        if (source.select) return Check(*source.select);
        const bool isInCompanyDatabase = source.database.isEmpty() && !source.call;
        const bool isInSharedDatabase = SameName(source.database, u"ZELVAR") && !source.call;
        if ((isInCompanyDatabase || isInSharedDatabase) && IsInNameList(CodeListTables, source.name)) return;
        if (!isInCompanyDatabase || !IsCompanyView(source.name))
            throw Exception(u"Formülde %1 tablosu kullanılamaz. Formülden çıkarınız."_s.arg(source.name));
        // Finds the end of a name that may have several parts. In `dbo.PUANTAJHESAPDET` the first
        // token ends before a dot, the second is the dot itself, and the loop stops after the
        // third, so the prefix is replaced too.
        qsizetype end = source.place;
        do end = NextSqlToken(text_, end).to;
        while (text_[end - 1] == u'.' || text_.sliced(end).startsWith(u'.'));
        const QString rows = Sql(u"(SELECT * FROM %1 WHERE ISYERI = %2)", Raw(source.name), company_);
        // The subselect needs a name. An alias in the query still follows the replaced part;
        // without one, the view's name is appended, so that `SICILUCRET.ISYERI` still resolves.
        replacements_[source.place] = {end - source.place, source.alias.isEmpty() ? rows + u' ' + source.name : rows};
    }

    const QString text_;
    const QString company_;
    std::map<qsizetype, Replacement> replacements_;
};

}  // namespace

QString SelectWithinCompany(const QString& select, const QString& company) {
    // A hint belongs behind the name of a table. It is removed, because the name is replaced by a select.
    static const QRegularExpression hint(uR"((\bWITH\s*)?\(\s*NOLOCK\s*\))"_s,
                                         QRegularExpression::CaseInsensitiveOption);
    QString text = QString(select).remove(hint).trimmed();
    if (text.endsWith(u';')) text.chop(1);
    if (!IsClosedExpression(text)) RefuseSelect();
    return CompanySelect(text, company).Text();
}

// Restores the formula's own text afterwards, so that the next opening inserts the parameters anew.
void CompanyQuery::InternalOpen() {
    const QString own = SQL()->Text();
    const auto giveBack = qScopeGuard([&] { SQL()->SetText(own); });
    TZelParams params;
    for (int i = 0; i < 10; ++i) params[size_t(i)] = GetParams(i);
    SQL()->SetText(SelectWithinCompany(SubstituteParams(own, params), company_));
    // Lends the script's deadline to the statement for this one opening; the earlier value comes
    // back on every way out.
    const QScopedValueRollback deadline(StatementDeadline(), ScriptDeadline());
    try {
        TXQuery::InternalOpen();
    } catch (const Exception&) {
        // Lets the script's own limits speak first when the query fails. If they raise nothing,
        // the caught error goes on unchanged.
        CheckScriptLimits();
        throw;
    }
}
