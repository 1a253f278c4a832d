#pragma once

#include "framework/foundation/session_types.h"

class TField;

// The record behind a value, shown to be read: Ctrl+Down in an edit or combo box whose form says where to look.
class TQuickViewTarget {
public:
    QString QTables;  // none: there is nothing to show
    QString QFields;
    QString QSuppState;  // the condition; $VAL stands for the value
    // Kept for the forms that name them. The record is always read through the session's own login.
    QString QDBName, QDBUserName, QDBPassword;
    TDataBaseType QDBType = dtMsSQL;

protected:
    void ShowQuickViewOf(const QString& text, const TField* field) const;
};
