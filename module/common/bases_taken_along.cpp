#include "module/common/bases_taken_along.h"

#include "framework/data/sql.h"
#include "module/common/months.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "platform/runtime/number_text.h"

BasesTakenAlong::BasesTakenAlong(const Raw& ofCards) : ofCards_(ofCards), before_(Read()) {}

BasesTakenAlong::Bases BasesTakenAlong::Read() const { return Read(Raw(u"S.SICGV_MAT"_s), Raw(QString()), ofCards_); }

BasesTakenAlong::Bases BasesTakenAlong::Read(const Raw& base, const Raw& moreTables, const Raw& condition) const {
    Bases bases;
    for (const TXQuery& row :
         Rows(Sql(u"SELECT S.ISYERI, S.SICILNO, %1 MATRAH, G.ISYERI YENIISYERI, G.SICILNO YENISICIL FROM SICIL S, "
                  "TBLGIRCIK G%2 WHERE %3 AND G.ESKI_ISYERI = S.ISYERI AND G.ESKI_SICILNO = S.SICILNO AND G.GIRISTAR > "
                  "S.CIKISTAR ORDER BY S.SICILNO",
                  base, moreTables, condition)))
        bases[u"Personel %1 (işyeri %2), yeni sicili %3 (işyeri %4)"_s.arg(
            Text(row, u"SICILNO"), Text(row, u"ISYERI"), Text(row, u"YENISICIL"), Text(row, u"YENIISYERI"))] =
            Amount(row, u"MATRAH");
    return bases;
}

void BasesTakenAlong::NoteChanges(BatchRun& run) const { NoteDifferences(run, before_); }

// The first month of a new record begins with what it took along. Who came back to an old one isn't looked at, nor who
// begins there without a base: that is another employer's, or another year's.
void BasesTakenAlong::NoteChangesSinceTransfer(BatchRun& run, int year) const {
    const Raw isFirstMonth(Sql(
        u"%1 AND M.ISYERI = G.ISYERI AND M.SICILNO = G.SICILNO AND M.YIL = %2 AND M.AYICI = 0 AND M.GV_MAT <> 0 AND "
        "G.GIRISTAR < %3 AND NOT EXISTS (SELECT E.SICILNO FROM TBLSICILAY E WHERE E.ISYERI = M.ISYERI AND E.SICILNO "
        "= M.SICILNO AND (E.YIL * 100 + E.AY < M.YIL * 100 + M.AY OR (E.YIL = M.YIL AND E.AY = M.AY AND E.AYICI > "
        "0)))",
        ofCards_, year, SqlDate(YearMonth{year + 1, 1}.FirstDay())));
    NoteDifferences(run, Read(Raw(u"M.GV_MAT"_s), Raw(u", TBLSICILAY M"_s), isFirstMonth));
}

void BasesTakenAlong::NoteDifferences(BatchRun& run, const Bases& taken) const {
    const Bases now = Read();
    for (const auto& [who, base] : taken.asKeyValueRange())
        if (const double change = RoundAmount(now.value(who, base) - base); change != 0)
            run.Note(u"%1: vergi matrahı %2 değişti. "_s.arg(who, FloatToText(change)) +
                     u"Yeni işyerindeki devir bilgilerini de 25 numaralı programda düzeltiniz, "
                     "ay içinde geçtiyse asgari ücret terkinlerini de."_s);
}
