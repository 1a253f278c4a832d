#pragma once

#include "platform/workbook/workbook_files.h"

// Behind ReadWorkbook. They fill an empty book, and raise an Exception that says what is wrong with the file.

// Far above any report, far below what would bring the machine down.
constexpr qint64 MostCellsOfAFile = 10'000'000;

void ReadXlsx(const QString& fileName, Workbook& book);
void ReadXls(const QString& fileName, Workbook& book);

// With its own name where the book allows that.
Worksheet& AddSheetNamed(Workbook& book, const QString& name);
