/*
 * Turns filter texts into conditions and tests the current row of a data set against them in
 * memory. The constructor parses each filter once: it finds the field and operator, gets the
 * values from the text or from a stored query, and converts them to the type of the field. Accepts
 * then compares the prepared values with whatever row is current, so it can be called again after
 * each move. Text joins a readable form of the same conditions.
 */
#include "framework/visuals/row_filter.h"

#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/visuals/stored_query.h"
#include "platform/runtime/number_text.h"

namespace {

// NC and NI share the SQL text of CO and IN; `negated` reverses their result in Accepts. Add
// recognises lists and patterns by this SQL text, including its blanks, so a change here must be
// made there, too.
constexpr FilterOperator Operators[] = {
    {u"EQ", u" = ", 134},  {u"NE", u" <> ", 135},       {u"LT", u" < ", 136},    {u"GT", u" > ", 138},
    {u"LE", u" <= ", 137}, {u"GE", u" >= ", 139},       {u"CO", u" LIKE ", 168}, {u"NC", u" LIKE ", 169, true},
    {u"IN", u" IN ", 144}, {u"NI", u" IN ", 145, true},
};

bool IsDate(const TField& field) {
    return field.DataType == ftDate || field.DataType == ftTime || field.DataType == ftDateTime ||
           field.DataType == ftTimeStamp;
}

// Without `all` it stops after the first row. A null becomes an empty text.
std::vector<Variant> ValuesOfQuery(const QString& stored, bool all) {
    StoredQuery query(stored);
    std::vector<Variant> values;
    for (TDataSet& rows = query.Result(); !rows.Eof() && (all || values.empty()); rows.Next())
        values.push_back(rows.Field(0)->IsNull() ? Variant(QString()) : rows.Field(0)->Value());
    return values;
}

QString FormatFilterValue(const TField& field, const QString& value) {
    return field.IsNumber() || field.DataType == ftBoolean ? value : QuotedSQLStr(value);
}

// Converts a value to the type in which it is compared with the field. Raises EConvertError if that is impossible.
Variant ToComparable(const TField& field, const Variant& value) {
    if (IsDate(field)) return ConvertToType(value, ftDateTime);
    if (!field.IsNumber()) return value.ToText();
    if (!value.IsText()) return value;
    const QString text = value.ToText().trimmed();
    // The user's format comes first. With a decimal comma and a thousand point, "1.500" is 1500,
    // but "1.5" has a group of one digit, so it is read with a decimal point below and gives 1.5.
    if (const std::optional<double> number = ParseShownNumber(text)) return *number;
    return TextToFloatStrict(text, FormatSettings::Invariant());
}

std::partial_ordering Compare(const TField& field, const Variant& value) {
    if (!field.IsNumber() && !IsDate(field)) return CompareTextDB(field.AsString(), value.ToText()) <=> 0;
    // A null on one side is unordered: every comparison in IsMet is then false except NE, which is
    // true. Two nulls count as equal.
    if (field.IsNull() || value.IsNothing())
        return field.IsNull() && value.IsNothing() ? std::partial_ordering::equivalent
                                                   : std::partial_ordering::unordered;
    return (IsDate(field) ? field.AsDateTime() : field.AsFloat()) <=> value.ToDouble();
}

}  // namespace

std::optional<double> ParseShownNumber(QString text) {
    const FormatSettings& format = ProcessFormat();
    const QString whole = text.section(format.decimalSeparator, 0, 0);
    const QStringList groups = whole.split(format.thousandSeparator);
    if (std::any_of(groups.begin() + 1, groups.end(), [](const QString& group) { return group.size() != 3; }))
        return {};
    // Replaces just the part before the decimal separator: "1.234,5" has the groups 1 and 234 and
    // becomes "1234,5". The first group may have any length.
    return ParseFloat(text.replace(0, whole.size(), groups.join(QString())));
}

QString FilterOperator::Caption() const { return GetTextById(caption, 41); }

