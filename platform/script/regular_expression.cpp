/*
 * Provides the script's RegExp object and the results it hands back. Invoke checks the argument
 * count, then reads or sets a property or runs Test, Replace or Execute; these three search with
 * the pattern that CompilePattern builds on first use and keeps until a property is set. Execute
 * wraps each match, with the searched text and its group spans, in a Match and collects them in a
 * MatchList, the type that SubMatches returns too.
 */
#include "platform/script/regular_expression.h"

#include "platform/script/member_names.h"
#include "platform/script/script_array.h"
#include "platform/script/text_search.h"

namespace {

// The collections Matches and SubMatches, with Count, Item(index) and For Each.
class MatchList final : public AutomationObject {
public:
    MatchList(QString typeName, std::vector<Variant> items)
        : typeName_(std::move(typeName)), items_(std::move(items)) {}

    QString TypeName() const override { return typeName_; }
    int FindMember(QStringView name) const override { return FindMemberNumber(names, name); }
    Variant Invoke(int member, Access, std::span<Variant> arguments) override {
        // Member numbers are positions in names, counted from one. Any number but 2 is taken as
        // Item, DefaultMember included, so a script can write matches(0).
        if (member == 2) return int(items_.size());
        if (arguments.size() != 1) RaiseFault(ScriptFault::WrongArguments);
        const int index = ToLong(arguments[0]);
        if (index < 0 || index >= int(items_.size())) RaiseFault(ScriptFault::InvalidCall);
        return items_[size_t(index)];
    }
    std::optional<std::vector<Variant>> Items() const override { return items_; }

private:
    static constexpr const char16_t* names[] = {u"item", u"count"};
    QString typeName_;
    std::vector<Variant> items_;
};

// A group that took no part in the match has a negative start and gives a null view. The view
// points into text, which must outlive it.
QStringView TextOfSpan(const QString& text, TextPattern::Span span) {
    return span.start < 0 ? QStringView() : QStringView(text).sliced(span.start, span.length);
}

class Match final : public AutomationObject {
public:
    Match(QString text, TextPattern::Groups groups) : text_(std::move(text)), groups_(std::move(groups)) {}

    QString TypeName() const override { return u"IMatch2"_s; }
    int FindMember(QStringView name) const override { return FindMemberNumber(names, name); }
    Variant Invoke(int member, Access, std::span<Variant> arguments) override {
        // Arguments apply to the member's value: for SubMatches(0), Read builds the list and
        // ElementOf passes the 0 to the list's default member.
        return ElementOf(Read(member), arguments);
    }

private:
    Variant Read(int member) const {
        if (member == 2) return int(groups_[0].start);
        if (member == 3) return int(groups_[0].length);
        if (member != 4) return TextOfSpan(text_, groups_[0]).toString();
        std::vector<Variant> groups;
        // Group 0 is the whole match and is left out, so SubMatches(0) is what a replacement calls
        // $1. An unused group keeps its place as a default Variant.
        for (const TextPattern::Span group : std::span(groups_).subspan(1)) {
            CountScriptStep();
            groups.push_back(group.start < 0 ? Variant() : Variant(TextOfSpan(text_, group).toString()));
        }
        return std::shared_ptr<AutomationObject>(std::make_shared<MatchList>(u"ISubMatches"_s, std::move(groups)));
    }

