/*
 * Gives a test a payroll together with a second database for the accounting books, so that it can
 * transfer a month and look at both sides. The constructor links the two databases and selects
 * direct posting, which PostBy can change before a transfer. Transfer runs the job and returns its
 * notes. Balance then reads the table that the selected method fills, while StagedRows reads the
 * lines in the payroll's database.
 */
#pragma once

#include <gmock/gmock.h>

#include "framework/data/sql.h"
#include "framework/database/sample_books.h"
#include "module/accounting/voucher_transfer.h"
#include "tests/support/payroll_desktop.h"

// A payroll whose companies post to an accounting database of their own, `Books`.
class BooksDesktop : protected PayrollDesktop {
public:
    enum PostingMethod { Staging, Direct, StagingWithIdentity, AutomationServer };

    // The default is qualified because the enumerator Direct of this class hides the one of
    // PayrollDesktop.
    explicit BooksDesktop(const std::function<void(SqlDriver&)>& fill = CreateSampleCompany,
                          Connections connections = PayrollDesktop::Direct)
        : PayrollDesktop(fill, connections) {
        // Books is a member with an initializer, so it already exists when this body runs.
        UseSampleBooks(Driver(), Books.FileName());
        Company->Mh_Hes_Ent = u'E';
        Company->InitZDSVals(2025, 100);
        PostBy(Direct);
    }

    // No later call takes the AutomationServer parameter back, so a test must select that method
    // last.
    void PostBy(PostingMethod method) {
        Company->SetMuhEnteg(method != Staging);
        Company->SetMuhCevrimIci(method != StagingWithIdentity);
        if (method == AutomationServer) Set(u"ENTEGRASYON"_s, u"ZELOPENX"_s);
        method_ = method;
    }
    void Set(const QString& group, const QString& key, const QString& value = {}) {
        Company->PrgParam()->AddPrgItem(group, key, value);
    }
    void Do(const char* statements) { Change(QString::fromUtf8(statements)); }
    void ChangeBooks(const char* statements) { Books.Driver().Execute(QString::fromUtf8(statements)); }

    // Transfers the payroll and returns the notes of the run.
    QStringList Transfer(TransferOptions options = {}, const BatchRun::Progress& progress = {}) {
        if (options.date == 0) options.date = CompanyMonth::Current(u"01"_s).LastDay();
        BatchRun run(VoucherTransferJob(), progress);
        run.Together([&] { MuhasebeAktar(run, u"01"_s, options); });
        return run.Notes();
    }

    // Debit minus credit of all accounts in the books whose codes begin with `accounts`.
    double Balance(const QString& accounts = {}) {
        // Staged amounts carry a sign, but TBLMUHFIS holds positive amounts with the side in BA,
        // where '1' is debit.
        const bool isStaged = method_ == Staging || method_ == StagingWithIdentity;
        const Variant sum = Books.Value(
            Sql(isStaged ? u"SELECT ROUND(SUM(TUTAR), 2) FROM TBLMUHAGEC WHERE KAYITTIPI <> 3 AND KOD LIKE %1"
                         : u"SELECT ROUND(SUM(CASE BA WHEN '1' THEN TUTAR ELSE -TUTAR END), 2) FROM TBLMUHFIS WHERE "
                           "HES_KOD LIKE %1",
                QString(accounts + u'%')));
        // SUM over no rows yields NULL, which counts as 0 here.
        return sum.IsNothing() ? 0 : sum.ToDouble();
    }
    // Returns the rows that are staged in the payroll's own database.
    std::vector<std::string> StagedRows(const char* columns, const char* where = "1 = 1") {
        std::vector<std::string> rows;
        for (const QString& row : Rows(Sql(u"SELECT %1 FROM TBLMUHAGEC WHERE %2 ORDER BY TIP, SIRA_NO, MUHREFKOD, KOD",
                                           Raw(QString::fromUtf8(columns)), Raw(QString::fromUtf8(where)))))
            rows.push_back(row.toStdString());
        return rows;
    }

    CompanyDatabase Books{CreateSampleBooks};

private:
    PostingMethod method_ = Direct;
};
