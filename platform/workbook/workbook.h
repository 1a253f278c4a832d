#pragma once

#include <memory>

#include "platform/workbook/worksheet.h"

// Sheets that share their styles and whose formulas may read each other. It knows no window.
class Workbook {
public:
    static constexpr int MostSheets = 1024;

    Workbook() = default;
    Workbook(const Workbook&) = delete;
    Workbook& operator=(const Workbook&) = delete;

    int SheetCount() const { return int(sheets_.size()); }
    Worksheet& Sheet(int index) const;             // raises EListError
    Worksheet* FindSheet(QStringView name) const;  // case does not count
    // It is named by the word and its number, or the next number that is free.
    Worksheet& AddSheet(const QString& word);
    static void RequireRoomFor(int sheets);
    void RemoveLastSheet();  // formulas that read it lose their reference
    void Clear();
    // Takes the other's sheets in place of its own.
    void MoveSheetsFrom(Workbook& other);
    // Expires when sheets go: for those who hold on to them while a window is open.
    std::weak_ptr<void> SheetsLifetime() const { return life_; }

    CellStyles& Styles() { return styles_; }
    const CellStyles& Styles() const { return styles_; }

    // Results of formulas belong to an edition; a new one begins when something that they read changes.
    quint64 Revision() const { return revision_; }
    void InvalidateResults() { ++revision_; }

    // Called at every change, and in the midst of it: it may only take a note.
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
