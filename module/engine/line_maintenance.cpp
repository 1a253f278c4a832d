/*
 * Creates, prices and deletes the payroll lines of one employee month in PUANTAJ, and keeps his
 * severance amounts in KIDEMPUA in step. The items of his account decide which lines there are,
 * and a Month carries the period and the quoted keys that the statements are built from.
 * CreateDayEarningLines has missing lines made before it prices them one by one through
 * CalculateLineAmount, while UpdateLinesByCarpan lets functions in the database price the lines of
 * chosen formula letters. The statements that change PUANTAJ here run only if RunningProgramMay
 * allows it, and a refusal isn't reported.
 */
#include "module/engine/line_maintenance.h"

#include "framework/data/conn_transactions.h"
#include "framework/data/zsp_call.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/sql_dialect.h"
#include "module/engine/line_amounts.h"
#include "module/engine/parameter_row.h"
#include "module/engine/payroll_numbers.h"
#include "module/engine/payroll_settings.h"
#include "module/engine/payroll_utility.h"

namespace {

const QString DayItems = u" AND TIP = 1 AND SSK_GUN IN('N','T','G')"_s;

// Uses the given year and month only if neither is 0, otherwise the company's current month: 2024
// with month 0 is ignored. The texts are quoted already and go into statements as they are.
struct Month {
    Month(const TDataSet& SicilAy, const TDataSet& Sirket, int Yil, int Ay)
        : year(Yil != 0 && Ay != 0 ? Yil : Count(Sirket, u"SIMDIKIYIL")),
          month(Yil != 0 && Ay != 0 ? Ay : Count(Sirket, u"SIMDIKIAY")),
          company(QuotedSQLStr(Text(Sirket, u"ISYERI"))),
          employee(QuotedSQLStr(Text(SicilAy, u"SICILNO"))),
          code(QuotedSQLStr(Text(SicilAy, u"HESAPKODU"))) {}

    // `prefix` is a table alias with its dot, needed where a subquery reads a second table with
    // the same column names.
    QString OfPeriod(const QString& prefix = {}) const {
        return u"%1ISYERI=%2 AND %1YIL=%3 AND %1AY=%4 AND %1AYICI=0"_s.arg(prefix, company).arg(year).arg(month);
    }
    QString OfEmployee(const QString& prefix = {}) const {
        return OfPeriod(prefix) + u" AND %1SICILNO=%2"_s.arg(prefix, employee);
    }
    QString OfItems() const { return OfPeriod() + u" AND HESAPKODU="_s + code; }

