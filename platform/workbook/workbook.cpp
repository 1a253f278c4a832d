/*
 * Owns the sheets and tells others when they change. Removing or replacing sheets renews `life_`,
 * which lets the pointers from SheetsLifetime() expire, and raises the revision, which makes
 * earlier formula results invalid.
 */
#include "platform/workbook/workbook.h"

Worksheet& Workbook::Sheet(int index) const {
    if (index < 0 || index >= SheetCount()) throw EListError(u"List index out of bounds (%1)"_s.arg(index));
    return *sheets_[size_t(index)];
}

Worksheet* Workbook::FindSheet(QStringView name) const {
    for (const auto& sheet : sheets_)
        if (CompareTurkishIgnoringCase(sheet->Name(), name) == 0) return sheet.get();
    return nullptr;
}

void Workbook::RequireRoomFor(int sheets) {
    if (sheets > MostSheets) throw ESpreadSheetError(u"En çok %1 sayfa olabilir"_s.arg(MostSheets));
}

Worksheet& Workbook::AddSheet(const QString& word) {
    RequireRoomFor(SheetCount() + 1);
    const auto name = [&](int number) { return word + QString::number(number); };
    // With the sheets Sayfa1 and Sayfa3, the search starts at 3, finds it taken and uses 4.
    int number = SheetCount() + 1;
    while (FindSheet(name(number))) ++number;
    sheets_.push_back(std::make_unique<Worksheet>(*this, name(number)));
    NotifyChange();
    return *sheets_.back();
}

void Workbook::RemoveLastSheet() {
    const Worksheet& last = Sheet(SheetCount() - 1);
    // Must happen before the sheet is destroyed, or formulas would still refer to it.
    for (const auto& sheet : sheets_)
        for (std::vector<SheetCell>& row : sheet->cells_)
            for (SheetCell& cell : row)
                if (cell.Formula()) cell.Formula()->DropReferencesTo(last);
    sheets_.pop_back();
    life_ = std::make_shared<int>();
    InvalidateResults();
    NotifyChange();
}

void Workbook::Clear() {
    Workbook empty;
    MoveSheetsFrom(empty);
}

void Workbook::MoveSheetsFrom(Workbook& other) {
    sheets_ = std::exchange(other.sheets_, {});
    styles_ = std::exchange(other.styles_, {});
    for (const auto& sheet : sheets_) sheet->book_ = this;
    life_ = std::make_shared<int>();
    // Higher than both revisions, so results from either book are outdated: 7 and 3 give 8.
    revision_ = std::max(revision_, other.revision_) + 1;
    NotifyChange();
}
