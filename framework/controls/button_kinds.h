#pragma once

#include <qobjectdefs.h>

#include "platform/runtime/text.h"

// Form resources use these values by their names.
namespace ButtonKinds {
Q_NAMESPACE

// The suite's standard button types. Each has its own image, except zbtnCustom, which keeps the image that was set.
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

// Returns the name of a button type's image, such as "PNGOK_16" for zbtnOk. It is empty for zbtnCustom.
QString GlyphNameOf(TZelButtonType kind);
