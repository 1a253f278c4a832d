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
    bool DegerEnabled() const;  // the line's value is typed, and its amount follows from it
    bool NetEnabled() const;
};

// The items of the company's current month that the quick entry offers, and those that the clerk has picked. It turns a
// typed number into an UPDATE, but executes none itself.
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
    void PrepareKYKMList(const QString& HesapKodu);  // without items that a formula calculates

    // The column of the payroll line into which the item's number is typed.
    double LineAmounts::*TypedColumn(const TKYKMItem& item) const;

    static void PrepareSicilAndSicilAyQuery(TXQuery& Sicil, TXQuery& SicilAy, const QString& SicilNo);
    // Returns the UPDATE that sets value, amount and net of the line. Returns an empty text if the employee's own wage
    // code lacks the item.
    QString UpdatePuantajRecord(const TDataSet& Sirket, const TDataSet& Sicil, const TDataSet& SicilAy,
                                const TKYKMItem& item, double number) const;
};
