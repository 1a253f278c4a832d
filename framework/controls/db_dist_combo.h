#pragma once

#include "framework/controls/entry_control.h"
#include "framework/controls/quick_view.h"
#include "framework/controls/zel_combo_box.h"

// A combo box that offers the values which its column already has in the table.
class TDBDistCombo : public TZelComboBox, public TQuickViewTarget {
    Q_OBJECT
    Q_PROPERTY(qint16 MaxDistincts MEMBER MaxDistincts)
    Q_PROPERTY(QString Filter READ Filter WRITE SetFilter)
    Q_PROPERTY(QString TableName MEMBER TableName)
    Q_PROPERTY(QString QTables MEMBER QTables)
    Q_PROPERTY(QString QFields MEMBER QFields)
    Q_PROPERTY(QString QSuppState MEMBER QSuppState)
    Q_PROPERTY(QString QDBName MEMBER QDBName)
    Q_PROPERTY(QString QDBUserName MEMBER QDBUserName)
    Q_PROPERTY(QString QDBPassword MEMBER QDBPassword)
    Q_PROPERTY(TDataBaseType QDBType MEMBER QDBType)

public:
    explicit TDBDistCombo(TComponent* owner = nullptr);

    qint16 MaxDistincts = 0;  // 0 offers all values
    QString TableName;        // if empty, the query's table
    // A condition on the rows whose values are offered.
    const QString& Filter() const { return filter_; }
    void SetFilter(const QString& filter);
    // Returns the SELECT that reads the offered values.
    QString Statement(const QString& table, TDataBaseType database) const;
    // Empties the list. The values are read again when the user next opens it.
    void ClearItems();

protected:
    void DoExit() override;
    void DropDown() override;
    void KeyDown(quint16& key, TShiftState shift) override;

private:
    void ReadItems();

    QString filter_;
    bool filled_ = false;
    TLastValue lastValue_;
};
