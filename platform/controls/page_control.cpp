/*
 * Shows one of several pages at a time, with a tab bar above a stack of page widgets. pages_ holds
 * the order of all pages, and ShowTabs builds the bar from the visible ones, so the index of a tab
 * can differ from that of its page. A click on a tab comes in through TabChosen and ends in
 * SetActivePage like a change by code; there the focus and OnChanging are settled before ShowPage
 * switches. Adding, removing or hiding a page calls ShowPage directly, which fires OnHide and
 * OnShow but neither OnChanging nor OnChange.
 */
#include "platform/controls/page_control.h"

#include <QKeyEvent>
#include <QScrollArea>
#include <QStackedWidget>
#include <QTabBar>
#include <QVBoxLayout>
#include <algorithm>

#include "platform/components/guarded.h"
#include "platform/controls/canvas.h"
#include "platform/controls/form.h"
#include "platform/controls/look.h"
#include "platform/runtime/exceptions.h"

namespace {
const ClassRegistration<TTabSheet> tabSheet;
const ClassRegistration<TPageControl> pageControl;

// The two widgets of a page control, from top to bottom: the tabs and the pages.
QTabBar& Bar(const TControl& control) {
    // This cast and the one in Stack hold only while the constructor adds the bar first and the
    // stack second.
    return static_cast<QTabBar&>(*control.Widget()->layout()->itemAt(0)->widget());
}
QStackedWidget& Stack(const TControl& control) {
    return static_cast<QStackedWidget&>(*control.Widget()->layout()->itemAt(1)->widget());
}

class PageWidget : public QScrollArea {
public:
    PageWidget() {
        setWidget(new QWidget);
        // The inner widget grows with the area, and scroll bars appear only when the area is
        // smaller than the inner widget's minimum.
        setWidgetResizable(true);
        setFocusPolicy(Qt::NoFocus);
        setFrameShape(NoFrame);
    }
    QSize sizeHint() const override { return widget()->sizeHint(); }
    // Without this bound, a page with many controls would keep the window from getting smaller
    // instead of scrolling.
    QSize minimumSizeHint() const override { return widget()->minimumSizeHint().boundedTo(Look::SmallestPage); }

protected:
    // Arrow and page keys that a field doesn't use must not scroll the page.
    void keyPressEvent(QKeyEvent* event) override { event->ignore(); }
    // Goes past QScrollArea's own version, which also scrolls to the child that gets the focus.
    bool focusNextPrevChild(bool next) override { return QWidget::focusNextPrevChild(next); }
    bool event(QEvent* event) override {
        // Both size hints come from the inner widget, so the layout around the page must ask for
        // them again.
        if (event->type() == QEvent::LayoutRequest) updateGeometry();
        return QScrollArea::event(event);
    }
};

PageWidget& Area(const TTabSheet& page) { return static_cast<PageWidget&>(*page.Widget()); }

// Just after a message the window may not be active again yet. Then only the window itself knows which widget will get
// the keys.
bool HoldsFocus(const TPageControl& control) {
    return TControl::Of(control.Widget()->window()->focusWidget()) == &control;
}

}  // namespace

TTabSheet::TTabSheet(TComponent* owner) : TWinControl(owner, new PageWidget) { SetSurface(ClientWidget()); }

QWidget* TTabSheet::ClientWidget() const { return Area(*this).widget(); }
void TTabSheet::ScrollInView(const TControl& control) { Area(*this).ensureWidgetVisible(control.Widget()); }

TPageControl* TTabSheet::PageControl() const { return qobject_cast<TPageControl*>(Parent()); }
void TTabSheet::SetPageControl(TPageControl* control) { SetParent(control); }

void TTabSheet::SetCaption(const QString& caption) {
    caption_ = caption;
    if (PageControl()) PageControl()->ShowTabs();
}

void TTabSheet::SetTabVisible(bool visible) {
    if (visible == tabVisible_) return;
    tabVisible_ = visible;
    TPageControl* const control = PageControl();
    if (!control) return;
    // tabVisible_ is false already, so the search can't come back to this page. If no other page
    // has a tab, it gives null and no page is active.
    if (!visible && control->ActivePage() == this) control->ShowPage(control->FindNextPage(this, true));
    if (visible && !control->ActivePage()) control->ShowPage(this);
    control->ShowTabs();
}

