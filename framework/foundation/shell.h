#pragma once

#include "platform/controls/win_control.h"

// A file or address that a host with a web desktop opens, instead of this machine.
struct TWebActionData {
    enum Type : quint8 { OpenFile = 0, OpenAddress = 3, OpenAddressOtherwise = 4 };
    QString RemoteFileName;
    QString LocalFileName;
    QString Url;
    QString Description;
    QString CopyDataText;
    quint8 WebActionType = OpenFile;
};

// Opens a document, folder or program with the desktop. `verb` names the action, and an empty one means "open". Raises
// a warning when this fails.
bool OpenDocument(const QString& verb, const QString& fileName, const QString& parameters = {},
                  const QString& folder = {});
void OpenUrl(const QString& address, bool otherwise = false);
// Sends a web action to the host and waits until it is done.
void OpenWebAction(quint8 type, const QString& localFileName, const QString& address = {},
                   const QString& description = {}, const QString& remoteFileName = {},
                   const QString& copyDataText = {});

// Protects the PDF file with a password, and raises an error when that fails. Does nothing when the file doesn't exist.
void SetPdfPassword(const QString& fileName, const QString& password);

// Changes the mouse cursor. It does nothing on a terminal server, because sending the cursor slows the connection down.
void SetScreenCursor(TControl::TCursor cursor);
// Gives the control the focus if it can have it.
void TryFocusControl(TWinControl* control);
