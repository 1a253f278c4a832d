#include "platform/script/text_search.h"

#include "platform/script/script_limits.h"
#include "platform/script/script_token.h"

namespace {

// Qt's search can't be stopped, and with a long text to find it may take very long. So it searches only for the first
// letters, and IsFoundAt compares the whole.
constexpr qsizetype MaxSearchedPrefix = 16;

Qt::CaseSensitivity Sensitivity(bool ignoresCase) { return ignoresCase ? Qt::CaseInsensitive : Qt::CaseSensitive; }

bool IsFoundAt(QStringView text, QStringView wanted, qsizetype at, bool ignoresCase) {
    CountScriptStep();
    return text.sliced(at).startsWith(wanted, Sensitivity(ignoresCase));
}

}  // namespace

qsizetype FindText(QStringView text, QStringView wanted, qsizetype from, bool ignoresCase) {
    if (wanted.isEmpty()) return from;
    for (qsizetype at = from; (at = text.indexOf(wanted.left(MaxSearchedPrefix), at, Sensitivity(ignoresCase))) >= 0;
         ++at)
        if (IsFoundAt(text, wanted, at, ignoresCase)) return at;
    return -1;
}

qsizetype FindLastText(QStringView text, QStringView wanted, qsizetype end, bool ignoresCase) {
    for (qsizetype at = end - wanted.size(); at >= 0; --at)
        if (IsFoundAt(text, wanted, at, ignoresCase)) return at;
    return -1;
}

int CompareIgnoringCase(const QString& a, const QString& b) {
    const QString x = FoldName(a);
    const QString y = FoldName(b);
    return x == y ? 0 : CompareTurkish(x, y);
}

void AppendText(QString& text, QStringView more) {
    CheckTextLength(text.size() + more.size());
    CountScriptStep();
    text += more;
}
