// Compares opening a form of 200 controls with opening the same plain Qt widgets, until all of it is painted.

#include <benchmark/benchmark.h>

#include <QApplication>
#include <QCheckBox>
#include <QComboBox>
#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QWidget>

#include "platform/controls/standard.h"

namespace {

constexpr int Rows = 40;  // with five controls each

void OpenForm(benchmark::State& state) {
    // The form lives for one round only, so the measured time includes its destruction.
    for (auto _ : state) {
        const std::unique_ptr<TForm> form(CreateComponent<TForm>());
        form->SetLayout(TWinControl::TLayout::rows);
        // Returns the control in its own type, so that the caller can go on to its caption, text
        // or items.
        const auto add = [&]<class T>(T* control, const QString& name, bool beside) {
            control->SetName(name);
            control->SetBeside(beside);
            control->SetParent(form.get());
            return control;
        };
        for (int i = 0; i < Rows; ++i) {
            // For i = 3 the names are Alan3_L, Alan3, Tur3, Vergi3 and Sec3, so none occurs twice
            // in the form.
            const QString row = QString::number(i);
            add(new TLabel(form.get()), u"Alan%1_L"_s.arg(row), false)->SetCaption(u"Kazanç tutarı "_s + row);
            add(new TEdit(form.get()), u"Alan%1"_s.arg(row), false)->SetText(u"1.234,50"_s);
            add(new TComboBox(form.get()), u"Tur%1"_s.arg(row), true)->Items()->Append({u"Aylık"_s, u"Günlük"_s});
            add(new TCheckBox(form.get()), u"Vergi%1"_s.arg(row), true)->SetCaption(u"Vergiye tabi"_s);
            add(new TButton(form.get()), u"Sec%1"_s.arg(row), true)->SetCaption(u"Seç"_s);
        }
        form->Show();
        // Showing only queues the painting. Without this call the round would end before it.
        Application().ProcessMessages();
    }
}
BENCHMARK(OpenForm)->Unit(benchmark::kMillisecond);

void OpenBareWidgets(benchmark::State& state) {
    for (auto _ : state) {
        // Deletes its child widgets at the end of the round, so that this time includes
        // destruction as well.
        QWidget window;
        auto* grid = new QGridLayout(&window);
        for (int i = 0; i < Rows; ++i) {
            const QString row = QString::number(i);
            auto* edit = new QLineEdit(u"1.234,50"_s, &window);
            auto* combo = new QComboBox(&window);
            // An editable combo box creates a line edit of its own, so each row has two of them.
            combo->setEditable(true);
            combo->addItems({u"Aylık"_s, u"Günlük"_s});
            grid->addWidget(new QLabel(u"Kazanç tutarı "_s + row, &window), i, 0);
            grid->addWidget(edit, i, 1);
            grid->addWidget(combo, i, 2);
            grid->addWidget(new QCheckBox(u"Vergiye tabi"_s, &window), i, 3);
            grid->addWidget(new QPushButton(u"Seç"_s, &window), i, 4);
        }
        window.show();
        QCoreApplication::processEvents();
    }
}
BENCHMARK(OpenBareWidgets)->Unit(benchmark::kMillisecond);

}  // namespace

int main(int argc, char** argv) {
    QApplication application(argc, argv);
    // Has to follow the QApplication, which the constructor asserts, and to precede the first
    // round, so that neither result includes the set-up.
    Application();  // sets the same look for both
    // Takes the benchmark's own options out of argv.
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
