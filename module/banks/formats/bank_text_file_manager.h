#pragma once

#include <functional>
#include <vector>

#include "module/banks/formats/banka.h"

using TArrangeForm = std::function<void(const TAccessibilityOfForm&)>;

// The layouts that the database's version offers, in the order in which the clerk sees them.
class TBankTextFileManager {
public:
    TBankTextFileManager();

    QStringList BankList() const;
    TBanka& GetBankByIndex(int index) const { return *FBankList.at(size_t(index)); }
    void ChangeSelectedBank(int index);  // -1 changes nothing

    TArrangeForm OnArrangeForm;

private:
    void AddBank(std::unique_ptr<TBanka> layout) { FBankList.push_back(std::move(layout)); }

    std::vector<std::unique_ptr<TBanka>> FBankList;
    TBanka* FSelectedBank = nullptr;
};

QString FormatTransferAmount(int decimals, double value);
