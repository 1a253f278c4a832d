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
        bool isValue = true;  // fills the payroll line's value, otherwise its amount
    };

    FileColumn company;  // starts at 0 if the file has no company column
    FileColumn employee;
    QString employeeCode;  // the card's column by which the file names employees
    std::vector<Figure> figures;

    // Reads a layout of the current company. Raises a warning if it has no column for the employee or none for a
    // figure.
    static AttendanceLayout Read(const QString& code);
};

struct AttendanceOptions {
    bool addsToStored = false;  // adds to the stored amounts instead of replacing them
    bool includesLeavers = true;
    bool checksDays = false;
};

// Imports the file into the current month. The head office also imports into other companies that the file names. With
// `checksDays`, it returns a line for each employee who now has more days than he is employed.
QStringList ImportAttendance(BatchRun& run, TextImport& file, const AttendanceLayout& layout,
                             const AttendanceOptions& options);
