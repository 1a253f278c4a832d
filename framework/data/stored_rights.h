#pragma once

#include "framework/data/user_rights.h"

class TDataSet;

// A user has the dates of his own right to a program and those of his group's together: from the earlier of their first
// days to the later of their last.
UserDateRange JoinDates(const UserDateRange& one, const UserDateRange& other);

// Adds what a row of TBLKULLANPROGP gives him or his group.
void AddRightOfRow(TUserRightRecord& right, const TDataSet& row);
constexpr QStringView RightColumns = u"SORGU,KAYIT,DUZELTME,SILME,YEDEK5,YEDEK6";

// As they are stored now, in the branch of that condition.
UserDateRange ReadRightDates(int module, int program, const QString& branch);
