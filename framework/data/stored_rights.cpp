/*
 * Combines a user's own right to a program with that of the group. AddRightOfRow merges one row
 * into a record, so the caller can pass the rows in turn, while ReadRightDates fetches both kinds
 * of rows itself. Both join the dates through JoinDates.
 */
#include "framework/data/stored_rights.h"

#include "framework/data/xquery.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"

UserDateRange JoinDates(const UserDateRange& one, const UserDateRange& other) {
    // A first day of 0 in `one` counts as not yet set. So {0, 0} joined with {100, 200} gives
    // {100, 200}, and that joined with {50, 150} gives {50, 200}.
    return {one.from == 0 || other.from < one.from ? other.from : one.from, std::max(one.to, other.to)};
}

void AddRightOfRow(TUserRightRecord& right, const TDataSet& row) {
    const auto add = [&](char16_t& mark, QStringView column) {
        // A mark is only set, never cleared, so a right given by one row survives a row that lacks
        // it.
        if (row.FieldByName(column)->AsString() == u"E") mark = u'E';
    };
    add(right.view, u"SORGU");
    add(right.insert, u"KAYIT");
    add(right.edit, u"DUZELTME");
    add(right.remove, u"SILME");
    const UserDateRange dates = JoinDates(
        {right.from, right.to}, {row.FieldByName(u"YEDEK5")->AsDateTime(), row.FieldByName(u"YEDEK6")->AsDateTime()});
    right.from = dates.from;
    right.to = dates.to;
}

UserDateRange ReadRightDates(int module, int program, const QString& branch) {
    const TBasisClass& session = Session();
    const QString user = QString::number(session.Zelvar_User());
    const QString field = session.TblWhrFN();
    const QString columns =
        u" SELECT YEDEK5,YEDEK6, "_s + field + u",KULLANICI_NO, MODUL_NO, PROGRAM_NO FROM TBLKULLANPROGP WHERE "_s;
    const QString place = u" AND "_s + branch + u" AND MODUL_NO="_s + QString::number(module) + u" AND PROGRAM_NO="_s +
                          QString::number(program);
    TXQuery query(nullptr);
    // The first half finds the user's own rows, the second those stored under the user's GRUPKODU.
    // The subselect follows an equals sign, so it may return one row at most.
    query.RecSQL(TXQuery::SQLWithNoLock(
        columns + u"(KULLANICI_NO = "_s + user + u')' + place + u" UNION ALL"_s + columns +
        u"KULLANICI_NO = (SELECT GRUPKODU FROM TBLKULLANP WHERE KULLANICI_NO="_s + user + u" AND "_s + branch +
        u" )"_s + place + u" ORDER BY  "_s + field + u",KULLANICI_NO, MODUL_NO, PROGRAM_NO"_s));
    UserDateRange dates;
    for (; !query.Eof(); query.Next())
        dates =
            JoinDates(dates, {query.FieldByName(u"YEDEK5")->AsDateTime(), query.FieldByName(u"YEDEK6")->AsDateTime()});
    return dates;
}
