#pragma once

class TDataSet;

// The daily working hours of the wage code, or of the company if the wage code has none. Values above 24 are monthly
// hours, and are divided by 30.
double GetDailyHours(double codeHours, double companyHours);
double GetDailyHours(const TDataSet& Hesap, const TDataSet& Sirket);
