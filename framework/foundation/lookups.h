#pragma once

#include <QStringList>
#include <optional>

#include "framework/foundation/library_slots.h"
#include "framework/foundation/session_types.h"
#include "platform/data/field_type.h"

class TObject;

// Look-ups: windows in which people pick a code from a table. The suite's look-up library shows them.

// The value that the user picked last in this thread, or an empty text. Callers clear it before they open a look-up.
extern thread_local QString ThreadLastValue;

// `field` may also be an SQL expression. A column without a field is not shown.
struct TLookupColumn {
    QString field;
    QString caption;
    TFieldType type = ftUnknown;
};

// The login for a look-up in another database than the session's.
struct TLookupLogin {
    QString database;
    TDataBaseType type = dtMsSQL;
    QString user;
    QString password;
    TZelvarProgram line = npProf;
};

struct TLookup {
    QString key;  // under this key the library stores what users change about the look-up
    QString table;
    std::vector<TLookupColumn> columns;  // up to ten; the first one identifies a row
    QString title;
    QString restriction;  // an SQL condition
    int returnCount = 1;  // number of columns that it returns, from the first on, separated by ";"
    QStringList values = {QString()};
    std::optional<TLookupLogin> login;
};

// The type of the library's functions RCall, RCallExtended (for more than five columns) and
// SelectMultipleValueFromLookUpByValues (for several values).
using PickValue = QString(TLookup, DataGlobal);

// Lets the user pick one value, which is then in ThreadLastValue. Raises an error when the restriction has more than
// 2048 characters.
void ShowLookup(const TLookup& lookup);
void ShowLookupFull(TLookup lookup, const TLookupLogin& login);
// Lets the user pick several values, which are then in ThreadLastValue, separated by ";".
void ShowMultipleLookup(const TLookup& lookup);

// The same for a look-up button, whose properties say what to look up. Returns the values.
QString SelectMultipleValueFromLookUp(TObject* button);

// A look-up of users or modules, which returns their number.
struct TNumberLookup {
    QString title;
    QString numberCaption;
    QString nameCaption;
    QString restriction;
};
void ShowUserLookup(const TNumberLookup& lookup);
void ShowModulLookup(const TNumberLookup& lookup);

// Names the control that opens the next look-up. The name holds only for that one.
void SetLookupControlName(const QString& name);

// The integration reference that was chosen last, with at most 8 characters. All threads share it.
extern QString IntegrationRefCode;
void ShowIntegrationRefDialog();

// Lets the user pick a currency, whose number is then in ThreadLastValue. For the local currency that stays empty.
void ShowCurrencyLookup();

// A record that is shown for reading only. It comes from the session's database.
struct TQuickView {
    QString fields;
    QString tables;
    QString condition;
};
void ShowQuickView(const TQuickView& view);

// Shows the designs with which a record can be printed.
void ShowPrintList(int kind, const QString& key);

// Asks the user, then prints the voucher with the suite's design library.
void PrintVoucherByKey(const QString& key, int first, int second);

// Opens a program of any module of the suite and fills the controls that the JSON text names. Does nothing when the
// suite's library for this is missing.
void CallZelvarFormBridge(int moduleNo, int programNo, const QString& json);
