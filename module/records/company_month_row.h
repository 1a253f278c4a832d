#pragma once

class TDataSet;
class TXQuery;

// SIRKETAY keeps what the company was like in each month, for the declarations of that month. The query is opened on
// the row of the company's current period, as it is stored now; false when there is none yet.
bool OpenCompanyMonthRow(TXQuery& row, const TDataSet& PerGenel);
// The same, to be filled in and posted: a missing row is begun.
void EditCompanyMonthRow(TXQuery& row, const TDataSet& PerGenel);

// Rates and registration go from the card into the row of the month.
void CopyCardToMonthRow(const TDataSet& card, TXQuery& row);
