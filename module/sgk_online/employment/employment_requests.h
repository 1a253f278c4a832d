#pragma once

#include "module/sgk_online/employment/employment_records.h"
#include "module/sgk_online/services/sgk_services.h"

// What the institution would refuse in a record, as texts for the clerk.
QStringList CheckEmploymentEntry(const zelSrvEmpInRec& entry);
QStringList CheckEmploymentExit(const zelSrvEmpOutRec& exit);

// Of a record without findings, whose company has credentials.
sgk4AIseGirisParametre EntryRequest(const zelSrvEmpInRec& entry);
sgk4AIstenCikisParametre ExitRequest(const zelSrvEmpOutRec& exit);

QString FormatSgkDate(TDateTime date);        // "07.03.2023"
TDateTime ParseSgkDate(const QString& text);  // 0 for anything else
