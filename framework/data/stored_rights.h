#pragma once

#include "framework/data/user_rights.h"

class TDataSet;

// Joins the dates of a user's own right to a program with those of the group's right: from the earlier first day to the
// later last day.
UserDateRange JoinDates(const UserDateRange& one, const UserDateRange& other);

// Adds to `right` what a row of TBLKULLANPROGP allows the user or the group.
void AddRightOfRow(TUserRightRecord& right, const TDataSet& row);
constexpr QStringView RightColumns = u"SORGU,KAYIT,DUZELTME,SILME,YEDEK5,YEDEK6";

// Reads the dates of the user's right and of the group's right from the database, and joins them. `branch` is the
// condition that selects the branch.
UserDateRange ReadRightDates(int module, int program, const QString& branch);
