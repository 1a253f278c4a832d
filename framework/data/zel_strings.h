#pragma once

#include <QPointer>

#include "framework/foundation/basis_auto_intf_object.h"
#include "platform/runtime/string_list.h"

constexpr QStringView QueryTypeLibrary = u"Jastrel50.Tlb";
constexpr QStringView QueryLibraryId = u"{0C8E2B5D-3C0B-4E0E-9B0E-5B3D8E1B7A50}";

// A string list as scripts and other programs see it: the lines of a memo, the text of a query.
class TZelStrings : public TBasisAutoIntfObject {
public:
    TZelStrings();  // creates its own list
    explicit TZelStrings(TStrings* StrList, bool FreeTStrings = false);
    ~TZelStrings() override;

    TStrings& List() const;  // raises an error if the list was deleted
    // Whether the line stands for a null value. A script marks it so by setting the line's object to 1, which is no
    // valid handle.
    bool IsMissing(int index) const { return List().ObjectAt(index) == &MissingValue(); }

protected:
    const AutomationMembers& Members() const override;

private:
    static TObject& MissingValue();

    QPointer<TStrings> FSQL;
    bool FFreeTStrings;
};
