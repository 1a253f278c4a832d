#pragma once

#include <pugixml.hpp>

#include "platform/workbook/cell_style.h"

// The styles of an XLSX file, by the numbers that its cells name. There is at least one.
std::vector<StyleId> ReadXlsxStyles(pugi::xml_node styleSheet, CellStyles& styles);
