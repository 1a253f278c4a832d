#pragma once

#include <map>

#include "framework/messaging/dashboard/dashboard_records.h"
#include "platform/runtime/text.h"

class TDashboardPage;

using ExportEntries = std::map<QString, TGridData_Rec>;  // by ExportKey
QString ExportKey(int tab, int visual);

// Asks where, and says when it is done.
void SaveChartImage(const TBitmap& image);

// Does what a page asks of its window. The page's hint is the number of its tab.
void FollowPageLink(TDashboardPage& page, const QString& link, const ExportEntries& entries);
// For a page that is about to be shown.
void NavigateToPage(TDashboardPage& page);
