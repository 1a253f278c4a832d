#include "platform/script_editor/script_completion.h"

#include <QRegularExpression>
#include <set>

#include "platform/script/intrinsics.h"
#include "platform/script/script_token.h"

namespace {

constexpr int MaxAliasSteps = 8;  // how many steps are followed: Set a = b.Member : Set b = c.Member ...

QRegularExpression MakePattern(const QString& text) {
    return QRegularExpression(text, QRegularExpression::UseUnicodePropertiesOption |
                                        QRegularExpression::CaseInsensitiveOption |
                                        QRegularExpression::MultilineOption);
}

// Whether the end of the line lies inside a text or a comment.
bool EndsOutsideCode(const QString& line) {
    static const QRegularExpression closed(u"\"[^\"]*\""_s);
    static const QRegularExpression opened = MakePattern(uR"(["']|(?<![.\w])Rem\s)"_s);
    return QString(line).remove(closed).contains(opened);
}

// Returns the right side of the last "Set name = ..." in a text, and the text before that statement.
std::pair<QString, QString> FindLastAssignment(const QString& name, const QString& text) {
    static const QRegularExpression assignment = MakePattern(uR"((?:^|:)\s*Set\s+(\w+)\s*=\s*([\w.]+))"_s);
    std::pair<QString, QString> last;
    for (const QRegularExpressionMatch& match : assignment.globalMatch(text))
        if (SameScriptName(match.captured(1), name)) last = {match.captured(2), text.first(match.capturedStart())};
    return last;
}

// Returns the object of the With block that is open at the end of a text, and the text before that block.
std::pair<QString, QString> FindOpenWith(const QString& text) {
    static const QRegularExpression with = MakePattern(uR"((?:^|:)\s*(?:With\s+([\w.]+)|End\s+With\b))"_s);
    std::vector<QRegularExpressionMatch> open;
    for (const QRegularExpressionMatch& match : with.globalMatch(text)) {
        if (match.hasCaptured(1))
            open.push_back(match);
        else if (!open.empty())
            open.pop_back();
    }
    if (open.empty()) return {};
    return {open.back().captured(1), text.first(open.back().capturedStart())};
}

}  // namespace

QString LastWordOf(const QString& text) {
    qsizetype start = text.size();
    while (start > 0 && (text[start - 1].isLetterOrNumber() || text[start - 1] == u'_')) --start;
    return text.sliced(start);
}

void ScriptCompletion::AddObject(const QString& name, Object object) { objects_[name] = std::move(object); }

QStringList ScriptCompletion::NamesAt(const QString& before, const QString& after) const {
    static const QRegularExpression dotted = MakePattern(uR"([\w.)]*\.$)"_s);
    const QString lead = before.chopped(LastWordOf(before).size());
    const QString line = lead.sliced(lead.lastIndexOf(u'\n') + 1);
    if (EndsOutsideCode(line)) return {};
    QStringList names;
    if (!line.endsWith(u'.')) {
        names = StandaloneNames(lead + u' ' + after);
    } else if (const Object object = ObjectOf(dotted.match(line).captured().chopped(1), lead)) {
        for (const QString& member : object->MemberNames()) names.append(member);
    }
    names.sort(Qt::CaseInsensitive);
    return names;
}

// Returns the object that a path like a.Member stands for. A path begins with the name of an object or of a variable
// that was set to one. Inside With it may begin with a dot.
ScriptCompletion::Object ScriptCompletion::ObjectOf(const QString& path, const QString& before, int depth) const {
    QStringList steps = path.split(u'.');
    const QString first = steps.takeFirst();
    const auto known =
        std::ranges::find_if(objects_, [&](const auto& each) { return SameScriptName(each.first, first); });
    Object object = known == objects_.end() ? nullptr : known->second;
    if (!object && depth < MaxAliasSteps) {
        const auto [meant, earlier] = first.isEmpty() ? FindOpenWith(before) : FindLastAssignment(first, before);
        if (!meant.isEmpty()) object = ObjectOf(meant, earlier, depth + 1);
    }
    for (const QString& member : steps) object = ReadMemberObject(object, member);
    return object;
}

ScriptCompletion::Object ScriptCompletion::ReadMemberObject(const Object& object, const QString& name) const {
    const int member = object ? object->FindMember(name) : AutomationObject::NoMember;
    if (member == AutomationObject::NoMember || !OnlyReturnsObject || !OnlyReturnsObject(name)) return nullptr;
    try {
        const Variant value = object->Invoke(member, AutomationObject::Access::Get, {});
        return value.IsObject() ? value.ToObject() : nullptr;
    } catch (const Exception&) {
        return nullptr;  // the error will show when the script runs
    }
}

// Returns the names of the objects, of the built-in functions and of everything that the text already uses. Names that
// differ only by case appear once.
QStringList ScriptCompletion::StandaloneNames(const QString& text) const {
    QStringList names = IntrinsicNames();
    for (const auto& [name, object] : objects_) names.append(name);
    bool isMember = false;
    for (const ScriptToken& token : TokenizeScript(text)) {
        if (token.kind == ScriptToken::Kind::Name && !isMember) names.append(token.text);
        isMember = token.kind == ScriptToken::Kind::Dot;
    }
    std::set<QString> seen;
    names.removeIf([&](const QString& name) { return !seen.insert(FoldName(name)).second; });
    return names;
}
