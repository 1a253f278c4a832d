#pragma once

// All data controls and the data classes that they need, for the source files of forms.

#include "platform/data/client_dataset.h"
#include "platform/data/data_source.h"
#include "platform/data_controls/db_check_box.h"
#include "platform/data_controls/db_edit.h"
#include "platform/data_controls/db_memo.h"
#include "platform/data_controls/db_radio_group.h"