    const int year;
    const int month;
    const QString company;
    const QString employee;
    const QString code;
};

// He comes after this month: his lines wait without values.
void InsertEmptyLines(const Month& m, bool dayItemsOnly) {
    if (!RunningProgramMay(ChangeKind::Insert, m.year, m.month)) return;
    // NOT EXISTS leaves lines that are there already untouched, so a repeated call adds no
    // duplicates.
    TXQuery(nullptr).Execute(u"INSERT INTO PUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO) SELECT ISYERI, "_s +
                             m.employee + u", YIL, AY, AYICI, TIP, SIRA_NO FROM HESAPDET WHERE "_s + m.OfItems() +
                             (dayItemsOnly ? DayItems : QString()) +
                             u" AND NOT EXISTS (SELECT P.TIP FROM PUANTAJ P WHERE "_s + m.OfEmployee(u"P."_s) +
                             u" AND P.TIP=HESAPDET.TIP AND P.SIRA_NO=HESAPDET.SIRA_NO)"_s);
}

void CalculateLines(const Month& m, const TDataSet& Sicil, const TDataSet& SicilAy, const TDataSet& Hesap,
                    const TDataSet& Sirket, bool dayItemsOnly) {
    TXQuery items(nullptr);
    TXQuery lines(nullptr);
    // Both queries need this order, because the loop below walks them side by side and moves
    // forward only.
    const QString order = u" ORDER BY TIP, SIRA_NO"_s;
    if (!items.RecSQL(u"SELECT * FROM HESAPDET WHERE "_s + m.OfItems() + (dayItemsOnly ? DayItems : QString()) + order))
        return;
    lines.RecSQL(u"SELECT * FROM PUANTAJ WHERE "_s + m.OfEmployee() + order);
    const bool mayChange = RunningProgramMay(ChangeKind::Change, m.year, m.month);

    TXQuery update(nullptr);
    bool first = true;
    for (; !items.Eof(); items.Next()) {
        const auto isBefore = [&] {
            const int type = Count(lines, u"TIP") - Count(items, u"TIP");
            return type < 0 || (type == 0 && Count(lines, u"SIRA_NO") < Count(items, u"SIRA_NO"));
        };
        while (!lines.Eof() && isBefore()) lines.Next();
        const bool matches = !lines.Eof() && Count(lines, u"TIP") == Count(items, u"TIP") &&
                             Count(lines, u"SIRA_NO") == Count(items, u"SIRA_NO");
        if (matches) {
            // Days that an earlier part of the month has paid.
            const double paid = Count(SicilAy, u"DEV_NORMAL_GUN") + Count(SicilAy, u"DEV_IZIN_GUN");
            // Just the very first item, and only if it is of type 1 with N, is shortened: 30 days
            // with 12 paid become 18, and more paid than present gives 0.
            if (first && paid > 0 && Count(items, u"TIP") == 1 && Text(items, u"SSK_GUN") == u"N")
                lines.FieldByName(u"DEGER")->SetAsFloat(ZeroIfNegative(Amount(lines, u"DEGER") - paid));
            // Writes to the fetched row alone; the UPDATE below stores it. Passing false leaves it
            // to HESAPLANACAK whether fixed items are set.
            CalculateLineAmount({lines, items, Sicil, SicilAy, Hesap, Sirket}, false, Count(Sirket, u"HESAPLANACAK"));
            if (mayChange)
                update.Execute(
                    u"UPDATE PUANTAJ SET TUTAR=%1, DEGER=%2, NETI=%3 WHERE %4 AND TIP=%5 AND SIRA_NO=%6"_s.arg(
                        FloatToDisplayStr(Amount(lines, u"TUTAR")), FloatToDisplayStr(Amount(lines, u"DEGER")),
                        FloatToDisplayStr(Amount(lines, u"NETI")), m.OfEmployee(), Text(items, u"TIP"),
                        Text(items, u"SIRA_NO")));
        }
        first = false;
    }
}

// An item that gives nothing now keeps what it gave before.
void CalculateSeveranceItems(const Month& m, const TDataSet& Sicil, const TDataSet& SicilAy, const TDataSet& Hesap,
                             const TDataSet& Sirket) {
    const QString ofEmployee = u"ISYERI=%1 AND SICILNO=%2"_s.arg(m.company, m.employee);
    TXQuery items(nullptr);
    if (!items.RecSQL(u"SELECT * FROM KIDEMDET WHERE ISYERI=%1 AND HESAPKODU=%2"_s.arg(m.company, m.code))) return;
    TXQuery fixedAmounts(nullptr);
    fixedAmounts.RecSQL(u"SELECT * FROM SABITKYK WHERE "_s + ofEmployee);
    TXQuery query(nullptr);
    ConnTransaction transaction;
    for (; !items.Eof(); items.Next()) {
        const int type = Count(items, u"TIP");
        const int number = Count(items, u"SIRA_NO");
        const QString ofItem = ofEmployee + u" AND TIP=%1 AND SIRA_NO=%2"_s.arg(type).arg(number);
        // Has to be read before the delete, since it is stored again if the new amount is 0.
        const double before =
            query.RecSQL(u"SELECT TUTAR FROM KIDEMPUA WHERE "_s + ofItem) ? Amount(query, u"TUTAR") : 0;
        query.Execute(u"DELETE FROM KIDEMPUA WHERE "_s + ofItem);

        const std::unique_ptr<TDataSet> line =
            MakeScratchLine(Text(Sirket, u"ISYERI"), Text(SicilAy, u"SICILNO"), type, number);
        CalculateLineAmountByCarpan({*line, items, Sicil, SicilAy, Hesap, Sirket}, fixedAmounts);
        double amount = Amount(*line, u"TUTAR");
        // Type 2 counts only for an employee who has a fixed amount of his own for the item;
        // otherwise the amount becomes 0 and the previous one is kept.
        if (type == 2 && amount > 0 &&
            !(query.RecSQL(u"SELECT TUTAR FROM SABITKYK WHERE "_s + ofItem) && Amount(query, u"TUTAR") != 0))
            amount = 0;
        // A negative amount stores nothing, and as the old row is gone, the item ends up without
        // one.
        if (amount < 0) continue;
        query.Execute(u"INSERT INTO KIDEMPUA (ISYERI,SICILNO,TIP,SIRA_NO,TUTAR) VALUES (%1,%2,%3,%4,%5)"_s
                          .arg(m.company, m.employee)
                          .arg(type)
                          .arg(number)
                          .arg(FloatToDisplayStr(amount == 0 ? before : amount)));
    }
    transaction.Commit();
}

}  // namespace

