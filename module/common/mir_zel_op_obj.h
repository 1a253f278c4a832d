#pragma once

#include "framework/product_lines/zel_open_x.h"

class TDataSet;

// The payroll's connection to the accounting suite's automation server, for the books that a company names. Code that
// can also read the accounting database itself checks UsesZelOpenX first.
//
//   const QString project = TMirZelOpObj(Sirket).rehberAc(projects);
class TMirZelOpObj : public ZelOpenXClient {
public:
    explicit TMirZelOpObj(const TDataSet& KodPrm, bool MoreQuery = false);

    // Raises EConvertError when the branch code is not a number.
    void AddAccountRecordToList(IAccountIntegration& AccountIntegration, const Enteg_rec& MuhaGecRecord) const;

    const bool FMoreQuery;
};
