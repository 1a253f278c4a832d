#pragma once

#include "platform/runtime/text.h"

class TBasGFrmDM;
class TRaporForm;

enum TRaporTaslakSonucuCiktiTipi { SpreadsheetOutput, PdfOutput, NavigatorOutput };

// Reads a template into the selection form that the module opened last, and starts its report. Null if no report
// starts.
TRaporForm* CreateTemplateReportForm(TBasGFrmDM& module, int TaslakId);

// Runs a template without showing a window, writes the result to a file and returns the file's name. For
// NavigatorOutput, a published template also sends its data to the report server; if that fails, the result is empty.
// Raises an error if no report starts or it isn't completed.
QString RaporTaslagiCalistir(TBasGFrmDM& module, int TaslakId, TRaporTaslakSonucuCiktiTipi CiktiTipi,
                             const QString& DosyaYolu);
