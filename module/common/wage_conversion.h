#pragma once

#include <QString>

// Wages turned from one kind into another: A monthly, G daily, S hourly; any other kind gives 0.
// Hours are those of a day; above 24 they are those of a month. Days are those that a month's wage covers.
// The two families differ in the order of their arguments and in what they do with 0 hours: the first gives 0
// for hourly results, the second raises the arithmetic error.

double ToDailyWage(QStringView kind, double wage, double hours, double days);
double ToMonthlyWage(char kind, double wage, double hours, double days);
double ToHourlyWage(char kind, double wage, double hours, double days);

double WageToMonthly(char kind, double wage, double days, double hours);
double WageToDaily(char kind, double wage, double days, double hours);
double WageToHourly(char kind, double wage, double days, double hours);

double DailyToHourlyAmount(double value, double hours);
double HourlyToDailyAmount(double value, double hours);

// To whole days or amounts, with a tolerance: up unless the fraction is at most 0.041, down unless it is above 0.959.
void RoundUpWhole(double& amount);
void RoundDownWhole(double& amount);
