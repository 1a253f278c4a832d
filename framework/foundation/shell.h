#pragma once

#include "platform/controls/win_control.h"

// What a host with a web desktop opens in the place of this machine.
struct TWebActionData {
    enum Type : quint8 { OpenFile = 0, OpenAddress = 3, OpenAddressOtherwise = 4 };
    QString RemoteFileName;
    QString LocalFileName;
    QString Url;
    QString Description;
    QString CopyDataText;
    quint8 WebActionType = OpenFile;
};

// Hands a document, folder or program to the desktop. An empty verb opens it. Raises a warning when nobody takes it.
bool OpenDocument(const QString& verb, const QString& fileName, const QString& parameters = {},
                  const QString& folder = {});
void OpenUrl(const QString& address, bool otherwise = false);
// Gives the host a web action and waits until it is done.
void OpenWebAction(quint8 type, const QString& localFileName, const QString& address = {},
                   const QString& description = {}, const QString& remoteFileName = {},
                   const QString& copyDataText = {});

// Protects the file with a password; an error when that fails. Nothing happens when there is no such file.
void SetPdfPassword(const QString& fileName, const QString& password);

// Not on a terminal server, where a cursor costs the line more than it tells.
void SetScreenCursor(TControl::TCursor cursor);
// Gives the control the focus when it can take it.
void TryFocusControl(TWinControl* control);
