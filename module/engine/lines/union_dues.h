#pragma once

class TDataSet;

// The monthly dues of the employee's union.
double CalculateUnionDues(const TDataSet& Sicil, double CalismaGunu, double GunlukSaat);
// Whether the union takes the same dues whatever the wage is.
bool HasFixedUnionDues(const TDataSet& Sicil);
