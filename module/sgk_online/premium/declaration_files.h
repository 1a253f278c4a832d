#pragma once

#include "module/sgk_online/premium/declaration_data.h"

// Write the e-declaration with the 36 columns of the combined withholding and premium declaration. They throw when the
// file can't be written.

// Writes the text file, and replaces these employees' earlier rows in MUHTASAR by the rows of the file. Either both
// succeed or neither is changed.
void WriteDeclarationText(const TAYLIKBILDIRGELERData& data, const QString& path);

struct TEBildirgeExcelParam {
    bool EbildirgeBaslik = false;  // with a row of headings
    quint32 ExcelSaveFormat = 0;
};
// Returns the path of the written file, to which an ending may have been added.
QString WriteDeclarationSpreadsheet(const TAYLIKBILDIRGELERData& data, const QString& path,
                                    const TEBildirgeExcelParam& param);
