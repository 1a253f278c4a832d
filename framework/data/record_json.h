#pragma once

#include "platform/runtime/text.h"

class TDataSet;

// The current record as a JSON object with a member for each field; dates that are not set are left out.
QString RecordToJsonText(const TDataSet& query);
