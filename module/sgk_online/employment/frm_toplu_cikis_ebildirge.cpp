#include "module/sgk_online/employment/frm_toplu_cikis_ebildirge.h"

#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/reports/selection_sql.h"
#include "module/common/row_dates.h"
#include "module/common/row_texts.h"
#include "module/sgk_online/declarations.h"

#include "module/sgk_online/employment/frm_toplu_cikis_ebildirge.form.inc"

namespace {
const ProgramForm<TFrmTopluCikisEBildirge> registration;

// Their cards, by which the exits are selected, tell of the new employment. What the institution has accepted before he
// came back is done.
QStringList NotesOnThoseWhoCameBack(YearMonth month, const QString& companies, const QString& employees) {
    constexpr int mostNamed = 20;
    QStringList notes;
    for (const TXQuery& row : Rows(Sql(
             u"SELECT E.SICILNO, E.ADI, E.SOYADI, G.CIKISTAR FROM (SELECT * FROM GIRCIK WHERE %1 AND %2) G JOIN "
             "SICIL E ON E.ISYERI = G.ISYERI AND E.SICILNO = G.SICILNO WHERE G.CIKISTAR BETWEEN %3 AND %4 AND "
             "G.GIRISTAR < E.GIRISTAR AND NOT EXISTS (SELECT 1 FROM TBLISTENCIKISLOG L WHERE L.ISYERI = G.ISYERI AND "
             "L.SICILNO = G.SICILNO AND L.CIKISTAR = G.CIKISTAR AND L.HATAKODU = 0 AND L.ISLEMSONUCU = 0) "
             "ORDER BY G.CIKISTAR, E.SICILNO",
             Raw(companies), Raw(employees), SqlDate(month.FirstDay()), SqlDate(month.LastDay()))))
        notes.append(Text(row, u"SICILNO") + u' ' + NameOf(row) + u' ' +
                     DateText(row.FieldByName(u"CIKISTAR")->AsDateTime()));
    if (notes.isEmpty()) return {};
    const QString head =
        u"Yeniden işe giren %1 personelin önceki çıkışı burada yoktur, SGK'nın sayfasından bildirilmelidir:"_s.arg(
            notes.size());
    return QStringList{head} + notes.mid(0, mostNamed);
}

}  // namespace

void TFrmTopluCikisEBildirge::FormShow(TObject* Sender) {
    constexpr int exitDateText = 594;
    TTopluBildirgeForm::FormShow(Sender);
    Rapor_bazinda_kisitlar[0] = {
        quint8(CikisTarIndex), IsAtMost, DateToSQL(false, LastDayOfPeriod(*sirket)), true, true, exitDateText};
    Rapor_bazinda_kisitlar[1] = {
        quint8(CikisTarIndex), IsAtLeast, DateToSQL(false, FirstDayOfPeriod(*sirket)), true, true, exitDateText};
}

QStringList TFrmTopluCikisEBildirge::Declare(const EmploymentSelection& selection) {
    const QStringList leftOut = NotesOnCompaniesInOtherMonths(selection.month, selection.cards);
    const std::vector<zelSrvEmpOutRec> exits = ReadExits(selection);
    QStringList lines = Deliver(exits, SendEmploymentExits, u"IstenCikis"_s);
    // Who left before has no payroll any more from which his last two months could be stated.
    if (exits.empty())
        lines.append(
            u"Burada yalnız %1 içinde ayrılanlar bildirilir. Daha önce ayrılanları süresi geçmeden SGK'nın "
            "sayfasından bildiriniz."_s.arg(selection.month.Caption()));
    QString employees = u"1 = 1"_s;
    for (const auto& [bound, kind] : {std::pair{sicilno1, IsAtLeast}, {sicilno2, IsAtMost}})
        if (!bound->Text().isEmpty())
            employees += u" AND "_s + CompareColumn(u"SICILNO"_s, kind, QuotedSQLStr(bound->Text()));
    return lines + leftOut + NotesOnThoseWhoCameBack(selection.month, IsyeriKisit(), employees);
}

#include "moc_frm_toplu_cikis_ebildirge.cpp"
