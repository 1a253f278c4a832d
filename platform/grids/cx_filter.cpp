/*
 * Decides whether a record fits the filter of a column, and describes such a filter in words.
 * CxColumnTest folds and parses the filter once in its constructor, and Passes then reads a
 * record's value and data text through the column's view. It checks the ticked values first, then
 * the typed text, then the conditions, and stops at the first of these that fails. The test keeps
 * a reference to the column but copies of the filter's parts, so the column must outlive it and a
 * changed filter needs a new test.
 */
#include "platform/grids/cx_filter.h"

#include <cmath>

#include "platform/grids/cx_grid_table_view.h"
#include "platform/grids/cx_texts.h"
#include "platform/runtime/number_text.h"

namespace {

constexpr int MaxDescribedValues = 5;  // how many values of a list a description contains

// The pattern must fit the whole text: "ab" does not fit "abc", but "ab%" does. Letters are
// compared exactly, so any folding of case is up to the caller.
bool IsLike(QStringView text, QStringView pattern) {
    qsizetype at = 0, wanted = 0, lastAny = -1, takenUpTo = 0;
    while (at < text.size()) {
        const bool hasMore = wanted < pattern.size();
        if (hasMore && pattern[wanted] == u'%') {
            // At first this "%" takes no letters; its place is kept so that it can take more
            // later.
            lastAny = wanted++;
            takenUpTo = at;
        } else if (hasMore && (pattern[wanted] == u'_' || pattern[wanted] == text[at])) {
            ++wanted;
            ++at;
        } else if (lastAny >= 0) {
            // After a mismatch the last "%" takes one more letter and matching restarts behind it.
            // With "abcbd" and "a%bd", the first "b" fits but "c" is not "d", so the "%" takes
            // "b", then "bc", and then "bd" fits.
            wanted = lastAny + 1;
            at = ++takenUpTo;
        } else {
            return false;
        }
    }
    // Once the text is used up, the rest of the pattern may only consist of "%", which can stand
    // for nothing. So an empty text fits "%" but not "_".
    return pattern.sliced(wanted).count(u'%') == pattern.size() - wanted;
}

// Ignores tiny differences, because sums have rounding errors in their last digits.
int OrderOf(double a, double b) { return qFuzzyCompare(a, b) ? 0 : (a > b) - (a < b); }

}  // namespace

QString TcxCondition::NameOf(TOperator what) {
    // The operator is the index here, so the names must stay in the order of the enum.
    static constexpr QStringView names[OperatorCount] = {u"equals",
                                                         u"does not equal",
                                                         u"is less than",
                                                         u"is less than or equal to",
                                                         u"is greater than",
                                                         u"is greater than or equal to",
                                                         u"like",
                                                         u"not like",
                                                         u"begins with",
                                                         u"does not begin with",
                                                         u"ends with",
                                                         u"does not end with",
                                                         u"contains",
                                                         u"does not contain",
                                                         u"is blank",
                                                         u"is not blank"};
    return CxText(names[what].toString());
}

QString TcxColumnFilter::Description() const {
    QStringList parts;
    if (!Text.isEmpty()) parts.append(TcxCondition::NameOf(TcxCondition::Contains) + u' ' + Text);
    QStringList values = Values.mid(0, MaxDescribedValues);
    for (QString& value : values)
        if (value.isEmpty()) value = CxText(u"(Blanks)"_s);
    if (Values.size() > MaxDescribedValues) values.append(u"…"_s);
    if (!values.isEmpty()) parts.append(values.join(u"; "_s));
    QStringList conditions;
    for (const TcxCondition& condition : Conditions)
        conditions.append((TcxCondition::NameOf(condition.Operator) + u' ' + condition.Text).trimmed());
    // AnyCondition only chooses the word between the conditions. The parts themselves are joined
    // with "and", just as Passes requires all of them.
    if (!conditions.isEmpty()) parts.append(conditions.join(u" %1 "_s.arg(CxText(AnyCondition ? u"or"_s : u"and"_s))));
    return parts.join(u" %1 "_s.arg(CxText(u"and"_s)));
}

