#pragma once

#include <functional>
#include <map>
#include <optional>

#include "module/common/batch_run.h"

// Splits a line into its fields.
using LineLayout = std::function<QStringList(const QString& line)>;

struct FileColumn {
    int start = 0;  // counted from 1; 0 for a column that the file doesn't have
    int length = 0;
};
// Splits a line at fixed places. A field that reaches beyond the line is cut there. Fields are not trimmed.
LineLayout FixedColumnLayout(std::vector<FileColumn> columns);
// Splits a line into `fields` fields, the last of which gets the rest of the line. If a field has no separator behind
// it, it is empty and its text goes to the next field.
LineLayout DelimitedLayout(QChar separator, int fields);

// Reads a number as it is written in Turkey. Returns 0 for an empty text, and nothing for a text that is no such
// number, for example "12.5".
std::optional<double> ParseFileNumber(const QString& text);

// Whether a line was imported. An imported line can have reasons, too, if one of its columns could not be stored.
struct LineOutcome {
    bool isImported = true;
    QStringList reasons;

    static LineOutcome Rejected(const QString& reason) { return {false, {reason}}; }
};

// A text file of another system that is imported into the payroll. Each of its lines counts as empty, imported or
// rejected.
class TextImport {
public:
    // Reads Unicode with a byte order mark, UTF-8, or else the Turkish code page, with any line end. Raises a warning
    // for a file that is missing, can't be read or holds no text.
    explicit TextImport(const QString& path);

    struct Line {
        int number = 0;  // from 1, empty lines included
        QStringList fields;
    };
    // Calls `importLine` for each line that isn't empty. An error names the line.
    void ForEachLine(const BatchRun& run, const LineLayout& layout,
                     const std::function<LineOutcome(const Line&)>& importLine);
    // Rejects a line that counted as imported at first and has failed since.
    void Reject(int number, const QString& reason);

    // The existing companies that the lines name in their first field.
    QStringList Companies(const LineLayout& layout) const;

    int LineCount() const { return int(lines_.size()); }
    QString Summary() const;
    QStringList Reasons() const;  // each begins with its line's number

private:
    QStringList lines_;
    std::map<int, LineOutcome> outcomes_;  // by line number; empty lines have none
};
