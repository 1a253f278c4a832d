/*
 * Builds one query for the report templates that are put into module menus, runs it, and groups
 * the rows by the receiving module. Administrators get a shorter query without the permission
 * table, while for other users both its join and the condition on it are added.
 */
#include "framework/foundation/free_reports.h"

#include "framework/foundation/basis_class.h"
#include "framework/foundation/session_data.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"
#include "platform/data/dataset.h"

namespace {

// A template may be run by its owner. Depending on YETKI_TIPI, everyone (1), named groups (2) or named users (3) may
// also run it.
QString AllowedToUserCondition() {
    // YETKILI holds a user's or a group's number, depending on the type. So each comparison also
    // checks YETKI_TIPI: user 7 must not gain the rights of group 7.
    const QString user = QString::number(Session().Zelvar_User());
    const QString group = QString::number(Session().Zelvar_UserGrp());
    return u"AND (RT.KULNO="_s + user + u" OR (RT.YETKI_TIPI=1) OR (RT.YETKI_TIPI=3 AND RTY.YETKILI="_s + user +
           u") OR (RT.YETKI_TIPI=2 AND RTY.YETKILI="_s + group + u"))"_s;
}

}  // namespace

std::map<int, std::vector<TModulSerbestRaporu>> GetModulFreeReports(int module) {
    const bool administrator = Session().AdminMi();
    // DISTINCT is needed because of the permission join: a template with three permitted users
    // gives its owner three equal rows, which become one report.
    QStringList select = {
        u"SELECT DISTINCT RT.INCKEYNO, RFD.SIRANO, RT.MODUL_NO, RT.PROGRAM_NO, RFD.ACIKLAMA, "
        "RT.RAPORUNA_EKLENEN_MODULNO, RT.RAPORUNA_EKLENEN_PROGNO FROM RAPORTASLAK RT "_s,
        u" INNER JOIN "_s + GetCrossDBTableName(u"ZELVAR"_s, u"RAPFORDATA"_s) +
            u" RFD ON RT.RAPFORDATA_SIRANO=RFD.SIRANO "_s};
    // A left join, because templates without permission rows must remain visible to their owner
    // and, with type 1, to everyone. AllowedToUserCondition needs the alias RTY, so both depend on
    // the same test.
    if (!administrator)
        select.append(u" LEFT JOIN RAPORTASLAKYETKILILER RTY ON RTY.RAPORTASLAKBILGI_ID=RT.INCKEYNO "_s);
    select.append(u"WHERE RT.MODUL_RAPORUNA_EKLE="_s + QuotedSQLStr(u"E"));
    // A template without a receiving module counts as -1 and so matches no module from 0 up. A
    // negative argument leaves the filter out.
    if (module >= 0)
        select.append(u" AND "_s + GetIsNullFunc() + u"(RT.RAPORUNA_EKLENEN_MODULNO,-1)="_s + QString::number(module));
    if (!administrator) select.append(AllowedToUserCondition());
    select.append(u"ORDER BY RT.RAPORUNA_EKLENEN_MODULNO"_s);

    std::map<int, std::vector<TModulSerbestRaporu>> reports;
    const auto row = SelectRows(select.join(u"\r\n"));
    const auto number = [&row](QStringView column) { return int(row->FieldByName(column)->AsInteger()); };
    for (; !row->Eof(); row->Next()) {
        const int receiver = number(u"RAPORUNA_EKLENEN_MODULNO");
        reports[receiver].push_back({number(u"INCKEYNO"), number(u"SIRANO"), number(u"MODUL_NO"), number(u"PROGRAM_NO"),
                                     row->FieldByName(u"ACIKLAMA")->AsString().left(50), receiver,
                                     number(u"RAPORUNA_EKLENEN_PROGNO")});
    }
    return reports;
}
