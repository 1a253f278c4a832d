/*
 * Puts together the grid, the tabs and a hidden edit for renaming, and updates them late.
 * NoteChange marks the window as outdated and starts a timer. CatchUp then brings tabs and grid up
 * to date; it is called by the timer, when the window is shown, and by the control when it needs
 * the present state at once. If nothing is outdated, it does nothing. A rename lays the edit over
 * a tab, and every way of ending it goes through EndRename.
 */
#include "platform/workbook/spread_sheet_widget.h"

#include <QApplication>
#include <QBoxLayout>
#include <QKeyEvent>
#include <QLineEdit>
#include <QTabBar>

#include "platform/components/guarded.h"
#include "platform/workbook/sheet_grid.h"
#include "platform/workbook/spread_sheet.h"

namespace {

// The pause between window updates while code is between BeginUpdate and EndUpdate. A report stays there as long as it
// is shown, so the window must still be updated, only less often.
constexpr int UpdatingPause = 200;  // milliseconds

// Headings and tabs use the family and size of the control's font, but not its colour and style.
void UsePlainFont(QWidget& widget, const QFont& of) {
    QFont font = QApplication::font();
    font.setFamily(of.family());
    // A font whose size was set in pixels has the point size -1; the application's size then
    // stays.
    if (of.pointSizeF() > 0) font.setPointSizeF(of.pointSizeF());
    font.setBold(false);
    font.setItalic(false);
    font.setUnderline(false);
    font.setStrikeOut(false);
    widget.setFont(font);
    QPalette palette;
    for (const QPalette::ColorRole role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText})
        palette.setColor(role, QApplication::palette().color(QPalette::Active, role));
    widget.setPalette(palette);
}

}  // namespace

SpreadSheetWidget::SpreadSheetWidget()
    : grid_(new SheetGrid(this)), tabs_(new QTabBar(this)), nameEdit_(new QLineEdit(this)) {
    setFocusPolicy(Qt::StrongFocus);
    setFocusProxy(grid_);
    auto* const layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(0);
    layout->addWidget(grid_);
    layout->addWidget(tabs_);

    tabs_->setShape(QTabBar::RoundedSouth);
    tabs_->setExpanding(false);
    tabs_->setElideMode(Qt::ElideNone);
    tabs_->setFocusPolicy(Qt::NoFocus);
    connect(tabs_, &QTabBar::currentChanged, this, [this](int sheet) {
        Guarded([=, this] {
            // The index is -1 when the last tab is gone. CatchUp follows directly, so the chosen
            // sheet appears without waiting for the timer.
            if (control_ && sheet >= 0) control_->SetActiveSheetIndex(sheet);
            CatchUp();
        });
    });
    connect(tabs_, &QTabBar::tabBarDoubleClicked, this, [this](int sheet) { BeginRename(sheet); });
    nameEdit_->hide();
    nameEdit_->installEventFilter(this);

    catchUpTimer_.setSingleShot(true);
    connect(&catchUpTimer_, &QTimer::timeout, this, [this] { Guarded([this] { CatchUp(); }); });
}

void SpreadSheetWidget::Attach(TdxSpreadSheet* control) {
    control_ = control;
    if (control) return;
    // An EndRename that is still queued then finds -1 and doesn't use the control.
    renamedSheet_ = -1;
    grid_->DetachSheets();
}

void SpreadSheetWidget::NoteChange() {
    const bool isUpdating = control_->SheetCount() > 0 && control_->ActiveSheet().IsUpdating();
    // The timer starts at the first change and isn't restarted by later ones, since steady writing
    // would otherwise postpone the update for ever. The exception is a long pause that is no
    // longer needed. Writes at 0, 50 and 100 ms during an update lead to one CatchUp at 200 ms; if
    // the update ends at 120 ms, the timer starts again with 0.
    if (!isOutdated_ || (!isUpdating && catchUpTimer_.interval() > 0))
        catchUpTimer_.start(isUpdating ? UpdatingPause : 0);
    isOutdated_ = true;
}

void SpreadSheetWidget::CatchUp() {
    // The mark is removed before the work, so a change noted during the work starts the timer anew
    // instead of being lost.
    if (!control_ || !std::exchange(isOutdated_, false)) return;
    catchUpTimer_.stop();
    ShowTabs();
    grid_->Show(control_->SheetCount() > 0 ? &control_->ActiveSheet() : nullptr);
}

void SpreadSheetWidget::ShowTabs() {
    // Otherwise removing or selecting a tab here would report a new current tab and so change the
    // active sheet.
    const QSignalBlocker quiet(tabs_);
    while (tabs_->count() > control_->SheetCount()) tabs_->removeTab(tabs_->count() - 1);
    for (int i = 0; i < control_->SheetCount(); ++i) {
        // A tab bar takes a single & as the mark of a shortcut key: R&D must be given as R&&D.
        const QString caption = QString(control_->Sheet(i).Cells().Name()).replace(u'&', u"&&"_s);
        if (i == tabs_->count()) tabs_->addTab(caption);
        if (tabs_->tabText(i) != caption) tabs_->setTabText(i, caption);
    }
    tabs_->setCurrentIndex(control_->ActiveSheetIndex());
}

void SpreadSheetWidget::changeEvent(QEvent* event) {
    if (event->type() != QEvent::FontChange) return QWidget::changeEvent(event);
    for (QWidget* inner : std::initializer_list<QWidget*>{grid_, tabs_, nameEdit_}) UsePlainFont(*inner, font());
    if (control_) NoteChange();
}

void SpreadSheetWidget::showEvent(QShowEvent*) {
    Guarded([this] { CatchUp(); });
}

void SpreadSheetWidget::BeginRename(int sheet) {
    // A double click beside the tabs gives -1.
    if (!control_ || sheet < 0 || sheet >= control_->SheetCount() || control_->OptionsBehavior.Protected) return;
    QRect place = tabs_->tabRect(sheet).translated(tabs_->pos());
    // A tab with a short name would leave too little room for typing.
    place.setWidth(std::max(place.width(), nameEdit_->sizeHint().width()));
    nameEdit_->setGeometry(place);
    nameEdit_->setText(control_->Sheet(sheet).Cells().Name());
    nameEdit_->selectAll();
    nameEdit_->show();
    nameEdit_->setFocus();
    renamedSheet_ = sheet;
}

void SpreadSheetWidget::EndRename(bool keep) {
    // Moving the focus and hiding the edit can cause a FocusOut, which queues another EndRename
    // that would keep the text. It finds -1 and does nothing, so Escape really discards the name.
    const int sheet = std::exchange(renamedSheet_, -1);
    if (sheet < 0) return;
    if (nameEdit_->hasFocus()) grid_->setFocus();
    nameEdit_->hide();
    if (keep) Guarded([=, this] { control_->Sheet(sheet).Cells().SetName(nameEdit_->text().trimmed()); });
}

bool SpreadSheetWidget::eventFilter(QObject*, QEvent* event) {
    // The edit's own context menu takes the focus too, but the rename goes on.
    if (event->type() == QEvent::FocusOut && static_cast<QFocusEvent*>(event)->reason() != Qt::PopupFocusReason)
        QTimer::singleShot(0, this, [this] { EndRename(true); });  // an error can't be shown while the focus moves
    const int key = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent*>(event)->key() : 0;
    if (key != Qt::Key_Return && key != Qt::Key_Enter && key != Qt::Key_Escape) return false;
    EndRename(key != Qt::Key_Escape);
    return true;
}
