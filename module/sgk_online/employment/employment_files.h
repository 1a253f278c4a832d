#pragma once

#include <span>

#include "module/sgk_online/employment/employment_records.h"
#include "platform/services/xml.h"

class TExcelWriter;

// The file that the institution's portal takes. All records are of one company.
XmlDocument EmploymentXml(std::span<const zelSrvEmpInRec> entries);
XmlDocument EmploymentXml(std::span<const zelSrvEmpOutRec> exits);

// The same as a spreadsheet: headings, then a row for each record; with room for the institution's answers.
constexpr int FirstEmploymentRow = 2;
constexpr int FirstEntryResultColumn = 25, FirstExitResultColumn = 27;
void WriteEmploymentSheet(TExcelWriter& sheet, std::span<const zelSrvEmpInRec> entries, bool withResults);
void WriteEmploymentSheet(TExcelWriter& sheet, std::span<const zelSrvEmpOutRec> exits, bool withResults);
