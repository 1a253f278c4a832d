/*
 * Opens files and addresses, and wraps a few desktop actions. IsWebDesktopStyle decides the path:
 * with a web desktop, the request goes through OpenWebAction to the session's OnWebAction,
 * otherwise this machine's desktop opens it. Errors of the local path in OpenDocument end in a
 * warning for the user.
 */
#include "framework/foundation/shell.h"

#include <QFileInfo>
#include <QProcess>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/thread_session.h"
#include "platform/controls/screen.h"
#include "platform/printing/pdf_password.h"
#include "platform/services/desktop.h"
#include "platform/services/folders.h"

namespace {

bool IsOpenVerb(const QString& verb) { return verb.isEmpty() || SameName(verb, u"open"); }

void OpenOnThisMachine(const QString& verb, const QString& fileName, const QString& parameters, const QString& folder) {
    if (!IsOpenVerb(verb))
        throw EOSError(u"Dosyalar buradan yalnız açılabilir; yazdırma gibi başka işlemler yapılamaz."_s);
    // Without parameters the desktop chooses the program for the file. With them, the file itself
    // is started as a program, with `folder` as its working directory, and runs on independently
    // of this process.
    if (parameters.isEmpty()) return OpenWithDesktop(fileName);
    if (!QProcess::startDetached(NativePath(fileName), QProcess::splitCommand(parameters), NativePath(folder)))
        throw EOSError(u"Program başlatılamadı: "_s + fileName);
}

}  // namespace

bool OpenDocument(const QString& verb, const QString& fileName, const QString& parameters, const QString& folder) {
    // The host can only open. Another verb or a file that doesn't exist sends nothing, and the
    // result is true all the same.
    if (IsWebDesktopStyle()) {
        if (IsOpenVerb(verb) && QFileInfo::exists(NativePath(fileName)))
            OpenWebAction(TWebActionData::OpenFile, fileName);
        return true;
    }
    try {
        OpenOnThisMachine(verb, fileName, parameters, folder);
    } catch (const Exception& error) {
        RaiseWarning(GetTextById(-1885) + u"\r\n"_s + verb + u"\r\n"_s + error.Message());
    }
    return true;
}

void OpenUrl(const QString& address, bool otherwise) {
    if (SameName(address, u"http://")) return;
    if (IsWebDesktopStyle())
        OpenWebAction(otherwise ? TWebActionData::OpenAddressOtherwise : TWebActionData::OpenAddress, {}, address);
    else
        OpenWithDesktop(address);
}

void OpenWebAction(quint8 type, const QString& localFileName, const QString& address, const QString& description,
                   const QString& remoteFileName, const QString& copyDataText) {
    // The values follow the order of the members in TWebActionData, which is not the order of the
    // parameters. Most are texts, so the compiler wouldn't notice a swap.
    Session().OnWebAction({remoteFileName, localFileName, address, description, copyDataText, type});
}

void SetPdfPassword(const QString& fileName, const QString& password) {
    if (QFileInfo::exists(NativePath(fileName))) ProtectPdf(NativePath(fileName), password);
}

void SetScreenCursor(TControl::TCursor cursor) {
    if (!Session().IsTerminalServer()) Screen().SetCursor(cursor);
}

// A null control is accepted and ignored.
void TryFocusControl(TWinControl* control) {
    if (control && control->CanFocus()) control->SetFocus();
}
