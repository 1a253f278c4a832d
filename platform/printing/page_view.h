#pragma once

#include "platform/controls/win_control.h"
#include "platform/printing/page.h"

// Shows one page as a sheet of paper.
class TPageView : public TWinControl {
    Q_OBJECT

public:
    static constexpr int FitWholePage = 0;
    static constexpr int FitPageWidth = -1;

    explicit TPageView(TComponent* owner = nullptr);

    void ShowPage(Page page);
    const Page& ShownPage() const;
    void SetZoom(int percent);  // or FitWholePage or FitPageWidth

    // Called when the mouse wheel turns beyond the end of the page, with 1, or beyond its start, with -1.
    std::function<void(int)> OnTurn;

protected:
    QSize PreferredSize() const override;
};
