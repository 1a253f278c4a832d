/*
 * Gives the tests of leaving, transferring and copying a common desktop: sample data with the wage
 * as the sole basis of severance, a step into the next month, the last message and the days of
 * service.
 */
#pragma once

#include "framework/controls/zel_mask_edit.h"
#include "module/period/month_transfer.h"
#include "module/period/period_pointer.h"
#include "module/period/tests/period_desktop.h"
#include "module/shell/table_editor_parts.h"
#include "module/termination/company_severance.h"
#include "tests/support/field_entry.h"
#include "tests/support/report_user.h"

using testing::Contains;
using testing::HasSubstr;

// The sample companies in January 2025. Only the wage counts for severance, so that it can be worked out by hand.
class LeavingDesktop : public PeriodDesktop {
protected:
    LeavingDesktop() {
        Do("DELETE FROM KIDEMDET WHERE TIP = 2");
        Do("DELETE FROM TBLKIDEMPUA WHERE TIP = 2");
    }

    void NextMonth() {
        Do("UPDATE TBLSIRKET SET IZINYIL = 0");
        BatchRun run(MonthTransferJob());
        SirketDevret(run, CompanyMonth::Current(), NewLines::ThirtyDays, true);
        // Must follow the transfer, so that the test goes on in the new month.
        ReloadCompanyPeriod();
    }

    // If nothing was shown, the index is -1 and value() returns an empty text.
    std::string LastMessage() const { return User.Shown.value(User.Shown.size() - 1).toStdString(); }

    // Looks in company 01 alone.
    static int ServiceDaysOf(const char* employee, TDateTime exit) {
        TXQuery Kidem(nullptr);
        Kidem.RecSQL(Sql(u"SELECT * FROM KIDEM WHERE ISYERI='01' AND SICILNO=%1", QString::fromUtf8(employee)));
        return CompanySeverance(u"01"_s).Of(Kidem, exit, CompanySeverance::Stored).KCalg;
    }
};
