#pragma once

#include "module/common/months.h"

// Whether somebody's history says that he began or once worked under this number, though its card is gone. Whoever got
// it next would share his service with him. Who shall get it, if he has a card already, may have been that somebody.
bool IsInHistoryOfAnother(const EmployeeMonth& number, const EmployeeMonth& newOwner = {});
QString FormerNumberWarning(const QString& number);
