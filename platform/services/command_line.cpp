#include "platform/services/command_line.h"

#include <QCoreApplication>
#include <utility>

namespace {
std::optional<QStringList> given;
}

QStringList CommandLineParameters() { return given ? *given : QCoreApplication::arguments().mid(1); }

GivenCommandLine::GivenCommandLine(QStringList parameters) : before_(std::exchange(given, std::move(parameters))) {}
GivenCommandLine::~GivenCommandLine() { given = std::move(before_); }
