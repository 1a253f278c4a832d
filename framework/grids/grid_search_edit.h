#pragma once

#include <memory>

#include "framework/controls/zel_edit.h"

// The edit in which the user types what he looks for in a column. Enter searches, Esc does not; both bring the focus
// back to the grid, which hears of it through OnExit.
std::unique_ptr<TZelEdit> MakeGridSearchEdit(TWinControl& grid);
void OpenGridSearchEdit(TZelEdit& edit, const QRect& place);
void CloseGridSearchEdit(TZelEdit& edit);  // the focus goes back to the grid
