#pragma once

class TDataSet;
class TXQuery;

// SIRKETAY keeps the company's values of each month, for the declarations of that month. Opens `row` on the row of the
// company's current period, as it is stored now. Returns false when there is none yet.
bool OpenCompanyMonthRow(TXQuery& row, const TDataSet& PerGenel);
// Opens the same row to be filled in and posted. If it is missing, a new row is inserted.
void EditCompanyMonthRow(TXQuery& row, const TDataSet& PerGenel);

// Copies rates and registration from the company's card to the row of the month.
void CopyCardToMonthRow(const TDataSet& card, TXQuery& row);
