#pragma once

#include <functional>

#include "framework/foundation/sql_text.h"

class TOnSorguForm;
class TRaporForm;
class TXQuery;

// The restrictions and the sorting that the user has chosen in a selection form, or in the report made from it.
class SelectionOf {
public:
    explicit SelectionOf(const TOnSorguForm& form);
    explicit SelectionOf(TRaporForm& report);

    // These two add the restrictions and sorting to a SELECT from SICILAYOTR that has a WHERE. The rows are sorted by
    // `order` first, then by the user's choice.
    QString Statement(const QString& select, const QString& order = {}) const;
    void Open(TXQuery& query, const QString& select, const QString& order = {}) const;

private:
    std::function<void(TXQuery&)> restrict_, sort_;
};

// Select the employees' cards of the current company or of all companies. The rows also have SSKDURUM and SSKBELGE of
// the month, the marks HUKUMLU and TEROR, the occupation's name MESLEKADI, and CEPTEL. EK_SICILNO is empty if the
// employee has no row in SICILEK.
QString EmployeeCardsSql();
QString EmployeeCardsOfAllCompaniesSql();
// The condition for joining the month's wage codes, as `HESAP H`, to SICILAYOTR.
Raw WageCodeOfMonthCondition();

// A selection only includes employees of the current payroll. This also includes former employees, for forms about the
// past.
void IncludeFormerEmployees(TOnSorguForm& form);
void DropRestrictions(TOnSorguForm& form, int field);

// Returns the letter of the document kind that was chosen under "SGK B. Türü": E underground, I notional service, A
// research, H all else.
inline char DocumentTypeLetter(int index) { return index >= 0 && index < 3 ? "EIA"[index] : 'H'; }
