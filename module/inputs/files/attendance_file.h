#pragma once

#include "module/inputs/files/text_import.h"
#include "module/inputs/line_writes.h"

// The columns of a time-attendance system's file, as program 12 keeps them.
struct AttendanceLayout {
    struct Figure {
        FileColumn column;
        int decimals = 0;
        bool isNegated = false;
        ItemKey item;
        bool isValue = true;  // otherwise the line's amount
    };

    FileColumn company;  // starts at 0 when the file has none
    FileColumn employee;
    QString employeeCode;  // the column of the card that names him
    std::vector<Figure> figures;

    // Of the current company. Raises a warning for one that could place no line.
    static AttendanceLayout Read(const QString& code);
};

struct AttendanceOptions {
    bool addsToStored = false;  // to what the lines hold
    bool includesLeavers = true;
    bool checksDays = false;
};

// Into the current month; at the head office also into that of the other companies that it names. Answers with those
// who now have more days than they are employed.
QStringList ImportAttendance(BatchRun& run, TextImport& file, const AttendanceLayout& layout,
                             const AttendanceOptions& options);
