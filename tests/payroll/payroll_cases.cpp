// Runs files of payroll cases:
//
//     payroll_cases tests/payroll
//
//     case the minimum wage of January 2023
//     period 2023 1
//     set GLOB ASG_UCRET 10008 SSK_TAB 10008
//     item 2 1 CARPAN B SSK H
//     line 1 1 DEGER 30 TUTAR 10008
//     expect net_ucret 8506.80 gv_tut 0
//
// Each case starts with the small test company: employee 1001 earns 30,000 a month for 30 days. The commands are:
//
//     period   chooses another month than January 2023; must come first
//     set      writes columns of the company's, employee's or month's rows
//     item     writes columns of a wage item
//     line     writes columns of the employee's payroll line
//     expect   calculates the month and compares fields of the result to the cent
//     year     compares the sums of all closed months and the open one
//     next     closes the month, as often as it says, and enters the same lines again
//     part     closes a part of the month that is paid by itself
//     owed     compares the difference payroll of a closed month, after a raise
//     merge    pays that difference
//     net      compares the gross of a net wage, and checks that this gross pays the net
//     nets     checks the same for each net from one amount to another, in steps
//     wage     compares only the gross, for a part of a month, which pays only a share of the net
//     grossup  grosses up all lines and wages that were agreed as a net amount, and stores them
//     setting  turns on a setting of the module
//
// Lines that begin with # are remarks.

#include <QCoreApplication>
#include <QDirIterator>
#include <QFile>
#include <cmath>
#include <cstdio>

#include "framework/foundation/custom_prm.h"
#include "framework/foundation/desktop_library.h"
#include "platform/runtime/rounding.h"
#include "tests/support/net_to_gross.h"
#include "tests/support/temporary_home.h"

namespace {

Variant ValueOf(const QString& text) {
    bool isNumber = false;
    const double number = text.toDouble(&isNumber);
    if (isNumber && (!text.startsWith(u'0') || text == u"0" || text.startsWith(u"0."))) return number;
    return text == u"-" ? QString() : text;
}

using Pairs = std::vector<std::pair<QString, QString>>;

// The words of a line after its command. Missing words, additional ones and invalid numbers are errors.
class Words {
public:
    explicit Words(QStringList words) : words_(std::move(words)) {}

    bool AtEnd() const { return words_.isEmpty(); }
    QString Text() {
        if (AtEnd()) throw Exception(u"a word is missing"_s);
        return words_.takeFirst();
    }
    double Number() { return NumberOf(Text()); }
    int Integer() {
        const double number = Number();
        if (number != std::trunc(number) || number < 1) throw Exception(u"no count: "_s + QString::number(number));
        return int(number);
    }
    Pairs Rest() {
        Pairs pairs;
        do {
            const QString name = Text();
            pairs.emplace_back(name, Text());
        } while (!AtEnd());
        return pairs;
    }

    static double NumberOf(const QString& text) {
        bool isNumber = false;
        const double number = text.toDouble(&isNumber);
        if (!isNumber || !std::isfinite(number) || text.contains(u',')) throw Exception(u"no number: "_s + text);
        return number;
    }

private:
    QStringList words_;
};

// Returns false if `found` is NaN.
bool AgreesToTheCent(double found, double expected) { return std::abs(found - expected) <= 0.0049; }

class Case {
public:
    // Executes a line of the case. Returns what is wrong, or an empty text.
    QString Do(Words words) {
        const QString wrong = Do(words.Text(), words);
        return wrong.isEmpty() && !words.AtEnd() ? u"a word too many: "_s + words.Text() : wrong;
    }

private:
    QString Do(const QString& command, Words& words) {
        if (command == u"period") {
            if (month_) return u"the period must come first"_s;
            const int year = words.Integer();
            month_ = std::make_unique<PayrollMonth>(year, words.Integer());
            return {};
        }
        if (!month_) month_ = std::make_unique<PayrollMonth>();
        if (command == u"set") {
            const QString table = words.Text();
            for (const auto& [column, value] : words.Rest()) month_->Set(table, column, ValueOf(value));
        } else if (command == u"item" || command == u"line") {
            const auto set = command == u"item" ? &PayrollMonth::SetItem : &PayrollMonth::SetLine;
            const int type = words.Integer();
            const int number = words.Integer();
            for (const auto& [column, value] : words.Rest()) (*month_.*set)(type, number, column, ValueOf(value));
        } else if (command == u"next") {
            for (int times = words.AtEnd() ? 1 : words.Integer(); times > 0; --times) {
                CalculateAndAdd();
                month_->Close();
            }
        } else if (command == u"part") {
            CalculateAndAdd();
            month_->ClosePart();
        } else if (command == u"setting") {
            month_->Session->PrgParam()->AddPrgItem(u"MIRVALEN"_s, words.Text(), {});
        } else if (command == u"expect") {
            return Compare(words.Rest(), {});
        } else if (command == u"year") {
            return Compare(words.Rest(), closedTotals_);
        } else if (command == u"owed") {
            const int year = words.Integer();
            const puantaj_record Pj = month_->CalculateDifference({year, words.Integer()});
            return Compare(Pj, words.Rest(), {});
        } else if (command == u"merge") {
            const int year = words.Integer();
            const YearMonth past{year, words.Integer()};
            Add(month_->CalculateDifference(past));
            month_->MergeDifference(past);
        } else if (command == u"net") {
            const double net = words.Number();
            const QString wrong = CompareGross(net, words.Number());
            return wrong.isEmpty() ? CompareNets(net, net, 1) : wrong;
        } else if (command == u"wage") {
            const double net = words.Number();
            return CompareGross(net, words.Number());
        } else if (command == u"nets") {
            const double from = words.Number();
            const double to = words.Number();
            return CompareNets(from, to, words.Number());
        } else if (command == u"grossup") {
            NetToGross(*month_).GrossUpLines();
        } else {
            return u"unknown word "_s + command;
        }
        return {};
    }

