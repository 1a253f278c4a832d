#pragma once

#include <QString>

// Encrypts a service's user name or password before it is stored, or decrypts it after it was read. The installation's
// key makes the text longer: a column of 255 letters holds any password of up to 90. An empty text stays empty.
void ConvertStoredPassword(QString& Text, bool Storing);
