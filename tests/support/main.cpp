#include <gtest/gtest.h>

#include <QApplication>

#include "framework/foundation/desktop_library.h"
#include "tests/support/temporary_home.h"

int main(int argc, char** argv) {
    const TemporaryHome home;
    QApplication application(argc, argv);
    const DesktopLibrary desktop;
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
