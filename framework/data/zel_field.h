#pragma once

#include <QPointer>

#include "framework/foundation/basis_auto_intf_object.h"
#include "platform/data/dataset.h"

// The automation object of a field of an open query. It raises an error once the query has other fields.
class TZelField : public TBasisAutoIntfObject {
public:
    explicit TZelField(TField* Field);

    TField& Field() const;

protected:
    const AutomationMembers& Members() const override;

private:
    QPointer<TField> FField;
};

template <>
struct AutomationSelf<TField> {
    static TField& Of(AutomationObject& object) { return static_cast<TZelField&>(object).Field(); }
};

// The definitions of a query's columns. For an invalid index their properties are empty.
class TZelFieldDefs : public TBasisAutoIntfObject {
public:
    explicit TZelFieldDefs(TDataSet* dataSet);

    const TFieldDef* Definition(int index) const;  // null for an invalid index

protected:
    const AutomationMembers& Members() const override;

private:
    QPointer<TDataSet> dataSet_;
};

// A value that isn't in a database, for scripts that expect a field.
class TZelNonDBField : public TBasisAutoIntfObject {
public:
    TZelNonDBField(Variant FieldValue, QString DispText);

    const Variant& Value() const { return FValue; }
    void SetValue(const Variant& value) { FValue = value; }
    void Set_AsString(const QString& value) { FValue = value; }
    void Set_AsInteger(int value) { FValue = value; }
    void Set_AsFloat(double value) { FValue = value; }

protected:
    const AutomationMembers& Members() const override;

private:
    Variant FValue;
    QString FDisplayText;
};
