#include <gtest/gtest.h>

#include <QApplication>

#include "platform/runtime/machine.h"
#include "tests/support/temporary_home.h"
#include "tests/support/user.h"

namespace {

// The window system of the tests has no windows to put in front, and says so each time.
void Say(QtMsgType, const QMessageLogContext&, const QString& text) {
    if (!text.startsWith(u"This plugin does not support")) std::fprintf(stderr, "%s\n", qPrintable(text));
}

}  // namespace

// What the leak sanitizer passes over: the record of a started program is freed when that ends, which may be after us.
extern "C" const char* __lsan_default_suppressions() { return "leak:StartWithInput\n"; }

int main(int argc, char** argv) {
    qInstallMessageHandler(Say);
    qputenv("READ_ROWS_TWICE", "1");  // see RowsOf
    const TemporaryHome home;
    QApplication application(argc, argv);
    ResetLocaleOfCLibrary();
    const Answers nobody;  // no test waits for a user
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
