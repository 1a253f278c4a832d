/*
 * Turns leave that was asked for in the portal into rows of SICIZIN. ReadOpenRequests selects the
 * requests that are still open, and StoreRequest writes one of them together with its key and the
 * working days that a WorkCalendar counts for it. The calendar reads the company's holidays once
 * in its constructor, so one object can serve a whole series of requests.
 */
#include "module/inputs/leave/leave_requests.h"

#include "framework/data/sql.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/company_parameters.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/common/row_dates.h"

namespace {

// DayOfWeek counts from Sunday as 1 to Saturday as 7.
constexpr int Sunday = 1, Saturday = 7;

// The column of SICILAYOTR that holds an employee's leave code; empty for a setting that names none.
QString LeaveCodeColumn() {
    // Only the first character of the setting counts: 3 gives KOD_3 and H gives HESAPKODU. A
    // missing or blank setting counts as G. With any other character the result is empty, and
    // ReadOpenRequests then finds no requests at all.
    const QString setting =
        ReadText(Sql(u"SELECT IZINKOD FROM KODPRM WHERE ISYERI = %1", CurrentCompany())).value_or(QString()).trimmed();
    const QChar letter = setting.isEmpty() ? u'G' : setting.front();
    if (letter >= u'1' && letter <= u'5') return u"KOD_"_s + letter;
    return letter == u'G' ? u"GRUPKODU"_s : letter == u'H' ? u"HESAPKODU"_s : QString();
}

}  // namespace

// A leave of a single day, with both dates equal, is valid.
bool LeaveRequest::HasValidDates() const { return IsDateSet(first) && last >= first; }

std::vector<LeaveRequest> ReadOpenRequests(const QString& employeesSql, TDateTime from, TDateTime to) {
    const QString code = LeaveCodeColumn();
    if (code.isEmpty()) return {};
    // The inner SELECT leaves out NULL keys because NOT IN is true for no row once its list holds
    // a NULL. The column name goes in raw, which works because LeaveCodeColumn returns only fixed
    // names.
    QString select = Sql(
        u"SELECT T.INTCODE, T.BASTARIH, T.BITTARIH, S.SICILNO FROM TIZINGERCEK T, SICIL S, SICILAYOTR O WHERE S.ISYERI "
        u"= "
        "%1 AND S.HRINTCODE = T.MASINTCODE AND O.ISYERI = S.ISYERI AND O.SICILNO = S.SICILNO AND S.SICILNO IN (%2) AND "
        "T.INTCODE NOT IN (SELECT IZINGERCEKKEYNO FROM TBLSICIZIN WHERE IZINGERCEKKEYNO IS NOT NULL) AND EXISTS "
        "(SELECT "
        "D.KOD FROM IZINTANIM D WHERE D.ISYERI = S.ISYERI AND D.KOD = O.%3)",
        CurrentCompany(), Raw(employeesSql), Raw(code));
    if (from > 0) select += Sql(u" AND T.BASTARIH >= %1", SqlDate(from));
    // The limit is the start of the next day, so a request that begins at some hour of the day
    // `to` still counts.
    if (to > 0) select += Sql(u" AND T.BASTARIH < %1", SqlDate(to + 1));

    std::vector<LeaveRequest> requests;
    for (const TXQuery& row : Rows(select + u" ORDER BY T.INTCODE, S.GIRISTAR DESC"_s))
        // An employee who came back within the month has two cards. His leave belongs to the later one.
        if (requests.empty() || requests.back().key != Count(row, u"INTCODE"))
            requests.push_back({Count(row, u"INTCODE"), Text(row, u"SICILNO"), StoredDay(row, u"BASTARIH"),
                                StoredDay(row, u"BITTARIH")});
    return requests;
}

WorkCalendar::WorkCalendar() : Hafta5Gun(HasFiveDayWeek(CurrentCompany())) {
    const QString code =
        ReadText(Sql(u"SELECT LP_YEDEK1 FROM SIRKET WHERE ISYERI = %1", CurrentCompany())).value_or(QString());
    // Without a calendar code there are no holidays, and only the weekend is left out of the
    // count.
    if (code.isEmpty()) return;
    for (const TXQuery& day : Rows(Sql(u"SELECT TARIH FROM %1 WHERE KOD = %2 AND TATILTURU <> 3",
                                       Raw(GetCrossDBTableName(u"ZELVAR"_s, u"TAKVIMTRA"_s)), code)))
        holidays_.insert(StoredDay(day, u"TARIH"));
}

int WorkCalendar::CountRequestDays(TDateTime first, TDateTime last) const {
    int days = 0;
    // Friday to Monday without a holiday gives 2 days in a five-day week and 3 otherwise, since
    // Saturday then counts. A last day before the first gives 0.
    for (TDateTime day = first; day <= last; ++day)
        days += DayOfWeek(day) != Sunday && !(Hafta5Gun && DayOfWeek(day) == Saturday) && !holidays_.contains(day);
    return days;
}

void StoreRequest(const LeaveRequest& request, const WorkCalendar& calendar) {
    // BITTAR is the day after the leave, and the days are stored with a minus sign. Leave from 4
    // to 6 March with three working days is stored with 7 March and -3.
    ExecuteSql(
        Sql(u"INSERT INTO SICIZIN (ISYERI, SICILNO, BASTAR, BITTAR, ISGUNU, IZINGERCEKKEYNO) VALUES (%1, %2, %3, "
            "%4, %5, %6)",
            CurrentCompany(), request.employee, SqlDate(request.first), SqlDate(request.last + 1),
            -calendar.CountRequestDays(request.first, request.last), request.key));
}
