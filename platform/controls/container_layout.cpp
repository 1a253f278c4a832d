#include "platform/controls/container_layout.h"

#include <QStyle>
#include <QWidget>
#include <algorithm>
#include <numeric>

#include "platform/controls/button.h"
#include "platform/controls/frame.h"
#include "platform/controls/group_box.h"
#include "platform/controls/label.h"
#include "platform/controls/list_box.h"
#include "platform/controls/look.h"
#include "platform/controls/panel.h"
#include "platform/controls/status_bar.h"

namespace {

using Layout = TWinControl::TLayout;

// A control and what the layout needs to know about it.
struct Item {
    TControl* control;
    QSize size;  // the preferred size, adjusted to the room later
    bool caption = false;
    bool button = false;
    bool container = false;
    bool growsWide = false;
    bool growsHigh = false;
    QRect place;

    // Whether a caption in the middle of a row can belong to this control. Controls with a caption of their own need
    // none, and wide ones get a line of their own.
    bool IsField() const { return !caption && !container && !growsWide && !control->NeedsCaptionWidth(); }
    bool IsOneLineHigh() const { return !growsHigh && !container && size.height() <= Look::FieldHeight * 3 / 2; }
};
using Items = std::vector<Item*>;

// One column of a row: the fields in it, and perhaps the caption before them.
struct Cell {
    Item* caption = nullptr;
    Items fields;

    int Width() const {
        int width = fields.empty() ? 0 : int(fields.size() - 1) * Look::NeighbourGap;
        for (const Item* field : fields) width += field->size.width();
        return width;
    }
    bool GrowsWide() const {
        return std::any_of(fields.begin(), fields.end(), [](const Item* field) { return field->growsWide; });
    }
};

struct Row {
    std::vector<Cell> cells;

    // A text, a container or a wide control without a caption before it fills the whole line.
    bool FillsWholeLine() const {
        if (cells.size() != 1 || cells[0].caption || cells[0].fields.size() != 1) return false;
        const Item* only = cells[0].fields[0];
        return only->caption || only->container || only->growsWide;
    }
    template <class Visit>
    void ForEach(Visit visit) const {
        for (const Cell& cell : cells) {
            if (cell.caption) visit(*cell.caption);
            for (Item* field : cell.fields) visit(*field);
        }
    }
    int Height() const {
        int height = 0;
        ForEach([&](const Item& item) { height = std::max(height, item.size.height()); });
        return height;
    }
    bool GrowsHigh() const {
        bool grows = false;
        ForEach([&](const Item& item) { grows |= item.growsHigh; });
        return grows;
    }
};

// A caption and the control after it share a row. Every other control starts a new row, unless its Beside is set.
std::vector<Row> GroupIntoRows(const Items& items) {
    std::vector<Row> rows;
    for (Item* item : items) {
        Cell* last = rows.empty() ? nullptr : &rows.back().cells.back();
        const bool isNamed = last && last->caption && last->fields.empty() && !item->caption &&
                             (rows.back().cells.size() == 1 || item->IsField());
        if (!last || (!item->control->Beside() && !isNamed)) {
            rows.push_back({{Cell()}});
            last = &rows.back().cells.back();
        } else if (item->caption) {
            last = &rows.back().cells.emplace_back();
        }
        if (item->caption)
            last->caption = item;
        else
            last->fields.push_back(item);
    }
    // A caption without a field is a plain text. It stands alone in its row, or after the field before it.
    for (Row& row : rows) {
        const Cell end = row.cells.back();
        if (!end.caption || !end.fields.empty()) continue;
        if (row.cells.size() == 1)
            row.cells[0] = {nullptr, {end.caption}};
        else if (Cell& before = row.cells[row.cells.size() - 2]; !before.fields.empty()) {
            before.fields.push_back(end.caption);
            row.cells.pop_back();
        }
    }
    return rows;
}

// Distributes the width that is left over, or missing, among the controls that can grow.
void SpreadWidth(int room, Items items) {
    std::erase_if(items, [](const Item* item) { return !item->growsWide; });
    for (size_t i = 0; i < items.size(); ++i) {
        const int share = room / int(items.size() - i);
        room -= share;
        items[i]->size.setWidth(std::max(items[i]->size.width() + share, 0));
    }
}

// The widths of the columns in which captions and fields line up. The last field of a short row may extend over columns
// that only other rows have.
class RowColumns {
public:
    std::vector<int> captions, fields;

