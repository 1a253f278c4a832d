#pragma once

#include <QStringList>
#include <span>

// A program of the payroll, or the menu in which those after it stand.
struct ProgramRow {
    enum Option {
        R = 1,  // the user needs the right to run it
        P = 2,  // the session's program is this one before the window is made
        M = 4,  // belongs to this module, whatever module the session works in
        Modal = 8,
        Hidden = 16,  // until a rule shows it
    };
    enum Kind {
        Entry,      // a window, or work without one
        Report,     // selection for a report; the argument names its templates and results
        CodeTable,  // codes and their names; the argument is the table
        Message,    // the same, opened by a message that the host may send as well; without a form of its own it is
                    // the monthly premium document
        Nothing,
    };

    int number = 0;  // 0 for a menu
    QStringView baseName;
    int text = 0;  // the number of its caption; 0 when the caption here is shown
    QStringView caption;
    int options = 0;
    Kind kind = Nothing;
    QStringView form;  // the class of the window
    QStringView argument;

    bool Has(Option option) const { return options & option; }
    // By which the host finds it: SirketBilgiGirisi__301__1.
    QString ItemName() const;
};

std::span<const ProgramRow> ProgramTable();  // in menu order
const ProgramRow* FindProgram(int number);   // null when there is none

// How the window of a code table is headed.
struct CodeTableTitles {
    QString caption;
    QStringList columns;  // name and code; empty for the usual ones
};
CodeTableTitles TitlesOfCodeTable(int program);
