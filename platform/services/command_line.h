#pragma once

#include <QStringList>
#include <optional>

#include "platform/runtime/text.h"

// The program's arguments as they were typed, without its own name. Callers recognise their switches themselves.
QStringList CommandLineParameters();

// Replaces the real command line while an object of this class exists. For tests.
class GivenCommandLine {
public:
    explicit GivenCommandLine(QStringList parameters);
    ~GivenCommandLine();
    GivenCommandLine(const GivenCommandLine&) = delete;
    GivenCommandLine& operator=(const GivenCommandLine&) = delete;

private:
    std::optional<QStringList> previous_;
};
