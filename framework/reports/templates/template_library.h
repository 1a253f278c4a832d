#pragma once

#include "framework/reports/report_library.h"

class IZelvarDataBridge;

// Exports of the report library that save and read the templates of selection forms.
using OnSorguSaklaExport = void(DataGlobal, IZelvarDataBridge*);  // raises EAbort if the user cancels
using OnSorguOkuExport = bool(DataGlobal, IZelvarDataBridge*);    // returns whether a template was read
using OnSorguDoldurExport = void(DataGlobal, IZelvarDataBridge*, int sirano);
