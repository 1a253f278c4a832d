#include <map>
#include <mutex>

#include "framework/database/payroll_functions.h"
#include "framework/database/routines.h"
#include "framework/foundation/sql_text.h"
#include "platform/runtime/rounding.h"

namespace {

using Arguments = std::span<const Variant>;

struct EngineFunctions {
    std::mutex mutex;
    std::map<QString, SqlFunction::Body> bodies;
};
EngineFunctions& RegisteredFunctions() {
    static EngineFunctions functions;
    return functions;
}

SqlFunction MakeEngineFunction(const QString& name, std::vector<TFieldType> types) {
    const auto call = [name](Arguments arguments, EmbeddedReader& reader) {
        SqlFunction::Body body;
        {
            const std::lock_guard lock(RegisteredFunctions().mutex);
            body = RegisteredFunctions().bodies[name];
        }
        if (!body)
            throw EDatabaseError(
                name +
                u": bordro hesaplanamadı, programın hesaplama bölümü yüklenmemiş. Sistem yöneticinize başvurunuz."_s);
        return body(arguments, reader);
    };
    return {name, int(types.size()), call, true, ftFloat, std::move(types)};
}

// KIDEMPUAHES(company, employee, kind, number, mode, source) returns the daily (G) or monthly (A) part of an item's
// yearly severance amount, or the number of days in the item's year (Y). Source E is the recalculated table, H the
// stored one. The year has 360 days for an item that is paid by the wage in all 12 months.
Variant CalculateSeveranceShare(Arguments a, EmbeddedReader& reader) {
    const std::vector<Variant> key(a.begin(), a.begin() + 4);
    const auto item = reader.Row(
        "SELECT (SELECT CARPAN FROM KIDEMDET WHERE ISYERI=?1 AND HESAPKODU=C.KOD AND TIP=?3 AND SIRA_NO=?4 AND "
        "YARDIMAYI=12), "
        "coalesce(nullif((SELECT YILKACGUN FROM KIDHESAP WHERE ISYERI=?1 AND HESAPKODU=C.KOD),0), "
        "nullif((SELECT YILKACGUN FROM KIDEMPAR WHERE ISYERI=?1),0), 365) "
        "FROM (SELECT (SELECT HESAPKODU FROM TBLSICILAY WHERE ISYERI=?1 AND SICILNO=?2 AND AYICI=0 "
        "ORDER BY YIL DESC, AY DESC LIMIT 1) KOD) C",
        key);
    const QString multiplier = (*item)[0].ToText();
    const bool byMonth = !multiplier.isEmpty() && u"UAGS"_s.contains(multiplier);
    const double daysOfYear = byMonth ? 360 : (*item)[1].ToDouble();
    const QString mode = a[4].ToText();
    if (mode == u"Y") return daysOfYear;

    const auto amount = reader.Row(
        a[5].ToText() == u"E" ? "SELECT TUTAR FROM KIDEMPUATMP WHERE ISYERI=? AND SICILNO=? AND TIP=? AND SIRA_NO=?"
                              : "SELECT TUTAR FROM TBLKIDEMPUA WHERE ISYERI=? AND SICILNO=? AND TIP=? AND SIRA_NO=?",
        key);
    if (!amount || amount->front().IsNull()) return 0.0;
    return amount->front().ToDouble() / (mode == u"A" ? 12 : daysOfYear);
}

// Returns the column of the employee month that contains the number of children for this multiplier.
QString ChildCountColumn(const QString& multiplier) {
    static const std::map<QString, QString> columns = {
        {u"C"_s, u"COCUK_ADEDI"_s}, {u"O"_s, u"OKUL_ONCESI_COCUK"_s}, {u"I"_s, u"ILKOKUL_COCUK"_s},
        {u"R"_s, u"ORTA_COCUK"_s},  {u"L"_s, u"LISE_COCUK"_s},        {u"K"_s, u"YUKSEK_COCUK"_s},
    };
    const auto found = columns.find(multiplier);
    if (found == columns.end()) throw EDatabaseError(u"COCUKDEGERKAYDET: unknown kind '%1'"_s.arg(multiplier));
    return found->second;
}

// COCUKDEGERKAYDET(company, employee, year, month, kind) sets the value of items that are paid by children of this kind
// to the number of children in the employee month, up to the wage code's limit. An empty employee means all employees.
std::unique_ptr<SqlRows> SetChildCounts(Arguments a, SqlDriver& driver, EmbeddedReader&) {
    const QString employee = a[1].ToText().trimmed();
    const QString multiplier = a[4].ToText().trimmed().toUpper();
    // Starts from the employee months and finds their few lines of this kind, because the payroll lines of all years
    // are too many to search.
    driver.Execute(
        Sql(u"UPDATE P SET DEGER = CASE WHEN H.COCUK_LIM > 0 AND M.%1 > H.COCUK_LIM THEN H.COCUK_LIM "
            "ELSE ISNULL(M.%1, 0) END FROM TBLHESAPDET D, TBLPUANTAJ P, TBLSICILAY M "
            "LEFT OUTER JOIN TBLHESAP H ON (H.ISYERI = M.ISYERI AND H.HESAPKODU = M.HESAPKODU AND H.YIL = M.YIL "
            "AND H.AY = M.AY AND H.AYICI = 0) WHERE M.ISYERI = ? AND M.YIL = ? AND M.AY = ? AND M.AYICI = 0%2 "
            "AND D.ISYERI = M.ISYERI AND D.HESAPKODU = M.HESAPKODU AND D.YIL = M.YIL AND D.AY = M.AY AND D.AYICI = 0 "
            "AND D.CARPAN = %3 AND ISNULL(D.GUNHES, 'H') <> 'X' AND P.ISYERI = M.ISYERI AND P.SICILNO = M.SICILNO "
            "AND P.YIL = M.YIL AND P.AY = M.AY AND P.AYICI = 0 AND P.TIP = D.TIP AND P.SIRA_NO = D.SIRA_NO",
            Raw(ChildCountColumn(multiplier)),
            Raw(employee.isEmpty() ? QString() : Sql(u" AND M.SICILNO = %1", employee)), multiplier),
        std::vector<Variant>{a[0], a[2], a[3]});
    return nullptr;
}

struct PayrollLine {
    qint64 kind;
    qint64 number;
    QString unit;  // unit of its value; empty for days
};

// GUNAYARLA(year, month, employee, company, leave days, total days, item, kind) enters the leave days in the leave
// line, and the days that remain in the line of normal days. Item 0 means the wage code's first leave item.
std::unique_ptr<SqlRows> MoveLeaveDays(Arguments a, SqlDriver& driver, EmbeddedReader& reader) {
    const std::vector<Variant> month = {a[3], a[2], a[0], a[1]};
    const auto line = [&](Variant kind, Variant number, Variant dayKind) -> std::optional<PayrollLine> {
        const auto row = reader.Row(
            "SELECT D.TIP, D.SIRA_NO, CASE WHEN D.CARPAN='A' THEN 'months' WHEN D.CARPAN='S' OR (M.UCRET_NEVI='S' AND "
            "D.CARPAN<>'G') THEN 'hours' END "
            "FROM TBLSICILAY M "
            "JOIN TBLHESAPDET D ON (D.ISYERI=M.ISYERI AND D.HESAPKODU=M.HESAPKODU AND D.YIL=M.YIL AND D.AY=M.AY "
            "AND D.AYICI=M.AYICI) WHERE M.ISYERI=? AND M.SICILNO=? AND M.YIL=? AND M.AY=? AND M.AYICI=0 "
            "AND ((D.TIP=? AND D.SIRA_NO=?) OR D.SSK_GUN=?) ORDER BY D.TIP, D.SIRA_NO LIMIT 1",
            std::vector<Variant>{a[3], a[2], a[0], a[1], std::move(kind), std::move(number), std::move(dayKind)});
        if (!row) return {};
        return PayrollLine{(*row)[0].ToInt(), (*row)[1].ToInt(), (*row)[2].ToText()};
    };
    const Variant any = Variant::Null();
    const qint64 item = a[6].ToText().trimmed().toLongLong();
    const auto leave = item > 0 ? line(a[7], item, any) : line(any, any, u"I"_s);
    if (!leave) return nullptr;
    const auto normal = line(any, any, u"N"_s);

    const auto hours = reader.Row(
        "SELECT CASE WHEN H>24 THEN H/30 ELSE H END FROM (SELECT coalesce(nullif(W.GUNLUK_SAAT,0), S.GUNLUK_SAAT, 0) H "
        "FROM TBLSICILAY M JOIN TBLSIRKET S ON (S.ISYERI=M.ISYERI) LEFT JOIN TBLHESAP W ON (W.ISYERI=M.ISYERI "
        "AND W.HESAPKODU=M.HESAPKODU AND W.YIL=M.YIL AND W.AY=M.AY AND W.AYICI=M.AYICI) "
        "WHERE M.ISYERI=? AND M.SICILNO=? AND M.YIL=? AND M.AY=? AND M.AYICI=0)",
        month);
    const double dailyHours = hours ? hours->front().ToDouble() : 0;
    const auto setDays = [&](const PayrollLine& target, double days) {
        const double value = target.unit == u"hours" ? days * dailyHours : target.unit == u"months" ? days / 30 : days;
        driver.Execute(
            u"UPDATE TBLPUANTAJ SET DEGER = ? WHERE ISYERI = ? AND SICILNO = ? AND YIL = ? AND AY = ? "
            "AND AYICI = 0 AND TIP = ? AND SIRA_NO = ?"_s,
            std::vector<Variant>{RoundHalfAway(value, 8), a[3], a[2], a[0], a[1], target.kind, target.number});
    };
    setDays(*leave, a[4].ToDouble());
    if (!normal) return nullptr;
    // The total days also include weekly rest, holidays and other leave, which stay on their own lines.
    const auto others = reader.Row(
        "SELECT TOTAL(CASE WHEN D.CARPAN='A' THEN P.DEGER*30 WHEN D.CARPAN='S' OR (D.CARPAN='U' AND M.UCRET_NEVI='S') "
        "THEN P.DEGER/? ELSE P.DEGER END) FROM TBLSICILAY M JOIN TBLPUANTAJ P ON (P.ISYERI=M.ISYERI "
        "AND P.SICILNO=M.SICILNO AND P.YIL=M.YIL AND P.AY=M.AY AND P.AYICI=M.AYICI) JOIN TBLHESAPDET D ON "
        "(D.ISYERI=M.ISYERI AND D.HESAPKODU=M.HESAPKODU AND D.YIL=M.YIL AND D.AY=M.AY AND D.AYICI=M.AYICI "
        "AND D.TIP=P.TIP AND D.SIRA_NO=P.SIRA_NO) WHERE M.ISYERI=? AND M.SICILNO=? AND M.YIL=? AND M.AY=? "
        "AND M.AYICI=0 AND P.TIP IN (1,2) AND D.SSK_GUN<>'H' AND D.CARPAN IN ('U','A','G','S') "
        "AND NOT (P.TIP=? AND P.SIRA_NO=?) AND NOT (P.TIP=? AND P.SIRA_NO=?)",
        std::vector<Variant>{dailyHours, a[3], a[2], a[0], a[1], normal->kind, normal->number, leave->kind,
                             leave->number});
    setDays(*normal, std::max(0.0, a[5].ToDouble() - a[4].ToDouble() - others->front().ToDouble()));
    return nullptr;
}

}  // namespace

