#pragma once

#include <QString>

// Prints the list that a form names in BasimListesi. The module that has the records sets this function.
extern void (*PrintListOfModule)(int kind, const QString& key);
