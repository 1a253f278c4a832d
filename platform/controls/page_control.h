#pragma once

#include "platform/controls/win_control.h"

class TPageControl;

// One page of a page control, which is its parent. Without TabVisible the page and its tab are hidden, but the page
// keeps its controls. A page scrolls when its window is too small for them.
class TTabSheet : public TWinControl {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)
    Q_PROPERTY(bool TabVisible READ TabVisible WRITE SetTabVisible)
    Q_PROPERTY(int PageIndex READ PageIndex WRITE SetPageIndex)
    Q_PROPERTY(TNotifyEvent OnShow MEMBER OnShow)
    Q_PROPERTY(TNotifyEvent OnHide MEMBER OnHide)

public:
    explicit TTabSheet(TComponent* owner = nullptr);

    const QString& Caption() const { return caption_; }
    void SetCaption(const QString& caption);
    bool TabVisible() const { return tabVisible_; }
    void SetTabVisible(bool visible);
    int PageIndex() const;  // counts hidden pages, too; -1 without a page control
    void SetPageIndex(int index);
    TPageControl* PageControl() const;
    void SetPageControl(TPageControl* control);

    void ScrollInView(const TControl& control);

    TNotifyEvent OnShow, OnHide;

protected:
    QWidget* ClientWidget() const override;

private:
    friend class TPageControl;
    QString caption_;
    bool tabVisible_ = true;
};

class TPageControl : public TWinControl {
    Q_OBJECT
    Q_PROPERTY(TTabSheet* ActivePage READ ActivePage WRITE SetActivePage)
    Q_PROPERTY(TChangingEvent OnChanging MEMBER OnChanging)
    Q_PROPERTY(TNotifyEvent OnChange MEMBER OnChange)

public:
    using TChangingEvent = Event<TObject*, bool&>;

    explicit TPageControl(TComponent* owner = nullptr);

    int PageCount() const { return int(pages_.size()); }
    TTabSheet* Page(int index) const;  // raises EListError
    TTabSheet* ActivePage() const { return active_; }
    // Changes the page, for the user as well as for code. If a control on the old page has the focus, it has to give it
    // up first. Then OnChanging is fired. Either can refuse, and the page stays.
    void SetActivePage(TTabSheet* page);
    int ActivePageIndex() const;
    void SetActivePageIndex(int index) { SetActivePage(Page(index)); }
    // Returns the next page that has a tab. After the last page comes the first one again.
    TTabSheet* FindNextPage(const TTabSheet* page, bool forward) const;
    void SelectNextPage(bool forward);
    // Finds the page control whose pages Ctrl+Tab changes: the outermost one around `control`, or else the first one in
    // the form. May return null.
    static TPageControl* FindForCtrlTab(const TForm& form, const TControl* control);

    TChangingEvent OnChanging;
    TNotifyEvent OnChange;

protected:
    virtual bool CanChange();
    virtual void Change() { OnChange(this); }
    void ControlAdded(TControl& control) override;
    void ControlRemoved(TControl& control) override;
    void Paint(TCanvas& canvas) override;
    void Loaded() override;

private:
    friend class TTabSheet;

    // Shows the tabs that the pages have now.
    void ShowTabs();
    void TabChosen(int tab);
    bool LeavePage();
    void ShowPage(TTabSheet* page);

    std::vector<TTabSheet*> pages_;
    TTabSheet* active_ = nullptr;
    bool changedByCode_ = false;
};
