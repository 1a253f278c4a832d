#include "module/common/bordro_global_queries.h"

#include "framework/foundation/sql_dialect.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"

TBordroGlobalQueries::TBordroGlobalQueries(TXQuery& GlobQ, TXQuery& GelirQ, TXQuery& OzGelirQ, TXQuery& VergiIadeQ,
                                           TXQuery& PerGenelQ)
    : glob_(&GlobQ), gelir_(&GelirQ), ozGelir_(&OzGelirQ), vergiIade_(&VergiIadeQ), perGenel_(&PerGenelQ) {}

TBordroGlobalQueries::TBordroGlobalQueries(int yil, int ay)
    : glob_(&AddOwn()), gelir_(&AddOwn()), ozGelir_(&AddOwn()), vergiIade_(&AddOwn()), perGenel_(&AddOwn()) {
    ThreadPGVSession->InitZDSVals(yil, ay);
    perGenel_->RecSQL(u"SELECT * FROM PERGENEL WHERE "_s + BuildWorkplaceFilter());
    glob_->RecSQL(u"SELECT * FROM TBLGLOB WHERE "_s + BuildWorkplaceFilter() +
                  u" AND YIL = %1 AND AY=%2"_s.arg(yil).arg(ay));
    OpenYearRow(*gelir_, u"TBLGELIR"_s, yil);
    OpenYearRow(*ozGelir_, u"TBLOZGELIR"_s, yil);
    OpenYearRow(*vergiIade_, u"TBLVERGIIADE"_s, yil);
    ThreadPGVSession->SetEnt_Kayit_Tar(EncodeDate(yil, ay, DaysInMonth(yil, ay)));
}

TXQuery& TBordroGlobalQueries::AddOwn() { return *own_.emplace_back(std::make_unique<TXQuery>(nullptr)); }

void OpenYearRow(TXQuery& query, const QString& table, int year) {
    if (query.RecSQL(u"SELECT * FROM %1 WHERE %2 AND YIL = %3"_s.arg(table, BuildWorkplaceFilter()).arg(year))) return;
    TXQuery(nullptr).Execute(
        u"INSERT INTO %1(ISYERI,YIL) VALUES(%2,%3)"_s.arg(table, QuotedSQLStr(CurrentCompany())).arg(year));
    query.ReFresh();
}

std::unique_ptr<TXQuery> TBordroSicilAy::YeniSicilAyQuery(const TBordroGlobalQueries& GlobalQueries,
                                                          const QString& SicilNo, const QString& Isyeri) {
    const TXQuery& company = GlobalQueries.xqPerGenel();
    auto query = std::make_unique<TXQuery>(nullptr);
    query->RecSQL(
        u"SELECT * FROM SICILAYEKR  WHERE  ISYERI = "_s + QuotedSQLStr(Isyeri) +
        u" AND YIL = %1 AND AY = %2 AND AYICI = 0 AND SICILNO = "_s.arg(company.FieldByName(u"SIMDIKIYIL")->AsInteger())
            .arg(company.FieldByName(u"SIMDIKIAY")->AsInteger()) +
        QuotedSQLStr(SicilNo));
    return query;
}
