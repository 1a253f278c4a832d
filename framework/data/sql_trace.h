#pragma once

#include <functional>

#include "platform/runtime/text.h"

// Measures a statement from construction to destruction and then writes it to the trace, even if the statement failed.
// If nobody listens to the trace, the functions that return the texts are not called.
class SqlTrace {
public:
    using Text = std::function<QString()>;
    SqlTrace(QString tag, Text statement, Text parameters);
    ~SqlTrace();
    SqlTrace(const SqlTrace&) = delete;
    SqlTrace& operator=(const SqlTrace&) = delete;

private:
    bool tracing_;
    QString tag_;
    Text statement_;
    Text parameters_;
    qint64 memory_ = 0;
    qint64 started_ = 0;
};
