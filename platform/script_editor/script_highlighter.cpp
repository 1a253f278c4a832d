#include "platform/script_editor/script_highlighter.h"

#include <QRegularExpression>

#include "platform/controls/look.h"
#include "platform/script/intrinsics.h"
#include "platform/script/script_token.h"

namespace {

bool IsReserved(const QString& word) {
    // Words of the language that may also be names.
    static const QStringList others = {u"error"_s, u"explicit"_s, u"preserve"_s, u"property"_s, u"step"_s};
    return TokenizeScript(word).front().kind == ScriptToken::Kind::Word || others.contains(FoldName(word));
}
bool IsBuiltIn(const QString& word) {
    const QString folded = FoldName(word);
    return IsIntrinsic(folded) || FindIntrinsicConstant(folded);
}

}  // namespace

void ScriptHighlighter::highlightBlock(const QString& line) {
    static const QRegularExpression parts(
        uR"((?<text>"(?:[^"]|"")*"?|\#[^#]+\#)|(?<comment>'.*|\b[Rr][Ee][Mm]\b.*)|(?<member>\.\s*\w+)|(?<word>\b[^\W\d]\w*))"_s,
        QRegularExpression::UseUnicodePropertiesOption);
    for (auto found = parts.globalMatch(line); found.hasNext();) {
        const QRegularExpressionMatch part = found.next();
        const auto mark = [&](Look::Code kind) {
            QTextCharFormat format;
            format.setForeground(Look::ColorOf(kind));
            setFormat(int(part.capturedStart()), int(part.capturedLength()), format);
        };
        const QString word = part.captured(u"word");
        if (part.hasCaptured(u"text"))
            mark(Look::Code::Text);
        else if (part.hasCaptured(u"comment"))
            mark(Look::Code::Comment);
        else if (word.isEmpty())
            continue;
        else if (IsReserved(word))
            mark(Look::Code::Word);
        else if (IsBuiltIn(word))
            mark(Look::Code::Function);
    }
}
