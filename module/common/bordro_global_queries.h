#pragma once

#include <memory>

#include "framework/data/xquery.h"
#include "module/common/months.h"
#include "module/common/parameter_row.h"

// The data that every calculation of a month needs: the company's row, the month's legal parameters, and the tax tables
// of its year.
class TBordroGlobalQueries {
public:
    // Uses open queries that belong to the caller.
    TBordroGlobalQueries(TXQuery& GlobQ, TXQuery& GelirQ, TXQuery& OzGelirQ, TXQuery& VergiIadeQ, TXQuery& PerGenelQ);
    // Opens queries of its own. Changes the session's decimals, year and posting date, but no company's current month.
    TBordroGlobalQueries(int yil, int ay);
    // For any month of any company that the session may see. Changes neither the session nor the database, so a
    // report's thread may create it. Calculate with it while an InCompany exists.
    explicit TBordroGlobalQueries(const CompanyMonth& month);

    TXQuery& Glob() const { return *glob_; }
    TXQuery& Gelir() const { return *gelir_; }
    TXQuery& OzGelir() const { return *ozGelir_; }
    TXQuery& VergiIade() const { return *vergiIade_; }
    TXQuery& xqPerGenel() const { return *perGenel_; }
    // The queries in the form that the engine needs. The company's row also contains its payroll and mid-month
    // parameters.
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

// Opens the company's row of a year. A missing row is created, with nothing but its key.
void OpenYearRow(TXQuery& query, const QString& table, int year);

class TBordroSicilAy {
public:
    // Returns an open query on the employee's month in the company's current period. It is empty when there is no such
    // employee.
    static std::unique_ptr<TXQuery> YeniSicilAyQuery(const TBordroGlobalQueries& GlobalQueries, const QString& SicilNo,
                                                     const QString& Isyeri);
};
