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
// Each case starts with the small test company: employee 1001 earns 30,000 a month for 30 days. "set" writes columns of
// the company's, employee's or month's rows, "item" those of a wage item and "line" those of the employee's line.
// "expect" calculates the month and compares fields of its record to the cent. "next" closes the month and opens the
// next one, as often as it says; "year" compares what the closed months and the open one come to. "net" asks for the
// gross wage that pays a net, "nets" for those of every net from an amount to another in steps; the month is then
// calculated with each gross and must pay the net to the cent. "grossup" grosses up every line and wage that was agreed
// as a net amount, and stores them. Lines that begin with # are remarks.

#include <QCoreApplication>
#include <QDirIterator>
#include <QFile>
#include <cmath>
#include <cstdio>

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

class Case {
public:
    // What is wrong, or nothing.
    QString Do(const QStringList& words) {
        const QString& command = words.front();
        if (command == u"period") {
            if (month_) return u"the period must come first"_s;
            month_ = std::make_unique<PayrollMonth>(words.value(1).toInt(), words.value(2).toInt());
            return {};
        }
        if (!month_) month_ = std::make_unique<PayrollMonth>();
        const auto pairs = [&](int from, const auto& write) {
            for (int i = from; i + 1 < words.size(); i += 2) write(words[i], words[i + 1]);
        };
        const int type = words.value(1).toInt();
        const int number = words.value(2).toInt();
        if (command == u"set")
            pairs(2,
                  [&](const QString& column, const QString& value) { month_->Set(words[1], column, ValueOf(value)); });
        else if (command == u"item")
            pairs(3, [&](const QString& column, const QString& value) {
                month_->SetItem(type, number, column, ValueOf(value));
            });
        else if (command == u"line")
            pairs(3, [&](const QString& column, const QString& value) {
                month_->SetLine(type, number, column, ValueOf(value));
            });
        else if (command == u"next")
            for (int times = std::max(type, 1); times > 0; --times) Close();
        else if (command == u"expect")
            return Compare(words, {});
        else if (command == u"year")
            return Compare(words, closed_);
        else if (command == u"net")
            return CompareGross(words[1].toDouble(), words.value(2).toDouble());
        else if (command == u"grossup")
            NetToGross(*month_).GrossUpLines();
        else if (command == u"nets")
            return CompareNets(words[1].toDouble(), words.value(2).toDouble(), words.value(3).toDouble());
        else
            return u"unknown word "_s + command;
        return {};
    }

private:
    void Close() {
        const puantaj_record Pj = month_->Calculate();
        ForEachPuantajField(Pj, [this](const char* name, const Variant& value) {
            closed_[QString::fromLatin1(name).toUpper()] += value.ToDouble();
        });
        month_->Close(Pj);
    }

    QString Compare(const QStringList& words, const std::map<QString, double>& before) {
        QStringList wrong;
        const puantaj_record Pj = month_->Calculate();
        for (int i = 1; i + 1 < words.size(); i += 2) {
            std::optional<double> found;
            ForEachPuantajField(Pj, [&](const char* name, const Variant& value) {
                if (SameName(words[i], QString::fromLatin1(name))) found = value.ToDouble();
            });
            if (!found) return u"no field "_s + words[i];
            if (const auto sum = before.find(words[i].toUpper()); sum != before.end()) *found += sum->second;
            if (std::abs(*found - words[i + 1].toDouble()) > 0.0049)
                wrong.append(u"%1 is %2, not %3"_s.arg(words[i], QString::number(*found, 'f', 4), words[i + 1]));
        }
        return wrong.join(u"; "_s);
    }

    QString CompareGross(double net, double gross) {
        const Net2BrutResult found = NetToGross(*month_).Find(net);
        if (std::abs(found.Brut - gross) > 0.0049) return u"the gross is "_s + QString::number(found.Brut, 'f', 2);
        return CompareNets(net, net, 1);
    }

    QString CompareNets(double from, double to, double step) {
        NetToGross months(*month_);
        for (int i = 0; from + i * step <= to; ++i) {
            const double net = RoundHalfAway(from + i * step, 2);
            const Net2BrutResult found = months.Find(net);
            const double paid = months.NetOf(found.Brut);
            if (std::abs(paid - net) > 0.0049)
                return u"the gross %1 pays %2, not %3"_s.arg(
                    QString::number(found.Brut, 'f', 2), QString::number(paid, 'f', 4), QString::number(net, 'f', 2));
        }
        return {};
    }

    std::unique_ptr<PayrollMonth> month_;
    std::map<QString, double> closed_;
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
            current.reset();  // its session ends before the next begins
            current = std::make_unique<Case>();
            continue;
        }
        QString wrong;
        try {
            wrong = current ? current->Do(text.split(u' ')) : u"no case"_s;
        } catch (const Exception& error) {
            wrong = error.Message();
        }
        if (wrong.isEmpty()) continue;
        ++failures;
        std::printf("%s:%d: %s: %s\n", qPrintable(path), line, qPrintable(title), qPrintable(wrong));
    }
    return failures;
}

}  // namespace

int main(int argc, char** argv) {
    const TemporaryHome home;
    const QCoreApplication application(argc, argv);
    const DesktopLibrary desktop;
    int failures = 0;
    for (const QString& argument : application.arguments().sliced(1)) {
        if (argument.endsWith(u".txt"_s)) {
            failures += RunFile(argument);
            continue;
        }
        QStringList files;
        for (QDirIterator each(argument, {u"*.txt"_s}, QDir::Files); each.hasNext();) files.append(each.next());
        files.sort();
        for (const QString& path : files) failures += RunFile(path);
    }
    return failures > 0 ? 1 : 0;
}
