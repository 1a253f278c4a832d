#pragma once

#include "platform/libraries/library_file.h"

// Sets the library whose file name and version the framework returns. At start a module passes the address of some of
// its own code. Until then it is the framework's library.
void SetOwnLibrary(const void* code);
QString GetLibraryFileName();

// Whether the approved version of the database is at least this one. With `useFileVersion` it is the version of this
// library instead.
bool IsApprovedVersionAtLeast(int major, int minor, int release, bool useFileVersion = false);

// Writes each part with `width` digits: "00009.00000.00034" for a width of 5.
QString FormatVersionText(int major, int minor, int release, int width);

// An empty name stands for this library.
FileVersion GetFileVersionParts(const QString& fileName = {});
QString GetFileVersionText(const QString& fileName = {});
QString GetMainAppVersion();

// Whether the single-sign-on service is new enough. `scheme` is 0 for its old version numbers and 1 for its new ones.
bool IsSsoServiceVersionAtLeast(int scheme, int minimum);
