// Runs files of SQL cases, each file on a new database of the suite:
//
//     sql_cases tests/sql tests/sql/dates.txt
//
// A file consists of blocks, separated by blank lines. The first line of a block is the expected result of the
// statement below it:
//
//     ok           the statement succeeds
//     rows         it returns the rows that follow after ----; columns are separated by |, and NULL is a missing value
//     rows 3       it returns 3 rows, whatever they contain
//     error 1105   it fails with this error number
//
// Statements are sent exactly as they are written. A line that begins with "? " contains the values of the statement's
// parameters, separated by |. A block that begins with # is a remark, and "after NAME.txt" first runs that file of the
// same folder.

#include <QCoreApplication>
#include <QDirIterator>
#include <QFile>
#include <QRegularExpression>
#include <QTemporaryDir>
#include <cstdio>

#include "framework/database/payroll_functions.h"
#include "framework/foundation/desktop_library.h"

namespace {

struct Case {
    int line = 0;
    QString expected;  // the first line of the block
    QStringList statement;
    std::vector<Variant> parameters;
    QStringList rows;
};

std::vector<Case> ReadCases(const QString& path) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) throw EStreamError(u"cannot read "_s + path);
    const QStringList lines = (QString::fromUtf8(file.readAll()) + u"\n"_s).split(u'\n');
    std::vector<Case> cases;
    Case block;
    bool inRows = false;
    for (int i = 0; i < lines.size(); ++i) {
        const QString& line = lines[i];
        if (line.isEmpty()) {
            if (!block.expected.isEmpty() && !block.expected.startsWith(u'#')) cases.push_back(block);
            block = {};
            inRows = false;
        } else if (block.expected.isEmpty()) {
            block.line = i + 1;
            block.expected = line.trimmed();
        } else if (line == u"----") {
            inRows = true;
        } else if (!inRows && line.startsWith(u"? ")) {
            for (const QString& value : line.mid(2).split(u'|'))
                block.parameters.push_back(value == u"NULL" ? Variant::Null() : Variant(value));
        } else {
            (inRows ? block.rows : block.statement).append(line);
        }
    }
    return cases;
}

QString Shown(const Variant& value) {
    if (value.IsNothing()) return u"NULL"_s;
    if (value.VarType() == Variant::Type::Date) return DateToIso(value.ToDate());
    if (value.VarType() == Variant::Type::Double) return FloatToText(value.ToDouble(), FormatSettings::Invariant());
    return value.ToText();
}

QStringList RowsOf(SqlRows* rows) {
    QStringList result;
    while (rows && rows->Next()) {
        QStringList values;
        for (int i = 0; i < int(rows->Columns().size()); ++i) values.append(Shown(rows->Value(i)));
        result.append(values.join(u'|'));
    }
    return result;
}

// Returns what went wrong, or an empty text.
QString Run(SqlDriver& driver, const Case& each) {
    static const QRegularExpression known(uR"(^(ok|rows|(rows|error) \d+)$)"_s);
    if (!known.match(each.expected).hasMatch()) return u"unknown expectation: "_s + each.expected;
    const QString text = each.statement.join(u'\n');
    try {
        const std::unique_ptr<SqlRows> rows = driver.Execute(text, each.parameters);
        const QStringList found = RowsOf(rows.get());
        if (each.expected.startsWith(u"error")) return u"no error"_s;
        if (each.expected.startsWith(u"rows ") && each.expected.mid(5).toInt() != found.size())
            return u"%1 rows found"_s.arg(found.size());
        if (each.expected == u"rows" && found != each.rows)
            return u"expected\n  %1\nfound\n  %2"_s.arg(each.rows.join(u"\n  "_s), found.join(u"\n  "_s));
    } catch (const ESqlError& error) {
        const int number = error.Errors().front().nativeError;
        if (each.expected != u"error %1"_s.arg(number)) return u"error %1: %2"_s.arg(number).arg(error.Message());
    } catch (const Exception& error) {
        return error.ClassName() + u": "_s + error.Message();
    }
    return {};
}

struct Tally {
    int cases = 0;
    int failed = 0;
};

void RunFile(SqlDriver& driver, const QString& path, Tally& tally) {
    for (const Case& each : ReadCases(path)) {
        if (each.expected.startsWith(u"after ")) {
            RunFile(driver, QFileInfo(path).path() + u'/' + each.expected.mid(6), tally);
            continue;
        }
        ++tally.cases;
        const QString trouble = Run(driver, each);
        if (trouble.isEmpty()) continue;
        ++tally.failed;
        std::fputs(u"%1:%2: %3\n\n"_s.arg(path).arg(each.line).arg(trouble).toUtf8().constData(), stdout);
    }
}

void RunOnNewDatabase(const QString& path, Tally& tally) {
    const QTemporaryDir folder;
    const std::unique_ptr<SqlDriver> driver = SqlDrivers::Open(ConnectionSettings::Parse(
        u"Provider=Embedded;Definition=company;Data Source=%1/company.db"_s.arg(folder.path())));
    RunFile(*driver, path, tally);
}

}  // namespace

int main(int argc, char** argv) {
    const QCoreApplication application(argc, argv);
    const DesktopLibrary desktop;
    // Replaces the payroll engine: each unit of a payroll line pays 100.
    SetPayrollFunction(u"TUTARHESAPLA",
                       [](std::span<const Variant> a, EmbeddedReader&) { return Variant(a[9].ToDouble() * 100); });
    SetPayrollFunction(u"KIDTUTARHESAPLA", [](std::span<const Variant>, EmbeddedReader&) { return Variant(3600.0); });

    Tally tally;
    for (const QString& path : application.arguments().mid(1)) {
        QStringList files{path};
        if (QFileInfo(path).isDir()) {
            files.clear();
            for (QDirIterator found(path, {u"*.txt"_s}, QDir::Files, QDirIterator::Subdirectories); found.hasNext();)
                files.append(found.next());
            files.sort();
        }
        try {
            const int before = tally.cases;
            for (const QString& file : files) RunOnNewDatabase(file, tally);
            if (tally.cases == before) throw EStreamError(u"no case in "_s + path);
        } catch (const Exception& error) {
            std::fputs((error.Message() + u'\n').toUtf8().constData(), stdout);
            return 2;
        }
    }
    std::printf("%d cases, %d failed\n", tally.cases, tally.failed);
    return tally.failed || !tally.cases ? 1 : 0;
}
