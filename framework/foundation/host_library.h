#pragma once

#include <optional>

#include "platform/runtime/date_time.h"

class Exception;
class TObject;

// Functions of the host's library, which all programs of the suite share: message boxes, help, theme and others. What
// happens when a host lacks a function is described below. A library that can't be loaded raises a warning.

QString GetPlumoDllPath();
QString GetZorpDllPath();
QString GetHostCommonDllPath();  // path of the look-up and card library

// Returns the pressed button: 6 for yes, 7 for no. Returns -1 when the host shows no messages.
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

// Convert Iranian dates to Gregorian ones and back. When the host lacks the function, the first raises a warning and
// the second returns its text unchanged.
TDateTime CallStrFarsiToDate(const QString& text);
QString CallStrDateToStrFarsi(const QString& text);

// The host's explanation of a foreign-key error, with the names of tables and columns. Nothing when the host has none.
struct ForeignDescription {
    QString description;
    int kind = 0;
};
std::optional<ForeignDescription> CallForeignDescription(TObject* connection, const QString& errorText);
