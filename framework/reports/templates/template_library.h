#pragma once

#include "framework/foundation/library_slots.h"

class IZelvarDataBridge;

// The suite's library that keeps the selections of pre-query forms. Ours answers to its name.
inline const QString TemplateLibraryName = u"Dravix.DLL"_s;

using OnSorguSaklaExport = void(DataGlobal, IZelvarDataBridge*);  // raises EAbort when the user gives up
using OnSorguOkuExport = bool(DataGlobal, IZelvarDataBridge*);    // whether one was read
using OnSorguDoldurExport = void(DataGlobal, IZelvarDataBridge*, int sirano);
