#pragma once

#include <memory>
#include <vector>

#include "module/inputs/line_writes.h"
#include "platform/runtime/event.h"

// An item of a wage code, and how its number is typed in the quick entry.
struct TKYKMItem {
    int Tip = Earning;
    int SiraNo = 1;
    QString KYKMAd;
    char Carpan = ' ';
    char SSKGun = ' ';

    ItemKey Key() const { return {Tip, SiraNo}; }
    bool DegerEnabled() const;  // as the line's value, from which its amount is calculated
    bool NetEnabled() const;
};

// The items that the quick entry offers and those that were picked, of the company's current month. It turns a typed
// number into a statement and stores nothing itself.
class THizliPuantajGirisiInfo {
public:
    using TAddKYKMItem = Event<const TKYKMItem&>;
    using TClearKYKMItems = Event<>;

    std::vector<std::unique_ptr<TKYKMItem>> KYKMList;
    std::vector<const TKYKMItem*> SelectedKYKMList;
    bool Brut = true;
    TAddKYKMItem OnAfterAddKYKMItem;
    TClearKYKMItems OnClearKYKMItems;

    void AddKYKMItem(TKYKMItem item);
    void ClearKYKMItems();
    void PrepareKYKMList(const QString& HesapKodu);  // without those that a formula calculates

    // The column of its line that an item is typed into.
    double LineAmounts::*TypedColumn(const TKYKMItem& item) const;

    static void PrepareSicilAndSicilAyQuery(TXQuery& Sicil, TXQuery& SicilAy, const QString& SicilNo);
    // Sets all three columns of the line. Empty when the employee's own wage code lacks the item.
    QString UpdatePuantajRecord(const TDataSet& Sirket, const TDataSet& Sicil, const TDataSet& SicilAy,
                                const TKYKMItem& item, double number) const;
};
