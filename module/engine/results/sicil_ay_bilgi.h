/*
 * Offers static lookups on an employee month, in two classes that mirror each other: TSicilAySorgu
 * returns the SQL text, and TSicilAyBilgi runs such a text and returns its answer. Employee,
 * company, year and month identify the row in every call, always in that order. There is no shared
 * state, so several questions about the same month cost at least one query each.
 */
#pragma once

#include "platform/runtime/date_time.h"

class TDataSet;

// Reads single facts about an employee month from its SICILAY row, without calculating it. The rows of its closed parts
// are ignored.
class TSicilAyBilgi {
public:
    // This and the next two return 0 when the month has no row.
    static double GetKumuleGVMat(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    static double GetKumuleASGUCRGVMat(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    static double GetNetUcreti(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);

    // Whether the month's premiums are declared under a code of that law.
    static bool KanunNo4447(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    // The code is compared as text, so it is looked for both with and without a leading zero.
    static bool KanunNo5921(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    static bool KanunNo6111(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    static bool KanunNo25510(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    static bool KanunNo17103(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    static bool KanunNo27103(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    // True for either code, 17103 or 27103, so it covers the months of both methods above.
    static bool KanunNo7166(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);

    // Whether an incentive applies to the employee in that month.
    static bool BelongsToK5763M20(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    static bool BelongsToK5921GM9(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    static bool BelongsToK5921EM2(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    static bool BelongsToK6486(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    static bool BelongsToK6645(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    // This method and the next two read separate flags for SGK, GV and DV, so one can be true
    // while another is false.
    static bool BelongsToKHK687(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    static bool BelongsToKHK687GV(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    static bool BelongsToKHK687DV(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    // The three methods for K6322 also read a flag each and don't imply one another.
    static bool BelongsToK6322Isveren(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    static bool BelongsToK6322Isci(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    static bool BelongsToK6322GV(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    static bool BelongsToK7166M8(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    static bool BelongsToK7256M28(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    static bool BelongsToK4447GM26(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    // A yes in K4447_GM19_TERKIN_HARIC overrides the incentive's own flag and makes this false.
    static bool BelongsToK4447GM19(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    // Also checks that the incentive's start and its number of months cover the month.
    static bool BelongsToK6111GM10(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
};

// SELECT statements that read single facts about an employee month.
class TSicilAySorgu {
public:
    // The value must stay the first column of this statement and the next two, because their
    // readers take it by position.
    static QString GetKumuleGVMat(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    static QString GetKumuleASGUCRGVMat(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    static QString GetNetUcreti(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    // Selects the flags of all incentives together, and the BelongsTo methods pick theirs by
    // column name.
    static QString TerkinBilgileri(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    static QString TerkinBilgileri6111(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    // From here on the law code is part of the condition: a row comes back only if the month has
    // one of the codes, and its absence means no.
    static QString KanunNo4447(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    static QString KanunNo5921(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    static QString KanunNo6111(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    static QString KanunNo25510(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    static QString KanunNo17103(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    static QString KanunNo27103(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    static QString KanunNo7166(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    // This statement and the next have no reader in TSicilAyBilgi, so the caller has to run them
    // and check for a row.
    static QString KanunNo7256(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
    static QString KanunNo7316(const QString& SicilNo, const QString& Isyeri, int Yil, int Ay);
};

// The premium ceiling for one day of the month.
double GetDailySSKCeiling(const TDataSet& Glob);
