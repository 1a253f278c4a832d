#pragma once

#include <pugixml.hpp>

#include "platform/workbook/cell_style.h"

// Returns the styles of an XLSX file, indexed by the numbers that its cells use. There is at least one.
std::vector<StyleId> ReadXlsxStyles(pugi::xml_node styleSheet, CellStyles& styles);
