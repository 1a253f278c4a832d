#include "module/sgk_online/premium/premium_employees.h"

#include "framework/data/sql.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/payroll_settings.h"
#include "module/sgk_online/declarations.h"
#include "module/sgk_online/premium/law_codes.h"

namespace {

Raw ColumnOrDefault(const QString& column, QStringView empty) {
    return {Sql(u"%1(%2, %3)", Raw(GetIsNullFunc()), Raw(column), empty)};
}

QString DocumentKindCondition(const PremiumOptions& options) {
    const Raw column{options.work == WorkKind::Notional ? u"COALESCE(NULLIF(TASARRUFNO, ''), SSKBELGE)"_s
                                                        : u"SSKBELGE"_s};
    const QString& kind = options.documentKind;
    if (kind.isEmpty()) return Sql(u"%1 IS NOT NULL", column);
    // An employee whose card has a kind for notional service may have ordinary days, too. These are declared as kind
    // 01.
    if (kind == u"01" && options.work == WorkKind::Other)
        return Sql(u"(%1 IN (%2) OR %1 IS NULL)", column, NotionalServiceDocumentKinds + QStringList{kind});
    if (kind == u"01") return Sql(u"(%1 = '01' OR SSKBELGE IS NULL)", column);
    // Kind 24 is for war veterans and people disabled in the fight against terror.
    if (kind == u"24") return u"SSKBELGE = '24' AND I_YEDEK1 = 'E'"_s;
    return Sql(u"%1 = %2", column, kind);
}

// Returns the codes as they are, and also without their leading zero.
QStringList AddUnpaddedCodes(const std::vector<QStringView>& laws) {
    QStringList codes;
    for (const QStringView law : laws) {
        codes.append(law.toString());
        if (law.startsWith(u'0') && law != NoLaw) codes.append(law.mid(1).toString());
    }
    return codes;
}

// Some documents also contain days that a remission by another law doesn't cover. Only the calculation of each employee
// tells whether he has such days, so all employees under those laws are selected.
QString LawCondition(const PremiumOptions& options) {
    const QString law = PaddedLaw(options.KanunNo);
    std::vector<QStringView> laws = {law};
    if (const int year = ServiceYearOfLaw(law); year > 1) laws.push_back(ServiceYearLaws[year - 2]);
    if (IsDisabilityLaw(law)) laws.push_back(ResearchLaw);
    if (IsLawAmong(law, {FivePointsLaw, NoLaw})) {
        laws.insert(laws.end(), {ResearchLaw, Law5921, Law6111});
        laws.insert(laws.end(), std::begin(ServiceYearLaws), std::end(ServiceYearLaws));
    }
    return Sql(u"%1 IN (%2)", ColumnOrDefault(u"SSKKANUN"_s, NoLaw), AddUnpaddedCodes(laws));
}

QString DocumentCondition(const PremiumOptions& options) {
    return u" AND "_s + DocumentKindCondition(options) + u" AND "_s + LawCondition(options);
}

QString DocumentOrderSql(const PremiumOptions& options) {
    const QString documents = options.prints      ? u"E.ISYERI, "_s
                              : options.cumulates ? u"BELGE, KANUN, E.ISYERI, "_s
                                                  : u"E.ISYERI, BELGE, KANUN, "_s;
    return documents + SortingColumns(options.sorting);
}

}  // namespace

QString PremiumSelectionSql(const PremiumOptions& options) {
    // A difference payroll also pays employees who have left since and have no current month.
    QString sql =
        Sql(u"SELECT ISYERI, SICILNO, YIL, AY, ADI, SOYADI, ILKSOYADI, SSKNO, SSKDURUM, BUNYE_GIRTAR, GIRISTARIHI, "
            "CINSIYETI, EMEKLINO, TCKIMLIK, I_YEDEK1, SAKATLIKDERECE, MESLEGI, TASARRUFNO, %1 BELGE, %2 KANUN "
            "FROM %3 SICILAYOTR WHERE 1=1",
            ColumnOrDefault(u"SSKBELGE"_s, u"01"), ColumnOrDefault(u"SSKKANUN"_s, NoLaw),
            Raw(options.isDifference ? u"SICILAYOTR"_s : u"SICILAYOTRBORDRO"_s));
    if (options.cumulates && !options.companyWithTaxNumber.isEmpty())
        sql +=
            Sql(u" AND ISYERI IN (SELECT SIR.ISYERI FROM SIRKET SIR, SIRKET VKN WHERE SIR.V_HESAPNO = VKN.V_HESAPNO "
                "AND VKN.ISYERI = %1)",
                options.companyWithTaxNumber);
    if (options.prints && !options.isDifference) sql += DocumentCondition(options);
    return sql;
}

QString PremiumEmployeesSql(const PremiumOptions& options, const QString& selection) {
    // A difference is declared on the documents of the month that it belongs to, even if the employee's law or document
    // kind has changed since.
    const QString condition = !options.isDifference ? u" AND E.YIL = M.YIL AND E.AY = M.AY"_s
                              : options.prints      ? DocumentCondition(options)
                                                    : QString();
    return Sql(
        u"SELECT M.*, E.ADI, E.SOYADI, E.ILKSOYADI, E.SSKNO, COALESCE(M.SSK_DURUM, E.SSKDURUM) SSKDURUM, "
        "E.BUNYE_GIRTAR, E.GIRISTARIHI, E.CINSIYETI, E.TCKIMLIK, E.I_YEDEK1 TERORLEMUCADELE, E.SAKATLIKDERECE, "
        "E.MESLEGI, E.TASARRUFNO, COALESCE(M.SSKBELGE, E.BELGE) BELGE, COALESCE(M.SSKKANUN, E.KANUN) KANUN "
        "FROM (%1) E JOIN SICILAY M ON M.ISYERI = E.ISYERI AND M.SICILNO = E.SICILNO "
        "JOIN HESAP H ON H.ISYERI = M.ISYERI AND H.HESAPKODU = M.HESAPKODU AND H.YIL = M.YIL AND H.AY = M.AY AND "
        "H.AYICI = 0 WHERE M.YIL = %2 AND M.AY = %3 AND M.AYICI = 0 AND H.SSK = 'E'%4 ORDER BY %5",
        Raw(selection), options.month.year, options.month.month, Raw(condition), Raw(DocumentOrderSql(options)));
}

char EngineLetterOf(WorkKind work) { return "EIAH"[int(work)]; }
