/*
 * Builds and runs the SQL that copies the rows of one wage code to another, or moves them when a
 * code is renamed. The column lists for plain row copies are read from the database, while the
 * leave and severance copies name their columns and insert only when the target code has no rows.
 * The rename first collects its statements in a list, then runs them in order within one batch,
 * and ends with the leave and severance copy. The order matters, because later statements depend
 * on rows that earlier ones wrote or deleted.
 */
#include "module/wagecodes/wage_codes.h"

#include "framework/data/xquery.h"
#include "framework/foundation/sql_text.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/common/batch_run.h"

// The query with WHERE 1 = 2 returns no rows and serves only to list the columns. Auto-increment
// columns are left out so that the database numbers the copies itself. `condition` is appended
// directly to the table name, so it has to begin with a space and its own Where.
QString CopyUnderCodeSql(const QString& code, const QString& table, const QString& condition) {
    TXQuery query(nullptr);
    query.ColumnSchemaSupport = true;
    query.RecSQL(Sql(u"SELECT * FROM %1 WHERE 1 = 2", Raw(table)));
    QStringList columns;
    for (const TField* field : query.Fields())
        if (!SameName(field->FieldName, u"HESAPKODU") && !query.IsAutoInc(field)) columns.append(field->FieldName);
    // %2 stands on both sides, so the columns of the INSERT and the SELECT match in order, with
    // the new code always first.
    return Sql(u"INSERT INTO %1 (HESAPKODU, %2) SELECT %3, %2 FROM %1%4", Raw(table), Raw(columns.join(u", "_s)), code,
               Raw(condition));
}

void CopyLeaveTable(const QString& fromCompany, const QString& fromCode, const QString& company, const QString& code) {
    QStringList steps;
    for (const QString& number : {u"1"_s, u"2"_s, u"3"_s, u"4"_s, u"5"_s, u"6"_s})
        for (const QString& column : {u"MIN"_s, u"MAX"_s, u"ISGUNU"_s}) steps.append(column + number);
    // A single row of the target code is enough to prevent the copy, so existing leave rules are
    // neither mixed nor overwritten.
    TXQuery(nullptr).Execute(
        Sql(u"INSERT INTO IZINTANIM (ISYERI, KOD, %1) SELECT %2, %3, %1 FROM IZINTANIM WHERE ISYERI = %4 AND KOD = %5 "
            "AND NOT EXISTS (SELECT T.KOD FROM IZINTANIM T WHERE T.ISYERI = %2 AND T.KOD = %3)",
            Raw(steps.join(u", "_s)), company, code, fromCompany, fromCode));
}

void CopyLeaveAndSeverance(const QString& fromCompany, const QString& fromCode, const QString& company,
                           const QString& code) {
    CopyLeaveTable(fromCompany, fromCode, company, code);
    // The check covers the code as a whole and not each TIP: a target with rows for one TIP gets
    // none for the others.
    TXQuery(nullptr).Execute(
        Sql(u"INSERT INTO KIDEMDET (ISYERI, HESAPKODU, TIP, SIRA_NO, CARPAN, ISCI, MEMUR, YARDIMAYI) SELECT %1, %2, "
            "TIP, SIRA_NO, CARPAN, ISCI, MEMUR, YARDIMAYI FROM KIDEMDET WHERE ISYERI = %3 AND HESAPKODU = %4 AND NOT "
            "EXISTS (SELECT D.TIP FROM KIDEMDET D WHERE D.ISYERI = %1 AND D.HESAPKODU = %2)",
            company, code, fromCompany, fromCode));
}

// The result has no leading Where, unlike the conditions built in RenameWageCode.
QString WageCodeMonth::FilterOf(const QString& code) const {
    return Sql(u"HESAPKODU = %1 and %2", code, Raw(Filter()));
}

