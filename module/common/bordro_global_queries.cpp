/*
 * Opens the rows that a month's calculation reads, and keeps them as long as the object lives. The
 * constructor by year and month works for the current company, sets up the session and may insert
 * missing year rows through OpenYearRow, while the one by CompanyMonth only reads. Queries passed
 * in by the caller aren't owned, and own_ stays empty for them.
 */
#include "module/common/months.h"
#include "module/common/bordro_global_queries.h"

#include "framework/foundation/messages.h"
#include "framework/foundation/sql_text.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"

TBordroGlobalQueries::TBordroGlobalQueries(TXQuery& GlobQ, TXQuery& GelirQ, TXQuery& OzGelirQ, TXQuery& VergiIadeQ,
                                           TXQuery& PerGenelQ)
    : glob_(&GlobQ), gelir_(&GelirQ), ozGelir_(&OzGelirQ), vergiIade_(&VergiIadeQ), perGenel_(&PerGenelQ) {}

// The initialisers may call AddOwnQuery because own_ is declared before the pointers and so exists
// by then. Moving it below them in the class would break this.
TBordroGlobalQueries::TBordroGlobalQueries(int yil, int ay)
    : glob_(&AddOwnQuery()),
      gelir_(&AddOwnQuery()),
      ozGelir_(&AddOwnQuery()),
      vergiIade_(&AddOwnQuery()),
      perGenel_(&AddOwnQuery()) {
    ThreadPGVSession->InitZDSVals(yil, ay);
    perGenel_->RecSQL(u"SELECT * FROM PERGENEL WHERE "_s + BuildWorkplaceFilter());
    glob_->RecSQL(Sql(u"SELECT * FROM TBLGLOB WHERE %1 AND YIL = %2 AND AY=%3", Raw(BuildWorkplaceFilter()), yil, ay));
    OpenYearRow(*gelir_, u"TBLGELIR"_s, yil);
    OpenYearRow(*ozGelir_, u"TBLOZGELIR"_s, yil);
    OpenYearRow(*vergiIade_, u"TBLVERGIIADE"_s, yil);
    // The last day of the month, as 29 February for 2024 and 2.
    ThreadPGVSession->SetEnt_Kayit_Tar(EncodeDate(yil, ay, DaysInMonth(yil, ay)));
}

TBordroGlobalQueries::TBordroGlobalQueries(const CompanyMonth& month)
    : glob_(&AddOwnQuery()),
      gelir_(&AddOwnQuery()),
      ozGelir_(&AddOwnQuery()),
      vergiIade_(&AddOwnQuery()),
      perGenel_(&AddOwnQuery()) {
    if (!perGenel_->RecSQL(Sql(u"SELECT * FROM PERGENEL WHERE ISYERI = %1", month.company)))
        RaiseWarning(u"%1 kodlu işyeri bulunamadı. İşyeri kodunu kontrol ediniz."_s.arg(month.company));
    glob_->RecSQL(Sql(u"SELECT * FROM TBLGLOB WHERE %1", month.ConditionOfAllParts()));
    // A year without a row leaves its query empty here, where OpenYearRow would insert one.
    for (const auto& [query, table] :
         {std::pair{gelir_, u"TBLGELIR"_s}, {ozGelir_, u"TBLOZGELIR"_s}, {vergiIade_, u"TBLVERGIIADE"_s}})
        query->RecSQL(Sql(u"SELECT * FROM %1 WHERE ISYERI = %2 AND YIL = %3", Raw(table), month.company, month.year));
}

// The vector holds pointers, so the queries keep their addresses when it grows.
TXQuery& TBordroGlobalQueries::AddOwnQuery() { return *own_.emplace_back(std::make_unique<TXQuery>(nullptr)); }

void OpenYearRow(TXQuery& query, const QString& table, int year) {
    if (query.RecSQL(Sql(u"SELECT * FROM %1 WHERE %2 AND YIL = %3", Raw(table), Raw(BuildWorkplaceFilter()), year)))
        return;
    // Another query object inserts the row, so the open one must be refreshed to show it.
    TXQuery(nullptr).Execute(Sql(u"INSERT INTO %1(ISYERI,YIL) VALUES(%2,%3)", Raw(table), CurrentCompany(), year));
    query.ReFresh();
}

// The period comes from the company row in GlobalQueries but the filter from Isyeri, so both must
// mean the same company.
std::unique_ptr<TXQuery> TBordroSicilAy::YeniSicilAyQuery(const TBordroGlobalQueries& GlobalQueries,
                                                          const QString& SicilNo, const QString& Isyeri) {
    const TXQuery& company = GlobalQueries.xqPerGenel();
    auto query = std::make_unique<TXQuery>(nullptr);
    query->RecSQL(Sql(
        u"SELECT * FROM SICILAYEKR  WHERE  ISYERI = %1 AND YIL = %2 AND AY = %3 AND AYICI = 0 AND SICILNO = %4", Isyeri,
        company.FieldByName(u"SIMDIKIYIL")->AsInteger(), company.FieldByName(u"SIMDIKIAY")->AsInteger(), SicilNo));
    return query;
}
