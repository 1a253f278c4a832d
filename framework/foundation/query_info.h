#pragma once

#include "platform/runtime/text.h"

class TBasisClass;

// Which program writes, as the database's logs name it.
struct QueryInfoProgram {
    int moduleNo = 0;
    int programNo = 0;
    QString libraryName;
    QString formCaption;
};

// What the database is told of a statement's origin: the program, and the session's user and machine.
QString QueryInfoText(const TBasisClass& session, const QueryInfoProgram& program, bool logged);
