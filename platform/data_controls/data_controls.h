#pragma once

// All controls bound to data and what stands behind them, for the sources of forms.

#include "platform/data/client_dataset.h"
#include "platform/data/data_source.h"
#include "platform/data_controls/db_check_box.h"
#include "platform/data_controls/db_edit.h"
#include "platform/data_controls/db_memo.h"
#include "platform/data_controls/db_radio_group.h"
