#pragma once

#include <QString>

// Convert a wage from one kind to another: A monthly, G daily, S hourly; any other kind gives 0. `hours` are the
// working hours of a day, or of a month if above 24. `days` are the days that a month's wage covers. With 0 hours,
// ToHourlyWage returns 0, while WageToHourly raises an arithmetic error. Mind the different order of the arguments.

double ToDailyWage(QStringView kind, double wage, double hours, double days);
double ToMonthlyWage(char kind, double wage, double hours, double days);
double ToHourlyWage(char kind, double wage, double hours, double days);

double WageToMonthly(char kind, double wage, double days, double hours);
double WageToDaily(char kind, double wage, double days, double hours);
double WageToHourly(char kind, double wage, double days, double hours);

double DailyToHourlyAmount(double value, double hours);
double HourlyToDailyAmount(double value, double hours);

// Round to whole days or amounts with a tolerance: the first one up unless the fraction is at most 0.041, the second
// one down unless it is above 0.959.
void RoundUpWhole(double& amount);
void RoundDownWhole(double& amount);
