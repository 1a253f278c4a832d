#pragma once

#include "framework/foundation/session_types.h"

class TField;

// An edit or combo box in which Ctrl+Down shows the record behind its value. The form says where to find that record.
class TQuickViewTarget {
public:
    QString QTables;  // if empty, there is nothing to show
    QString QFields;
    QString QSuppState;  // the condition; $VAL stands for the value
    // Not used, but forms set these properties. The record is always read through the session's own login.
    QString QDBName, QDBUserName, QDBPassword;
    TDataBaseType QDBType = dtMsSQL;

protected:
    void ShowQuickViewOf(const QString& text, const TField* field) const;
};
