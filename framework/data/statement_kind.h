#pragma once

#include "platform/runtime/text.h"

// What a text does, by its words outside quotes and comments.

// Whether a select stands in it whose rows come back: not that of an insert, a view or a condition.
bool ReturnsRows(QStringView text);

// Whether it changes what the database keeps. A procedure is taken to, unless it only tells who is at work.
bool ChangesData(QStringView text);
