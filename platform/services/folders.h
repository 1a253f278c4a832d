#pragma once

#include "platform/runtime/text.h"

// Converts a path with "\" between its folders, as the suite writes it, to one that this system can open.
QString NativePath(QString path);

// Returns a folder by its number in the Windows shell: 28 is the user's own application data, 35 that of all users. On
// other systems, 35 is also the user's own folder, so that nobody else can read it. Other numbers return an empty text.
QString SpecialFolder(int number);

// The folder for temporary files. Only the user can read it.
QString TemporaryFolder();

// The folder in which a clerk looks for files that the program has written for him: his documents folder, or his home
// folder when he has none.
QString DocumentsFolder();

// Creates the folder, and those above it where necessary. Only its owner may use it. Raises EOSError.
void MakePrivateFolder(const QString& path);
// Makes a file readable and writable for its owner only, and creates it empty when it is missing. Call this before
// writing a file whose name the program chooses itself, in a folder that others may read. Raises EStreamError.
void MakePrivateFile(const QString& path);
