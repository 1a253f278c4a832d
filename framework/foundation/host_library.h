#pragma once

#include <optional>

#include "platform/runtime/date_time.h"

class Exception;
class TObject;

// The host's help and host library: message boxes, help, theme and the other services that all programs of the suite
// share. A host that lacks one of them is told apart below; a library that cannot be loaded raises a warning.

QString GetPlumoDllPath();
QString GetZorpDllPath();
QString GetHostCommonDllPath();  // of the look-up and card library

// The button that was pressed: 6 is yes, 7 no. -1 when the host shows no messages.
int CallShowZelMesaj(const QString& helpFile, const QString& text, int messageType);
QString CallZelMainAppVersion();
void CallEntegreTarihi();
void CallSelectGridComponent(TObject* form);
void CallSetZelvarThemeSettings(TObject* form);
void CallTriggerSpeedButton(TObject* form);
void CallShowZelvarException(TObject* form, TObject* source, const Exception& error);
void CallKayitDetayGoster(const QString& text);
bool CallShowRequestRight(int moduleNo, int programNo);

struct HelpRequest {
    int context = 0;
    TObject* control = nullptr;
};
// Raises a warning when the host has no help.
void CallShowZelvarHelp(const HelpRequest& request, TObject* form, int moduleNo, int programNo);

// Between Persian and common dates. Without the host's help the first raises a warning, the second gives its text back.
TDateTime CallStrFarsiToDate(const QString& text);
QString CallStrDateToStrFarsi(const QString& text);

// What the tables and columns of a refused reference are called; nothing when the host does not know.
struct ForeignDescription {
    QString description;
    int kind = 0;
};
std::optional<ForeignDescription> CallForeignDescription(TObject* connection, const QString& errorText);
