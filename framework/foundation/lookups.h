#pragma once

#include <QStringList>
#include <optional>

#include "framework/foundation/library_slots.h"
#include "framework/foundation/session_types.h"
#include "platform/data/field_type.h"

class TObject;

// Look-ups: the windows in which people pick a code from a table. The suite's look-up library draws them.

// What the user picked last in this thread; empty when nothing. Callers empty it before they open a look-up.
extern thread_local QString ThreadLastValue;

// An expression may stand in the place of the field. One without a field is not shown.
struct TLookupColumn {
    QString field;
    QString caption;
    TFieldType type = ftUnknown;
};

// Of another database than the session's.
struct TLookupLogin {
    QString database;
    TDataBaseType type = dtMsSQL;
    QString user;
    QString password;
    TZelvarProgram line = npProf;
};

struct TLookup {
    QString key;  // under which the library keeps what users changed about this look-up
    QString table;
    std::vector<TLookupColumn> columns;  // up to ten; the first is the one that names a row
    QString title;
    QString restriction;  // a condition in SQL
    int returnCount = 1;  // how many columns are picked, from the first on; several are parted by ;
    QStringList values = {QString()};
    std::optional<TLookupLogin> login;
};

// How the library offers its windows: RCall, RCallExtended with more than five columns, and
// SelectMultipleValueFromLookUpByValues for several values.
using PickValue = QString(TLookup, DataGlobal);

// Picks one value. Raises an error when the restriction has more than 2048 characters.
void ShowLookup(const TLookup& lookup);
void ShowLookupFull(TLookup lookup, const TLookupLogin& login);
// Picks several, parted by ";".
void ShowMultipleLookup(const TLookup& lookup);

// The same for a look-up button, which says itself what it looks up.
QString SelectMultipleValueFromLookUp(TObject* button);

// A user or a module, by its number.
struct TNumberLookup {
    QString title;
    QString numberCaption;
    QString nameCaption;
    QString restriction;
};
void ShowUserLookup(const TNumberLookup& lookup);
void ShowModulLookup(const TNumberLookup& lookup);

// Names the control from which the next look-up is opened. It holds for that one only.
void SetLookupControlName(const QString& name);

// The integration reference that was chosen last, of at most 8 characters. It holds for the whole process.
extern QString IntegrationRefCode;
void ShowIntegrationRefDialog();

// The number of a currency; the local one is none.
void ShowCurrencyLookup();

// One record, to be read. Without a login of its own it is the session's.
struct TQuickView {
    QString fields;
    QString tables;
    QString condition;
};
void ShowQuickView(const TQuickView& view);

// The designs with which a record can be printed.
void ShowPrintList(int kind, const QString& key);

// Asks, and has the suite's design library print the voucher.
void PrintVoucherByKey(const QString& key, int first, int second);

// Opens a program of any module of the suite and fills its controls, which the JSON text names. Nothing happens where
// the suite has no library for it.
void CallZelvarFormBridge(int moduleNo, int programNo, const QString& json);
