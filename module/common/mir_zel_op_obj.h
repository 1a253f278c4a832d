#pragma once

#include "framework/product_lines/zel_open_x.h"

class TDataSet;

// The payroll's handle on the accounting suite's automation server, for the books that a company names. Whoever has a
// choice asks UsesZelOpenX first.
//
//   const QString project = TMirZelOpObj(Sirket).rehberAc(projects);
class TMirZelOpObj : public ZelOpenXClient {
public:
    explicit TMirZelOpObj(const TDataSet& KodPrm, bool MoreQuery = false);

    // Raises EConvertError for a line whose branch is no number.
    void AddAccountRecordToList(IAccountIntegration& AccountIntegration, const Enteg_rec& MuhaGecRecord) const;

    const bool FMoreQuery;
};
