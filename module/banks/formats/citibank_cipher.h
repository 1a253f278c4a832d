#pragma once

#include <QString>

// Citibank's own component, which the customer installs as a library of this name. From the password and the file it
// computes the text that must be appended to the file. We have no cipher of our own.
constexpr QStringView CitibankCipherLibrary = u"CitiCRC.dll";
constexpr const char* CitibankCipherExport = "CoCRC";
using CitibankCipher = QString(QString password, QString path);
