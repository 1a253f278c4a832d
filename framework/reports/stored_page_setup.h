#pragma once

#include "framework/reports/header_grid.h"
#include "platform/workbook/page_setup.h"

// What a user has chosen in the page set-up window of a report.
struct StoredPageSetup {
    PageSetup setup;  // header and footer are empty unless the user has entered his own
    HeaderOptions options;
    HeaderGrid header, footer;
};

// Read and save the choices in the user's settings, under the report's id. If they are missing or damaged, reading
// returns false and changes nothing.
bool SayfaDuzeniOku(const QString& reportUnqId, StoredPageSetup& choices);
void SayfaDuzeniSakla(const QString& reportUnqId, const StoredPageSetup& choices);
