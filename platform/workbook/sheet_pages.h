#pragma once

#include "platform/printing/page.h"
#include "platform/workbook/header_sections.h"
#include "platform/workbook/workbook.h"

// The printed pages of sheets, each sheet with its own page setup. A page is created only when it is requested, since a
// report has thousands. Empty sheets have no pages.
class SheetPages : public PrintDocument {
public:
    struct Options {
        QString title;
        bool showsZeros = true;
        std::optional<int> onlySheet;
    };

    SheetPages(const Workbook& book, Options options);
    ~SheetPages() override;

    int PageCount() const override { return pageCount_; }
    Page PageAt(int index) const override;  // blank if the sheets have been removed

private:
    class Layout;

    std::vector<Layout> sheets_;
    std::weak_ptr<void> life_;
    HeaderSections::Values values_;
    int pageCount_ = 0;
};