    explicit RowColumns(const std::vector<Row>& rows) : rows_(rows) {
        for (const Row& row : rows)
            if (!row.FillsWholeLine() && row.cells.size() > captions.size()) captions.resize(row.cells.size());
        fields.resize(captions.size());
        for (const Row& row : rows) {
            if (row.FillsWholeLine()) continue;
            for (size_t i = 0; i < row.cells.size(); ++i) {
                const Cell& cell = row.cells[i];
                if (cell.caption) captions[i] = std::max(captions[i], cell.caption->size.width() + Look::CaptionGap);
                if (!SpansLaterColumns(row, i)) fields[i] = std::max(fields[i], cell.Width());
            }
        }
        for (const Row& row : rows)
            if (!row.FillsWholeLine() && SpansLaterColumns(row, row.cells.size() - 1))
                fields.back() += std::max(row.cells.back().Width() - FieldWidth(row, row.cells.size() - 1), 0);
    }

    int Left(size_t column) const {
        int left = 0;
        for (size_t i = 0; i < column; ++i) left += captions[i] + fields[i] + Look::PairGap;
        return left;
    }
    int Width() const { return captions.empty() ? 0 : Left(captions.size()) - Look::PairGap; }
    int FieldWidth(const Row& row, size_t column) const {
        if (!SpansLaterColumns(row, column)) return fields[column];
        const int right = row.cells[column].GrowsWide() ? std::max(room_, Width()) : Width();
        return right - Left(column) - captions[column];
    }

    // Distributes the width that is left over, or missing, among the columns that have a field that can grow.
    void Fit(int room) {
        room_ = room;
        int by = room - Width();
        std::vector<size_t> growing;
        for (size_t i = 0; i < fields.size(); ++i)
            if (std::any_of(rows_.begin(), rows_.end(), [i, this](const Row& row) {
                    return !row.FillsWholeLine() && i < row.cells.size() && !SpansLaterColumns(row, i) &&
                           row.cells[i].GrowsWide();
                }))
                growing.push_back(i);
        for (size_t i = 0; i < growing.size(); ++i) {
            const int share = by / int(growing.size() - i);
            by -= share;
            fields[growing[i]] = std::max(fields[growing[i]] + share, 0);
        }
    }

private:
    bool SpansLaterColumns(const Row& row, size_t column) const {
        return column + 1 == row.cells.size() && column + 1 < captions.size();
    }

