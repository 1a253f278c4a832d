/*
 * Builds SELECT statements for one employee month in SICILAY and runs them to get a number or a
 * yes or no. Macros generate the methods, so that a statement in TSicilAySorgu and its reader in
 * TSicilAyBilgi come from the same line. Numbers are read from the first column, law codes are
 * answered by whether a row is found, and incentives by flag columns that one shared statement
 * selects. Each call queries the database anew.
 */
#include "module/engine/results/sicil_ay_bilgi.h"

#include <cmath>

#include "framework/data/xquery.h"
#include "framework/foundation/sql_text.h"
#include "module/common/months.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"

namespace {

// All statements here take their row filter from this condition, so a change to it affects every
// reader.
QString MonthCondition(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay) {
    return CompanyMonth{{Yil, Ay}, Isyeri}.Employee(SicilNo).Condition().text;
}

QString Select(const QString& columns, const QString& SicilNo, const QString& Isyeri, int Yil, int Ay) {
    // The condition is finished SQL and goes in as Raw; as an ordinary text argument it would
    // become a quoted literal.
    return Sql(u"SELECT %1 FROM SICILAY WHERE  %2", Raw(columns), Raw(MonthCondition(SicilNo, Isyeri, Yil, Ay)));
}

// `codes` is inserted unchanged, so it must be a list of quoted SQL literals separated by commas.
QString LawCodeSql(const char* codes, const QString& SicilNo, const QString& Isyeri, int Yil, int Ay) {
    return Sql(u"SELECT SSKKANUN FROM SICILAY WHERE  SSKKANUN IN ( %1) AND %2", Raw(QLatin1StringView(codes)),
               Raw(MonthCondition(SicilNo, Isyeri, Yil, Ay)));
}

bool HasRowUnlocked(const QString& sql) { return TXQuery(nullptr).RecSQL(TXQuery::SQLWithNoLock(sql)); }

// Returns 0 when there is no row, which callers can't tell from a stored 0.
double Value(const QString& sql) {
    TXQuery query(nullptr);
    return query.RecSQL(TXQuery::SQLWithNoLock(sql)) ? query.Field(0)->AsFloat() : 0;
}

}  // namespace

#define TEXT_OF(Name, Columns)                                                                    \
    QString TSicilAySorgu::Name(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay) { \
        return Select(QStringLiteral(Columns), SicilNo, Isyeri, Yil, Ay);                         \
    }
// Defines two methods, the statement and its reader, so the header must declare `Name` in both
// classes. Only the first column is read.
#define VALUE_OF(Name, Column)                                                                   \
    TEXT_OF(Name, Column)                                                                        \
    double TSicilAyBilgi::Name(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay) { \
        return Value(TSicilAySorgu::Name(SicilNo, Isyeri, Yil, Ay));                             \
    }
#define LAW_TEXT(Name, Codes)                                                                     \
    QString TSicilAySorgu::Name(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay) { \
        return LawCodeSql(Codes, SicilNo, Isyeri, Yil, Ay);                                       \
    }
// The test for the code is in the statement itself, so finding a row is the whole answer.
#define LAW(Name, Codes)                                                                       \
    LAW_TEXT(Name, Codes)                                                                      \
    bool TSicilAyBilgi::Name(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay) { \
        return HasRowUnlocked(TSicilAySorgu::Name(SicilNo, Isyeri, Yil, Ay));                  \
    }
// An incentive applies when `Column` says yes and the column `Exclusion`, if any, doesn't.
#define INCENTIVE(Name, Column, Exclusion)                                                     \
    bool TSicilAyBilgi::Name(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay) { \
        return HasIncentive(Column, Exclusion, SicilNo, Isyeri, Yil, Ay);                      \
    }

VALUE_OF(GetKumuleGVMat, "GV_MAT")
VALUE_OF(GetKumuleASGUCRGVMat, "ASGKUMGV_MAT")
VALUE_OF(GetNetUcreti, "NETI")
TEXT_OF(TerkinBilgileri,
        "K5763_M20_TERKIN, K5921_GM9_TERKIN, K6111_GM10_TERKIN, C_YEDEK1, K5921_EM2_TERKIN, "
        "K6486_TERKIN,K6322_TERKIN_ISVEREN,K6322_TERKIN_ISCI ,K6322_GV_TERKIN  ,K6645_TERKIN,KHK687_SGK_TERKIN, "
        "KHK687_GV_TERKIN, KHK687_DV_TERKIN, K4447_GM19_TERKIN, K4447_GM19_TERKIN_HARIC, K7166_M8_TERKIN, "
        "K7256_M28_TERKIN, K4447_GM26_TERKIN")
