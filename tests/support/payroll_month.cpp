/*
 * Prepares a small company in a month and calculates the pay of employee 1001 there. The setters
 * write straight to the database, and the calculations see this because they open their parameters
 * anew. The current month is kept in year_ and month_, on which the conditions of nearly all
 * statements depend, so Close() must move them along with the database. The opened data sets
 * belong to this object and last until the next OpenParameters().
 */
#include "tests/support/payroll_month.h"

#include "framework/foundation/sql_text.h"
#include "module/common/bordro_global_queries.h"
#include "module/engine/lines/difference_payroll.h"
#include "module/period/month_transfer.h"
#include "module/period/within_month.h"
#include "module/utilities/difference_merge.h"
#include "tests/support/large_company.h"

PayrollMonth::PayrollMonth(int year, int month)
    : Session([=](SqlDriver& driver) { CreateTestCompany(driver, year, month); }), year_(year), month_(month) {
    // The parameters are moved and not copied. For May 2019, the row of January 2023 in TBLGLOB
    // becomes that of 2019 and 5, and the rows of 2023 in TBLGELIR become those of 2019, so 2023
    // has none left there.
    constexpr int firstYearWithParameters = 2021;
    if (year < firstYearWithParameters) {
        SqlDriver& driver = Session.Database.Driver();
        driver.Execute(u"UPDATE TBLGLOB SET YIL = ?, AY = ? WHERE YIL = 2023 AND AY = 1"_s,
                       std::vector<Variant>{year, month});
        driver.Execute(u"UPDATE TBLGELIR SET YIL = ? WHERE YIL = 2023"_s, std::vector<Variant>{year});
    }
    Session.Database.LogIn(u"01"_s);
    Session->SetIsYeri(u"01"_s);
    Session->Isletme_Kodu = 1;
    Session->InitZDSVals(year, 100);
    Session->OnayliVer().SetMajor(7);
    Session->OnayliVer().SetRelease(2);
}

void PayrollMonth::Set(const QString& table, const QString& column, const Variant& value) {
    // The end of the name is compared, so that both SICILAY and TBLSICILAY are limited to the
    // month.
    const QString ofMonth = table.endsWith(u"SICILAY") ? Sql(u" WHERE %1", Month().Condition()) : QString();
    Session.Database.Driver().Execute(u"UPDATE %1 SET %2 = ?%3"_s.arg(table, column, ofMonth),
                                      std::vector<Variant>{value});
}

// Copies the wage item and the payroll line with type 1 and number 1, which must exist. Item and
// line are checked separately, so an item without a line gets just the line. What exists is left
// alone, so values set earlier survive another call.
void PayrollMonth::MakeLine(int type, int number) {
    SqlDriver& driver = Session.Database.Driver();
    const std::vector<Variant> key{type, number};
    if (Session.Database.Value(u"SELECT COUNT(*) FROM TBLHESAPDET WHERE TIP = ? AND SIRA_NO = ?"_s, key).ToInt() == 0) {
        driver.Execute(
            u"INSERT INTO TBLHESAPDET (ISYERI, HESAPKODU, YIL, AY, AYICI, TIP, SIRA_NO, CARPAN, ISCI, MEMUR, SSK_GUN, "
            u"SSK, "
            "GV, DV, TAS, NAKDI, GV_MUAF, YARDIMAYI, MADEN, UZAKTAN_CALISMA, ARGE_CALISMA, GUNHES, CYEDEK3, "
            "UCRETEDAHIL) "
            "SELECT ISYERI, HESAPKODU, YIL, AY, AYICI, ?, ?, 'B', 1, 1, '', SSK, GV, DV, TAS, NAKDI, 0, 0, 'H', 'H', "
            "'H', "
            "'H', CYEDEK3, 'H' FROM TBLHESAPDET WHERE TIP = 1 AND SIRA_NO = 1"_s,
            key);
        driver.Execute(u"INSERT INTO KYKM_AD (TIP, SIRA_NO, KYKM_ADI) VALUES (?, ?, 'KALEM')"_s, key);
    }
    if (Session.Database.Value(u"SELECT COUNT(*) FROM TBLPUANTAJ WHERE TIP = ? AND SIRA_NO = ?"_s, key).ToInt() == 0)
        driver.Execute(
            u"INSERT INTO TBLPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO, DEGER, TUTAR, ILKISYERI, "
            "ILKSICILNO) SELECT ISYERI, SICILNO, YIL, AY, AYICI, ?, ?, 0, 0, ILKISYERI, ILKSICILNO FROM "
            "TBLPUANTAJ WHERE TIP = 1 AND SIRA_NO = 1"_s,
            key);
}

