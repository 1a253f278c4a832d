#pragma once

#include "platform/runtime/text.h"

// Folders end with a separator. GetWebTempFolder and GetAppTempFolder create a folder for the running process when it
// is missing.
QString GetSpecialFolder(int number);  // `number` as Windows counts special folders
QString GetWebTempFolder(const QString& subFolder = {});
QString GetAppTempFolder(const QString& subFolder = {});
// For files that are only needed for a short time.
QString GetTempFolder();
// Removes payslips, opened attachments and other temporary files that any process wrote more than a week ago.
void RemoveOldTemporaryFiles();

// Returns the folder with the files that belong to the program: the one that the session names, or else that of the
// running executable.
QString GetProgramFolder();

// Returns the path of one of the installation's type libraries, which describe its automation objects.
QString GetTypeLibraryPath(const QString& fileName);

// The registry key with the suite's settings on this machine.
constexpr QStringView SuiteRegistryKey = u"Software\\Zelvar\\9.0";
inline QString GetZelFileRegistryKey() { return u"Software\\Zelvar\\9.0\\ZelFile"_s; }
