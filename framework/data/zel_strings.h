#pragma once

#include <QPointer>

#include "framework/foundation/basis_auto_intf_object.h"
#include "platform/runtime/string_list.h"

constexpr QStringView QueryTypeLibrary = u"Jastrel50.Tlb";
constexpr QStringView QueryLibraryId = u"{0C8E2B5D-3C0B-4E0E-9B0E-5B3D8E1B7A50}";

// A string list as scripts and other programs see it: the lines of a memo, the text of a query.
class TZelStrings : public TBasisAutoIntfObject {
public:
    TZelStrings();  // over a list of its own
    explicit TZelStrings(TStrings* StrList, bool FreeTStrings = false);
    ~TZelStrings() override;

    TStrings& List() const;  // an error once a borrowed list is gone
    // Whether the line stands for no value: its object was set to 1, which is no object's number.
    bool IsMissing(int index) const { return List().ObjectAt(index) == &MissingValue(); }

protected:
    const AutomationMembers& Members() const override;

private:
    static TObject& MissingValue();

    QPointer<TStrings> FSQL;
    bool FFreeTStrings;
};
