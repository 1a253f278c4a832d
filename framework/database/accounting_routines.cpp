/*
 * Implements accounting, payroll and personnel procedures and an exchange rate function of the
 * company database in C++. AddAccountingRoutines registers them, and the database then passes each
 * one its arguments by position. Most procedures only describe which argument fills which column
 * and leave the statement to Insert. The positions follow the order in which callers pass the
 * arguments, so a changed number puts a value in the wrong column without an error. Procedures
 * without a result return null.
 */
#include "framework/database/routines.h"
#include "framework/foundation/sql_text.h"

namespace {

using Arguments = std::span<const Variant>;

// A column and the position of the argument that fills it.
struct ColumnArgument {
    // Positions count from 0 and must stay below the number of arguments with which the procedure
    // is registered.
    const char16_t* column;
    int argument;
    bool isDate = false;
};

// Unknown dates are passed as an empty text or as 0, and stored as null.
Variant DateOrNull(const Variant& value) {
    // Null is turned into an empty text first, so null, an empty text and 0 all end as null.
    // Another value is returned unchanged, with its type.
    const QString text = value.IsNull() ? QString() : value.ToText();
    return text.isEmpty() || text == u"0" ? Variant::Null() : value;
}

// Builds one statement with a question mark for each column. For CARI_KOD and TARIH in CAHAR it is
// INSERT INTO CAHAR (CARI_KOD,TARIH) VALUES (?,?). The table and column names are inserted as they
// are, so they must be constants of the program; the arguments are bound as values.
void Insert(SqlDriver& driver, const QString& table, std::span<const ColumnArgument> columns, Arguments arguments) {
    QString names, marks;
    std::vector<Variant> values;
    values.reserve(columns.size());
    for (const ColumnArgument& entry : columns) {
        names.append(values.empty() ? u"" : u",").append(QStringView(entry.column));
        marks.append(values.empty() ? u"?" : u",?");
        const Variant& value = arguments[size_t(entry.argument)];
        // This must come after the names and marks, because an empty `values` tells them that they
        // are at the first column and need no comma.
        values.push_back(entry.isDate ? DateOrNull(value) : value);
    }
    driver.Execute(Sql(u"INSERT INTO %1 (%2) VALUES (%3)", Raw(table), Raw(names), Raw(marks)), values);
}

// Returns the columns that both staging procedures get as consecutive arguments, from position `first` on.
std::vector<ColumnArgument> StagingColumns(int first) {
    // The positions are relative to the first staging argument. The flag marks columns whose empty
    // dates are stored as null.
    std::vector<ColumnArgument> columns = {
        {u"SUBE_KODU", 0},    {u"MGECDK", 1},
        {u"KS_KOD", 2},       {u"TARIH", 3, true},
        {u"KOD", 4},          {u"ACIKLAMA", 5},
        {u"MIKTAR", 6},       {u"TUTAR", 7},
        {u"KULL_ID", 8},      {u"EVRAKTARIHI", 9, true},
        {u"MUHREFKOD", 10},   {u"REFKOD", 11},
        {u"ENTEGREFKEY", 12}, {u"KAYITTIPI", 13},
        {u"DOVIZ_TIPI", 14},  {u"DOVTUT", 15},
        {u"UPDATE_KODU", 16}, {u"MODULCHOICE", 17},
        {u"YONTEM", 18},      {u"DUZELTMETARIHI", 19, true},
        {u"YEDEK1", 20},      {u"YEDEK2", 21},
        {u"YEDEK3", 22},      {u"YEDEK4", 23},
        {u"YEDEK5", 24},      {u"YEDEK6", 25},
        {u"YEDEK7", 26},      {u"YEDEK8", 27},
        {u"YEDEK9", 28},      {u"YEDEK10", 29, true},
        {u"PROJE_KODU", 30},
    };
    // With `first` 6, KOD moves from 4 to 10 and TUTAR from 7 to 13.
    for (ColumnArgument& entry : columns) entry.argument += first;
    return columns;
}

// MUHAGECKAYIT stages a journal line of the payroll for the accounting module. If lines are to be summed (KUMULE E), it
// adds the amounts to the stored line of the same account and item. A detail row keeps the employee's own amount.
std::unique_ptr<SqlRows> StagePayrollLine(Arguments a, SqlDriver& driver, EmbeddedReader&) {
    std::vector<Variant> line(a.begin(), a.end());

    bool added = false;
    // The first seven columns after WHERE and the flag identify the line to add to. For example,
    // amounts of 100 and 50 for the same keys leave one staging row with 150, but two detail rows.
    // A null key equals nothing in SQL, so such a line is inserted as a new row.
    if (line[41].ToText() == u"E") {
        driver.Execute(
            u"UPDATE TBLMUHAGEC SET MIKTAR = MIKTAR + ?, TUTAR = TUTAR + ?, DOVTUT = DOVTUT + ? "
            "WHERE ENTEGREFKEY = ? AND MGECDK = ? AND KOD = ? AND MUHREFKOD = ? AND PROJE_KODU = ? "
            "AND KUMULE = 'E' AND TIP = ? AND SIRA_NO = ?"_s,
            std::vector<Variant>{line[12], line[13], line[21], line[18], line[7], line[10], line[16], line[36],
                                 line[39], line[40]});
        // No changed row means that there is no line to add to yet. The line is then inserted
        // below with its KUMULE value, so that later calls can find it.
        added = driver.RowsAffected() > 0;
    }
    if (!added) {
        // The staging arguments start at 6, because 0 to 5 hold columns of this procedure alone.
        // They end at 36, and further columns of its own follow from 37 on.
        std::vector<ColumnArgument> columns = StagingColumns(6);
        columns.insert(columns.end(), {{u"ISYERI", 0},
                                       {u"SICILNO", 1},
                                       {u"YIL", 2},
                                       {u"AY", 3},
                                       {u"HESAPKODU", 4},
                                       {u"ISCI_MEMUR", 5},
                                       {u"ISVRPRIM", 37},
                                       {u"PROVIZYON", 38},
                                       {u"TIP", 39},
                                       {u"SIRA_NO", 40},
                                       {u"KUMULE", 41},
                                       {u"HESAPISMI", 42},
                                       {u"DETAYKODU", 43}});
        Insert(driver, u"TBLMUHAGEC"_s, columns, line);
    }
    // These are positions in the whole argument list, as in the UPDATE above: ENTEGREFKEY is 12 +
    // 6 = 18 and TUTAR 7 + 6 = 13. If the staging block moves or its order changes, both places
    // must change with it. The detail row is written whether the amounts were added or inserted.
    constexpr ColumnArgument detail[] = {{u"ISYERI", 0},     {u"SICILNO", 1},  {u"YIL", 2},          {u"AY", 3},
                                         {u"TIP", 39},       {u"SIRA_NO", 40}, {u"ENTEGREFKEY", 18}, {u"KOD", 10},
                                         {u"DETAYKODU", 43}, {u"TUTAR", 13}};
    Insert(driver, u"TBLMUHDETAY"_s, detail, line);
    return nullptr;
}

// ZSP_MUHAGEC_DBOP inserts a staging row in the accounting database.
std::unique_ptr<SqlRows> InsertStagingRow(Arguments a, SqlDriver& driver, EmbeddedReader&) {
    // Here the staging arguments come first and fill 0 to 30. Arguments 34 and 40 have no column
    // in this table.
    std::vector<ColumnArgument> columns = StagingColumns(0);
    columns.insert(columns.end(), {{u"KAYITYAPANKUL", 31},
                                   {u"KAYITTARIHI", 32, true},
                                   {u"DUZELTMEYAPANKUL", 33},
                                   {u"ONAYTIPI", 35},
                                   {u"ONAYNUM", 36},
                                   {u"KAYITSEKLI", 37},
                                   {u"GUID", 38},
                                   {u"ISLEMSIRANO", 39},
                                   {u"BELGE_TIPI", 41},
                                   {u"BELGE_NO", 42},
                                   {u"BELGE_TARIHI", 43, true},
                                   {u"ODEME_TIPI", 44},
                                   {u"KAYNAKDOVKUR", 45}});
    Insert(driver, u"TBLMUHAGEC"_s, columns, a);
    return nullptr;
}

// ZSP_MUHFIS_DBOP inserts a line of a voucher.
std::unique_ptr<SqlRows> InsertVoucherLine(Arguments a, SqlDriver& driver, EmbeddedReader&) {
    // The order of this list only sets the order of the names in the statement. YIL_KODU stands
    // first but takes argument 48, the last one, so the procedure needs all 49 arguments.
    constexpr ColumnArgument columns[] = {
        {u"YIL_KODU", 48},
        {u"AY_KODU", 0},
        {u"FISNO", 1},
        {u"SIRA", 2},
        {u"HES_KOD", 3},
        {u"TARIH", 4, true},
        {u"BA", 5},
        {u"ACIKLAMA", 6},
        {u"TUTAR", 7},
        {u"MIKTAR", 8},
        {u"REF_KOD", 9},
        {u"ACIKLAMA2", 10},
        {u"DOVIZTIP", 11},
        {u"DOVIZTUT", 12},
        {u"FIRMADOVTIP", 13},
        {u"FIRMADOVTUT", 14},
        {u"UPDATEKODU", 15},
        {u"EVRAKTARIHI", 16, true},
        {u"HESAPISMI", 17},
        {u"YONTEM", 18},
        {u"ENTEGREFKEY", 19},
        {u"PROJE_KODU", 31},
        {u"SUBE_KODU", 32},
        {u"KAYITYAPANKUL", 35},
        {u"KAYITTARIHI", 36, true},
        {u"ISLEMSIRANO", 41},
        {u"GUID", 42},
        {u"KAYITSEKLI", 43},
        {u"MGECDK", 45},
        {u"KULL_ID", 46},
        {u"ISLEMTIPI", 47},
    };
    Insert(driver, u"TBLMUHFIS"_s, columns, a);
    return nullptr;
}

// ZSP_CAHAR_DBOP inserts a booking on a current account (I), or deletes the bookings with the same ENTEGREFKEY (D).
std::unique_ptr<SqlRows> BookCurrentAccount(Arguments a, SqlDriver& driver, EmbeddedReader&) {
    const QString operation = a[21].ToText();
    // The key and the branch are read from the positions that the insertion below uses, so a
    // deletion finds what an earlier call stored. Finding no booking is no error.
    if (operation == u"D") {
        driver.Execute(u"DELETE FROM CAHAR WHERE ENTEGREFKEY = ? AND SUBE_KODU = ?"_s,
                       std::vector<Variant>{a[18], a[13]});
    } else if (operation == u"I") {
        constexpr ColumnArgument columns[] = {{u"CARI_KOD", 0},   {u"TARIH", 1, true},  {u"EVRAKTARIHI", 2, true},
                                              {u"ACIKLAMA", 4},   {u"BA", 5},           {u"TUTAR", 7},
                                              {u"DOVIZ_TIPI", 8}, {u"DOVTUT", 9},       {u"HAREKET_TURU", 12},
                                              {u"SUBE_KODU", 13}, {u"ENTEGREFKEY", 18}, {u"PROJE_KODU", 22}};
        Insert(driver, u"CAHAR"_s, columns, a);
    } else {
        // Other texts, including an empty one or a small "i", raise an error, so that a caller
        // doesn't take a booking for done when nothing was written.
        throw EDatabaseError(u"ZSP_CAHAR_DBOP: unknown operation '%1'"_s.arg(operation));
    }
    return nullptr;
}

// HRINSERT inserts a row in a table of the personnel module and returns the row's new number.
std::unique_ptr<SqlRows> InsertPersonnelRow(Arguments a, SqlDriver& driver, EmbeddedReader&) {
    driver.Execute(u"INSERT INTO "_s + a[0].ToText());
    // This must directly follow the insertion on the same driver, since another insertion in
    // between would replace the number.
    return driver.Execute(u"SELECT @@IDENTITY INTCODE"_s);
}

// KURBUL(currency, date, kind, 3) returns the rate of one unit on that day. If there is none, it returns the latest
// earlier rate, or else the first later one.
Variant FindExchangeRate(Arguments a, EmbeddedReader& reader) {
    // A null or zero currency gives 0 without reading a table. The same result stands for a
    // missing rate further down.
    if (a[0].IsNull() || a[0].ToInt() == 0) return 0.0;
    // The date is compared as text, which gives the right order because the year comes first:
    // "2004-12-31" is less than "2005-01-01".
    const QString date = a[1].ToText();
    // Rates of the old lira, until 2004, are in a table of their own.
    const bool oldLira = date < u"2005-01-01";
    const std::vector<Variant> key = {a[0], date};
    // The day itself is included, and the descending order puts it before earlier days. With rates
    // on the 3rd and the 10th, a request for the 7th finds the 3rd.
    auto rates = reader.Row(oldLira ? "SELECT DOV_ALIS, DOV_SATIS, EFF_ALIS, EFF_SATIS FROM DOVIZ "
                                      "WHERE SIRA=? AND TARIH<=? ORDER BY TARIH DESC LIMIT 1"
                                    : "SELECT DOV_ALIS, DOV_SATIS, EFF_ALIS, EFF_SATIS FROM YTLDOVIZ "
                                      "WHERE SIRA=? AND TARIH<=? ORDER BY TARIH DESC LIMIT 1",
                            key);
    // With the same rates, a request for the 1st gets here and finds the 3rd. The search stays in
    // the table chosen above, so a rate of the old lira is never returned for a later date, or the
    // reverse.
    if (!rates) {
        rates = reader.Row(oldLira ? "SELECT DOV_ALIS, DOV_SATIS, EFF_ALIS, EFF_SATIS FROM DOVIZ "
                                     "WHERE SIRA=? AND TARIH>? ORDER BY TARIH LIMIT 1"
                                   : "SELECT DOV_ALIS, DOV_SATIS, EFF_ALIS, EFF_SATIS FROM YTLDOVIZ "
                                     "WHERE SIRA=? AND TARIH>? ORDER BY TARIH LIMIT 1",
                           key);
    }
    if (!rates) return 0.0;
    const auto unit = reader.Row("SELECT ifnull(BIRIM,0) FROM KUR WHERE SIRA=?", std::vector<Variant>{a[0]});
    const double units = unit ? unit->front().ToDouble() : 0;
    // The kind is the index of a selected column: 0 is DOV_ALIS and 3 is EFF_SATIS. Null and
    // numbers outside 0 to 3 count as 0, which keeps the index within the row.
    const qint64 kind = a[2].IsNull() ? 0 : a[2].ToInt();
    const Variant& rate = (*rates)[kind >= 0 && kind <= 3 ? size_t(kind) : 0];
    // Rates may be stored for several units: 25 for 100 units gives 0.25. A missing or zero unit
    // counts as 1, which avoids a division by zero.
    return rate.IsNull() ? 0.0 : rate.ToDouble() / (units == 0 ? 1 : units);
}

}  // namespace

// The number after each name is the count of arguments. It must grow along with the highest
// position that the routine reads, for example 44 for position 43.
void AddAccountingRoutines(DatabaseDefinition& company) {
    company.procedures.push_back({u"MUHAGECKAYIT"_s, 44, StagePayrollLine});
    company.procedures.push_back({u"ZSP_MUHAGEC_DBOP"_s, 46, InsertStagingRow});
    company.procedures.push_back({u"ZSP_MUHFIS_DBOP"_s, 49, InsertVoucherLine});
    company.procedures.push_back({u"ZSP_CAHAR_DBOP"_s, 25, BookCurrentAccount});
    company.procedures.push_back({u"HRINSERT"_s, 1, InsertPersonnelRow});
    company.functions.push_back(
        {u"KURBUL"_s, 4, FindExchangeRate, true, ftFloat, {ftInteger, ftDateTime, ftInteger, ftInteger}});
}
