#pragma once

#include <array>

#include "platform/runtime/text.h"

// Major, minor, release and build.
using FileVersion = std::array<quint16, 4>;

// Four zeros when there is no such file or it carries no version.
FileVersion FileVersionOf(const QString& path);

// Gives the library or program that has it in a source file its version: FILE_VERSION("9.0.47.2");
#define FILE_VERSION(text) [[gnu::used]] static const char fileVersion[] = "\nFileVersion=" text "\n"

// The file of the library or program that holds this code.
QString LibraryFileOf(const void* code);
