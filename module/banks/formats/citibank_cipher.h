#pragma once

#include <QString>

// The bank's own component, which the site installs as a library of this name: from the password and the finished
// file it computes the text that ends the file. We have no cipher of our own.
constexpr QStringView CitibankCipherLibrary = u"CitiCRC.dll";
constexpr const char* CitibankCipherExport = "CoCRC";
using CitibankCipher = QString(QString password, QString path);
