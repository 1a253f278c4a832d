#pragma once

#include "platform/data/dialect/sql_syntax.h"

// A function of SQL Server, and the engine's function that replaces it.
struct ServerFunction {
    enum Result { Text, Whole, Number, Date, TypeOfFirst, CommonTypeOfAll };

    const char16_t* name;
    int minArguments;
    int maxArguments;  // -1 for any number
    const char16_t* engineName;
    Result result;
    // The type to which each argument is converted: t text, n number, d date, p a part of a date, = the type of the
    // result, * no conversion. The last letter also holds for all further arguments.
    const char16_t* arguments;
    bool isAggregate = false;
};

const ServerFunction* FindServerFunction(QStringView name);
