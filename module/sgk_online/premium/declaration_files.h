#pragma once

#include "module/sgk_online/premium/declaration_data.h"

// The e-declaration as the 36 columns of the combined withholding and premium declaration. All raise when the file
// can't be written.

// The text file, and with it the same rows in MUHTASAR in the place of these employees' earlier ones: both or neither.
void WriteDeclarationText(const TAYLIKBILDIRGELERData& data, const QString& path);

struct TEBildirgeExcelParam {
    bool EbildirgeBaslik = false;  // with a row of headings
    quint32 ExcelSaveFormat = 0;
};
void WriteDeclarationSpreadsheet(const TAYLIKBILDIRGELERData& data, const QString& path,
                                 const TEBildirgeExcelParam& param);
