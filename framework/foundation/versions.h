#pragma once

#include "platform/libraries/library_file.h"

// The library whose file and version the framework speaks of: the module's own, which names a piece of its code at
// start. Until then the framework's.
void SetOwnLibrary(const void* code);
QString GetLibraryFileName();

// Whether the approved version of the database is at least this one: newer databases have more to offer. Or the
// version of this library.
bool IsApprovedVersionAtLeast(int major, int minor, int release, bool useFileVersion = false);

// "00009.00000.00034" with a width of 5.
QString FormatVersionText(int major, int minor, int release, int width);

// An empty name stands for this library.
FileVersion GetFileVersionParts(const QString& fileName = {});
QString GetFileVersionText(const QString& fileName = {});
QString GetMainAppVersion();

// Whether the single-sign-on service is new enough, by the old (0) or the new (1) way of counting its versions.
bool IsSsoServiceVersionAtLeast(int scheme, int minimum);
