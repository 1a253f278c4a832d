#include <gtest/gtest.h>

#include <QApplication>

#include "platform/runtime/machine.h"
#include "tests/support/temporary_home.h"
#include "tests/support/user.h"

namespace {

// Hides a message that the window system of the tests writes each time a window is to be put in front.
void Say(QtMsgType, const QMessageLogContext&, const QString& text) {
    if (!text.startsWith(u"This plugin does not support")) std::fprintf(stderr, "%s\n", qPrintable(text));
}

}  // namespace

// Tells the leak sanitizer to ignore the data of a started program. It is freed when that program ends, which may be
// after the tests.
extern "C" const char* __lsan_default_suppressions() { return "leak:StartWithInput\n"; }

int main(int argc, char** argv) {
    qInstallMessageHandler(Say);
    qputenv("READ_ROWS_TWICE", "1");  // RowsOf then checks that no employee gets another's rows
    const TemporaryHome home;
    QApplication application(argc, argv);
    ResetLocaleOfCLibrary();
    const Answers nobody;  // a dialog without a prepared answer fails the test
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
