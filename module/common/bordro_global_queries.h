#pragma once

#include <memory>

#include "framework/data/xquery.h"
#include "module/common/months.h"
#include "module/common/parameter_row.h"

// What every calculation of a month needs: the company's row, the legal parameters of the month, and the tax tables of
// its year.
class TBordroGlobalQueries {
public:
    // Over open queries that belong to someone else.
    TBordroGlobalQueries(TXQuery& GlobQ, TXQuery& GelirQ, TXQuery& OzGelirQ, TXQuery& VergiIadeQ, TXQuery& PerGenelQ);
    // With queries of its own. The session works in that month from then on.
    TBordroGlobalQueries(int yil, int ay);
    // For any company that the session may see, and any of its months. Changes neither the session nor the database,
    // so a report's thread may make it; calculate with it inside an InCompany.
    explicit TBordroGlobalQueries(const CompanyMonth& month);

    TXQuery& Glob() const { return *glob_; }
    TXQuery& Gelir() const { return *gelir_; }
    TXQuery& OzGelir() const { return *ozGelir_; }
    TXQuery& VergiIade() const { return *vergiIade_; }
    TXQuery& xqPerGenel() const { return *perGenel_; }
    // As the engine takes them. The company's row also holds its payroll and mid-month parameters.
    PayrollParameters Parameters() const {
        return {.Sirket = perGenel_,
                .KodPrm = perGenel_,
                .Glob = glob_,
                .Gelir = gelir_,
                .Ozgelir = ozGelir_,
                .Vergiiade = vergiIade_,
                .Ayortasi = perGenel_};
    }

private:
    TXQuery& AddOwnQuery();

    std::vector<std::unique_ptr<TXQuery>> own_;
    TXQuery* glob_;
    TXQuery* gelir_;
    TXQuery* ozGelir_;
    TXQuery* vergiIade_;
    TXQuery* perGenel_;
};

// The company's row of a year. A missing one is made, empty but for its key.
void OpenYearRow(TXQuery& query, const QString& table, int year);

class TBordroSicilAy {
public:
    // The employee's month in the company's current period; open, and empty when there is no such employee.
    static std::unique_ptr<TXQuery> YeniSicilAyQuery(const TBordroGlobalQueries& GlobalQueries, const QString& SicilNo,
                                                     const QString& Isyeri);
};
