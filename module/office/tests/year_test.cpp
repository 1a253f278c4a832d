#include <gtest/gtest.h>

#include "module/office/tests/office.h"

TEST(Year, AllOutputsAgreeToTheCentEachMonth) { Office().PassYear(); }
