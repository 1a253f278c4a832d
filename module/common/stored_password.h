#pragma once

#include <QString>

// A service's user name or password on its way into its column, or out of it. Enciphered under the installation's
// key, which makes it longer: 255 letters of a column hold 90 of any password. An empty text stays empty.
void ConvertStoredPassword(QString& Text, bool Storing);
