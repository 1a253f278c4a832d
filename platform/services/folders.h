#pragma once

#include "platform/runtime/text.h"

// A path as the suite writes it, with "\" between folders, in the form that this system opens.
QString NativePath(QString path);

// By the shell's number: 28 is the user's own application data, 35 that of all users (here the user's own again,
// since nobody else may read it). Empty for any other.
QString SpecialFolder(int number);

// For files that live no longer than their use. Only the user can read them.
QString TemporaryFolder();

// Where a clerk looks for what was written for him: his documents, or his home when there are none.
QString DocumentsFolder();

// Makes the folder, with all above it, for its owner alone. Raises EOSError.
void MakePrivateFolder(const QString& path);
// Before the program writes a file that it names by itself where others may look: it is its owner's alone, and stays
// so. A new one is empty. Raises EStreamError.
void MakePrivateFile(const QString& path);
