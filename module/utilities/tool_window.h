#pragma once

// What the windows of the runs over many employees' lines do alike, and the classes of their resources.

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

// A run prints nothing and has an order of its own.
void HideReportPages(TZuvuOnSorguForm& form);
// Those of the condition on SICILAYOTR who meet the form's restrictions.
QString SelectedNumbersSql(const TZuvuOnSorguForm& form, const Raw& condition);

// Refuses a number that is left at 0.
void RequireNumber(TZelEdit& number);

// Refuses what is none.
YearMonth MonthIn(TZelEdit& month, TZelEdit& year);

// As many as fit a message box; nothing is shown for none.
void ShowLines(const QStringList& lines, int messageKind);
