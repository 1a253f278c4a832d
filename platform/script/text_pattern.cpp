/*
 * Runs the regular expressions of scripts with PCRE2. The constructor adapts the pattern and
 * compiles it; ForEachMatch then searches repeatedly, each time from the end of the last match,
 * and hands the groups to the caller. During a search PCRE2 calls OnPatternItem, which counts
 * script steps, and an exception from there travels around the C library in an exception_ptr.
 */
#include "platform/script/text_pattern.h"

// Must stand before the include. It selects the 16-bit functions, which fit the units of QString.
#define PCRE2_CODE_UNIT_WIDTH 16
#include <pcre2.h>

#include <exception>
#include <memory>

#include "platform/script/script_error.h"
#include "platform/script/script_limits.h"

namespace {

constexpr quint32 MaxBacktrackingKilobytes = 128 * 1024;  // memory for the backtracking of a search

// Ties a PCRE2 object to its free function, so that it is released even when a callback throws.
template <auto free, class T>
auto MakeOwner(T* made) {
    if (!made) throw std::bad_alloc();
    return std::unique_ptr<T, decltype(free)>(made, free);
}

PCRE2_SPTR UnitsOf(const QString& text) { return reinterpret_cast<PCRE2_SPTR>(text.constData()); }

// In "[\w-.]" the hyphen means itself. PCRE2 would read it as a range without a start, so it is escaped.
QString WithPlainHyphens(const QString& pattern) {
    QString plain;
    for (qsizetype i = 0; i < pattern.size(); ++i) {
        plain += pattern[i];
        if (pattern[i] != u'\\' || i + 1 == pattern.size()) continue;
        // Copies the escaped letter together with its backslash, so that in "\\w" the second
        // backslash doesn't start a new escape.
        plain += pattern[++i];
        const bool isClass = QStringView(u"dDsSwW").contains(pattern[i]);
        if (isClass && QStringView(pattern).sliced(i + 1).startsWith(u'-')) plain += u'\\';
    }
    return plain;
}

// Scripts can cut a surrogate pair in two, which PCRE2 doesn't accept. In such a text, all surrogates become
// replacement characters.
QString ToValidUtf16(QString text) {
    if (text.isValidUtf16()) return text;
    // Replaces unit for unit, so positions found in the result are also right for the original
    // text.
    for (QChar& c : text)
        if (c.isSurrogate()) c = QChar::ReplacementCharacter;
    return text;
}

// PCRE2 calls this before each item of the pattern. An exception may not pass through PCRE2, so `stop` receives it.
int OnPatternItem(pcre2_callout_block*, void* stop) {
    try {
        CountScriptStep();
        return 0;
    } catch (...) {
        *static_cast<std::exception_ptr*>(stop) = std::current_exception();
        return PCRE2_ERROR_CALLOUT;
    }
}

void ReadGroups(pcre2_match_data* data, TextPattern::Groups& groups) {
    const PCRE2_SIZE* edges = pcre2_get_ovector_pointer(data);
    // Sets all groups back to start -1, so that a group without a part in this match doesn't keep
    // its span from the last one.
    groups.assign(pcre2_get_ovector_count(data), {});
    for (TextPattern::Span& group : groups) {
        if (edges[0] != PCRE2_UNSET) group = {qsizetype(edges[0]), qsizetype(edges[1] - edges[0])};
        edges += 2;
    }
}

}  // namespace

TextPattern::TextPattern(const QString& pattern, bool ignoresCase, bool isMultiLine) {
    // PCRE2_AUTO_CALLOUT makes PCRE2 call OnPatternItem; without it a search would count no steps.
    constexpr quint32 always = PCRE2_UTF | PCRE2_AUTO_CALLOUT | PCRE2_ALT_BSUX | PCRE2_ALLOW_EMPTY_CLASS |
                               PCRE2_MATCH_UNSET_BACKREF | PCRE2_DOLLAR_ENDONLY | PCRE2_NEVER_BACKSLASH_C;
    const quint32 options = always | (ignoresCase ? PCRE2_CASELESS : 0) | (isMultiLine ? PCRE2_MULTILINE : 0);
    const auto context = MakeOwner<pcre2_compile_context_free>(pcre2_compile_context_create(nullptr));
    pcre2_set_compile_extra_options(context.get(), PCRE2_EXTRA_BAD_ESCAPE_IS_LITERAL);
    const QString plain = ToValidUtf16(WithPlainHyphens(pattern));
    int error = 0;
    PCRE2_SIZE place = 0;
    code_ = pcre2_compile(UnitsOf(plain), PCRE2_SIZE(plain.size()), options, &error, &place, context.get());
    if (!code_) RaiseFault(ScriptFault::NoRegularExpression);
}

TextPattern::~TextPattern() { pcre2_code_free(code_); }

void TextPattern::ForEachMatch(const QString& text, const std::function<bool(const Groups&)>& found) const {
    const QString subject = ToValidUtf16(text);
    const auto data = MakeOwner<pcre2_match_data_free>(pcre2_match_data_create_from_pattern(code_, nullptr));
    const auto context = MakeOwner<pcre2_match_context_free>(pcre2_match_context_create(nullptr));
    std::exception_ptr stop;
    pcre2_set_callout(context.get(), OnPatternItem, &stop);
    // The callout limits the steps, so PCRE2's own limit is lifted as far as possible.
    pcre2_set_match_limit(context.get(), UINT32_MAX);
    pcre2_set_heap_limit(context.get(), MaxBacktrackingKilobytes);
    Groups groups;
    // The end of the text is included, since an empty match is possible there.
    for (qsizetype from = 0; from <= subject.size();) {
        const int result = pcre2_match(code_, UnitsOf(subject), PCRE2_SIZE(subject.size()), PCRE2_SIZE(from),
                                       PCRE2_NO_UTF_CHECK, data.get(), context.get());
        // Must come before the tests of the result, or a stopped search would be reported as
        // OutOfMemory.
        if (stop) std::rethrow_exception(stop);
        if (result == PCRE2_ERROR_NOMATCH) return;
        if (result < 0) RaiseFault(ScriptFault::OutOfMemory);
        ReadGroups(data.get(), groups);
        if (!found(groups)) return;
        from = groups[0].start + groups[0].length;
        // An empty match has to move on by itself, or the loop would find it forever. It skips a
        // whole surrogate pair, because PCRE2_NO_UTF_CHECK requires a start between characters.
        // For "x*" in "ab" the matches are at 0, 1 and 2.
        if (groups[0].length == 0) from += from < subject.size() && subject[from].isHighSurrogate() ? 2 : 1;
    }
}