    puantaj_record CalculateAndAdd() {
        const puantaj_record Pj = month_->Calculate();
        Add(Pj);
        return Pj;
    }

    void Add(const puantaj_record& Pj) {
        ForEachPuantajField(Pj, [this](const char* name, const Variant& value) {
            closedTotals_[QString::fromLatin1(name).toUpper()] += value.ToDouble();
        });
    }

    QString Compare(const Pairs& expected, const std::map<QString, double>& before) {
        const puantaj_record Pj = month_->Calculate();
        if (FieldsOf(CalculateInRun()) != FieldsOf(Pj)) return u"a run over many employees pays another month"_s;
        return Compare(Pj, expected, before);
    }

    static QString Compare(const puantaj_record& Pj, const Pairs& expected, const std::map<QString, double>& before) {
        QStringList wrong;
        std::map<QString, double> fields = before;
        ForEachPuantajField(Pj, [&](const char* name, const Variant& value) {
            fields[QString::fromLatin1(name).toUpper()] += value.ToDouble();
            if (!std::isfinite(value.ToDouble())) wrong.append(QString::fromLatin1(name) + u" is no number"_s);
        });
        for (const auto& [name, amount] : expected) {
            const auto found = fields.find(name.toUpper());
            if (found == fields.end()) return u"no field "_s + name;
            if (!AgreesToTheCent(found->second, Words::NumberOf(amount)))
                wrong.append(u"%1 is %2, not %3"_s.arg(name, QString::number(found->second, 'f', 4), amount));
        }
        return wrong.join(u"; "_s);
    }

    // Calculates the month as a run over many employees does, which reads their rows in advance.
    puantaj_record CalculateInRun() {
        const UnchangedPayroll run({u"1001"_s});
        return month_->Calculate();
    }
    static std::vector<double> FieldsOf(const puantaj_record& Pj) {
        std::vector<double> fields;
        ForEachPuantajField(Pj, [&](const char*, const Variant& value) { fields.push_back(value.ToDouble()); });
        return fields;
    }

    QString CompareGross(double net, double gross) {
        const Net2BrutResult found = NetToGross(*month_).Find(net);
        if (!AgreesToTheCent(found.Brut, gross)) return u"the gross is "_s + QString::number(found.Brut, 'f', 2);
        return {};
    }

    QString CompareNets(double from, double to, double step) {
        if (step <= 0 || from > to) return u"no net in that range"_s;
        NetToGross months(*month_);
        for (int i = 0; from + i * step <= to; ++i) {
            const double net = RoundHalfAway(from + i * step, 2);
            const Net2BrutResult found = months.Find(net);
            const double paid = months.NetOf(found.Brut);
            if (!AgreesToTheCent(paid, net))
                return u"the gross %1 pays %2, not %3"_s.arg(
                    QString::number(found.Brut, 'f', 2), QString::number(paid, 'f', 4), QString::number(net, 'f', 2));
        }
        return {};
    }

    std::unique_ptr<PayrollMonth> month_;
    std::map<QString, double> closedTotals_;
};

int RunFile(const QString& path) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) {
        std::printf("cannot read %s\n", qPrintable(path));
        return 1;
    }
    int failures = 0;
    int line = 0;
    QString title;
    std::unique_ptr<Case> current;
    while (!file.atEnd()) {
        ++line;
        const QString text = QString::fromUtf8(file.readLine()).simplified();
        if (text.isEmpty() || text.startsWith(u'#')) continue;
        if (text.startsWith(u"case ")) {
            title = text.sliced(5);
            current.reset();  // the old session must end before the next one begins
            current = std::make_unique<Case>();
            continue;
        }
        QString wrong;
        try {
            wrong = current ? current->Do(Words(text.split(u' '))) : u"no case"_s;
        } catch (const Exception& error) {
            wrong = error.Message();
        }
        if (wrong.isEmpty()) continue;
        ++failures;
        std::printf("%s:%d: %s: %s\n", qPrintable(path), line, qPrintable(title), qPrintable(wrong));
    }
    if (current) return failures;
    std::printf("no case in %s\n", qPrintable(path));
    return 1;
}

}  // namespace

int main(int argc, char** argv) {
    qputenv("READ_ROWS_TWICE", "1");  // RowsOf then checks that no employee gets another's rows
    const TemporaryHome home;
    const QCoreApplication application(argc, argv);
    const DesktopLibrary desktop;
    if (argc < 2) {
        std::printf("name a file or a folder of cases\n");
        return 1;
    }
    int failures = 0;
    for (const QString& argument : application.arguments().sliced(1)) {
        if (argument.endsWith(u".txt"_s)) {
            failures += RunFile(argument);
            continue;
        }
        QStringList files;
        for (QDirIterator each(argument, {u"*.txt"_s}, QDir::Files); each.hasNext();) files.append(each.next());
        files.sort();
        if (files.isEmpty()) {
            std::printf("no case in %s\n", qPrintable(argument));
            ++failures;
        }
        for (const QString& path : files) failures += RunFile(path);
    }
    return failures > 0 ? 1 : 0;
}
