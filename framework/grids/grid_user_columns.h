#pragma once

#include <functional>

#include "platform/runtime/text.h"

class TControl;
class TCustomStrColumn;
class TPopupMenu;
struct TGridColumnExt;

// What both query grids do about the columns that users add.

bool ProductHasUserColumns();
void DescribeUserColumn(TCustomStrColumn& definition, const TGridColumnExt& column);
// The item that opens the wizard, once. The statement is asked for at the click.
void OfferColumnWizard(TPopupMenu& menu, TControl& grid, std::function<QString()> statement);
