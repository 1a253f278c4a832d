#pragma once

#include "framework/script/zel_root_object.h"

class TField;
class TXQuery;

// A field of an open query; it fails once the query has other fields.
class TZelField : public ZelRootObject {
public:
    explicit TZelField(TField* Field);

protected:
    const AutomationMembers& Members() const override;
};

// What the columns of a query are. An index that is none has nothing to tell.
class TZelFieldDefs : public ZelRootObject {
public:
    explicit TZelFieldDefs(TXQuery* query);

protected:
    const AutomationMembers& Members() const override;
};

// A value that stands in no database, for scripts that expect a field.
class TZelNonDBField : public TBasisAutoIntfObject {
public:
    TZelNonDBField(Variant FieldValue, QString DispText);

    const Variant& Value() const { return FValue; }
    void SetValue(const Variant& value) { FValue = value; }

protected:
    const AutomationMembers& Members() const override;

private:
    Variant FValue;
    QString FDisplayText;
};
