#pragma once

#include "platform/workbook/workbook.h"

// Workbooks to and from files. A file appears whole or not at all; what can't be written raises EStreamError.

struct WriteOptions {
    bool showsZeros = true;
    // For a file that a report reads back: texts for a line printer stay the bytes that they are, and the page set-up
    // stays whole, however large.
    bool keepsOemTexts = false;
    int activeSheet = 0;
};

// A text is a text there, whatever it begins with.
void WriteXlsx(const Workbook& book, const QString& fileName, const WriteOptions& options = {});
// What the format has no room for, in sentences for the user; mostly none.
QStringList DescribeXlsxLosses(const Workbook& book);
// What the cells show, a line for each row, in code page 1254.
void WriteSeparatedText(const Worksheet& sheet, const QString& fileName, QChar separator,
                        const WriteOptions& options = {});
// A table for each sheet, in UTF-8.
void WriteHtml(const Workbook& book, const QString& fileName, const QString& title, const WriteOptions& options = {});

// The old format is not written: a name that asks for it gets the ending of the new one.
QString XlsxNameOf(const QString& fileName);

EXCEPTION_CLASS(EInvalidWorkbook, EStreamError);

// XLSX, or the values of an XLS; told apart by the content. The book gets the file's sheets in place of its own, or
// stays as it is: a file that is damaged, or too large to be honest, raises EInvalidWorkbook.
void ReadWorkbook(const QString& fileName, Workbook& book);
