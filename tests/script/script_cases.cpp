// Runs files of script cases, each with a new script control on the afternoon of Wednesday 15 March 2023:
//
//     script_cases tests/script tests/script/loops.txt
//
// Each case begins with "=== " and its title. The script follows, then "---" and what the script must print. Print
// writes its arguments separated by blanks, Show writes a value after its type. If the script fails, the last line is
// "error NUMBER at LINE:COLUMN MESSAGE"; a case may give only the beginning of it. A case whose title begins with
// "Stopped" is stopped after a fifth of a second.

#include <QCoreApplication>
#include <cstdio>

#include "platform/runtime/exceptions.h"
#include "platform/runtime/text.h"
#include "tests/script/script_case.h"

namespace {

constexpr int ShortTime = 200;
constexpr int AmpleTime = 120'000;

bool Agrees(const QStringList& found, const QStringList& expected) {
    if (found.size() != expected.size()) return false;
    for (qsizetype i = 0; i < found.size(); ++i) {
        const bool isError = expected[i].startsWith(u"error ") && found[i].startsWith(expected[i]);
        if (found[i].trimmed() != expected[i].trimmed() && !isError) return false;
    }
    return true;
}

int RunCases(const std::vector<ScriptCase>& cases) {
    int failures = 0;
    for (const ScriptCase& each : cases) {
        const QStringList found =
            RunScript(each.script.join(u'\n'), each.title.startsWith(u"Stopped") ? ShortTime : AmpleTime);
        if (Agrees(found, each.expected)) continue;
        ++failures;
        std::printf("%s:%d: %s\n  expected\n    %s\n  found\n    %s\n", qPrintable(each.path), each.line,
                    qPrintable(each.title), qPrintable(each.expected.join(u"\n    ")),
                    qPrintable(found.join(u"\n    ")));
    }
    return failures;
}

}  // namespace

int main(int argc, char** argv) {
    QCoreApplication application(argc, argv);
    try {
        const std::vector<ScriptCase> cases = ReadScriptCases(application.arguments().sliced(1));
        if (!cases.empty()) return RunCases(cases) ? 1 : 0;
        std::printf("name a file or a folder of cases\n");
    } catch (const Exception& error) {
        std::printf("%s\n", qPrintable(error.Message()));
    }
    return 1;
}
