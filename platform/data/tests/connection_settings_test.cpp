/*
 * Checks how connection text is split into named values and written back, and that an unknown
 * provider fails with an error that names it.
 */
#include <gtest/gtest.h>

#include "platform/data/driver.h"

TEST(ConnectionSettings, NamesIgnoreCaseAndValuesMayBeQuoted) {
    const auto settings = ConnectionSettings::Parse(
        u"Provider=Embedded; Data Source = /home/ayşe/örnek.db ;Password=\"a;b\"\"c=d\";Flag;User ID='O''Neil';Empty=");
    EXPECT_EQ(settings.Value(u"provider"), u"Embedded");
    EXPECT_EQ(settings.Value(u"DATA SOURCE"), u"/home/ayşe/örnek.db");
    EXPECT_EQ(settings.Value(u"Password"), u"a;b\"c=d");
    EXPECT_EQ(settings.Value(u"User ID"), u"O'Neil");
    EXPECT_EQ(settings.Value(u"Empty"), u"");
    EXPECT_EQ(settings.Value(u"Missing"), u"");

    // The equal values show that ToText quotes text such as a;b"c=d in a way that Parse can undo.
    const auto again = ConnectionSettings::Parse(settings.ToText());
    EXPECT_EQ(again.values, settings.values);
}

TEST(SqlDrivers, ErrorNamesTheUnknownProvider) {
    try {
        SqlDrivers::Open(ConnectionSettings::Parse(u"Provider=Nothing.1"));
        FAIL();
    } catch (const ESqlError& error) {
        // Just the part before the dot is named: Nothing.1 gives 'Nothing'.
        EXPECT_TRUE(error.Message().contains(u"'Nothing'"));
    }
}
