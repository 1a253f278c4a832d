#pragma once

class TDataSet;

// The monthly dues of the employee's union.
double CalculateUnionDues(const TDataSet& Sicil, double CalismaGunu, double GunlukSaat);
// Whether the employee's union takes the same dues from every wage.
bool HasFixedUnionDues(const TDataSet& Sicil);
