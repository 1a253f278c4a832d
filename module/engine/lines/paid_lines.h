#pragma once

#include "framework/foundation/sql_text.h"

// The payroll lines P with their items D, for a FROM. Each part of a month has the wage code that the employee had then
// (in M): what another code has left behind is not paid.
inline const Raw PaidLinesSql{
    u"TBLPUANTAJ P JOIN TBLSICILAY M ON M.ISYERI = P.ISYERI AND M.SICILNO = P.SICILNO AND M.YIL = P.YIL AND M.AY = "
    "P.AY AND M.AYICI = P.AYICI JOIN TBLHESAPDET D ON D.ISYERI = P.ISYERI AND D.HESAPKODU = M.HESAPKODU AND D.YIL = "
    "P.YIL AND D.AY = P.AY AND D.AYICI = P.AYICI AND D.TIP = P.TIP AND D.SIRA_NO = P.SIRA_NO"_s};

// The same of difference payrolls, with their totals F: YEDEK16 is the number of the month in which they were merged.
inline const Raw DifferenceLinesSql{
    u"TBLFPUANTAJ P JOIN TBLFPUAN F ON F.ISYERI = P.ISYERI AND F.SICILNO = P.SICILNO AND F.YIL = P.YIL AND F.AY = P.AY "
    "AND F.AYICI = P.AYICI"_s};
