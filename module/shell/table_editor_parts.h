#pragma once

// The headers that the source of a table editor needs: the classes in its form, and the helpers for its rules.

#include "framework/controls/db_number.h"
#include "framework/controls/key_edit.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_combo_box.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"
#include "framework/grids/zelvar_grid.h"
#include "module/common/months.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/shell/list_columns.h"
#include "module/shell/refusal.h"
#include "platform/controls/standard.h"
#include "platform/data_controls/data_controls.h"
