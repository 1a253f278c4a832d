#include "module/common/bases_taken_along.h"

#include "framework/data/sql.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "platform/runtime/number_text.h"

BasesTakenAlong::BasesTakenAlong(const Raw& ofCards) : ofCards_(ofCards), before_(Read()) {}

QMap<QString, double> BasesTakenAlong::Read() const {
    QMap<QString, double> bases;
    for (const TXQuery& row :
         Rows(Sql(u"SELECT S.ISYERI, S.SICILNO, S.SICGV_MAT, G.ISYERI YENIISYERI, G.SICILNO YENISICIL FROM SICIL S, "
                  "TBLGIRCIK G WHERE %1 AND G.ESKI_ISYERI = S.ISYERI AND G.ESKI_SICILNO = S.SICILNO AND G.GIRISTAR > "
                  "S.CIKISTAR ORDER BY S.SICILNO",
                  ofCards_)))
        bases[u"Personel %1 (işyeri %2), yeni sicili %3 (işyeri %4)"_s.arg(
            Text(row, u"SICILNO"), Text(row, u"ISYERI"), Text(row, u"YENISICIL"), Text(row, u"YENIISYERI"))] =
            Amount(row, u"SICGV_MAT");
    return bases;
}

void BasesTakenAlong::NoteChanges(BatchRun& run) const {
    const QMap<QString, double> now = Read();
    for (const auto& [who, base] : before_.asKeyValueRange())
        if (const double change = RoundAmount(now.value(who, base) - base); change != 0)
            run.Note(
                u"%1: vergi matrahı %2 değişti. Yeni işyerindeki devir bilgilerini de (program 25) düzeltiniz."_s.arg(
                    who, FloatToText(change)));
}
