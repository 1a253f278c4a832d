#include "framework/foundation/calendar.h"

#include <gtest/gtest.h>

#include "framework/foundation/library_slots.h"
#include "framework/foundation/messages.h"
#include "tests/support/company_session.h"
#include "tests/support/printers.h"

namespace {

using Local = LocalizationConvert;

TEST(LocalCalendar, DatesAreGregorianOutsideIran) {
    const TDateTime day = EncodeDate(2024, 2, 5);
    EXPECT_EQ(Local::GetLocalDayFromDateTime(day) + Local::GetLocalMonthFromDateTime(day), u"0502"_s);
    EXPECT_EQ(Local::GetLastDayOfMonth(day), 29);
    EXPECT_EQ(Local::GetLastDayOfMonth(u"2023"_s, u"02"_s), 28);
    EXPECT_EQ(Local::GetFirstDayOfTerm(3, day), EncodeDate(2024, 7, 1));
    EXPECT_EQ(Local::GetLastDayDateOfYear(day), EncodeDate(2024, 12, 31));
    EXPECT_EQ(Local::RecodeLocalDate_Day(30, day), 0);
    EXPECT_TRUE(DataCheck::IsFloat(u"1.234,5"_s));
    EXPECT_FALSE(DataCheck::IsInteger(u"3000000000"_s));
    EXPECT_FALSE(DataCheck::IsWellFormedDate(u"01.02"_s));
}

// The first six months of 1402, which began on 21 March 2023, have 31 days each.
TEST(LocalCalendar, HostConvertsDatesInIran) {
    const CompanySession<> company;
    company->SetZelvarCulture(ncIran);
    const TDateTime newYear = EncodeDate(2023, 3, 21);
    OfferedLibrary host(u"PlumoDLL.DLL"_s);
    host.Export<TDateTime(DataGlobal, QString)>("StrFarsiToDate", [=](DataGlobal, QString text) {
        return newYear + (text.mid(3, 2).toInt() - 1) * 31 + text.left(2).toInt() - 1;
    });
    host.Export<QString(DataGlobal, QString)>("StrDateToStrFarsi", [=](DataGlobal, QString text) {
        const int days = int(TextToDate(text) - newYear);
        return QString::asprintf("%02d.%02d.1402", days % 31 + 1, days / 31 + 1);
    });
    const TDateTime day = EncodeDate(2023, 5, 1);
    EXPECT_EQ(Local::GetLocalDayFromDateTime(day) + Local::GetLocalYearFromDateTime(day), u"111402"_s);
    EXPECT_EQ(Local::GetFirstDayDateOfMonth(day), EncodeDate(2023, 4, 21));
    EXPECT_EQ(Local::GetLastDayOfTerm(1, day), EncodeDate(2023, 6, 21));
    EXPECT_EQ(Local::EnCodeToLocalDate(u"14020"_s, u"1"_s, u"1"_s), 0);
}

}  // namespace
