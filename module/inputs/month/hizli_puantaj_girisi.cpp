/*
 * Offers the items of a wage code for quick entry and builds the UPDATE for a typed number.
 * PrepareKYKMList fills KYKMList and raises an event for each item, so that a window can list it.
 * To store, the caller first reads the employee's card and month with PrepareSicilAndSicilAyQuery
 * and then hands both to UpdatePuantajRecord.
 */
#include "module/inputs/month/hizli_puantaj_girisi.h"

#include "framework/data/sql.h"
#include "module/common/payroll_session.h"
#include "module/engine/lines/line_amounts.h"

bool TKYKMItem::DegerEnabled() const { return ValueMultipliers.contains(QLatin1Char(Carpan)); }
bool TKYKMItem::NetEnabled() const {
    return TypedNetMultipliers.contains(QLatin1Char(Carpan)) && IsPay(Tip) && SSKGun == 'H';
}

void THizliPuantajGirisiInfo::AddKYKMItem(TKYKMItem item) {
    // Each item is allocated by itself, so its address stays the same while the list grows.
    // SelectedKYKMList depends on this.
    OnAfterAddKYKMItem(*KYKMList.emplace_back(std::make_unique<TKYKMItem>(std::move(item))));
}

void THizliPuantajGirisiInfo::ClearKYKMItems() {
    // The selection points into KYKMList and must not outlive it.
    SelectedKYKMList.clear();
    KYKMList.clear();
    OnClearKYKMItems();
}

void THizliPuantajGirisiInfo::PrepareKYKMList(const QString& HesapKodu) {
    ClearKYKMItems();
    const QStringView name = Session().Zelvar_Dil() == 0 ? u"KYKM_ADI" : u"KYKM_ADI2";
    // The order by type and number is part of the contract: the entry window matches its four
    // lists to KYKMList by position. A NULL multiplier is asked for separately, since a comparison
    // with NULL is never true, and it arrives as a blank.
    for (const TXQuery& row :
         Rows(Sql(u"SELECT D.CARPAN, D.SSK_GUN, D.TIP, D.SIRA_NO, A.KYKM_ADI, A.KYKM_ADI2 FROM HESAPDET D LEFT OUTER "
                  u"JOIN KYKM_AD A "
                  "ON (A.TIP = D.TIP AND A.SIRA_NO = D.SIRA_NO) WHERE %1 AND D.HESAPKODU = %2 AND (D.CARPAN IS NULL OR "
                  "D.CARPAN <> 'X') ORDER BY D.TIP, D.SIRA_NO",
                  CompanyMonth::Current().Condition(u"D"), HesapKodu)))
        AddKYKMItem({Count(row, u"TIP"), Count(row, u"SIRA_NO"), Text(row, name), Letter(row, u"CARPAN", ' '),
                     Letter(row, u"SSK_GUN", ' ')});
}

double LineAmounts::*THizliPuantajGirisiInfo::TypedColumn(const TKYKMItem& item) const {
    // A typed value takes precedence over the choice between gross and net. Net is used only if
    // Brut is off and the item allows it, otherwise the number is an amount.
    if (item.DegerEnabled()) return &LineAmounts::deger;
    return !Brut && item.NetEnabled() ? &LineAmounts::neti : &LineAmounts::tutar;
}

void THizliPuantajGirisiInfo::PrepareSicilAndSicilAyQuery(TXQuery& Sicil, TXQuery& SicilAy, const QString& SicilNo) {
    const EmployeeMonth month = CompanyMonth::Current().Employee(SicilNo);
    Sicil.RecSQL(
        TXQuery::SQLWithNoLock(Sql(u"SELECT SICILNO, CIKISTAR FROM SICIL WHERE %1", month.ConditionOfEmployee())));
    SicilAy.RecSQL(TXQuery::SQLWithNoLock(Sql(u"SELECT * FROM SICILAY WHERE %1", month.Condition())));
}

QString THizliPuantajGirisiInfo::UpdatePuantajRecord(const TDataSet& Sirket, const TDataSet& Sicil,
                                                     const TDataSet& SicilAy, const TKYKMItem& item,
                                                     double number) const {
    const auto definition = DefinitionOf(SicilAy, item.Key());
    if (!definition) return {};
    LineAmounts line;
    line.*TypedColumn(item) = number;
    // For an item with a value, the typed number is only the input, and the whole line is replaced
    // by the calculated one. A typed amount or net goes into the UPDATE as it is.
    if (item.DegerEnabled()) {
        // A net wage matters only for multipliers of time. The other values are calculated as
        // gross even for an employee with a net wage.
        const Wage wage = HasNetWage(SicilAy) && IsTimeMultiplier(item.Carpan) ? Wage::Net : Wage::Gross;
        line = CalculateAmountsOfLine({*definition, Sicil, SicilAy, *definition, Sirket}, line, wage, false);
    }
    return LineUpdate(EmployeeMonth::OfRow(SicilAy), item.Key(), line);
}
