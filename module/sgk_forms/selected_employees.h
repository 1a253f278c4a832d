#pragma once

#include <functional>

#include "framework/foundation/sql_text.h"

class TOnSorguForm;
class TRaporForm;
class TXQuery;

// The restrictions and the sorting that the user has chosen, as the selection form or its report has them.
class SelectionOf {
public:
    explicit SelectionOf(const TOnSorguForm& form);
    explicit SelectionOf(TRaporForm& report);

    // Of a statement over SICILAYOTR that has a WHERE. The order stands before the user's.
    QString Statement(const QString& select, const QString& order = {}) const;
    void Open(TXQuery& query, const QString& select, const QString& order = {}) const;

private:
    std::function<void(TXQuery&)> restrict_, sort_;
};

// The employees' cards with their month's SSKDURUM and SSKBELGE, their marks HUKUMLU and TEROR, the name of their
// occupation MESLEKADI, and CEPTEL. EK_SICILNO is empty without the second card. Of the current company, or of all.
QString EmployeeCardsSql();
QString EmployeeCardsOfAllCompaniesSql();
// Joins HESAP H to SICILAYOTR.
Raw WageCodeOfMonthCondition();

// The selection is made for the current payroll. For a form about the past it also takes those who have left before.
void IncludeFormerEmployees(TOnSorguForm& form);
void DropRestrictions(TOnSorguForm& form, int field);

// The institution's document that a choice of "SGK B. Türü" stands for: E underground, I notional service, A research,
// H all else.
inline char DocumentTypeLetter(int index) { return index >= 0 && index < 3 ? "EIA"[index] : 'H'; }
