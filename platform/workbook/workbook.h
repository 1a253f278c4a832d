#pragma once

#include <memory>

#include "platform/workbook/worksheet.h"

// Sheets that share their styles and whose formulas may read each other. This class is independent of any window.
class Workbook {
public:
    static constexpr int MostSheets = 1024;

    Workbook() = default;
    Workbook(const Workbook&) = delete;
    Workbook& operator=(const Workbook&) = delete;

    int SheetCount() const { return int(sheets_.size()); }
    Worksheet& Sheet(int index) const;             // raises EListError
    Worksheet* FindSheet(QStringView name) const;  // case does not count
    // The sheet's name is `word` with the sheet's number, or with the next number that is free.
    Worksheet& AddSheet(const QString& word);
    static void RequireRoomFor(int sheets);
    void RemoveLastSheet();  // formulas that read it lose their reference
    void Clear();
    // Replaces the sheets by those of the other book, which loses them.
    void MoveSheetsFrom(Workbook& other);
    // Expires when sheets are removed, so that code which refers to them while a window is open can notice it.
    std::weak_ptr<void> SheetsLifetime() const { return life_; }

    CellStyles& Styles() { return styles_; }
    const CellStyles& Styles() const { return styles_; }

    // Results of formulas are valid for one revision. A new revision begins when something that formulas read changes.
    quint64 Revision() const { return revision_; }
    void InvalidateResults() { ++revision_; }

    // Called in the middle of each change, so it must not do more than record that there was one.
    std::function<void()> OnChange;
    void NotifyChange() const {
        if (OnChange) OnChange();
    }

private:
    std::vector<std::unique_ptr<Worksheet>> sheets_;
    CellStyles styles_;
    std::shared_ptr<void> life_ = std::make_shared<int>();
    quint64 revision_ = 1;
};
