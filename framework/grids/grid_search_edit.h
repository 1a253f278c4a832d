#pragma once

#include <memory>

#include "framework/controls/zel_edit.h"

// The edit in which the user types the text to find in a column. Enter searches and Esc cancels. Both return the focus
// to the grid, which is notified by OnExit.
std::unique_ptr<TZelEdit> MakeGridSearchEdit(TWinControl& grid);
void OpenGridSearchEdit(TZelEdit& edit, const QRect& place);
void CloseGridSearchEdit(TZelEdit& edit);  // the focus goes back to the grid
