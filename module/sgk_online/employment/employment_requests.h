#pragma once

#include "module/sgk_online/employment/employment_records.h"
#include "module/sgk_online/services/sgk_services.h"

// Return the errors for which SGK would refuse the record, as texts for the clerk.
QStringList CheckEmploymentEntry(const zelSrvEmpInRec& entry);
QStringList CheckEmploymentExit(const zelSrvEmpOutRec& exit);

// Make the request to SGK's service. The record must be without errors, and its company must have SGK credentials.
sgk4AIseGirisParametre EntryRequest(const zelSrvEmpInRec& entry);
sgk4AIstenCikisParametre ExitRequest(const zelSrvEmpOutRec& exit);

QString FormatSgkDate(TDateTime date);        // "07.03.2023"
TDateTime ParseSgkDate(const QString& text);  // 0 if the text isn't such a date