int TTabSheet::PageIndex() const {
    if (!PageControl()) return -1;
    const auto& pages = PageControl()->pages_;
    return int(std::find(pages.begin(), pages.end(), this) - pages.begin());
}

void TTabSheet::SetPageIndex(int index) {
    if (!PageControl()) return;
    auto& pages = PageControl()->pages_;
    // The page is taken out first, so the index counts among the others: in A, B, C, moving A to 2
    // gives B, C, A. Larger numbers put it at the end.
    std::erase(pages, this);
    pages.insert(pages.begin() + std::clamp(index, 0, int(pages.size())), this);
    PageControl()->ShowTabs();
}

TPageControl::TPageControl(TComponent* owner) : TWinControl(owner, new QWidget, true) {
    auto* column = new QVBoxLayout(Widget());
    // Leaves one pixel at the left, right and bottom for the frame that Paint draws.
    column->setContentsMargins(1, 0, 1, 1);
    column->setSpacing(0);
    column->addWidget(new QTabBar);
    column->addWidget(new QStackedWidget, 1);
    QTabBar& bar = Bar(*this);
    bar.setDrawBase(false);
    bar.setExpanding(false);
    Widget()->setFocusPolicy(Qt::TabFocus);
    // Focus meant for the page control goes to the tab bar.
    Widget()->setFocusProxy(&bar);
    Widget()->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    Watch(&bar);
    EnableOwnPainting();
    QObject::connect(&bar, &QTabBar::currentChanged, this, &TPageControl::TabChosen);
}

void TPageControl::Paint(TCanvas& canvas) {
    canvas.Brush()->Color = clBtnShadow;
    canvas.FrameRect(ClientRect().adjusted(-1, Bar(*this).height() - 1, 1, 1));
}

TTabSheet* TPageControl::Page(int index) const {
    if (index < 0 || index >= PageCount()) throw EListError(u"List index out of bounds (%1)"_s.arg(index));
    return pages_[size_t(index)];
}

int TPageControl::ActivePageIndex() const { return active_ ? active_->PageIndex() : -1; }

void TPageControl::ControlAdded(TControl& control) {
    auto* const page = qobject_cast<TTabSheet*>(&control);
    if (!page) throw EComponentError(u"%1 is no page for %2"_s.arg(control.Name(), Name()));
    pages_.push_back(page);
    Stack(*this).addWidget(page->Widget());
    // The first page with a tab becomes active on its own. It must be in pages_ and in the stack
    // by now, because ShowPage uses both.
    if (!active_ && page->TabVisible()) ShowPage(page);
    ShowTabs();
}

void TPageControl::ControlRemoved(TControl& control) {
    std::erase_if(pages_, [&](const TTabSheet* page) { return page == &control; });
    if (IsDestroying()) return;
    // The page has left pages_, so there is no place to search on from; null makes the search
    // start at the first page.
    if (active_ == &control) ShowPage(FindNextPage(nullptr, true));
    ShowTabs();
}

// Creates all tabs again. Each tab keeps the address of its page.
void TPageControl::ShowTabs() {
    // The bar emits currentChanged for the changes below, too. The flag keeps TabChosen from
    // taking them for a choice by the user.
    changedByCode_ = true;
    while (Bar(*this).count() > 0) Bar(*this).removeTab(0);
    for (TTabSheet* page : pages_) {
        if (!page->TabVisible()) continue;
        const int tab = Bar(*this).addTab(page->Caption());
        // Stored as QObject*, since TabChosen asks the variant for exactly this type.
        Bar(*this).setTabData(tab, QVariant::fromValue<QObject*>(page));
        if (page == active_) Bar(*this).setCurrentIndex(tab);
    }
    changedByCode_ = false;
}

// The tab bar has switched already. It is switched back if the page stays.
void TPageControl::TabChosen(int tab) {
    if (changedByCode_) return;
    auto* const page = static_cast<TTabSheet*>(Bar(*this).tabData(tab).value<QObject*>());
    Guarded([=, this] { SetActivePage(page); });
    if (active_ != page) ShowTabs();
}

