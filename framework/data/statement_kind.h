#pragma once

#include "platform/runtime/text.h"

// Both functions judge a statement by its words outside quotes and comments.

// Whether the text contains a select that returns rows. The select inside an INSERT, a view or a condition doesn't.
bool ReturnsRows(QStringView text);

// Whether the statement changes stored data. A procedure call counts as a change, unless the procedure only tells the
// database who the user is.
bool ChangesData(QStringView text);
