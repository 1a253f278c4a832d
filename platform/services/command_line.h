#pragma once

#include <QStringList>
#include <optional>

#include "platform/runtime/text.h"

// What the program was started with, without its own name and as it was typed; who asks knows the form of a switch.
QStringList CommandLineParameters();

// Stands in for the real command line while it lives. For tests.
class GivenCommandLine {
public:
    explicit GivenCommandLine(QStringList parameters);
    ~GivenCommandLine();
    GivenCommandLine(const GivenCommandLine&) = delete;
    GivenCommandLine& operator=(const GivenCommandLine&) = delete;

private:
    std::optional<QStringList> previous_;
};
