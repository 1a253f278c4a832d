#pragma once

#include <QString>
#include <functional>
#include <vector>

struct pcre2_real_code_16;

// A regular expression of a script. Unlike with Qt's, a search can be stopped, since some patterns would take years. A
// stopped search raises an error, so that nobody takes it for "no match".
class TextPattern {
public:
    TextPattern(const QString& pattern, bool ignoresCase, bool isMultiLine);  // raises error 5017 for a wrong pattern
    ~TextPattern();
    TextPattern(const TextPattern&) = delete;
    TextPattern& operator=(const TextPattern&) = delete;

    struct Span {
        qsizetype start = -1;  // -1 for a group that had no part in the match
        qsizetype length = 0;
    };
    using Groups = std::vector<Span>;  // the whole match first

    // Calls `found` for each match, from left to right, as long as it returns true.
    void ForEachMatch(const QString& text, const std::function<bool(const Groups&)>& found) const;

private:
    pcre2_real_code_16* code_;
};
