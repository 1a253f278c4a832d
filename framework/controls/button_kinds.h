#pragma once

#include <qobjectdefs.h>

#include "platform/runtime/text.h"

// Known by their names to form resources.
namespace ButtonKinds {
Q_NAMESPACE

// The usual buttons of the suite. Each has its glyph; zbtnCustom keeps the one that it was given.
enum TZelButtonType {
    zbtnCustom,
    zbtnOk,
    zbtnCancel,
    zbtnHelp,
    zbtnYes,
    zbtnNo,
    zbtnClose,
    zbtnAbort,
    zbtnRetry,
    zbtnIgnore,
    zbtnAll,
    zbtnRehber,
    zbtnNext,
    zbtnPrior,
    zbtnOpenWeb,
    zbtnOpenFile,
    zbtnAdd,
    zbtnDelete,
    zbtnSelectAll,
    zbtnUnselectAll,
    zbtnExportHtml,
    zbtnExportXml,
    zbtnExportXslt,
    zbtnExportXls,
    zbtnExportTxt,
    zbtnRefresh,
    zbtnEdit,
    zbtnOrder,
    zbtnUp,
    zbtnDown,
    zbtnSaveRap,
    zbtnCancelRap,
    zbtnQuestion,
    zbtnCheck,
    zbtnPrint,
    zbtnProcess,
    zbtnBranch,
    zbtnAddList,
    zbtnRun,
    zbtnAddRow,
    zbtnDeleteRow,
    zbtnEMail,
    zbtnShowReport,
    zbtnShowDetail,
    zbtnCopy,
    zbtnAddFile,
    zbtnDeleteFile,
    zbtnReport,
    zbtnInvProcess,
    zbtnEInvoice,
    zbtnPaste,
    zbtnExportDoc,
};
Q_ENUM_NS(TZelButtonType)

}  // namespace ButtonKinds
using namespace ButtonKinds;

// "PNGOK_16"; empty for zbtnCustom.
QString GlyphNameOf(TZelButtonType kind);
