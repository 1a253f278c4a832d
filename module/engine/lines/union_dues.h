#pragma once

class TDataSet;

// The monthly dues of the employee's union.
double CalculateUnionDues(const TDataSet& Sicil, double CalismaGunu, double GunlukSaat);
bool HasFixedUnionDues(const TDataSet& Sicil);
