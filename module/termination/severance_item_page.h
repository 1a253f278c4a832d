#pragma once

#include "module/termination/severance_items.h"

class TEdit;
class TKeyEdit;
class TRehberBtn;
class TXQuery;
class TZelvarGrid;

// A page with the severance items of a wage code or of an employee: fields above, the list below. It lets the number
// find an item or begin it, and the shadow edit store it.
class SeveranceItemPage {
public:
    struct Controls {
        TXQuery& items;  // keyed by company, owner, kind and number
        TKeyEdit& number;
        TRehberBtn& lookup;
        TEdit& shadow;
        TZelvarGrid& list;
        int nameColumn;
    };
    SeveranceItemPage(const Controls& controls, int kind);

    // The items of a wage code or an employee; of the page's kind alone, or of both.
    void Open(const QString& owner, bool bothKinds);
    // Begins an item of another kind.
    void ChooseKind(int kind);
    // For BeforePost.
    void CheckNumber() const;
    void FocusNumber();

private:
    bool IsNewRow() const;
    QString OfOwner() const;
    void FillKey() const;
    void HandleNumberExit();
    void Begin(ItemKey item);

    const Controls controls_;
    QString owner_;
    ItemKey next_;  // what a new row begins with
    bool isMoving_ = false;
};
