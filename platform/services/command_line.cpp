#include "platform/services/command_line.h"

#include <QCoreApplication>
#include <optional>

namespace {
std::optional<QStringList> given;
}

QStringList CommandLineParameters() { return given ? *given : QCoreApplication::arguments().mid(1); }

GivenCommandLine::GivenCommandLine(QStringList parameters) { given = std::move(parameters); }
GivenCommandLine::~GivenCommandLine() { given.reset(); }