    const std::vector<Row>& rows_;
    int room_ = 0;
};

void PlaceInLine(Item& item, int left, int top, int lineHeight, int rowHeight) {
    int height = item.size.height();
    if (item.growsHigh) height = rowHeight;
    if (item.IsOneLineHigh()) top += (lineHeight - height) / 2;
    item.place = QRect(left, top, item.size.width(), height);
}

// The key of a caption moves the focus to the control after it, unless the caption has another FocusControl.
void LinkCaption(TControl& caption, TControl& field) {
    auto& label = static_cast<TCustomLabel&>(caption);
    if (!label.FocusControl()) label.SetFocusControl(dynamic_cast<TWinControl*>(&field));
}

QSize ArrangeRows(const Items& items, const QRect* room) {
    std::vector<Row> rows = GroupIntoRows(items);
    RowColumns columns(rows);
    QSize wanted(columns.Width(), rows.empty() ? 0 : int(rows.size() - 1) * Look::RowGap);
    for (const Row& row : rows) {
        wanted.rheight() += row.Height();
        if (row.FillsWholeLine()) wanted.rwidth() = std::max(wanted.width(), row.cells[0].Width());
    }
    if (!room) return wanted;

    columns.Fit(room->width());
    const auto growingRows = std::count_if(rows.begin(), rows.end(), [](const Row& row) { return row.GrowsHigh(); });
    int spare = room->height() - wanted.height();
    int left = int(growingRows);
    int top = room->top();
    for (Row& row : rows) {
        int height = row.Height();
        if (row.GrowsHigh()) {
            const int share = spare / left--;
            spare -= share;
            height = std::max(height + share, 0);
        }
        int line = 0;
        row.ForEach([&](const Item& item) {
            if (item.IsOneLineHigh()) line = std::max(line, item.size.height());
        });
        // A caption beside a high control is level with that control's first line.
        if (line < height) line = std::min(std::max(line, Look::FieldHeight), height);
        if (row.FillsWholeLine()) {
            Item& only = *row.cells[0].fields[0];
            only.size.setWidth(room->width());
            PlaceInLine(only, room->left(), top, line, height);
        } else {
            for (size_t i = 0; i < row.cells.size(); ++i) {
                Cell& cell = row.cells[i];
                int x = room->left() + columns.Left(i);
                if (cell.caption) {
                    PlaceInLine(*cell.caption, x, top, line, height);
                    if (!cell.fields.empty()) LinkCaption(*cell.caption->control, *cell.fields.front()->control);
                }
                x += columns.captions[i];
                SpreadWidth(columns.FieldWidth(row, i) - cell.Width(), cell.fields);
                for (Item* field : cell.fields) {
                    PlaceInLine(*field, x, top, line, height);
                    x += field->size.width() + Look::NeighbourGap;
                }
            }
        }
        top += height + Look::RowGap;
    }
    return wanted;
}

bool IsGroup(const Item* item) {
    const auto* const panel = qobject_cast<TCustomPanel*>(item->control);
    return qobject_cast<TGroupBox*>(panel && panel->ControlCount() > 0 ? panel->Control(0) : item->control);
}

QSize ArrangeSideBySide(const Items& items, const QRect* room) {
    QSize wanted(items.empty() ? 0 : int(items.size() - 1) * Look::CaptionGap, 0);
    for (const Item* item : items)
        wanted = QSize(wanted.width() + item->size.width(), std::max(wanted.height(), item->size.height()));
    if (!room) return wanted;

    // Group boxes side by side fill the whole width, so that their edges line up with those above and below.
    if (room->width() > wanted.width() && std::ranges::all_of(items, IsGroup))
        for (Item* item : items) item->growsWide = !item->control->HasOwnWidth();
    SpreadWidth(room->width() - wanted.width(), items);
    int x = room->left();
    for (Item* item : items) {
        if (item->container || item->growsHigh) item->size.setHeight(room->height());
        const int top = room->top() + (room->height() - item->size.height()) / 2;
        item->place = QRect(QPoint(x, top), item->size);
        x += item->size.width() + Look::CaptionGap;
    }
    return wanted;
}

// Arranges buttons at the end of the line, all equally wide, and the other controls before them.
QSize ArrangeButtons(const Items& items, const QRect* room) {
    Items buttons, others;
    for (Item* item : items) (item->button ? buttons : others).push_back(item);
    int width = Look::ButtonWidth;
    for (const Item* button : buttons) width = std::max(width, button->size.width());
    for (Item* button : buttons) button->size.setWidth(width);
    QSize wanted = ArrangeSideBySide(others, nullptr);
    const QSize line = ArrangeSideBySide(buttons, nullptr);
    if (!others.empty()) wanted.rwidth() += Look::PairGap;
    wanted = QSize(wanted.width() + line.width(), std::max(wanted.height(), line.height()));
    if (!room) return wanted;

    const int start = room->right() + 1 - line.width();
    const QRect end(QPoint(start, room->top()), QSize(line.width(), room->height()));
    ArrangeSideBySide(buttons, &end);
    const QRect rest(room->topLeft(), QSize(start - Look::PairGap - room->left(), room->height()));
    ArrangeSideBySide(others, &rest);
    return wanted;
}

QSize KeepOwnPositions(const Items& items) {
    QSize wanted(0, 0);
    for (Item* item : items) {
        item->place = QRect(item->control->Widget()->pos(), item->size);
        wanted = wanted.expandedTo(QSize(item->place.right() + 1, item->place.bottom() + 1));
    }
    return wanted;
}

// Controls at the top and bottom are docked first, then those at the sides. At the bottom and at the right, the last
// control in the list is the outermost one, but a status bar is always below everything else.
Items SortForDocking(std::vector<Item>& items) {
    Items docked;
    std::stable_partition(items.begin(), items.end(),
                          [](const Item& item) { return !qobject_cast<TStatusBar*>(item.control); });
    const auto addAligned = [&](TControl::TAlign align, bool lastFirst) {
        const size_t first = docked.size();
        for (Item& item : items)
            if (item.control->Align() == align) docked.push_back(&item);
        if (lastFirst) std::reverse(docked.begin() + ptrdiff_t(first), docked.end());
    };
    addAligned(TControl::alTop, false);
    addAligned(TControl::alBottom, true);
    addAligned(TControl::alLeft, false);
    addAligned(TControl::alRight, true);
    return docked;
}

struct Docking {
    QSize taken{0, 0};   // the space that the docked controls occupy
    QSize wanted{0, 0};  // the size at which none of them is cut off
};

Docking Dock(const Items& docked, QRect* room) {
    Docking docking;
    for (Item* item : docked) {
        const TControl::TAlign align = item->control->Align();
        const bool across = align == TControl::alTop || align == TControl::alBottom;
        const QSize needed = docking.taken + item->size;
        docking.wanted = docking.wanted.expandedTo(needed);
        if (across)
            docking.taken.setHeight(needed.height());
        else
            docking.taken.setWidth(needed.width());
        if (!room) continue;
        item->place = *room;
        if (align == TControl::alTop) {
            item->place.setHeight(item->size.height());
            room->setTop(item->place.bottom() + 1);
        } else if (align == TControl::alBottom) {
            item->place.setTop(room->bottom() + 1 - item->size.height());
            room->setBottom(item->place.top() - 1);
        } else if (align == TControl::alLeft) {
            item->place.setWidth(item->size.width());
            room->setLeft(item->place.right() + 1);
        } else {
            item->place.setLeft(room->right() + 1 - item->size.width());
            room->setRight(item->place.left() - 1);
        }
    }
    return docking;
}

Item MeasureControl(TControl& control, bool isMinimum) {
    const QWidget& widget = *control.Widget();
    Item item{&control, control.WantedSize(isMinimum)};
    item.caption = qobject_cast<TCustomLabel*>(&control);
    item.button = qobject_cast<TCustomButton*>(&control);
    Qt::Orientations grows = widget.sizePolicy().expandingDirections();
    if (const auto* container = dynamic_cast<TWinControl*>(&control); container && container->ControlCount() > 0) {
        item.container = true;
        if (const QLayout* inner = widget.layout()) grows |= inner->expandingDirections();
    }
    item.growsWide = grows & Qt::Horizontal && !control.HasOwnWidth();
    item.growsHigh = grows & Qt::Vertical && !control.HasOwnHeight();
    return item;
}

// A panel or frame that is only a part of its parent's arrangement gets no margin of its own.
int Margin(const TWinControl& container) {
    const TWinControl* parent = container.Parent();
    const bool isPart = parent && parent->Layout() != Layout::free && container.Align() == TControl::alNone;
    const bool hasNoEdge = qobject_cast<const TCustomPanel*>(&container) || qobject_cast<const TFrame*>(&container);
    return isPart && hasNoEdge ? 0 : Look::Margin;
}

bool IsListUnderCaption(const TControl& control) {
    const auto* panel = qobject_cast<const TCustomPanel*>(&control);
    if (!panel || panel->Layout() != Layout::free || panel->ControlCount() < 2) return false;
    return qobject_cast<const TLabel*>(panel->Controls()[0]) &&
           qobject_cast<const TCustomListBox*>(panel->Controls()[1]);
}

// A group box, or a list below a caption, that is docked to a window or a page gets a distance to the edge, like the
// controls in rows.
QMargins SpaceAround(const TControl& control) {
    const TWinControl* const parent = control.Parent();
    const bool isAtEdge = control.Align() != TControl::alNone && !qobject_cast<const TCustomPanel*>(parent) &&
                          !qobject_cast<const TGroupBox*>(parent);
    const bool keepsOff = isAtEdge && (qobject_cast<const TGroupBox*>(&control) || IsListUnderCaption(control));
    return keepsOff ? QMargins(Look::Margin, Look::RowGap, Look::Margin, 0) : QMargins();
}

// Arranges all controls in `room`, and returns the size that they need. Without `room` it only calculates that size.
QSize Arrange(const TWinControl& container, const QRect* room, bool isMinimum = false) {
    std::vector<Item> items;
    items.reserve(container.Controls().size());
    for (TControl* control : container.Controls())
        if (control->Visible() && !control->Widget()->isWindow()) items.push_back(MeasureControl(*control, isMinimum));
    for (Item& item : items) item.size = item.size.grownBy(SpaceAround(*item.control));

    QRect rest = room ? *room : QRect();
    const Docking docking = Dock(SortForDocking(items), room ? &rest : nullptr);
    QSize inner(0, 0);
    Items flowing, placed;
    for (Item& item : items) {
        if (item.control->Align() == TControl::alClient) {
            inner = inner.expandedTo(item.size);
            item.place = rest;
        } else if (item.control->Align() == TControl::alNone) {
            const bool isFree = container.Layout() == Layout::free || item.control->HasOwnPosition();
            (isFree || item.size.width() == 0 ? placed : flowing).push_back(&item);
        }
    }
    if (!flowing.empty()) {
        const int margin = Margin(container);
        const QMargins edge(margin, margin, margin, margin);
        const QRect flow = rest.marginsRemoved(edge);
        const QRect* const where = room ? &flow : nullptr;
        const QSize wanted = container.Layout() == Layout::rows      ? ArrangeRows(flowing, where)
                             : container.Layout() == Layout::columns ? ArrangeSideBySide(flowing, where)
                                                                     : ArrangeButtons(flowing, where);
        inner = inner.expandedTo(wanted.grownBy(edge));
    }
    const QSize reach = KeepOwnPositions(placed);
    if (room) {
        for (const Item& item : items) {
            const bool mirrors = !std::count(placed.begin(), placed.end(), &item);
            const auto direction = mirrors ? container.Widget()->layoutDirection() : Qt::LeftToRight;
            const QRect place = item.place.marginsRemoved(SpaceAround(*item.control));
            item.control->Widget()->setGeometry(QStyle::visualRect(direction, *room, place));
        }
    }
    return (docking.taken + inner).expandedTo(docking.wanted).expandedTo(isMinimum ? QSize(0, 0) : reach);
}

// Moves a control that code has placed to the mirrored position. If it kept its distance to one side only, it then
// keeps it to the other side.
void Mirror(TControl& control, const QRect& room) {
    const QRect place(control.Widget()->pos(), control.WantedSize());
    control.Widget()->move(QStyle::visualRect(Qt::RightToLeft, room, place).topLeft());
    const TControl::TAnchors anchors = control.Anchors();
    if (anchors.testFlag(TControl::akLeft) != anchors.testFlag(TControl::akRight))
        control.SetAnchors(anchors ^ (TControl::akLeft | TControl::akRight));
}

}  // namespace

