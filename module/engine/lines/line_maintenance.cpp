#include "module/engine/lines/line_maintenance.h"

#include "framework/data/conn_transactions.h"
#include "framework/data/zsp_call.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/sql_dialect.h"
#include "module/engine/lines/line_amounts.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/common/daily_hours.h"
#include "module/engine/lines/missing_lines.h"

namespace {

const QString DayItems = u" AND TIP = 1 AND SSK_GUN IN('N','T','G')"_s;

struct Month {
    Month(const TDataSet& SicilAy, const TDataSet& Sirket, int Yil, int Ay)
        : year(Yil != 0 && Ay != 0 ? Yil : Count(Sirket, u"SIMDIKIYIL")),
          month(Yil != 0 && Ay != 0 ? Ay : Count(Sirket, u"SIMDIKIAY")),
          company(QuotedSQLStr(Text(Sirket, u"ISYERI"))),
          employee(QuotedSQLStr(Text(SicilAy, u"SICILNO"))),
          code(QuotedSQLStr(Text(SicilAy, u"HESAPKODU"))) {}

    QString OfPeriod(const QString& prefix = {}) const {
        return u"%1ISYERI=%2 AND %1YIL=%3 AND %1AY=%4 AND %1AYICI=0"_s.arg(prefix, company, QString::number(year),
                                                                           QString::number(month));
    }
    QString OfEmployee(const QString& prefix = {}) const {
        return OfPeriod(prefix) + u" AND %1SICILNO=%2"_s.arg(prefix, employee);
    }
    QString OfCard() const { return u"ISYERI=%1 AND SICILNO=%2"_s.arg(company, employee); }
    // The employee's lines whose own item, D, meets the condition.
    QString OfLinesWhoseItem(const QString& condition) const {
        return OfEmployee() +
               u" AND EXISTS (SELECT D.TIP FROM HESAPDET D WHERE %1 AND D.HESAPKODU=%2 AND D.TIP=PUANTAJ.TIP AND "
               "D.SIRA_NO=PUANTAJ.SIRA_NO%3)"_s.arg(OfPeriod(u"D."_s), code, condition);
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
    TXQuery(nullptr).Execute(u"INSERT INTO PUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO) SELECT ISYERI, "_s +
                             m.employee + u", YIL, AY, AYICI, TIP, SIRA_NO FROM HESAPDET WHERE "_s + m.OfItems() +
                             (dayItemsOnly ? DayItems : QString()) +
                             u" AND NOT EXISTS (SELECT P.TIP FROM PUANTAJ P WHERE "_s + m.OfEmployee(u"P."_s) +
                             u" AND P.TIP=HESAPDET.TIP AND P.SIRA_NO=HESAPDET.SIRA_NO)"_s);
}

QString OfItem(const TDataSet& item) {
    return u" AND TIP=%1 AND SIRA_NO=%2"_s.arg(Count(item, u"TIP")).arg(Count(item, u"SIRA_NO"));
}

std::pair<int, int> KeyOf(const TDataSet& row) { return {Count(row, u"TIP"), Count(row, u"SIRA_NO")}; }

// An hourly employee whose first item is paid by the day or month has his days counted, not his hours.
char DayLinesUnit(const TDataSet& SicilAy, const TXQuery& items) {
    const char kind = Letter(SicilAy, u"UCRET_NEVI", 'A');
    const char first = items.Found() ? Letter(items, u"CARPAN", ' ') : ' ';
    return kind == 'S' && (first == 'G' || first == 'A') ? 'A' : kind;
}

void CalculateLines(const Month& m, const TDataSet& Sicil, const TDataSet& SicilAy, const TDataSet& Hesap,
                    const TDataSet& Sirket, bool dayItemsOnly) {
    const QString order = u" ORDER BY TIP, SIRA_NO"_s;
    TXQuery items(nullptr);
    items.RecSQL(u"SELECT * FROM HESAPDET WHERE "_s + m.OfItems() + (dayItemsOnly ? DayItems : QString()) + order);
    CreateMissingPuantajRows(m.year, m.month, Text(Sirket, u"ISYERI"), Sicil.FieldByName(u"GIRISTAR")->AsDateTime(),
                             GetDailyHours(Hesap, Sirket), MissingLines::WithDays,
                             Sicil.FieldByName(u"CIKISTAR")->AsDateTime(), DayLinesUnit(SicilAy, items),
                             Text(SicilAy, u"HESAPKODU"), Text(SicilAy, u"SICILNO"));
    if (!RunningProgramMay(ChangeKind::Change, m.year, m.month)) return;

    TXQuery lines(nullptr);
    lines.RecSQL(u"SELECT * FROM PUANTAJ WHERE "_s + m.OfEmployee() + order);
    // Days that an earlier part of the month has paid come off the first line of normal days.
    int paidDays = Count(SicilAy, u"DEV_NORMAL_GUN") + Count(SicilAy, u"DEV_IZIN_GUN");
    TXQuery update(nullptr);
    for (; !items.Eof(); items.Next()) {
        while (!lines.Eof() && KeyOf(lines) < KeyOf(items)) lines.Next();
        if (lines.Eof() || KeyOf(lines) != KeyOf(items)) continue;
        if (paidDays > 0 && Count(items, u"TIP") == 1 && Text(items, u"SSK_GUN") == u"N")
            lines.FieldByName(u"DEGER")->SetAsFloat(
                ZeroIfNegative(Amount(lines, u"DEGER") - std::exchange(paidDays, 0)));
        CalculateLineAmount({lines, items, Sicil, SicilAy, Hesap, Sirket}, false, Count(Sirket, u"HESAPLANACAK"));
        const auto number = [&lines](QStringView column) { return FloatToDisplayStr(Amount(lines, column)); };
        update.Execute(u"Update Puantaj Set Tutar=%1, Deger=%2, neti=%3 Where "_s.arg(
                           number(u"TUTAR"), number(u"DEGER"), number(u"NETI")) +
                       m.OfEmployee() + OfItem(items));
    }
}

// An item that gives nothing now keeps what it gave before.
void CalculateSeveranceItems(const Month& m, const TDataSet& Sicil, const TDataSet& SicilAy, const TDataSet& Hesap,
                             const TDataSet& Sirket) {
    TXQuery items(nullptr);
    if (!items.RecSQL(u"SELECT * FROM KIDEMDET WHERE ISYERI=%1 AND HESAPKODU=%2"_s.arg(m.company, m.code))) return;
    TXQuery fixedAmounts(nullptr);
    fixedAmounts.RecSQL(u"SELECT * FROM SABITKYK WHERE "_s + m.OfCard());
    TXQuery query(nullptr);
    for (; !items.Eof(); items.Next()) {
        const auto [type, number] = KeyOf(items);
        const QString ofItem = u" WHERE "_s + m.OfCard() + OfItem(items);
        const auto storedIn = [&](const QString& table) {
            return query.RecSQL(u"SELECT TUTAR FROM "_s + table + ofItem) ? Amount(query, u"TUTAR") : 0;
        };
        const double before = storedIn(u"KIDEMPUA"_s);
        query.Execute(u"DELETE FROM KIDEMPUA"_s + ofItem);

        const std::unique_ptr<TDataSet> line =
            MakeScratchLine(Text(Sirket, u"ISYERI"), Text(SicilAy, u"SICILNO"), type, number);
        CalculateLineAmountByCarpan({*line, items, Sicil, SicilAy, Hesap, Sirket}, fixedAmounts);
        double amount = Amount(*line, u"TUTAR");
        // An allowance counts only for those who get it every month.
        if (type == 2 && (amount <= 0 || storedIn(u"SABITKYK"_s) == 0)) amount = 0;
        if (amount < 0) continue;
        query.Execute(u"Insert Into KIDEMPUA (ISYERI,SICILNO,TIP,SIRA_NO,TUTAR) Values (%1,%2,%3,%4,%5)"_s.arg(
            m.company, m.employee, QString::number(type), QString::number(number),
            FloatToDisplayStr(amount == 0 ? before : amount)));
    }
}

// " And (carpan = 'U' OR carpan = 'A')"; nothing for all kinds.
QString OfKinds(const QString& column, const QString& letters) {
    QStringList conditions;
    for (const QChar letter : letters) conditions.append(column + u" = "_s + QuotedSQLStr(QString(letter)));
    return conditions.isEmpty() ? QString() : u" And ("_s + conditions.join(u" OR "_s) + u')';
}

void CountChildren(const Month& m, const QString& letters, const TDataSet& SicilAy, const TDataSet& Sirket) {
    for (const QChar children : u"CIRLKO"_s) {
        if (!letters.isEmpty() && !letters.contains(children)) continue;
        TZSPCall call(nullptr);
        call.StoredProcName = u"COCUKDEGERKAYDET"_s;
        const QStringList arguments = {u'$' + Text(Sirket, u"ISYERI"), u'$' + Text(SicilAy, u"SICILNO"),
                                       u'#' + QString::number(m.year), u'#' + QString::number(m.month),
                                       u'$' + QString(children)};
        for (int i = 0; i < arguments.size(); ++i) call.SetParams(i, arguments[i]);
        call.Run();
    }
}

// Lines that count in the unit of the wage. Hours are divided: times a rounded reciprocal 225 would not be 30 days.
void TurnDaysAndHours(const Month& m, char before, char now, double hours) {
    if ((before == 'S') == (now == 'S') || hours == 0) return;
    TXQuery(nullptr).Execute(u"Update Puantaj Set Deger= Deger"_s + (now == 'S' ? u'*' : u'/') +
                             FloatToDisplayStr(hours) + u" WHERE "_s + m.OfLinesWhoseItem(u" AND D.CARPAN='U'"_s));
}

void CalculateAmounts(const Month& m, const QString& letters, const TDataSet& Sirket) {
    const QString kinds = OfKinds(u"D.CARPAN"_s, letters);
    TXQuery query(nullptr);
    query.Execute(u"UPDATE PUANTAJ SET neti=0,  tutar = "_s + GetDboPrefix() +
                  u"tutarhesapla(isyeri,sicilno,yil,ay,ayici,tip,sira_no,%1,%2,Deger,'H',%3,'H') WHERE "_s
                      .arg(Count(Sirket, u"HESAPLANDI"))
                      .arg(Count(Sirket, u"HESAPLANACAK"))
                      .arg(AmountDecimals()) +
                  m.OfLinesWhoseItem(kinds));
    query.Execute(u"UPDATE PUANTAJ SET NETI=TUTAR WHERE TIP<>4 AND "_s +
                  m.OfLinesWhoseItem(kinds + u" AND D.IYEDEK2=1 AND D.CARPAN IN (%1)"_s.arg(NetKindsSql)));
}

void CalculateSeveranceAmounts(const Month& m, const QString& letters) {
    TXQuery(nullptr).Execute(
        u"UPDATE KIDEMPUA SET TUTAR="_s + GetDboPrefix() +
        u"KIDTUTARHESAPLA(ISYERI,SICILNO,%1,%2,0,TIP,SIRA_NO,%3) WHERE "_s.arg(m.year).arg(m.month).arg(
            AmountDecimals()) +
        m.OfCard() +
        u" AND EXISTS (SELECT D.TIP FROM KIDEMDET D, KIDEM K WHERE K.ISYERI=KIDEMPUA.ISYERI AND "
        "K.SICILNO=KIDEMPUA.SICILNO AND D.ISYERI=K.ISYERI AND D.HESAPKODU=K.KIDHESAPKODU AND D.TIP=KIDEMPUA.TIP AND "
        "D.SIRA_NO=KIDEMPUA.SIRA_NO"_s +
        OfKinds(u"D.CARPAN"_s, letters) + u')');
}

}  // namespace

void CreateDayEarningLines(const TDataSet& Sicil, const TDataSet& SicilAy, const TDataSet& Hesap,
                           const TDataSet& Sirket, bool DayItemsOnly, int Yil, int Ay) {
    const Month m(SicilAy, Sirket, Yil, Ay);
    ConnTransaction transaction;
    if (Sicil.FieldByName(u"GIRISTAR")->AsDateTime() > LastDayOfMonth(m.year, m.month))
        InsertEmptyLines(m, DayItemsOnly);
    else
        CalculateLines(m, Sicil, SicilAy, Hesap, Sirket, DayItemsOnly);
    CalculateSeveranceItems(m, Sicil, SicilAy, Hesap, Sirket);
    transaction.Commit();
}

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

void UpdateLinesByCarpan(const QString& Letters, const TDataSet& SicilAy, const TDataSet& Hesap, const TDataSet& Sirket,
                         char PreviousWageKind) {
    const Month m(SicilAy, Sirket, 0, 0);
    // A refusal must not leave new values with old amounts.
    if (!RunningProgramMay(ChangeKind::Change, m.year, m.month)) return;
    if (Letters == u"Z")
        return TXQuery(nullptr).Execute(u"UPDATE PUANTAJ SET NETI=0 WHERE TIP=3 AND "_s +
                                        m.OfLinesWhoseItem(u" AND D.FYEDEK2>0"_s));
    ConnTransaction transaction;
    CountChildren(m, Letters, SicilAy, Sirket);
    TurnDaysAndHours(m, PreviousWageKind, Letter(SicilAy, u"UCRET_NEVI", 'A'), GetDailyHours(Hesap, Sirket));
    CalculateAmounts(m, Letters, Sirket);
    CalculateSeveranceAmounts(m, Letters);
    transaction.Commit();
}
