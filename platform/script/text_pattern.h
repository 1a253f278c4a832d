#pragma once

#include <QString>
#include <functional>
#include <vector>

struct pcre2_real_code_16;

// A regular expression as scripts write them. Unlike the toolkit's, its search can be stopped: some patterns take
// years, and one that was given up must not pass for "no match".
class TextPattern {
public:
    TextPattern(const QString& pattern, bool ignoresCase, bool isMultiLine);  // raises 5017
    ~TextPattern();
    TextPattern(const TextPattern&) = delete;
    TextPattern& operator=(const TextPattern&) = delete;

    struct Span {
        qsizetype start = -1;  // -1 for a group that had no part in the match
        qsizetype length = 0;
    };
    using Groups = std::vector<Span>;  // the whole match first

    // From the left, for as long as `found` answers true.
    void ForEachMatch(const QString& text, const std::function<bool(const Groups&)>& found) const;

private:
    pcre2_real_code_16* code_;
};
