#include "platform/services/command_line.h"

#include <QCoreApplication>
#include <utility>

namespace {
std::optional<QStringList> replacement;
}

QStringList CommandLineParameters() { return replacement ? *replacement : QCoreApplication::arguments().mid(1); }

GivenCommandLine::GivenCommandLine(QStringList parameters)
    : previous_(std::exchange(replacement, std::move(parameters))) {}
GivenCommandLine::~GivenCommandLine() { replacement = std::move(previous_); }
