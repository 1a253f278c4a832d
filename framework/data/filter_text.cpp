#include "framework/data/filter_text.h"

#include "framework/foundation/sql_dialect.h"

namespace {

constexpr QStringView Opening = u"\r(";
constexpr QStringView Closing = u")\r";

bool IsList(const QString& text) { return text.contains(Opening) && text.contains(Closing); }

}  // namespace

QString MarkParenLines(const QString& values) { return Opening.toString() + values + Closing.toString(); }

QString StripParenLines(const QString& text) {
    QString stripped = text;
    for (const QStringView mark : {Opening, Closing})
        if (const qsizetype at = stripped.indexOf(mark); at >= 0) stripped.remove(at, mark.size());
    return stripped;
}

QString WrapParenLines(const QString& text) { return IsList(text) ? u'(' + StripParenLines(text) + u')' : text; }

QString QuoteFilterValue(const QString& text) { return IsList(text) ? text : QuotedSQLStr(text); }
