/*
 * Shows popup lists of lines with ticks: one for the values of a column's filter, one for the
 * columns of a view. Both fill the ticks and callbacks of a TickList and then call Open, which
 * sets the model and takes the size from the number of lines. The value list collects the ticks
 * until a button is pressed, while the column list applies each one at once. A popup deletes
 * itself after it is closed or a button's command has run.
 */
#include "platform/grids/cx_lists.h"

#include <QFrame>
#include <QHeaderView>
#include <QKeyEvent>
#include <QPushButton>
#include <QScreen>
#include <QTableView>
#include <QVBoxLayout>

#include "platform/components/guarded.h"
#include "platform/controls/look.h"
#include "platform/grids/cx_filter_dialog.h"
#include "platform/grids/cx_grid_table_view.h"
#include "platform/grids/cx_ranks.h"
#include "platform/grids/cx_texts.h"

namespace {

constexpr int MaxVisibleLines = 12;
constexpr int ListWidth = 240;

// A column may have a hundred thousand values, too many for one item object each. So this model holds them.
class Ticks : public QAbstractListModel {
public:
    // Its size is the number of rows. It has to be filled before Open sets the model, since adding
    // lines isn't announced.
    std::vector<bool> ticked;
    // Called when a line's text is needed, so texts aren't prepared for lines that are never
    // drawn.
    std::function<QString(int)> textOf;
    std::function<void(int)> onToggle = [](int) {};

    int rowCount(const QModelIndex& parent = {}) const override { return parent.isValid() ? 0 : int(ticked.size()); }
    QVariant data(const QModelIndex& index, int role) const override {
        if (role == Qt::CheckStateRole) return ticked[size_t(index.row())] ? Qt::Checked : Qt::Unchecked;
        QVariant text;
        if (role == Qt::DisplayRole) Guarded([&] { text = textOf(index.row()); });
        return text;
    }
    void Toggle(const QModelIndex& index) {
        if (!index.isValid()) return;
        // The tick is turned before onToggle runs, because the column list reads the new state
        // there.
        ticked[size_t(index.row())].flip();
        Guarded([&] { onToggle(index.row()); });
        Q_EMIT dataChanged(index, index);
    }
};

class TickList : public QFrame {
public:
    // The list closes when its column or view (`subject`) is deleted.
    TickList(QWidget& grid, QObject& subject) : QFrame(&grid, Qt::Popup), list_(new QTableView) {
        setAttribute(Qt::WA_DeleteOnClose);
        setFrameShape(Box);
        connect(&subject, &QObject::destroyed, this, &QWidget::close);
        auto* const rows = new QVBoxLayout(this);
        rows->setContentsMargins(Look::NeighbourGap, Look::NeighbourGap, Look::NeighbourGap, Look::NeighbourGap);
        rows->setSpacing(Look::NeighbourGap);
        rows->addWidget(list_);
        list_->horizontalHeader()->hide();
        list_->horizontalHeader()->setStretchLastSection(true);
        list_->verticalHeader()->hide();
        list_->verticalHeader()->setDefaultSectionSize(Look::LineHeight(*this));
        list_->setShowGrid(false);
        list_->setWordWrap(false);
        list_->setTabKeyNavigation(false);
        list_->setSelectionMode(QAbstractItemView::NoSelection);
        list_->installEventFilter(this);
        connect(list_, &QAbstractItemView::clicked, this, [this](const QModelIndex& index) { ticks.Toggle(index); });
    }
    // The table has to go before its model. As a child it would be deleted by the base class,
    // after the member `ticks` is gone.
    ~TickList() override { delete list_; }

    // Enter presses the button that was added last.
    void AddButton(const QString& caption, std::function<void()> command) {
        lastButton_ = new QPushButton(caption);
        layout()->addWidget(lastButton_);
        connect(lastButton_, &QPushButton::clicked, this, [this, command] {
            // Hiding doesn't delete the list, as closing would, so the command can still read the
            // ticks.
            hide();
            // The command may run an event loop or delete the grid, and the list with it.
            const QPointer<QWidget> self(this);
            Guarded(command);
            if (self) deleteLater();
        });
    }

