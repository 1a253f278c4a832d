#pragma once

#include "module/common/batch_run.h"
#include "module/inputs/line_writes.h"
#include "module/shell/item_names.h"

class TControl;
class TDBNumber;
class TZelEdit;
class TZelMaskEdit;
class TZuvuOnSorguFormEk2;

// What the windows of the month's inputs share.

// The current company's row, with its month and its parameters.
const TDataSet& CurrentSirket();
bool UsesProjects();

// Presses the inherited button, which returns to the first page: call it after the options are checked. The answer is
// a select of SICILNO alone, to be put inside another.
QString SelectedEmployeesSql(TZuvuOnSorguFormEk2& form);

// For a look-up of item names: those that a wage code has in the current month.
QString ItemsOfMonthCondition(int tip, const QString& definitionCondition = {});
bool IsItemOfMonth(ItemKey item, const QString& definitionCondition = {});
// Refuses at the edit an item that no wage code has.
void DemandItemOfMonth(TZelEdit& number, ItemKey item);
// A closed leave balance is paid on top: by an item with premium days it would be declared as days worked.
inline const QString WithoutPremiumDaysCondition = u"SSK_GUN = 'H'"_s;
void DemandItemOfClosedLeave(TZelEdit& number, ItemKey item);

void Enable(std::initializer_list<TControl*> controls, bool enabled);
// Gives it the decimals of foreign amounts, or those of our own.
void SetCurrencyDecimals(TDBNumber& amount, bool isForeign);

void PresetDate(TZelMaskEdit& edit, TDateTime date);
// 0 for a mask that was left blank, and for what is no date.
TDateTime DateIn(const QString& text);