CxColumnTest::CxColumnTest(const TcxGridColumn& column, const TcxColumnFilter& filter)
    : column_(column),
      ignoresCase_(column.View().FilterCaseInsensitive()),
      text_(FoldCase(filter.Text)),
      anyCondition_(filter.AnyCondition) {
    // The list of values has only one line for all texts that sort as equal. So texts are compared by their sort key.
    for (const QString& value : filter.Values) values_.insert(DatabaseKey(value));
    for (const TcxCondition& condition : filter.Conditions) {
        // Number and date are both tried here, whatever the column holds, because Compare chooses
        // between them by the type of each cell. With "." as thousand separator, "20.000" gives
        // the number 20000.
        const QString text = condition.Text.trimmed();
        conditions_.push_back({{condition.Operator, FoldCase(text)},
                               ParseFloat(QString(text).remove(ProcessFormat().thousandSeparator)),
                               ParseDate(text)});
    }
}

bool CxColumnTest::Passes(int record) const {
    const Variant value = column_.View().ValueOf(record, column_);
    const QString written = column_.View().DataText(record, column_);
    if (!values_.isEmpty() && !values_.contains(DatabaseKey(written))) return false;
    if (text_.isEmpty() && conditions_.empty()) return true;
    const QString text = FoldCase(written);
    if (!HasText(value, text)) return false;
    const auto meets = [&, trimmed = text.trimmed()](const Condition& condition) {
        return MeetsCondition(condition, value, trimmed);
    };
    // any_of is false for an empty list and would hide records that fit the typed text, so without
    // conditions all_of is used, which is then true.
    return anyCondition_ && !conditions_.empty() ? std::ranges::any_of(conditions_, meets)
                                                 : std::ranges::all_of(conditions_, meets);
}

// Users type numbers without thousand separators, so these are ignored in the cell.
bool CxColumnTest::HasText(const Variant& value, const QString& text) const {
    // With "." as thousand separator, the cell "1.234,50" is found by "1.2" and also by "1234". An
    // empty text_ is contained in every text and so excludes nothing.
    return text.contains(text_) ||
           (value.IsNumber() && QString(text).remove(ProcessFormat().thousandSeparator).contains(text_));
}

// Returns nothing for an empty cell, which can't be compared with a value.
std::optional<int> CxColumnTest::Compare(const Condition& condition, const Variant& value, const QString& text) const {
    if (text.isEmpty()) return std::nullopt;
    if (value.VarType() == Variant::Type::Date && condition.date) {
        // A condition without a time of day covers the whole day: the cell 45000.75 equals the
        // condition 45000 and is not greater than it. Against 45000.5 the time counts, and the
        // cell is greater.
        const bool meansTheDay = *condition.date == std::trunc(*condition.date);
        return OrderOf(meansTheDay ? std::trunc(value.Number()) : value.Number(), *condition.date);
    }
    // Compares the value itself and not its text, so decimals that the display format leaves out
    // still count.
    if (value.IsNumber() && condition.number) return OrderOf(value.ToDouble(), *condition.number);
    return CompareTurkish(text, condition.Text);
}

bool CxColumnTest::MeetsCondition(const Condition& condition, const Variant& value, const QString& text) const {
    // Without an order, as for an empty cell, NotEqual is the only one of the six comparisons that
    // is met, since a missing order is not equal to 0.
    const auto order = condition.ComparesValues() ? Compare(condition, value, text) : std::nullopt;
    switch (condition.Operator) {
        case TcxCondition::Equal: return order == 0;
        case TcxCondition::NotEqual: return order != 0;
        case TcxCondition::Less: return order && *order < 0;
        case TcxCondition::LessEqual: return order && *order <= 0;
        case TcxCondition::Greater: return order && *order > 0;
        case TcxCondition::GreaterEqual: return order && *order >= 0;
        case TcxCondition::Like: return IsLike(text, condition.Text);
        case TcxCondition::NotLike: return !IsLike(text, condition.Text);
        case TcxCondition::BeginsWith: return text.startsWith(condition.Text);
        case TcxCondition::NotBeginsWith: return !text.startsWith(condition.Text);
        case TcxCondition::EndsWith: return text.endsWith(condition.Text);
        case TcxCondition::NotEndsWith: return !text.endsWith(condition.Text);
        case TcxCondition::Contains: return text.contains(condition.Text);
        case TcxCondition::NotContains: return !text.contains(condition.Text);
        case TcxCondition::Blank: return text.isEmpty();
        case TcxCondition::NotBlank: return !text.isEmpty();
    }
    return false;
}
