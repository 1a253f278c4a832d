#pragma once

#include "platform/workbook/workbook_files.h"

// ReadWorkbook calls these functions. They fill an empty book, or raise an Exception that says what is wrong with the
// file.

// Far more than any report has, and far less than would exhaust the machine's memory.
constexpr qint64 MostCellsOfAFile = 10'000'000;

void ReadXlsx(const QString& fileName, Workbook& book);
void ReadXls(const QString& fileName, Workbook& book);

// Adds a sheet with this name, or with an automatic name if the book doesn't allow this one.
Worksheet& AddSheetNamed(Workbook& book, const QString& name);
