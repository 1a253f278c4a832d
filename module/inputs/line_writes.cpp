#include "module/inputs/line_writes.h"

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/payroll_settings.h"
#include "module/engine/lines/line_amounts.h"
#include "module/engine/lines/wage_rounding.h"

namespace {

enum TextNo { NoSuchLineText = 1511 };

}  // namespace

QSet<QString> EmployeesWithLine(const CompanyMonth& month, ItemKey item) {
    QSet<QString> employees;
    for (const TXQuery& line : Rows(Sql(u"SELECT SICILNO FROM PUANTAJ WHERE %1 AND TIP = %2 AND SIRA_NO = %3",
                                        month.Condition(), item.tip, item.sira_no)))
        employees.insert(DatabaseKey(Text(line, u"SICILNO")));
    return employees;
}

QString MissingLineText(ItemKey item) { return item.Caption() + u' ' + GetIdText(NoSuchLineText); }

QString MissingLineNote(const QString& employee, ItemKey item) {
    return u"Personel %1: %2"_s.arg(employee, MissingLineText(item));
}

bool PrepareHesapQueries(TXQuery& Hesap, TXQuery& HesapDet, const TDataSet& SicilAy, ItemKey item) {
    const Raw ofCode{
        Sql(u"%1 AND HESAPKODU = %2", CompanyMonth::OfRow(SicilAy).Condition(), Text(SicilAy, u"HESAPKODU"))};
    return HesapDet.RecSQL(
               Sql(u"SELECT * FROM HESAPDET WHERE %1 AND TIP = %2 AND SIRA_NO = %3", ofCode, item.tip, item.sira_no)) &&
           Hesap.RecSQL(Sql(u"SELECT * FROM HESAP WHERE %1", ofCode));
}

void CalculateStoredLine(const EmployeeMonth& month, ItemKey item, const TDataSet& Sirket) {
    // A later gross-up would go by the net of the former value.
    const Raw withoutNet{item.IsEarning() ? u"NETI = 0, "_s : QString()};
    ExecuteSql(
        Sql(u"UPDATE PUANTAJ SET %6TUTAR = %1tutarhesapla(isyeri,sicilno,yil,ay,ayici,tip,sira_no,%2,%3,Deger,"
            "'H',%4,'H') WHERE %5",
            Raw(GetDboPrefix()), Count(Sirket, u"HESAPLANDI"), Count(Sirket, u"HESAPLANACAK"), AmountDecimals(),
            LineCondition(month, item), withoutNet));
    CopyAmountToNet(month, item);
}

void CopyAmountToNet(const EmployeeMonth& month, ItemKey item) {
    ExecuteSql(
        Sql(u"UPDATE PUANTAJ SET NETI = TUTAR WHERE %1 AND TIP <> 4 AND EXISTS (SELECT D.TIP FROM SICILAY M, "
            "HESAPDET D WHERE %2 AND %3 AND D.HESAPKODU = M.HESAPKODU AND D.TIP = %4 AND D.SIRA_NO = %5 AND "
            "D.IYEDEK2 = 1 AND D.CARPAN IN (%6))",
            LineCondition(month, item), month.Condition(u"M"), month.CompanyMonth::Condition(u"D"), item.tip,
            item.sira_no, KindsSql(NetKinds)));
}

void SettleWageRoundingOf(const CompanyMonth& month, const QStringList& employees) {
    constexpr qsizetype longestList = 500;  // one of the servers takes no more than a thousand
    for (qsizetype first = 0; first < employees.size(); first += longestList)
        SettleWageRounding(month, Sql(u"P.SICILNO IN (%1)", employees.mid(first, longestList)));
}