std::span<const FilterOperator> FilterOperators() { return Operators; }

const FilterOperator* FindFilterOperator(QStringView code) {
    const auto found = std::ranges::find(Operators, code, &FilterOperator::code);
    return found == std::end(Operators) ? nullptr : found;
}

// The conditions keep pointers to fields of `rows`, so those fields must outlive the filter.
RowFilter::RowFilter(const TDataSet& rows, const QStringList& filters) {
    for (const QString& filter : filters) Add(rows, filter);
}

// The values are compared here and never become part of an SQL expression. So a user can't widen the condition by what
// he types in a form.
void RowFilter::Add(const TDataSet& rows, const QString& filter) {
    const QString name = filter.section(u'|', 0, 0);
    Condition condition{rows.FindField(name), FindFilterOperator(filter.section(u'|', 1, 1)), {}, {}, {}};
    if (!condition.field)
        RaiseWarning(u"Görsele kısıt uygulanamadı, sistem yöneticinize başvurunuz. Bulunamayan alan: "_s + name);
    if (!condition.comparison)
        RaiseWarning(
            u"Görsele kısıt uygulanamadı, sistem yöneticinize başvurunuz. Karşılaştırma işareti tanınmayan alan: "_s +
            name);
    const bool isList = condition.comparison->sql == u" IN ", isPattern = condition.comparison->sql == u" LIKE ";

    // The value is everything from the fifth part on and the query everything from the fourth, so
    // both may contain "|". Only a list operator reads all rows of the query.
    const std::vector<Variant> values = filter.section(u'|', 2, 2) == u"0"
                                            ? std::vector<Variant>{filter.section(u'|', 4)}
                                            : ValuesOfQuery(filter.section(u'|', 3), isList);
    if (values.empty()) return;
    QStringList texts;
    for (const Variant& value : values)
        texts.append(FormatFilterValue(*condition.field, isPattern ? u'%' + value.ToText() + u'%' : value.ToText()));
    condition.text = (condition.comparison->negated ? u" NOT "_s : QString()) + name +
                     condition.comparison->sql.toString() + (isList ? u'(' + texts.join(u',') + u')' : texts.first());
    if (isPattern) {
        // "[[]" is how SQL Server writes a literal bracket in a pattern. The characters % and _
        // are left as they are.
        condition.pattern.emplace(QString(u'%' + values.front().ToText().replace(u'[', u"[[]"_s) + u'%'));
    } else {
        try {
            // Converting here reports an unsuitable value once, before any row is tested.
            for (const Variant& value : values) condition.values.push_back(ToComparable(*condition.field, value));
        } catch (const EConvertError&) {
            // The warning doesn't contain the value, because a query may have read it from data that this user may not
            // see.
            RaiseWarning(u"Görsele kısıt uygulanamadı, değeri şu alana uymuyor: "_s + name);
        }
    }
    conditions_.push_back(std::move(condition));
}

bool RowFilter::Condition::IsMet() const {
    if (pattern) return pattern->Matches(field->AsString());
    // One matching value is enough, which is what a list needs. EQ, IN and NI all reach the test
    // for equality at the end.
    return std::ranges::any_of(values, [this](const Variant& value) {
        const std::partial_ordering order = Compare(*field, value);
        const QStringView code = comparison->code;
        if (code == u"NE") return order != 0;
        if (code == u"LT") return order < 0;
        if (code == u"GT") return order > 0;
        if (code == u"LE") return order <= 0;
        if (code == u"GE") return order >= 0;
        return order == 0;
    });
}

bool RowFilter::Accepts() const {
    // The inequality works as an exclusive or: a value found in the list of NI gives true != true,
    // so the row is rejected. Without conditions every row is accepted.
    return std::ranges::all_of(conditions_,
                               [](const Condition& each) { return each.IsMet() != each.comparison->negated; });
}

QString RowFilter::Text() const {
    QStringList texts;
    for (const Condition& condition : conditions_) texts.append(condition.text);
    return texts.join(u" AND "_s);
}
