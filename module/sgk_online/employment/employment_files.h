#pragma once

#include <span>

#include "module/sgk_online/employment/employment_records.h"
#include "platform/services/xml.h"

class TExcelWriter;

// Makes the XML file that SGK's portal accepts. All records must be of one company.
XmlDocument EmploymentXml(std::span<const zelSrvEmpInRec> entries);
XmlDocument EmploymentXml(std::span<const zelSrvEmpOutRec> exits);

// Writes the records as a spreadsheet: a row of headings, then one row for each record. `withResults` adds empty
// columns for SGK's answers.
constexpr int FirstEmploymentRow = 2;
constexpr int FirstEntryResultColumn = 25, FirstExitResultColumn = 27;
void WriteEmploymentSheet(TExcelWriter& sheet, std::span<const zelSrvEmpInRec> entries, bool withResults);
void WriteEmploymentSheet(TExcelWriter& sheet, std::span<const zelSrvEmpOutRec> exits, bool withResults);
