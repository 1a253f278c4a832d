#pragma once

#include "module/common/batch_run.h"
#include "module/inputs/line_writes.h"
#include "module/shell/item_names.h"

class TControl;
class TDBNumber;
class TZelEdit;
class TZelMaskEdit;
class TZuvuOnSorguFormEk2;

// Functions that the windows for the month's inputs share.

// The current company's row, with its month and its parameters.
const TDataSet& CurrentSirket();
bool UsesProjects();

// Returns a SELECT of the numbers (SICILNO) of the employees whom the clerk has selected, to be used inside another
// statement. It presses the inherited button, which returns to the first page, so call it after the options are
// checked.
QString SelectedEmployeesSql(TZuvuOnSorguFormEk2& form);

// The condition for a look-up of item names: only items that a wage code has in the current month.
QString ItemsOfMonthCondition(int tip, const QString& definitionCondition = {});
bool IsItemOfMonth(ItemKey item, const QString& definitionCondition = {});
// Refuses an item that no wage code has, and shows the message at the edit.
void DemandItemOfMonth(TZelEdit& number, ItemKey item);
// Leave that is paid out comes on top of the month's days. With premium days, it would be declared as days worked.
inline const QString WithoutPremiumDaysCondition = u"SSK_GUN = 'H'"_s;
void DemandItemOfClosedLeave(TZelEdit& number, ItemKey item);

void Enable(std::initializer_list<TControl*> controls, bool enabled);
// Gives the field the decimals of foreign amounts, or those of our own currency.
void SetCurrencyDecimals(TDBNumber& amount, bool isForeign);

void PresetDate(TZelMaskEdit& edit, TDateTime date);
// Returns the typed date, or 0 if the field was left blank or holds no date.
TDateTime DateIn(const QString& text);