void TPageControl::SetActivePage(TTabSheet* page) {
    if (page == active_ || !page || page->PageControl() != this) return;
    // While loading, the page is shown without moving the focus or firing OnChanging and OnChange.
    if (IsLoading()) return ShowPage(page);
    TForm* const form = ParentForm();
    const bool isInside = form && active_ && active_->ContainsControl(form->ActiveControl());
    TWinControl* const focused = isInside ? form->ActiveControl() : nullptr;
    // Comes before OnChanging, so that its handler runs after the Exit of the control that had the
    // focus.
    if (focused && !LeavePage()) return;
    if (!CanChange()) {
        // LeavePage has moved the focus to the tabs, so a refusal gives it back to the control
        // that had it.
        if (focused && HoldsFocus(*this)) focused->SetFocus();  // unless the refusing handler has moved the focus
        return;
    }
    ShowPage(page);
    // The focus moves on from the tabs only if the next control lies on the new page. With a page
    // that has nothing to focus, it stays where it is.
    if (focused)
        if (TWinControl* first = form->FindNextControl(this, true); first && page->ContainsControl(first))
            first->SetFocus();
    Change();
}

// Moves the focus to the tabs, so that Exit is called for the controls on the page before it disappears. Returns false
// if the focus doesn't go there.
bool TPageControl::LeavePage() {
    SetFocus();
    // A page control that isn't showing can't take the focus, so leaving counts as done.
    return !Showing() || HoldsFocus(*this);
}

bool TPageControl::CanChange() {
    // The change goes ahead unless a handler sets this to false.
    bool allowed = true;
    OnChanging(this, allowed);
    return allowed;
}

void TPageControl::ShowPage(TTabSheet* page) {
    TTabSheet* const before = active_;
    // Set before the tabs are built and the events fire, so ShowTabs marks the right tab and
    // handlers already find the new page in ActivePage.
    active_ = page;
    if (page) Stack(*this).setCurrentWidget(page->Widget());
    ShowTabs();
    // A page that is just being destroyed gets no OnHide.
    if (before && !before->IsDestroying()) before->OnHide(before);
    if (page) page->OnShow(page);
}

TTabSheet* TPageControl::FindNextPage(const TTabSheet* page, bool forward) const {
    std::vector<TTabSheet*> pages = pages_;
    if (!forward) std::reverse(pages.begin(), pages.end());
    const auto here = std::find(pages.begin(), pages.end(), page);
    // Puts the pages after this one first and the page itself last. From B in A, B, C, the order
    // is C, A, B going forward and A, C, B going back. A page that isn't in the list, such as
    // null, leaves the order alone.
    if (here != pages.end()) std::rotate(pages.begin(), here + 1, pages.end());
    const auto found = std::find_if(pages.begin(), pages.end(),
                                    [=](const TTabSheet* next) { return next != page && next->TabVisible(); });
    return found == pages.end() ? nullptr : *found;
}

void TPageControl::SelectNextPage(bool forward) { SetActivePage(FindNextPage(active_, forward)); }

TPageControl* TPageControl::FindForCtrlTab(const TForm& form, const TControl* control) {
    // A page control counts only if the user can work with it and it has another page to turn to.
    const auto turns = [](TWinControl* candidate) {
        auto* const pages = qobject_cast<TPageControl*>(candidate);
        return pages && pages->Enabled() && pages->Showing() && pages->FindNextPage(pages->active_, true) ? pages
                                                                                                          : nullptr;
    };
    TPageControl* outermost = nullptr;
    // Each match replaces the one further in, so the outermost is left at the end.
    for (TWinControl* around = control ? control->Parent() : nullptr; around; around = around->Parent())
        if (TPageControl* pages = turns(around)) outermost = pages;
    if (outermost) return outermost;
    for (TWinControl* candidate : form.TabControls())
        if (TPageControl* pages = turns(candidate)) return pages;
    return nullptr;
}

void TPageControl::Loaded() {
    TWinControl::Loaded();
    ShowTabs();
}

#include "moc_page_control.cpp"
