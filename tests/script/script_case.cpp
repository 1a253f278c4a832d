/*
 * Reads script cases from text files, and runs a script under fixed conditions. The reader goes
 * through a file once and adds each line to the script or to the expected output of the latest
 * case. The runner gives the script a Printer object that collects its output, and appends an
 * error as one more line, so that a failing script can be compared like any other.
 */
#include "tests/script/script_case.h"

#include <QDirIterator>
#include <QFile>

#include "platform/runtime/clock.h"
#include "platform/script/script_control.h"
#include "platform/script/script_value.h"

namespace {

void ReadCases(const QString& path, std::vector<ScriptCase>& cases) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) throw EStreamError(u"cannot read "_s + path);
    bool isExpected = false;
    int number = 0;
    for (const QString& line : QString::fromUtf8(file.readAll()).split(u'\n')) {
        ++number;
        if (line.startsWith(u"=== ")) {
            cases.push_back({path, line.sliced(4), number, {}, {}});
            isExpected = false;
        } else if (line == u"---") {
            isExpected = true;
        } else if (!cases.empty()) {
            (isExpected ? cases.back().expected : cases.back().script).append(line);
        }
    }
    // Blank lines between two cases, or at the end of a file, would otherwise count as expected
    // output. Those at the end of a script stay.
    for (ScriptCase& each : cases)
        while (!each.expected.isEmpty() && each.expected.last().isEmpty()) each.expected.removeLast();
}

class Printer final : public AutomationObject {
public:
    QString TypeName() const override { return u"Printer"_s; }
    int FindMember(QStringView name) const override {
        return SameName(name, u"Print") ? 1 : SameName(name, u"Show") ? 2 : NoMember;
    }
    Variant Invoke(int member, Access, std::span<Variant> arguments) override {
        QStringList texts;
        for (const Variant& argument : arguments) {
            // Show gives only the type of a null, an object or an array. Print writes a null as
            // Null and leaves out objects and arrays.
            if (member == 2) texts.append(TypeNameOf(argument));
            const bool hasText = !argument.IsNull() && !argument.IsObject() && !argument.IsArray();
            if (member == 1 && argument.IsNull())
                texts.append(u"Null"_s);
            else if (hasText)
                texts.append(ToScriptText(argument));
        }
        // Line breaks within a text start new lines, as they do in the case files. No arguments
        // give one empty line.
        Lines.append(texts.join(u' ').split(u'\n'));
        return {};
    }

    QStringList Lines;
};

}  // namespace

std::vector<ScriptCase> ReadScriptCases(const QStringList& paths) {
    std::vector<ScriptCase> cases;
    for (const QString& path : paths) {
        const size_t before = cases.size();
        if (path.endsWith(u".txt")) ReadCases(path, cases);
        QDirIterator files(path, {u"*.txt"_s}, QDir::Files, QDirIterator::Subdirectories);
        while (files.hasNext()) ReadCases(files.next(), cases);
        // Checked for each path, so that a mistyped one isn't hidden by others that have cases.
        if (cases.size() == before) throw EStreamError(u"no case in "_s + path);
    }
    return cases;
}

QStringList RunScript(const QString& script, int timeout) {
    // Scripts that print the date or time must give the same output on each run.
    const FrozenClock clock(EncodeDate(2023, 3, 15) + EncodeTime(14, 5, 9));
    const auto printer = std::make_shared<Printer>();
    TScriptControl control;
    control.Timeout = timeout;
    control.AddObject(u"Printer"_s, printer, true);
    try {
        control.ExecuteStatement(script);
    } catch (const Exception& error) {
        const TScriptControl::ErrorInfo& info = control.Error();
        printer->Lines.append(
            u"error %1 at %2:%3 %4"_s.arg(info.Number).arg(info.Line).arg(info.Column).arg(error.Message()));
    }
    control.Reset();
    return printer->Lines;
}
