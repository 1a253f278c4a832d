#pragma once

#include "platform/runtime/text.h"

class TBasisClass;

// The program that sends a statement, as the database's logs name it.
struct QueryInfoProgram {
    int moduleNo = 0;
    int programNo = 0;
    QString libraryName;
    QString formCaption;
};

// Returns a statement's origin as XML for the database: the program, and the session's user and machine.
QString QueryInfoText(const TBasisClass& session, const QueryInfoProgram& program, bool logged);
