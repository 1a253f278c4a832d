#pragma once

#include "platform/data/dialect/sql_syntax.h"

// A function of the server and what stands for it in the engine.
struct ServerFunction {
    enum Result { Text, Whole, Number, Date, TypeOfFirst, CommonTypeOfAll };

    const char16_t* name;
    int minArguments;  // arguments
    int maxArguments;  // -1 for any number
    const char16_t* engineName;
    Result result;
    // What each argument is brought to, the last letter standing for all that follow: t text, n number, d date,
    // p a part of a date, = the type of the result, * anything.
    const char16_t* arguments;
    bool isAggregate = false;
};

const ServerFunction* FindServerFunction(QStringView name);
