/*
 * Calculates severance and notice pay for the employees of one company. The constructor loads the
 * company's rules from KIDEMPAR and KIDHESAP once. Of then picks the rules for a KIDEM row, finds
 * the start of service and the days paid per year, and hands them to CalculateSeverancePay. The
 * calls share both rule data sets and can move the position in them, so read what RulesOf returns
 * before the next call.
 */
#include "module/termination/company_severance.h"

#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/engine/severance/kidem_hesap.h"

// With two decimals, nets of 10.004 and 20.004 give 30.00, while rounding their sum would give
// 30.01.
double Severance::Total() const { return RoundAmount(KNet) + RoundAmount(INet); }

CompanySeverance::CompanySeverance(const QString& company) : company_(company), month_(CompanyMonth::Current(company)) {
    kidemPar_.RecSQL(Sql(u"SELECT * FROM KIDEMPAR WHERE ISYERI=%1", company));
    kidHesap_.TableName = u"KIDHESAP"_s;
    // The key that Of passes to FindKey has its values in the order of these columns.
    kidHesap_.MasterFields()->Append({u"ISYERI"_s, u"HESAPKODU"_s});
    kidHesap_.RecSQL(Sql(u"SELECT * FROM KIDHESAP WHERE ISYERI=%1", company));
}

const TDataSet& CompanySeverance::RulesOf(const TDataSet& Kidem) {
    return KidemParamSatiriSec(company_, Text(Kidem, u"KIDHESAPKODU"), kidemPar_, kidHesap_);
}

Severance CompanySeverance::Of(const TDataSet& Kidem, TDateTime exit, Amounts amounts) {
    const InCompany visit(company_);
    const PayrollParameters P = Parameters();
    // If the card has no date of joining the group, service counts from the employee's entry.
    TDateTime start = Kidem.FieldByName(u"BUNYE_GIRTAR")->AsDateTime();
    if (!IsDateSet(start)) {
        const QString number = Text(Kidem, u"SICILNO");
        for (const TXQuery& card :
             RowsOf(number,
                    Sql(u"SELECT GIRISTAR, SICILNO FROM SICIL WHERE ISYERI = %1 AND SICILNO = %2", company_, number)))
            start = card.Field(0)->AsDateTime();
    }

    const TDataSet& rules = RulesOf(Kidem);
    Severance pay;
    pay.YilKacGun = Count(rules, u"YILKACGUN");
    // FindKey also moves kidHesap_ to the row that KidemGunuBul reads. Without a row for the code,
    // KidG keeps its default of 30.
    if (&rules == &kidHesap_ || kidHesap_.FindKey({company_, Text(Kidem, u"KIDHESAPKODU")}))
        pay.KidG = KidemGunuBul(kidHesap_, Kidem, P, start, exit);
    // The cast assigns only the base part, so KidG and YilKacGun, set above, survive. CikisTarihi
    // is the exit stored on the row, or 0, while CikisTar is the date the caller asked for.
    static_cast<SeverancePay&>(pay) = CalculateSeverancePay(P, {.Kidem = Kidem,
                                                                .KidHesap = rules,
                                                                .KidG = pay.KidG,
                                                                .KidemTavani = Amount(*P.Glob, u"KIDEM_TAV"),
                                                                .DamgaOrani = Amount(*P.Glob, u"DAMGA"),
                                                                .IhbarVar = IsYes(Kidem, u"IHBAR_VAR"),
                                                                .CikisTarihi = ExitDateOr(Kidem, 0),
                                                                .GirisTar = start,
                                                                .CikisTar = exit,
                                                                .TempMode = amounts == CalculatedAtExit});
    return pay;
}

TDateTime ExitDateOr(const TDataSet& Kidem, TDateTime defaultDate) {
    const TDateTime exit = Kidem.FieldByName(u"CIKISTAR")->AsDateTime();
    return IsDateSet(exit) ? exit : defaultDate;
}

RowsOf KidemOf(const TDataSet& employee) {
    const QString number = Text(employee, u"SICILNO");
    return {
        number,
        Sql(u"SELECT K.*, S.SIGORTA_ILK_GIR_TAR, S.EMEKLILIK_TARIHI, S.AYRILIS_KODU, S.AYRILIS_NEDENI FROM KIDEM K, "
            "SICIL S WHERE K.ISYERI = %1 AND K.SICILNO = %2 AND S.ISYERI = K.ISYERI AND S.SICILNO = K.SICILNO",
            Text(employee, u"ISYERI"), number)};
}
