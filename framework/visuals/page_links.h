#pragma once

#include <map>

#include "framework/messaging/dashboard/dashboard_records.h"
#include "platform/runtime/text.h"

class TDashboardPage;

using ExportEntries = std::map<QString, TGridData_Rec>;  // by ExportKey
QString ExportKey(int tab, int visual);

// Asks the user for a file, saves the picture and tells him that it is saved.
void SaveChartImage(const TBitmap& image);

// Follows a link in a dashboard page, which exports the rows or the picture of a visual. The Hint of the page must be
// the number of its tab.
void FollowPageLink(TDashboardPage& page, const QString& link, const ExportEntries& entries);
// Opens a dashboard page that is about to be shown.
void NavigateToPage(TDashboardPage& page);
