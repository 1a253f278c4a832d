#pragma once

#include "platform/workbook/workbook.h"

// Writes workbooks to files and reads them. If writing fails, no incomplete file is left, and EStreamError is raised.

struct WriteOptions {
    bool showsZeros = true;
    // For a file that a report reads again later: texts for line printers aren't converted, and page breaks, headers
    // and footers are stored completely, however large they are.
    bool keepsOemTexts = false;
    int activeSheet = 0;
};

// A text is written as a text, even if it begins with "=".
void WriteXlsx(const Workbook& book, const QString& fileName, const WriteOptions& options = {});
// Sentences for the user about page breaks, headers and footers that the format can't store completely. Usually there
// are none.
QStringList DescribeXlsxLosses(const Workbook& book);
// Writes the texts that the cells display, with a line for each row, in code page 1254.
void WriteSeparatedText(const Worksheet& sheet, const QString& fileName, QChar separator,
                        const WriteOptions& options = {});
// Writes a table for each sheet, in UTF-8.
void WriteHtml(const Workbook& book, const QString& fileName, const QString& title, const WriteOptions& options = {});

// The old XLS format can't be written, so a file name that ends in .xls gets the ending .xlsx.
QString XlsxNameOf(const QString& fileName);

EXCEPTION_CLASS(EInvalidWorkbook, EStreamError);

// Reads an XLSX file, or the values of an XLS file. The content decides which of them it is, not the name. The file's
// sheets replace those of the book. A damaged or suspiciously large file raises EInvalidWorkbook and leaves the book as
// it was.
void ReadWorkbook(const QString& fileName, Workbook& book);
