#pragma once

#include <functional>

#include "platform/runtime/text.h"

class TControl;
class TCustomStrColumn;
class TPopupMenu;
struct TGridColumnExt;

// What TZelvarGrid and TZelvarGrid2 share for the columns that users add.

bool ProductHasUserColumns();
void DescribeUserColumn(TCustomStrColumn& definition, const TGridColumnExt& column);
// Adds the item that opens the column wizard to the menu, but only once. `statement` is called when the item is
// clicked.
void OfferColumnWizard(TPopupMenu& menu, TControl& grid, std::function<QString()> statement);
