#pragma once

#include <QPointer>

#include "framework/foundation/basis_auto_intf_object.h"
#include "platform/runtime/string_list.h"

class TComponent;
class TField;
class TXQuery;

constexpr QStringView ScriptQueryTypeLibrary = u"ZelvarVCL50.Tlb";
constexpr QStringView ScriptQueryLibraryId = u"{77A3D54C-E8B1-4C73-97BF-EA512C7B625B}";

// The SQL text of a script as a list of lines.
class TZelIntStrings : public TBasisAutoIntfObject {
public:
    TZelIntStrings();

    TStringList SQL;

protected:
    const AutomationMembers& Members() const override;
};

// A field of an open query. Using it raises an error once the query has other fields.
class TZelIntField : public TBasisAutoIntfObject {
public:
    explicit TZelIntField(TField* field);

protected:
    const AutomationMembers& Members() const override;

private:
    TField& Field() const;

    QPointer<TObject> FField;
};

// A query for formulas. It keeps its SQL text in a list of its own and copies it to the TXQuery when that is opened.
class TZelIntXQuery : public TBasisAutoIntfObject {
public:
    TZelIntXQuery(TXQuery* query, bool FreeQuery);
    explicit TZelIntXQuery(TComponent* owner);  // creates a new query, which is on its first row after opening
    ~TZelIntXQuery() override;

    TXQuery& Query() const;

protected:
    const AutomationMembers& Members() const override;

private:
    void CopyTextToQuery();

    QPointer<TObject> FXQuery;
    bool FMustFree;
    std::shared_ptr<TZelIntStrings> FSQL;
};