    static constexpr const char16_t* names[] = {u"value", u"firstindex", u"length", u"submatches"};
    QString text_;
    TextPattern::Groups groups_;
};

// Resolves a reference in a replacement text. `rest` is the text after its dollar sign. Returns the text that the
// reference stands for, and how many letters of `rest` belong to it.
// $1 to $99 are groups, $& is the match, $` and $' are the text before and after the match, $$ is a dollar sign.
std::pair<QStringView, int> ResolveReference(QStringView rest, const QString& text, const TextPattern::Groups& groups) {
    if (rest.startsWith(u'&')) return {TextOfSpan(text, groups[0]), 1};
    if (rest.startsWith(u'`')) return {QStringView(text).first(groups[0].start), 1};
    if (rest.startsWith(u'\'')) return {QStringView(text).sliced(groups[0].start + groups[0].length), 1};
    // Two digits are tried before one, and a number counts only if that group exists. With three
    // groups, $12 becomes group 1 followed by a plain 2.
    for (const int digits : {2, 1}) {
        const QStringView number = rest.left(digits);
        const bool isNumber = number.size() == digits && number.front().isDigit() && number.back().isDigit();
        const size_t group = isNumber ? number.toUInt() : 0;
        if (group > 0 && group < groups.size()) return {TextOfSpan(text, groups[group]), digits};
    }
    // $$ uses up its second sign. An unknown reference such as $0 uses up nothing, so it stays in
    // the result as written.
    return {u"$", rest.startsWith(u'$') ? 1 : 0};
}

void AppendReplacement(QString& result, QStringView replacement, const QString& text,
                       const TextPattern::Groups& groups) {
    for (qsizetype sign; (sign = replacement.indexOf(u'$')) >= 0;) {
        const auto [meant, letters] = ResolveReference(replacement.sliced(sign + 1), text, groups);
        AppendText(result, replacement.first(sign));
        AppendText(result, meant);
        // Goes on behind the reference, so dollar signs in inserted text are not resolved again.
        replacement = replacement.sliced(sign + 1 + letters);
    }
    AppendText(result, replacement);
}

// The values follow the order of names, and the properties come before the methods because Invoke
// separates them with member <= MultiLine.
enum Member { Pattern = 1, IgnoreCase, Global, MultiLine, Test, Replace, Execute };
const char16_t* const names[] = {u"pattern", u"ignorecase", u"global", u"multiline", u"test", u"replace", u"execute"};

}  // namespace

int RegularExpression::FindMember(QStringView name) const { return FindMemberNumber(names, name); }

Variant RegularExpression::Invoke(int member, Access access, std::span<Variant> arguments) {
    const bool isPut = access == Access::Put;
    const size_t wanted = member <= MultiLine ? isPut : member == Replace ? 2 : 1;
    if (member == DefaultMember || arguments.size() != wanted) RaiseFault(ScriptFault::WrongArguments);
    const auto flag = [&](bool& held) { return isPut ? (held = ToBoolean(arguments[0]).Whole() != 0) : held; };
    // The compiled pattern holds the old text and flags, so it must go before the next search.
    if (isPut) compiled_.reset();
    switch (member) {
        case Pattern: return isPut ? pattern_ = ToScriptText(arguments[0]) : pattern_;
        case IgnoreCase: return flag(ignoresCase_);
        case Global: return flag(isGlobal_);
        case MultiLine: return flag(isMultiLine_);
        case Test: return HasMatch(ToScriptText(arguments[0]));
        case Replace: return ReplaceMatches(ToScriptText(arguments[0]), ToScriptText(arguments[1]));
        default: return FindMatches(ToScriptText(arguments[0]));
    }
}

const TextPattern& RegularExpression::CompilePattern() {
    if (!compiled_) compiled_.emplace(pattern_, ignoresCase_, isMultiLine_);
    return *compiled_;
}

bool RegularExpression::HasMatch(const QString& text) {
    bool isFound = false;
    CompilePattern().ForEachMatch(text, [&](const TextPattern::Groups&) {
        isFound = true;
        // Returning false ends the search; one match is enough.
        return false;
    });
    return isFound;
}

// Copies the text between matches and puts the expanded replacement in place of each match; from
// is the end of the last one. Replacing b by x in "abcab" appends "a", "x", "ca", "x" and an empty
// rest. Without Global the search ends after the first match and the rest "cab" is copied as it
// is. With no match, from stays 0 and the whole text is returned.
Variant RegularExpression::ReplaceMatches(const QString& text, const QString& replacement) {
    QString result;
    qsizetype from = 0;
    CompilePattern().ForEachMatch(text, [&](const TextPattern::Groups& groups) {
        AppendText(result, QStringView(text).sliced(from, groups[0].start - from));
        AppendReplacement(result, replacement, text, groups);
        from = groups[0].start + groups[0].length;
        return isGlobal_;
    });
    AppendText(result, QStringView(text).sliced(from));
    return result;
}

// Without Global the collection holds at most one match. If nothing matches, the script gets an
// empty collection.
Variant RegularExpression::FindMatches(const QString& text) {
    std::vector<Variant> found;
    CompilePattern().ForEachMatch(text, [&](const TextPattern::Groups& groups) {
        CheckElementCount(std::ssize(found) + 1);
        found.push_back(std::shared_ptr<AutomationObject>(std::make_shared<Match>(text, groups)));
        return isGlobal_;
    });
    return std::shared_ptr<AutomationObject>(std::make_shared<MatchList>(u"IMatchCollection2"_s, std::move(found)));
}
