#pragma once

#include "framework/reports/report_library.h"

class IZelvarDataBridge;

// The report library's exports that keep the selections of pre-query forms.
using OnSorguSaklaExport = void(DataGlobal, IZelvarDataBridge*);  // raises EAbort when the user gives up
using OnSorguOkuExport = bool(DataGlobal, IZelvarDataBridge*);    // whether one was read
using OnSorguDoldurExport = void(DataGlobal, IZelvarDataBridge*, int sirano);