SqlFunction::Body SetPayrollFunction(QStringView name, SqlFunction::Body body) {
    const std::lock_guard lock(RegisteredFunctions().mutex);
    return std::exchange(RegisteredFunctions().bodies[UpperAscii(name.toString())], std::move(body));
}

void AddPayrollRoutines(DatabaseDefinition& company) {
    const std::vector<TFieldType> line = {ftString, ftString, ftInteger, ftInteger, ftInteger, ftInteger, ftInteger};
    auto withValue = line;
    withValue.insert(withValue.end(), {ftInteger, ftInteger, ftFloat, ftString, ftInteger, ftString});
    auto withDecimals = line;
    withDecimals.push_back(ftInteger);
    company.functions.push_back(MakeEngineFunction(u"TUTARHESAPLA"_s, withValue));
    company.functions.push_back(MakeEngineFunction(u"KIDTUTARHESAPLA"_s, withDecimals));
    company.functions.push_back(
        MakeEngineFunction(u"HARCMUAFBUL"_s, {ftString, ftString, ftInteger, ftInteger, ftString}));

    company.functions.push_back({u"KIDEMPUAHES"_s,
                                 6,
                                 CalculateSeveranceShare,
                                 true,
                                 ftFloat,
                                 {ftString, ftString, ftInteger, ftInteger, ftString, ftString}});
    // A server encrypts wages, and SIFRECOZ decrypts them. This database doesn't, so the function returns its argument.
    const auto returnUnchanged = [](Arguments arguments, EmbeddedReader&) { return arguments[0]; };
    company.functions.push_back({u"SIFRECOZ"_s, 1, returnUnchanged, true, ftFloat, {ftFloat}});

    company.procedures.push_back({u"COCUKDEGERKAYDET"_s, 5, SetChildCounts});
    company.procedures.push_back({u"GUNAYARLA"_s, 8, MoveLeaveDays});
}
