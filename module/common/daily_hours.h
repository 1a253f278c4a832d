#pragma once

class TDataSet;

// The wage code's daily hours, or those of the company; above 24 they are monthly ones.
double GetDailyHours(double codeHours, double companyHours);
double GetDailyHours(const TDataSet& Hesap, const TDataSet& Sirket);
