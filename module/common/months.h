#pragma once

#include <compare>

#include "framework/foundation/sql_text.h"
#include "platform/runtime/variant.h"

class TDataSet;

// A month of the calendar.
struct YearMonth {
    int year = 0;
    int month = 0;

    static YearMonth Of(TDateTime date);

    YearMonth Shifted(int months) const;
    int Number() const { return year * 12 + month; }  // months since year 0, to calculate how far two months are apart
    TDateTime FirstDay() const;
    TDateTime LastDay() const;
    int Days() const;
    bool Contains(TDateTime date) const;
    QString Caption() const;  // "Mayıs 2025"

    auto operator<=>(const YearMonth&) const = default;
};

struct EmployeeMonth;

// A payroll month of a company, or one of the parts in which it is paid. Part 0 is the one that is being worked on.
struct CompanyMonth : YearMonth {
    QString company;
    int part = 0;  // column AYICI

    // The company's current month. Given a company code, it is read from the database; an unknown code raises a
    // warning.
    static CompanyMonth Current();
    static CompanyMonth Current(const QString& company);
    static CompanyMonth Current(const TDataSet& Sirket);  // by ISYERI, SIMDIKIYIL and SIMDIKIAY
    static CompanyMonth OfRow(const TDataSet& row);       // by ISYERI, YIL, AY and AYICI

    CompanyMonth Shifted(int months) const { return {YearMonth::Shifted(months), company}; }
    CompanyMonth Part(int number) const { return {*this, company, number}; }
    EmployeeMonth Employee(const QString& number) const;

    // ISYERI = '01' AND YIL = 2025 AND AY = 5 AND AYICI = 0; with a table or alias before each column.
    Raw Condition(QStringView table = {}) const;
    Raw ConditionOfAllParts(QStringView table = {}) const;  // without AYICI
    std::vector<Variant> Key() const;                       // ISYERI, YIL, AY, AYICI

    bool operator==(const CompanyMonth&) const = default;
};

// The current period as every window shows it: "Dönem: 5/2025", in a month that is paid in parts with the open part.
QString CurrentPeriodCaption(const TDataSet& Sirket);

struct EmployeeMonth : CompanyMonth {
    QString employee;

    static EmployeeMonth OfRow(const TDataSet& row);

    EmployeeMonth Shifted(int months) const { return {CompanyMonth::Shifted(months), employee}; }
    EmployeeMonth Part(int number) const { return {CompanyMonth::Part(number), employee}; }

    // ISYERI = '01' AND SICILNO = '1001' AND YIL = 2025 AND AY = 5 AND AYICI = 0
    Raw Condition(QStringView table = {}) const;
    Raw ConditionOfAllParts(QStringView table = {}) const;
    Raw ConditionOfEmployee(QStringView table = {}) const;  // company and number alone
    std::vector<Variant> Key() const;                       // ISYERI, SICILNO, YIL, AY, AYICI

    bool operator==(const EmployeeMonth&) const = default;
};

QString GetMonthName(int month);  // empty outside 1 to 12
inline YearMonth ShiftYearMonth(int month, int year, int delta) { return YearMonth{year, month}.Shifted(delta); }