void RenameWageCode(BatchRun& run, const TDataSet& Sirket, const QString& OldCode, const QString& NewCode) {
    const WageCodeMonth month(Sirket);
    const QString company = BuildWorkplaceFilter();
    const QString ofOldCode = Sql(u" Where HESAPKODU = %1", OldCode);
    // Without a month, this condition reaches the code's rows of all months; it serves the tables
    // KIDHESAP, KIDEMDET and TBLPERPROVIZYON.
    const QString everyMonth = ofOldCode + u" and "_s + company;
    const QString thisMonth = ofOldCode + u" and "_s + month.Filter();
    // Whether other months still use the old code. Employees who left in an earlier month keep it, as does everybody
    // there when that month is opened again, and their severance rules are found by it.
    const QString isInUse =
        Sql(u"exists (Select H.AY From HESAP H Where H.ISYERI = %1 and H.HESAPKODU = %2)", month.company, OldCode);
    const QString ofNewCode = Sql(u" Where HESAPKODU = %1 and %2", NewCode, Raw(company));
    const auto setDefault = [&](const QString& code) {
        return Sql(u"Update SIRKET Set DEFHESAP = %1 Where %2", code, Raw(company));
    };
    TXQuery query(nullptr);
    // Reads the default code as it is stored now: another clerk may have changed it since the company's row was read.
    query.RecSQL(u"Select DEFHESAP From SIRKET Where "_s + company);
    // Needed for the last SIRKET step: if this is the old code, the new one becomes the default,
    // otherwise the value read here is written back.
    const QString defaultCode = Text(query, u"DEFHESAP");
    const auto move = [&NewCode](const QString& table, const QString& which) {
        return Sql(u"Update %1 Set HESAPKODU = %2%3", Raw(table), NewCode, Raw(which));
    };

    // HESAP gets its row for the new code before the dependent rows move, and loses the old one
    // only after them. `isInUse` is evaluated by the database when its statement runs, so it must
    // come after HESAP DELETE; before that, this month's own row would count as use. KIDEMDET rows
    // move to the new code and are copied back if the old one is still in use.
    std::vector<std::pair<QString, QString>> steps = {
        {u"SIRKET UPDATE"_s, setDefault(OldCode)},
        {u"HESAP INSERT"_s, CopyUnderCodeSql(NewCode, u"HESAP"_s, thisMonth)},
        {u"KIDHESAP DELETE"_s, u"Delete From KIDHESAP"_s + ofNewCode},
        {u"KIDHESAP INSERT"_s, CopyUnderCodeSql(NewCode, u"KIDHESAP"_s, everyMonth)},
        {u"KIDEMDET DELETE"_s, u"Delete From KIDEMDET"_s + ofNewCode},
        {u"KIDEMDET UPDATE"_s, move(u"KIDEMDET"_s, everyMonth)},
        {u"HESAPDET DELETE"_s, u"Delete From HESAPDET Where "_s + month.FilterOf(NewCode)},
        {u"HESAPDET UPDATE"_s, move(u"HESAPDET"_s, thisMonth)},
        {u"HESAPCALSURE DELETE"_s, u"Delete From HESAPCALSURE Where "_s + month.FilterOf(NewCode)},
        {u"HESAPCALSURE UPDATE"_s, move(u"HESAPCALSURE"_s, thisMonth)},
        {u"SICILAY UPDATE"_s, move(u"SICILAY"_s, thisMonth)},
        {u"HESAP DELETE"_s, u"Delete From HESAP"_s + thisMonth},
        {u"KIDHESAP DELETE"_s, u"Delete From KIDHESAP"_s + everyMonth + u" and not "_s + isInUse},
        {u"KIDEMDET INSERT"_s, CopyUnderCodeSql(OldCode, u"KIDEMDET"_s, ofNewCode + u" and "_s + isInUse)},
        {u"SIRKET UPDATE"_s, setDefault(CompareAsDatabase(defaultCode, OldCode) == 0 ? NewCode : defaultCode)},
    };
    // Provisions are stored for a wage code and are found by it when they are paid.
    if (IsVersionAtLeast5010()) steps.emplace_back(u"PROVIZYON UPDATE"_s, move(u"TBLPERPROVIZYON"_s, everyMonth));
    run.Together([&] {
        for (const auto& [name, statement] : steps) {
            run.Show(u"ÇALIŞIYOR !... %1 ... "_s.arg(name));
            query.Execute(statement);
        }
        // No statement in the list touches IZINTANIM, so the new code gets its leave table here.
        // The old code keeps its own.
        CopyLeaveAndSeverance(month.company, OldCode, month.company, NewCode);
    });
}
