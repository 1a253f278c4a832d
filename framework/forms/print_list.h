#pragma once

#include <QString>

// Prints what a form names as its print list. The module whose records they are sets it.
extern void (*PrintListOfModule)(int kind, const QString& key);
