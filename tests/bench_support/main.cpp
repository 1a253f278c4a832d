// The main function of all benchmarks that have none of their own.

#include <benchmark/benchmark.h>

#include <QApplication>

#include "framework/foundation/desktop_library.h"
#include "tests/support/temporary_home.h"

int main(int argc, char** argv) {
    const TemporaryHome home;
    QApplication application(argc, argv);
    const DesktopLibrary desktop;
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
