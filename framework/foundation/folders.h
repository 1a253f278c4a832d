#pragma once

#include "platform/runtime/text.h"

// Folders end with a separator. Those for temporary files belong to the running process and are made when missing.
QString GetSpecialFolder(int number);  // by the shell's number
QString GetWebTempFolder(const QString& subFolder = {});
QString GetAppTempFolder(const QString& subFolder = {});
// For files that live no longer than their use.
QString GetTempFolder();
// Payslips, opened attachments and whatever else any process has left there for more than a week.
void RemoveOldTemporaryFiles();

// With the files that come with the program: the session's, or else the one from which it was started.
QString GetProgramFolder();

// Of the installation's automation objects.
QString GetTypeLibraryPath(const QString& fileName);

// Settings of the suite on this machine.
constexpr QStringView SuiteRegistryKey = u"Software\\Zelvar\\9.0";
inline QString GetZelFileRegistryKey() { return u"Software\\Zelvar\\9.0\\ZelFile"_s; }
