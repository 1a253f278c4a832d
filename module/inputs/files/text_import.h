#pragma once

#include <functional>
#include <map>
#include <optional>

#include "module/common/batch_run.h"

// How a line falls into its fields.
using LineLayout = std::function<QStringList(const QString& line)>;

struct FileColumn {
    int start = 0;  // from 1
    int length = 0;
};
// A field is cut where the line ends, and is not trimmed.
LineLayout FixedColumnLayout(std::vector<FileColumn> columns);
// So many fields, the last being the rest of the line. One that no separator follows is empty and leaves its text to
// the next.
LineLayout DelimitedLayout(QChar separator, int fields);

// As people write it here; 0 for an empty text, nothing for what is no number here, such as "12.5".
std::optional<double> ParseFileNumber(const QString& text);

// What became of a line. One that was taken may still have something to tell: a column that found no place.
struct LineOutcome {
    bool isImported = true;
    QStringList reasons;

    static LineOutcome Rejected(const QString& reason) { return {false, {reason}}; }
};

// A text file of another system on its way into the payroll. Each of its lines is empty, taken or listed.
class TextImport {
public:
    // Unicode with its mark, UTF-8, or else the Turkish code page; with any line end. Raises a warning for a file that
    // is missing, can't be read or holds no text.
    explicit TextImport(const QString& path);

    struct Line {
        int number = 0;  // from 1, with the empty ones
        QStringList fields;
    };
    // An error names the line.
    void ForEachLine(const BatchRun& run, const LineLayout& layout,
                     const std::function<LineOutcome(const Line&)>& importLine);
    // For a line that was taken at first and has failed since.
    void Reject(int number, const QString& reason);

    // The companies that its lines may name in their first field.
    QStringList Companies(const LineLayout& layout) const;

    int LineCount() const { return int(lines_.size()); }
    QString Summary() const;
    QStringList Reasons() const;  // each behind the number of its line

private:
    QStringList lines_;
    std::map<int, LineOutcome> outcomes_;  // of those that aren't empty
};
