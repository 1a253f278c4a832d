#pragma once

// What the windows that change payroll lines of many employees have in common, and the headers that their forms need.

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"
#include "module/common/payroll_settings.h"
#include "module/shell/batch_window.h"
#include "module/shell/entered_dates.h"
#include "module/shell/item_names.h"
#include "module/shell/list_columns.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/refusal.h"
#include "module/utilities/payroll_lines.h"
#include "module/utilities/selected_employees.h"
#include "platform/controls/standard.h"

class TZuvuOnSorguForm;

inline const QString PayrollLog = u"PUANTAJ"_s;

// Hides the pages for printing and sorting: these runs print nothing and have an order of their own.
void HideReportPages(TZuvuOnSorguForm& form);
// A SELECT of the employees who meet `condition` (on the view SICILAYOTR) and the filters of the form.
QString SelectedNumbersSql(const TZuvuOnSorguForm& form, const Raw& condition);

// Refuses a number that is left at 0.
void RequireNumber(TZelEdit& number);

// Reads a month from its two edits and refuses an invalid one.
YearMonth MonthIn(TZelEdit& month, TZelEdit& year);

// Shows as many lines as fit a message box, and no box when there are none.
void ShowLines(const QStringList& lines, int messageKind);