    void Open(QPoint screenPoint) {
        list_->setModel(&ticks);
        list_->setCurrentIndex(ticks.index(0));
        // An empty list still gets the height of one line, and one with 40 values shows 12 and
        // scrolls.
        const int lines = std::clamp(ticks.rowCount(), 1, MaxVisibleLines);
        list_->setFixedSize(ListWidth, lines * Look::LineHeight(*this) + 2 * list_->frameWidth());
        adjustSize();
        // The size has to be final here, as it limits the position. If the screen ends at 1919 and
        // the list is 250 wide, a wish for 1800 becomes 1669.
        const QRect room = parentWidget()->screen()->availableGeometry();
        move(std::min(screenPoint.x(), room.right() - width()), std::min(screenPoint.y(), room.bottom() - height()));
        show();
        list_->setFocus();
    }

    Ticks ticks;

protected:
    bool eventFilter(QObject*, QEvent* event) override {
        // The filter is installed on the table alone, so the watched object needs no check. Other
        // keys, such as the arrows, go on to the table.
        const int key = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent*>(event)->key() : 0;
        if (key == Qt::Key_Space)
            ticks.Toggle(list_->currentIndex());
        else if (key == Qt::Key_Return || key == Qt::Key_Enter)
            lastButton_ ? lastButton_->click() : void(close());
        else
            return false;
        return true;
    }

private:
    QTableView* list_;
    QPushButton* lastButton_ = nullptr;
};

// Returns the values as texts, not as records, since records may be added or deleted while the list is open.
QStringList DifferentTexts(const TcxGridColumn& column) {
    std::vector<int> records = column.View().RecordsOfMaster();
    const CxRanks ranks(column, records);
    ranks.Sort(records, false);
    QStringList texts;
    for (size_t i = 0; i < records.size(); ++i) {
        // Sorting puts records of equal rank side by side, so a text is fetched once for each
        // rank.
        if (i > 0 && ranks.Of(records[i]) == ranks.Of(records[i - 1])) continue;
        const QString text = column.View().DataText(records[i], column);
        // Values of different rank may still look the same, as when 1.21 and 1.24 are both shown
        // as 1.2.
        if (texts.isEmpty() || text != texts.back()) texts.append(text);
    }
    return texts;
}

}  // namespace

void ShowValueList(TcxGridColumn& column, QWidget& grid, QPoint screenPoint) {
    const QStringList texts = DifferentTexts(column);
    QSet<QString> chosen;
    // Both sides are compared by their keys, so a stored value and a shown text match if their
    // keys do.
    for (const QString& value : column.Filter().Values) chosen.insert(DatabaseKey(value));
    auto* const list = new TickList(grid, column);
    // Line i of the ticks belongs to texts[i]. Without a filter nothing is ticked, and no keys are
    // computed.
    for (const QString& text : texts)
        list->ticks.ticked.push_back(!chosen.isEmpty() && chosen.contains(DatabaseKey(text)));
    // The substitute for blank values is for display. The filter gets the text itself.
    list->ticks.textOf = [texts](int line) {
        return texts[line].trimmed().isEmpty() ? CxText(u"(Blanks)"_s) : texts[line];
    };
    // The commands may refer to the column because the list closes when it is deleted.
    list->AddButton(CxText(u"(All)"_s), [&column] { column.SetFilter({}); });
    list->AddButton(CxText(u"(Custom...)"_s), [&column] { TcxFilterDialog::Ask(column); });
    // This button is added last, so Enter applies the filter. With nothing ticked, the filter has
    // no values.
    list->AddButton(CxText(u"Apply Filter"_s), [&column, texts, list] {
        TcxColumnFilter filter;
        for (int line = 0; line < texts.size(); ++line)
            if (list->ticks.ticked[size_t(line)]) filter.Values.append(texts[line]);
        column.SetFilter(filter);
    });
    list->Open(screenPoint);
}

void ShowColumnList(TcxGridTableView& view, QWidget& grid, QPoint screenPoint) {
    // The list closes with the view but not with a single column, so a column may disappear while
    // its line is still shown.
    std::vector<QPointer<TcxGridColumn>> columns;
    auto* const list = new TickList(grid, view);
    for (TcxGridColumn* column : view.Columns()) {
        if (!column->VisibleForCustomization || column->IsMargin) continue;
        columns.emplace_back(column);
        list->ticks.ticked.push_back(column->Visible());
    }
    list->ticks.textOf = [columns](int line) {
        return columns[size_t(line)] ? columns[size_t(line)]->Caption().trimmed() : QString();
    };
    // The list has no buttons, so Enter just closes it.
    list->ticks.onToggle = [columns, list](int line) {
        if (columns[size_t(line)]) columns[size_t(line)]->SetVisible(list->ticks.ticked[size_t(line)]);
    };
    list->Open(screenPoint);
}
