#pragma once

#include "framework/foundation/sql_text.h"

// For a FROM clause: payroll lines P with their items D. Each part of a month is joined to the wage code that the
// employee had then (in M), because lines left over from another code aren't paid.
inline const Raw PaidLinesSql{
    u"TBLPUANTAJ P JOIN TBLSICILAY M ON M.ISYERI = P.ISYERI AND M.SICILNO = P.SICILNO AND M.YIL = P.YIL AND M.AY = "
    "P.AY AND M.AYICI = P.AYICI JOIN TBLHESAPDET D ON D.ISYERI = P.ISYERI AND D.HESAPKODU = M.HESAPKODU AND D.YIL = "
    "P.YIL AND D.AY = P.AY AND D.AYICI = P.AYICI AND D.TIP = P.TIP AND D.SIRA_NO = P.SIRA_NO"_s};

// For a FROM clause: lines P of difference payrolls with their totals F. The column F.YEDEK16 has the number of the
// month in which they were merged.
inline const Raw DifferenceLinesSql{
    u"TBLFPUANTAJ P JOIN TBLFPUAN F ON F.ISYERI = P.ISYERI AND F.SICILNO = P.SICILNO AND F.YIL = P.YIL AND F.AY = P.AY "
    "AND F.AYICI = P.AYICI"_s};
