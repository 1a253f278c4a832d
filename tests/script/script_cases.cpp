// Runs files of script cases, each with a new script control on the afternoon of Wednesday 15 March 2023:
//
//     script_cases tests/script tests/script/loops.txt
//
// A file holds blocks. "=== " and what is shown begin one; the script follows, then "---" and what it must print.
// Print writes its arguments parted by blanks, Show writes a value behind its type. When the script fails, the last
// line is "error NUMBER at LINE:COLUMN MESSAGE", of which a case gives as much as it is about.
//
//     script_cases --mangled 20000 tests/script
//
// runs that many texts which are cut, joined and shuffled out of the cases. They may fail in any way but crash.

#include <QCoreApplication>
#include <QDirIterator>
#include <QFile>
#include <QRegularExpression>
#include <cstdio>
#include <random>

#include "platform/runtime/clock.h"
#include "platform/script/script_control.h"
#include "platform/script/script_value.h"

namespace {

struct Case {
    QString path;
    QString title;
    int line = 0;
    QStringList script;
    QStringList expected;
};

void ReadCases(const QString& path, std::vector<Case>& cases) {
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
    for (Case& each : cases)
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
            if (member == 2) texts.append(TypeNameOf(argument));
            const bool hasText = !argument.IsNull() && !argument.IsObject() && !argument.IsArray();
            if (member == 1 && argument.IsNull())
                texts.append(u"Null"_s);
            else if (hasText)
                texts.append(ToScriptText(argument));
        }
        Lines.append(texts.join(u' ').split(u'\n'));
        return {};
    }

    QStringList Lines;
};

QStringList Run(const QString& script, int timeout = 10000) {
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
    return printer->Lines;
}

bool Agrees(const QStringList& found, const QStringList& expected) {
    if (found.size() != expected.size()) return false;
    for (qsizetype i = 0; i < found.size(); ++i) {
        const bool isError = expected[i].startsWith(u"error ") && found[i].startsWith(expected[i]);
        if (found[i].trimmed() != expected[i].trimmed() && !isError) return false;
    }
    return true;
}

int RunCases(const std::vector<Case>& cases) {
    int failures = 0;
    for (const Case& each : cases) {
        const QStringList found = Run(each.script.join(u'\n'));
        if (Agrees(found, each.expected)) continue;
        ++failures;
        std::printf("%s:%d: %s\n  expected\n    %s\n  found\n    %s\n", qPrintable(each.path), each.line,
                    qPrintable(each.title), qPrintable(each.expected.join(u"\n    ")),
                    qPrintable(found.join(u"\n    ")));
    }
    return failures;
}

class Mangler {
public:
    explicit Mangler(const std::vector<Case>& cases) {
        static const QRegularExpression piece(u"\\w+|\"[^\"]*\"|\\s+|."_s);
        for (const Case& each : cases) {
            QStringList pieces;
            for (auto found = piece.globalMatch(each.script.join(u'\n')); found.hasNext();)
                pieces.append(found.next().captured());
            if (!pieces.isEmpty()) scripts_.push_back(pieces);
        }
    }

    QString Next() {
        QStringList pieces = Any(scripts_);
        if (Below(3) == 0) pieces += Any(scripts_);
        for (int changes = Below(6) + 1; changes > 0 && !pieces.isEmpty(); --changes) {
            const qsizetype at = Below(pieces.size());
            switch (Below(5)) {
                case 0: pieces.removeAt(at); break;
                case 1: pieces.insert(at, Any(Any(scripts_))); break;
                case 2: pieces[at] = Any(Any(scripts_)); break;
                case 3: pieces.swapItemsAt(at, Below(pieces.size())); break;
                default: pieces.remove(at, Below(pieces.size() - at)); break;
            }
        }
        return pieces.join(QString());
    }

private:
    int Below(qsizetype count) { return count > 0 ? int(random_() % quint64(count)) : 0; }
    template <class List>
    const typename List::value_type& Any(const List& list) {
        return *(list.begin() + Below(qsizetype(list.size())));
    }

    std::mt19937_64 random_{20230315};
    std::vector<QStringList> scripts_;
};

}  // namespace

int main(int argc, char** argv) {
    QCoreApplication application(argc, argv);
    const FrozenClock clock(EncodeDate(2023, 3, 15) + EncodeTime(14, 5, 9));
    QStringList paths = application.arguments().sliced(1);
    int mangled = 0;
    if (paths.value(0) == u"--mangled") {
        mangled = paths.value(1).toInt();
        paths = paths.sliced(2);
    }
    std::vector<Case> cases;
    for (const QString& path : paths) {
        if (path.endsWith(u".txt")) {
            ReadCases(path, cases);
            continue;
        }
        QDirIterator files(path, {u"*.txt"_s}, QDir::Files, QDirIterator::Subdirectories);
        while (files.hasNext()) ReadCases(files.next(), cases);
    }
    if (!mangled) return RunCases(cases) ? 1 : 0;
    Mangler mangler(cases);
    for (int i = 0; i < mangled; ++i) {
        const QString script = mangler.Next();
        if (QFile last(u"/tmp/last_mangled.txt"_s); last.open(QIODevice::WriteOnly)) last.write(script.toUtf8());
        Run(script, 200);
    }
}