void PayrollMonth::SetItem(int type, int number, const QString& column, const Variant& value) {
    MakeLine(type, number);
    // A column name can't be bound as a parameter, so it becomes part of the text, while the value
    // is bound.
    Session.Database.Driver().Execute(u"UPDATE TBLHESAPDET SET %1 = ? WHERE TIP = ? AND SIRA_NO = ?"_s.arg(column),
                                      std::vector<Variant>{value, type, number});
}

// Unlike SetItem, which writes the item in all months, this changes the line in the current month
// only.
void PayrollMonth::SetLine(int type, int number, const QString& column, const Variant& value) {
    MakeLine(type, number);
    Session.Database.Driver().Execute(
        Sql(u"UPDATE TBLPUANTAJ SET %1 = ? WHERE TIP = ? AND SIRA_NO = ? AND %2", Raw(column), Month().Condition()),
        std::vector<Variant>{value, type, number});
}

// The caller's pointer owns the query. Assigning a new one destroys the data set of the previous
// call, so parameters from before must not be used any more.
TDataSet* PayrollMonth::Open(std::unique_ptr<TXQuery>& query, const QString& select) {
    query = std::make_unique<TXQuery>(nullptr);
    query->RecSQL(select);
    return query.get();
}

PayrollParameters PayrollMonth::OpenParameters() {
    // The conditions build on each other: TBLGLOB is read by company, year and month, the yearly
    // tables without the month, and the rest by company alone.
    const QString year = u" WHERE ISYERI = '01' AND YIL = %1"_s.arg(year_);
    const QString month = year + u" AND AY = %1"_s.arg(month_);
    return {.Sirket = Open(Sirket_, u"SELECT * FROM TBLSIRKET WHERE ISYERI = '01'"_s),
            .KodPrm = Open(KodPrm_, u"SELECT * FROM TBLKODPRM WHERE ISYERI = '01'"_s),
            .Glob = Open(Glob_, u"SELECT * FROM TBLGLOB"_s + month),
            .Gelir = Open(Gelir_, u"SELECT * FROM TBLGELIR"_s + year),
            .Ozgelir = Open(Ozgelir_, u"SELECT * FROM TBLOZGELIR"_s + year),
            .Vergiiade = Open(Vergiiade_, u"SELECT * FROM TBLVERGIIADE"_s + year),
            .Ayortasi = Open(Ayortasi_, u"SELECT * FROM TBLAYORTASI WHERE ISYERI = '01'"_s)};
}

puantaj_record PayrollMonth::Calculate(Brut2NetRequest request) {
    puantaj_record Pj;
    // The request is a copy, so this replaces the employee in it without touching the caller's.
    request.SicilNo = u"1001"_s;
    CalculateBrut2Net(Pj, OpenParameters(), request);
    return Pj;
}

