#pragma once

#include <QSyntaxHighlighter>

// Colours the text of a script while it is written.
class ScriptHighlighter : public QSyntaxHighlighter {
public:
    using QSyntaxHighlighter::QSyntaxHighlighter;

protected:
    void highlightBlock(const QString& line) override;
};
