#include <gtest/gtest.h>

#include <QApplication>

#include "tests/support/temporary_home.h"

int main(int argc, char** argv) {
    const TemporaryHome home;
    QApplication application(argc, argv);
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
