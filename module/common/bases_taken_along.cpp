#include "module/common/bases_taken_along.h"

#include "framework/data/sql.h"
#include "module/common/months.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "platform/runtime/number_text.h"

BasesTakenAlong::BasesTakenAlong(const Raw& ofCards) : ofCards_(ofCards), before_(Read()) {}

BasesTakenAlong::Bases BasesTakenAlong::Read() const {
    return Read([](const TXQuery& row) { return Amount(row, u"MATRAH"); });
}

BasesTakenAlong::Bases BasesTakenAlong::Read(
    const std::function<std::optional<double>(const TXQuery& /*mover*/)>& baseOf) const {
    Bases bases;
    for (const TXQuery& row :
         Rows(Sql(u"SELECT S.ISYERI, S.SICILNO, S.SICGV_MAT MATRAH, G.ISYERI YENIISYERI, G.SICILNO YENISICIL, "
                  "G.GIRISTAR FROM SICIL S, TBLGIRCIK G WHERE %1 AND G.ESKI_ISYERI = S.ISYERI AND G.ESKI_SICILNO = "
                  "S.SICILNO AND G.GIRISTAR > S.CIKISTAR ORDER BY S.SICILNO",
                  ofCards_)))
        if (const std::optional<double> base = baseOf(row))
            bases[u"Personel %1 (işyeri %2), yeni sicili %3 (işyeri %4)"_s.arg(
                Text(row, u"SICILNO"), Text(row, u"ISYERI"), Text(row, u"YENISICIL"), Text(row, u"YENIISYERI"))] =
                *base;
    return bases;
}

void BasesTakenAlong::NoteChanges(BatchRun& run) const { NoteDifferences(run, before_); }

// The first month of a record begins with what it took along, and so does the first one after a return. In a month that
// the record has paid in before, it doesn't. Who begins there without a base brought none: that is another employer's,
// or another year's.
void BasesTakenAlong::NoteChangesSinceTransfer(BatchRun& run, int year) const {
    const auto taken = [year](const TXQuery& mover) -> std::optional<double> {
        const TDateTime entry = mover.FieldByName(u"GIRISTAR")->AsDateTime();
        if (DecodeDate(entry).year > year) return {};
        const Raw record(Sql(u"ISYERI = %1 AND SICILNO = %2", Text(mover, u"YENIISYERI"), Text(mover, u"YENISICIL")));
        const int begun = YearMonth::Of(entry).Number();
        TXQuery before(nullptr);
        int left = 0;
        if (before.RecSQL(Sql(u"SELECT CIKISTAR FROM TBLGIRCIK WHERE %1 AND GIRISTAR < %2 ORDER BY GIRISTAR DESC",
                              record, SqlDate(entry))))
            left = YearMonth::Of(before.Field(0)->AsDateTime()).Number();
        if (left == begun) return {};
        // The move may have been entered before that month was open, or after it was closed.
        std::optional<double> base;
        for (const TXQuery& month : Rows(
                 Sql(u"SELECT YIL, AY, GV_MAT, (SELECT COUNT(*) FROM TBLSICILAY P WHERE P.ISYERI = M.ISYERI AND "
                     "P.SICILNO = M.SICILNO AND P.YIL = M.YIL AND P.AY = M.AY AND P.AYICI > 0) BOLUM FROM TBLSICILAY M "
                     "WHERE %1 AND AYICI = 0 AND YIL = %2 AND YIL * 12 + AY > %3 ORDER BY AY",
                     record, year, left))) {
            if (base && Count(month, u"YIL") * 12 + Count(month, u"AY") > begun) break;
            base = Count(month, u"BOLUM") > 0 ? 0 : Amount(month, u"GV_MAT");
        }
        return base == 0 ? std::nullopt : base;
    };
    NoteDifferences(run, Read(taken));
}

void BasesTakenAlong::NoteDifferences(BatchRun& run, const Bases& taken) const {
    constexpr qsizetype most = 20;  // as a message has room for, after many have moved together
    const Bases now = Read();
    QStringList changed;
    for (const auto& [who, base] : taken.asKeyValueRange())
        if (const double change = RoundAmount(now.value(who, base) - base); change != 0)
            changed.append(u"%1: vergi matrahı %2 değişti."_s.arg(who, FloatToText(change)));
    if (changed.isEmpty()) return;
    QStringList lines = changed.mid(0, most);
    if (changed.size() > most) lines.append(u"... ve %1 kişi daha."_s.arg(changed.size() - most));
    run.Note(lines.join(u"\r\n") +
             u"\r\nYeni işyerindeki devir bilgilerini de 25 numaralı programda düzeltiniz, ay içinde geçtiyse asgari "
             "ücret terkinlerini de."_s);
}