// The steps build on each other: the difference lines are made first, then grossed up, and then
// calculated. In March 2023 with January as `past`, FarkAy is 1 and SimdikiAy is 3.
puantaj_record PayrollMonth::CalculateDifference(YearMonth past) {
    const DifferenceRun run{.FarkYil = past.year, .FarkAy = past.month, .SimdikiYil = year_, .SimdikiAy = month_};
    RebuildDifferenceLines(run, [](int) {});
    TFarkBrutlestirme(run).Brutlestir();
    const TBordroGlobalQueries ofPast(CompanyMonth{past, u"01"_s});
    PayrollParameters parameters = OpenParameters();
    // Only these parameters come from the past month, the others from the current one. `ofPast`
    // owns the data set and must live until the calculation is done.
    parameters.Glob = &ofPast.Glob();
    puantaj_record Pj;
    CalculateBrut2Net(Pj, parameters, {.SicilNo = u"1001"_s, .Fark = true, .FarkYil = past.year, .FarkAy = past.month});
    return Pj;
}

void PayrollMonth::MergeDifference(YearMonth past) {
    BatchRun run({});
    ::MergeDifference(run, {past, u"01"_s});
}

void StoreTotals(SqlDriver& driver, const QString& sicilNo, int year, int month, const puantaj_record& Pj, int part) {
    QStringList columns = {u"ISYERI"_s, u"SICILNO"_s, u"YIL"_s, u"AY"_s, u"AYICI"_s};
    std::vector<Variant> values = {u"01"_s, sicilNo, year, month, part};
    const auto add = [&](QStringView column, double value) {
        // A field with an empty column name has no place in the table.
        if (column.isEmpty()) return;
        columns.append(column.toString());
        values.push_back(value);
    };
// The included list names each field once through these macros, so columns and values grow in
// step. FLAG expands to nothing, which leaves the flags out.
#define AMOUNT(name, column) add(u"" column, Pj.name);
#define COUNT(name, column) add(u"" column, Pj.name);
#define FLAG(name, column)
#include "module/engine/calculation/puantaj_record_fields.inc"
#undef AMOUNT
#undef COUNT
#undef FLAG
    // Each column gets one question mark, so five keys and two amounts give seven.
    driver.Execute(u"INSERT INTO TBLPUAN (%1) VALUES (%2)"_s.arg(columns.join(u','),
                                                                 QStringList(columns.size(), u"?"_s).join(u',')),
                   values);
}

void PayrollMonth::Close() {
    // Month() follows year_ and month_, so the closed month must be remembered before they change.
    const CompanyMonth closed = Month();
    // The database already has the legal parameters of the following months, so the transfer must keep them.
    Session->PrgParam()->AddPrgItem(u"MIRVALEN"_s, u"DEVIRTEKRARINDAPRMSAKLA"_s, {});
    Set(u"TBLSIRKET"_s, u"IZINYIL"_s, 0);
    BatchRun run(MonthTransferJob());
    SirketDevret(run, closed, NewLines::ThirtyDays, GirisCikisAyri());
    const CompanyMonth opened = closed.Shifted(1);
    // The year is taken over too, since it changes after December.
    year_ = opened.year;
    month_ = opened.month;
    parts_ = 0;

    SqlDriver& driver = Session.Database.Driver();
    // Lines that the new month already has are removed first. Otherwise the copies would come on
    // top of them.
    driver.Execute(Sql(u"DELETE FROM TBLPUANTAJ WHERE %1", opened.Condition()));
    CopyRows(driver, u"TBLPUANTAJ"_s, u"YIL,AY"_s, Sql(u"%1, %2", year_, month_), closed.Condition().text);
}

void PayrollMonth::ClosePart() {
    BatchRun run({});
    ClosePartOfMonth(run, RestOfMonth::RemainingDays);
    // Must come before the copy below, which reads the lines of the part just closed. After the
    // first call that is part 1, and its lines return with AYICI 0 for the rest of the month.
    ++parts_;

    SqlDriver& driver = Session.Database.Driver();
    driver.Execute(Sql(u"DELETE FROM TBLPUANTAJ WHERE %1", Month().Condition()));
    CopyRows(driver, u"TBLPUANTAJ"_s, u"AYICI"_s, u"0"_s, Month().Part(parts_).Condition().text);
}