ContainerLayout::ContainerLayout(TWinControl& container, QWidget* client) : QLayout(client), container_(container) {
    setContentsMargins(0, 0, 0, 0);
}

QSize ContainerLayout::sizeHint() const {
    if (!wanted_.isValid()) wanted_ = Arrange(container_, nullptr);
    return wanted_;
}

QSize ContainerLayout::minimumSize() const {
    if (!least_.isValid()) least_ = Arrange(container_, nullptr, true);
    return least_;
}

Qt::Orientations ContainerLayout::expandingDirections() const {
    Qt::Orientations grows;
    for (TControl* control : container_.Controls()) {
        if (!control->Visible()) continue;
        const Item item = MeasureControl(*control, true);
        if (item.growsWide) grows |= Qt::Horizontal;
        if (item.growsHigh) grows |= Qt::Vertical;
    }
    return grows;
}

void ContainerLayout::setGeometry(const QRect& room) {
    QLayout::setGeometry(room);
    if (container_.IsAlignLocked()) return;
    const QSize before = std::exchange(room_, room.size());
    if (before.isValid() && before != room_ && container_.Layout() == Layout::free)
        for (TControl* control : container_.Controls())
            if (control->Align() == TControl::alNone) control->KeepDistanceToEdges(room_ - before);
    const bool isMirrored = container_.IsRightToLeft();
    if (std::exchange(mirrored_, isMirrored) != isMirrored && container_.Layout() == Layout::free)
        for (TControl* control : container_.Controls())
            if (control->Align() == TControl::alNone) Mirror(*control, room);
    Arrange(container_, &room);
}

void ContainerLayout::invalidate() {
    wanted_ = least_ = QSize();
    QLayout::invalidate();
}
