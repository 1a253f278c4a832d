#pragma once

#include "framework/reports/header_grid.h"
#include "platform/workbook/page_setup.h"

// What a user has chosen in the page set-up window of a report.
struct StoredPageSetup {
    PageSetup setup;  // its header and footer are empty unless he has given the report his own
    HeaderOptions options;
    HeaderGrid header, footer;
};

// Among his settings, by the report's id. What is missing or damaged there reads as false and changes nothing.
bool SayfaDuzeniOku(const QString& reportUnqId, StoredPageSetup& choices);
void SayfaDuzeniSakla(const QString& reportUnqId, const StoredPageSetup& choices);