TEXT_OF(TerkinBilgileri6111, "K6111_GM10_TERKIN_TARIH,K6111_GM10_TERKIN_SURE")

LAW(KanunNo4447, "'14447','84447','64447','44447','24447'")
LAW(KanunNo5921, "'5921','05921'")
LAW(KanunNo6111, "'6111','06111'")
LAW(KanunNo25510, "'25510'")
LAW(KanunNo17103, "'17103'")
LAW(KanunNo27103, "'27103'")
LAW(KanunNo7166, "'17103', '27103'")
LAW_TEXT(KanunNo7256, "'17256', '27256'")
LAW_TEXT(KanunNo7316, "'07316', '07316'")

namespace {
// Reads both flags by name from the TerkinBilgileri row, so a new incentive's column must be added
// to that list, too. Without a row the answer is no, and the flags aren't looked at. An employee
// with yes in both `column` and `exclusion` doesn't get the incentive.
bool HasIncentive(QStringView column, QStringView exclusion, const QString& SicilNo, const QString& Isyeri, int Yil,
                  int Ay) {
    TXQuery query(nullptr);
    return query.RecSQL(TSicilAySorgu::TerkinBilgileri(SicilNo, Isyeri, Yil, Ay)) && IsYes(query, column) &&
           (exclusion.isEmpty() || !IsYes(query, exclusion));
}
}  // namespace

INCENTIVE(BelongsToK5763M20, u"K5763_M20_TERKIN", {})
INCENTIVE(BelongsToK5921GM9, u"K5921_GM9_TERKIN", {})
INCENTIVE(BelongsToK5921EM2, u"K5921_EM2_TERKIN", {})
INCENTIVE(BelongsToK6486, u"K6486_TERKIN", {})
INCENTIVE(BelongsToK6645, u"K6645_TERKIN", {})
INCENTIVE(BelongsToKHK687, u"KHK687_SGK_TERKIN", {})
INCENTIVE(BelongsToKHK687GV, u"KHK687_GV_TERKIN", {})
INCENTIVE(BelongsToKHK687DV, u"KHK687_DV_TERKIN", {})
INCENTIVE(BelongsToK6322Isveren, u"K6322_TERKIN_ISVEREN", {})
INCENTIVE(BelongsToK6322Isci, u"K6322_TERKIN_ISCI", {})
INCENTIVE(BelongsToK6322GV, u"K6322_GV_TERKIN", {})
INCENTIVE(BelongsToK7166M8, u"K7166_M8_TERKIN", {})
INCENTIVE(BelongsToK7256M28, u"K7256_M28_TERKIN", {})
INCENTIVE(BelongsToK4447GM26, u"K4447_GM26_TERKIN", {})
INCENTIVE(BelongsToK4447GM19, u"K4447_GM19_TERKIN", u"K4447_GM19_TERKIN_HARIC")

bool TSicilAyBilgi::BelongsToK6111GM10(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay) {
    // C_YEDEK1 is the exclusion flag of this incentive; the dates matter only once both flags
    // allow it.
    if (!HasIncentive(u"K6111_GM10_TERKIN", u"C_YEDEK1", SicilNo, Isyeri, Yil, Ay)) return false;
    TXQuery query(nullptr);
    // Without a row for the dates, the answer from the flags stands.
    if (!query.RecSQL(TSicilAySorgu::TerkinBilgileri6111(SicilNo, Isyeri, Yil, Ay))) return true;
    const TDateTime start = query.FieldByName(u"K6111_GM10_TERKIN_TARIH")->AsDateTime();
    // Comparing with the day after the month's end lets a start on the last day count, even if it
    // has a time of day.
    if (start >= LastDayOfMonth(Yil, Ay) + 1) return false;
    const int months = Count(query, u"K6111_GM10_TERKIN_SURE");
    // A missing start or number of months means no limit. Six months from 15 March end on 15
    // September, so September still counts and October doesn't; from 1 March they end on 1
    // September, and August is the last. Without floor, a time of day on 1 March would add
    // September.
    return start <= 0 || months <= 0 || AddMonths(std::floor(start), months) > FirstDayOfMonth(Yil, Ay);
}

// Uses the row that the caller passes, which must therefore be the one valid for the month in
// question.
double GetDailySSKCeiling(const TDataSet& Glob) { return DailyAmount(Amount(Glob, u"SSK_TAV")); }
