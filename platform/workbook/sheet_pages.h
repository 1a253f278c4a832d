#pragma once

#include "platform/printing/page.h"
#include "platform/workbook/header_sections.h"
#include "platform/workbook/workbook.h"

// Sheets on paper, each by its own page set-up. A page is made when it is asked for: a report has thousands.
// Empty sheets have none.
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
    Page PageAt(int index) const override;  // blank once the sheets are gone

private:
    class Layout;

    std::vector<Layout> sheets_;
    std::weak_ptr<void> life_;
    HeaderSections::Values values_;
    int pageCount_ = 0;
};
