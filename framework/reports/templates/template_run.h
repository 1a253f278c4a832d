#pragma once

#include "platform/runtime/text.h"

class TBasGFrmDM;
class TRaporForm;

enum TRaporTaslakSonucuCiktiTipi { SpreadsheetOutput, PdfOutput, NavigatorOutput };

// Has the pre-query form that the module opened last read the template and start its report. Null when none starts.
TRaporForm* CreateTemplateReportForm(TBasGFrmDM& module, int TaslakId);

// Runs it unseen into a file, and answers with the name that the file got. For the navigator the report server gets
// the data as well; the answer is empty when that fails. Raises an error when there is no report, or half of one.
QString RaporTaslagiCalistir(TBasGFrmDM& module, int TaslakId, TRaporTaslakSonucuCiktiTipi CiktiTipi,
                             const QString& DosyaYolu);