void CreateDayEarningLines(const TDataSet& Sicil, const TDataSet& SicilAy, const TDataSet& Hesap,
                           const TDataSet& Sirket, bool DayItemsOnly, int Yil, int Ay) {
    const Month m(SicilAy, Sirket, Yil, Ay);
    const TDateTime entry = Sicil.FieldByName(u"GIRISTAR")->AsDateTime();
    if (entry > LastDayOfMonth(m.year, m.month)) {
        InsertEmptyLines(m, DayItemsOnly);
    } else {
        TXQuery firstItem(nullptr);
        // Looks at the first item by type and number. If that one is priced by day or month, an
        // hourly employee is passed on below as monthly.
        const bool paidByTime =
            firstItem.RecSQL(u"SELECT CARPAN FROM HESAPDET WHERE "_s + m.OfItems() + u" ORDER BY TIP, SIRA_NO"_s) &&
            (Text(firstItem, u"CARPAN") == u"G" || Text(firstItem, u"CARPAN") == u"A");
        const char kind = Letter(SicilAy, u"UCRET_NEVI", 'A');
        CreateMissingPuantajRows(m.year, m.month, Text(Sirket, u"ISYERI"), entry, GetDailyHours(Hesap, Sirket),
                                 MissingLines::WithDays, Sicil.FieldByName(u"CIKISTAR")->AsDateTime(),
                                 paidByTime && kind == 'S' ? 'A' : kind, Text(SicilAy, u"HESAPKODU"),
                                 Text(SicilAy, u"SICILNO"));
        // CalculateLines updates rows that exist and adds none, so the missing ones must be
        // created first.
        CalculateLines(m, Sicil, SicilAy, Hesap, Sirket, DayItemsOnly);
    }
    CalculateSeveranceItems(m, Sicil, SicilAy, Hesap, Sirket);
}

// Works on the company's current month and, without DayItemsOnly, deletes every line that the
// employee has in it. False means that the statement failed; a refused permission gives true.
bool DeleteDayEarningLines(const TDataSet& SicilAy, const TDataSet& Sirket, const TDataSet& Hesap, bool DayItemsOnly) {
    const Month m(SicilAy, Sirket, 0, 0);
    if (!RunningProgramMay(ChangeKind::Delete, m.year, m.month)) return true;
    const QString ofItems =
        u" AND TIP = 1 AND SIRA_NO IN (SELECT SIRA_NO FROM HESAPDET WHERE HESAPKODU=%1 AND %2%3)"_s.arg(
            QuotedSQLStr(Text(Hesap, u"HESAPKODU")), m.OfPeriod(), DayItems);
    try {
        TXQuery(nullptr).Execute(u"DELETE FROM PUANTAJ WHERE "_s + m.OfEmployee() +
                                 (DayItemsOnly ? ofItems : QString()));
        return true;
    } catch (const Exception&) {
        return false;
    }
}

