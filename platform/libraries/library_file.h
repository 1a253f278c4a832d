#pragma once

#include <array>

#include "platform/runtime/text.h"

// Major, minor, release and build.
using FileVersion = std::array<quint16, 4>;

// Returns four zeros when the file doesn't exist or contains no version.
FileVersion FileVersionOf(const QString& path);

// Gives a library or program its version. Write this in one of its source files: FILE_VERSION("9.0.47.2");
#define FILE_VERSION(text) [[gnu::used]] static const char fileVersion[] = "\nFileVersion=" text "\n"

// Returns the file of the library or program that contains `code`, the address of a function or variable.
QString LibraryFileOf(const void* code);
