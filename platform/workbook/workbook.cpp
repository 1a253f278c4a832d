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
    int number = SheetCount() + 1;
    while (FindSheet(name(number))) ++number;
    sheets_.push_back(std::make_unique<Worksheet>(*this, name(number)));
    Changed();
    return *sheets_.back();
}

void Workbook::Clear() {
    sheets_.clear();
    styles_ = {};
    Changed();
}