// Reprices the lines whose item has one of the given letters; empty Letters means all. Z is a case
// of its own that clears the net amounts of certain type 3 lines. The steps build on each other:
// DEGER has to be right before TUTAR is calculated from it, and NETI is copied after that.
void UpdateLinesByCarpan(const QString& Letters, const TDataSet& SicilAy, const TDataSet& Hesap, const TDataSet& Sirket,
                         char PreviousWageKind) {
    const Month m(SicilAy, Sirket, 0, 0);
    // The formula letter is in the item, not in the line, so each line is matched to its item.
    // `condition` must begin with AND.
    const auto whereItem = [&m](const QString& condition) {
        return m.OfEmployee() +
               u" AND EXISTS (SELECT D.TIP FROM HESAPDET D WHERE %1 AND D.HESAPKODU=%2 AND D.TIP=PUANTAJ.TIP AND "
               "D.SIRA_NO=PUANTAJ.SIRA_NO%3)"_s.arg(m.OfPeriod(u"D."_s), m.code, condition);
    };
    // A refusal must not leave new values with old amounts.
    if (!RunningProgramMay(ChangeKind::Change, m.year, m.month)) return;
    ConnTransaction transaction;
    TXQuery query(nullptr);
    if (Letters == u"Z") {
        query.Execute(u"UPDATE PUANTAJ SET NETI=0 WHERE TIP=3 AND "_s + whereItem(u" AND D.FYEDEK2>0"_s));
        transaction.Commit();
        return;
    }

    for (const QChar children : u"CIRLKO"_s) {
        if (!Letters.isEmpty() && !Letters.contains(children)) continue;
        TZSPCall call(nullptr);
        call.StoredProcName = u"COCUKDEGERKAYDET"_s;
        const QStringList arguments = {u'$' + Text(Sirket, u"ISYERI"), u'$' + Text(SicilAy, u"SICILNO"),
                                       u'#' + QString::number(m.year), u'#' + QString::number(m.month),
                                       u'$' + QString(children)};
        for (int i = 0; i < arguments.size(); ++i) call.SetParams(i, arguments[i]);
        call.Run();
    }

    const char kind = Letter(SicilAy, u"UCRET_NEVI", 'A');
    if (kind != PreviousWageKind && (kind == 'S' || PreviousWageKind == 'S')) {
        const double hours = GetDailyHours(Hesap, Sirket);
        // DEGER of a U item is in hours for hourly wages and in days for others: 30 days at 7.5
        // hours become 225. A change between monthly and daily needs nothing. On the way back from
        // hours, zero daily hours leave the value as it is instead of dividing by zero.
        const double factor = kind == 'S' ? hours : hours != 0 ? 1 / hours : 1;
        query.Execute(u"UPDATE PUANTAJ SET DEGER=DEGER*"_s + FloatToDisplayStr(factor) + u" WHERE "_s +
                      whereItem(u" AND D.CARPAN='U'"_s));
    }

    // The bare column name suits the query on KIDEMDET further down; for PUANTAJ it is changed to
    // D.CARPAN. BV gives AND (CARPAN='B' OR CARPAN='V').
    QStringList conditions;
    for (const QChar letter : Letters) conditions.append(u"CARPAN="_s + QuotedSQLStr(QString(letter)));
    const QString chosen = conditions.isEmpty() ? QString() : u" AND ("_s + conditions.join(u" OR "_s) + u')';
    const QString chosenItem = whereItem(QString(chosen).replace(u"CARPAN"_s, u"D.CARPAN"_s));
    query.Execute(
        u"UPDATE PUANTAJ SET NETI=0, "
        u"TUTAR=%1TUTARHESAPLA(ISYERI,SICILNO,YIL,AY,AYICI,TIP,SIRA_NO,%2,%3,DEGER,'H',%4,'H') "
        "WHERE %5"_s.arg(GetDboPrefix(), QString::number(Count(Sirket, u"HESAPLANDI")),
                         QString::number(Count(Sirket, u"HESAPLANACAK")), QString::number(AmountDecimals()),
                         chosenItem));
    // A statement of its own, because within one UPDATE the TUTAR on the right-hand side would
    // still be the old amount.
    query.Execute(u"UPDATE PUANTAJ SET NETI=TUTAR WHERE TIP<>4 AND "_s +
                  whereItem(QString(chosen).replace(u"CARPAN"_s, u"D.CARPAN"_s) +
                            u" AND D.IYEDEK2=1 AND D.CARPAN IN('B','M','C','O','I','R','L','K','V','H','T')"_s));

    // Severance has an account code of its own, taken from KIDEM instead of the employee month.
    const QString severanceItems =
        u"KIDEMDET WHERE ISYERI=%1 AND HESAPKODU=(SELECT KIDHESAPKODU FROM KIDEM WHERE ISYERI=%1 "
        "AND SICILNO=%2)%3"_s.arg(m.company, m.employee, chosen);
    const QString ofEmployee = u"ISYERI=%1 AND SICILNO=%2"_s.arg(m.company, m.employee);
    TXQuery items(nullptr);
    for (items.RecSQL(u"SELECT TIP, SIRA_NO FROM "_s + severanceItems); !items.Eof(); items.Next()) {
        const QString key = Text(items, u"TIP") + u',' + Text(items, u"SIRA_NO");
        // Renews rows that exist and adds none.
        if (!query.RecSQL(u"SELECT TIP FROM KIDEMPUA WHERE %1 AND TIP=%2 AND SIRA_NO=%3"_s.arg(
                ofEmployee, Text(items, u"TIP"), Text(items, u"SIRA_NO"))))
            continue;
        query.Execute(u"DELETE FROM KIDEMPUA WHERE %1 AND TIP=%2 AND SIRA_NO=%3"_s.arg(ofEmployee, Text(items, u"TIP"),
                                                                                       Text(items, u"SIRA_NO")));
        query.Execute(
            u"INSERT INTO KIDEMPUA (ISYERI,SICILNO,TIP,SIRA_NO,TUTAR) SELECT ISYERI,SICILNO,%1,%2KIDTUTARHESAPLA"
            "(ISYERI,SICILNO,%3,%4,0,%1,%5) FROM SICIL WHERE %6"_s.arg(key, GetDboPrefix(), QString::number(m.year),
                                                                       QString::number(m.month),
                                                                       QString::number(AmountDecimals()), ofEmployee));
    }
    transaction.Commit();
}
