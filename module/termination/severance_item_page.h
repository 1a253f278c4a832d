#pragma once

#include "module/termination/severance_items.h"

class TEdit;
class TKeyEdit;
class TRehberBtn;
class TXQuery;
class TZelvarGrid;

// A page with the severance items of a wage code or of an employee: fields above, the list below. Typing a number shows
// that item or begins it. The item is stored when the focus reaches the edit `shadow`.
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

    // Shows the items of a wage code or an employee: those of the page's kind, or those of both kinds.
    void Open(const QString& owner, bool bothKinds);
    // Begins an item of another kind.
    void ChooseKind(int kind);
    // Call it before an item is stored. It refuses an item without a number, and one whose number is still being typed.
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
    ItemKey next_;  // kind and number with which a new row begins
    bool isMoving_ = false;
};
