#pragma once

#include <QStringList>
#include <span>

// A program of the payroll, or a menu that holds the programs after it.
struct ProgramRow {
    enum Option {
        R = 1,  // the user needs the right to run it
        P = 2,  // becomes the session's program before its window is created
        M = 4,  // belongs to this module, whatever module the session works in
        Modal = 8,
        Hidden = 16,  // hidden until a rule shows it
    };
    enum Kind {
        Entry,      // an entry window, or a run without a window
        Report,     // selection form of a report; the argument identifies its templates and results
        CodeTable,  // window for codes and their names; the argument is the table
        Message,    // report opened by a message, which the host may send, too; without a form: the premium document
        Nothing,
    };

    int number = 0;  // 0 for a menu
    QStringView baseName;
    int text = 0;  // number of the caption's text; 0 to show `caption` itself
    QStringView caption;
    int options = 0;
    Kind kind = Nothing;
    QStringView form;  // the class of the window
    QStringView argument;

    bool Has(Option option) const { return options & option; }
    // The name by which the host finds the menu item, such as SirketBilgiGirisi__301__1.
    QString ItemName() const;
};

std::span<const ProgramRow> ProgramTable();  // in menu order
const ProgramRow* FindProgram(int number);   // null when there is none

// The titles in the window of a code table.
struct CodeTableTitles {
    QString caption;
    QStringList columns;  // titles for name and code; empty for the default ones
};
CodeTableTitles TitlesOfCodeTable(int program);
