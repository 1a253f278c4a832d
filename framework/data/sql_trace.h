#pragma once

#include <functional>

#include "platform/runtime/text.h"

// Measures a statement while it lives and tells the trace at the end, also when the statement failed. Without
// listeners the texts are never asked for.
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
