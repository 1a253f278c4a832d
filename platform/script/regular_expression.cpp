#include "platform/script/regular_expression.h"

#include "platform/script/member_names.h"
#include "platform/script/script_array.h"

namespace {

// Matches and SubMatches: Count, Item(index) and For Each.
class MatchList final : public AutomationObject {
public:
    MatchList(QString typeName, std::vector<Variant> items)
        : typeName_(std::move(typeName)), items_(std::move(items)) {}

    QString TypeName() const override { return typeName_; }
    int FindMember(QStringView name) const override { return FindIn(names, name); }
    Variant Invoke(int member, Access, std::span<Variant> arguments) override {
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

class Match final : public AutomationObject {
public:
    explicit Match(const QRegularExpressionMatch& match) : match_(match) {}

    QString TypeName() const override { return u"IMatch2"_s; }
    int FindMember(QStringView name) const override { return FindIn(names, name); }
    Variant Invoke(int member, Access, std::span<Variant> arguments) override {
        return ElementOf(Read(member), arguments);
    }

private:
    Variant Read(int member) const {
        if (member == 2) return int(match_.capturedStart());
        if (member == 3) return int(match_.capturedLength());
        if (member != 4) return match_.captured();
        std::vector<Variant> groups;
        for (int group = 1; group <= match_.regularExpression().captureCount(); ++group)
            groups.push_back(match_.captured(group));
        return std::shared_ptr<AutomationObject>(std::make_shared<MatchList>(u"ISubMatches"_s, std::move(groups)));
    }

    static constexpr const char16_t* names[] = {u"value", u"firstindex", u"length", u"submatches"};
    QRegularExpressionMatch match_;
};

enum Member { Pattern = 1, IgnoreCase, Global, MultiLine, Test, Replace, Execute };
const char16_t* const names[] = {u"pattern", u"ignorecase", u"global", u"multiline", u"test", u"replace", u"execute"};

}  // namespace

int RegularExpression::FindMember(QStringView name) const { return FindIn(names, name); }

Variant RegularExpression::Invoke(int member, Access access, std::span<Variant> arguments) {
    const bool isPut = access == Access::Put;
    const size_t wanted = member <= MultiLine ? isPut : member == Replace ? 2 : 1;
    if (member == DefaultMember || arguments.size() != wanted) RaiseFault(ScriptFault::WrongArguments);
    const auto flag = [&](bool& held) { return isPut ? (held = ToBoolean(arguments[0]).Whole() != 0) : held; };
    switch (member) {
        case Pattern: return isPut ? pattern_ = ToScriptText(arguments[0]) : pattern_;
        case IgnoreCase: return flag(ignoresCase_);
        case Global: return flag(isGlobal_);
        case MultiLine: return flag(isMultiLine_);
        case Test: return Expression().match(ToScriptText(arguments[0])).hasMatch();
        case Replace: return Replaced(ToScriptText(arguments[0]), ToScriptText(arguments[1]));
        default: return Matches(ToScriptText(arguments[0]));
    }
}

QRegularExpression RegularExpression::Expression() const {
    QRegularExpression::PatternOptions options;
    options.setFlag(QRegularExpression::CaseInsensitiveOption, ignoresCase_);
    options.setFlag(QRegularExpression::MultilineOption, isMultiLine_);
    QRegularExpression expression(pattern_, options);
    if (!expression.isValid()) RaiseFault(ScriptFault::NoRegularExpression);
    return expression;
}

// $1 to $99 are groups, $& is the match and $$ a dollar sign.
Variant RegularExpression::Replaced(const QString& text, const QString& replacement) const {
    static const QRegularExpression sign(u"\\$(\\$|&|\\d{1,2})"_s);
    QString result;
    qsizetype from = 0;
    auto matches = Expression().globalMatch(text);
    while (matches.hasNext()) {
        const QRegularExpressionMatch match = matches.next();
        result += QStringView(text).sliced(from, match.capturedStart() - from);
        from = match.capturedEnd();
        qsizetype copied = 0;
        auto signs = sign.globalMatch(replacement);
        while (signs.hasNext()) {
            const QRegularExpressionMatch found = signs.next();
            const QString what = found.captured(1);
            result += QStringView(replacement).sliced(copied, found.capturedStart() - copied);
            result += what == u"$" ? u"$"_s : what == u"&" ? match.captured() : match.captured(what.toInt());
            copied = found.capturedEnd();
        }
        result += QStringView(replacement).sliced(copied);
        if (!isGlobal_) break;
    }
    return result + text.sliced(from);
}

Variant RegularExpression::Matches(const QString& text) const {
    std::vector<Variant> found;
    auto matches = Expression().globalMatch(text);
    while (matches.hasNext()) {
        found.push_back(std::shared_ptr<AutomationObject>(std::make_shared<Match>(matches.next())));
        if (!isGlobal_) break;
    }
    return std::shared_ptr<AutomationObject>(std::make_shared<MatchList>(u"IMatchCollection2"_s, std::move(found)));
}
