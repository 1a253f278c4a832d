/*
 * Shows a list of texts as boxes and edits them through one input field that stays hidden until
 * the user types or clicks beside the boxes. No layout is stored: Arrange() computes the boxes
 * from the texts, font and size, and painting, hit testing, dropping and the placing of the field
 * use its result, so they agree. Changes of the list arrive in TagsChanged(), which adapts height,
 * field and picture and then tells the owner. A mouse press is kept in pressed_, a drag sets
 * dropAt_, and the release consumes both.
 */
#include "framework/controls/tag_editor.h"

#include <QApplication>
#include <QKeyEvent>
#include <QWidget>

#include "platform/components/guarded.h"
#include "platform/controls/canvas.h"
#include "platform/controls/clipboard.h"
#include "platform/controls/edit.h"
#include "platform/controls/look.h"
#include "platform/controls/menu.h"

namespace {

const ClassRegistration<TTagEditor> registration;

const QString CloseMarkText = u"×"_s;
const QString CloseMarkSuffix = u" ×"_s;
// Room that Arrange() keeps behind the last tag, so that the field stays usable when the tags fill
// the control.
constexpr int MinInputWidth = 64;
constexpr int UsualWidth = 320;

// Enter and Esc belong to the tag that is being typed, not to the buttons of the form.
class TagInput : public TEdit {
public:
    using TEdit::TEdit;

protected:
    bool HandleWidgetEvent(QEvent& event) override {
        // Events other than key presses give 0, which matches none of the keys below, so they go
        // on to TEdit.
        const int key = event.type() == QEvent::KeyPress ? static_cast<QKeyEvent&>(event).key() : 0;
        if (key != Qt::Key_Return && key != Qt::Key_Enter && key != Qt::Key_Escape)
            return TEdit::HandleWidgetEvent(event);
        // Both Return and the Enter of the number pad become Key::Return, the one character
        // HandleInputKey() compares with.
        QChar typed(int(key == Qt::Key_Escape ? Key::Escape : Key::Return));
        KeyPress(typed);
        return true;
    }
};

// Combines all changes of the list during its lifetime into one change event.
class ListUpdate {
public:
    explicit ListUpdate(TStrings& list) : list_(list) { list_.BeginUpdate(); }
    ~ListUpdate() {
        // A handler of the change event may throw here, and an exception that leaves a destructor
        // ends the program.
        Guarded([this] { list_.EndUpdate(); });
    }

private:
    TStrings& list_;
};

}  // namespace

TTagEditor::TTagEditor(TComponent* owner)
    : TWinControl(owner, new QWidget, true), input_(new TagInput(this)), menu_(new TPopupMenu(this)) {
    EnableOwnPainting();
    Widget()->setFocusPolicy(Qt::StrongFocus);
    // Without tracking, Qt reports moves only while a button is held, and the cursor would not
    // change when hovering over a tag.
    Widget()->setMouseTracking(true);
    tags_.OnChange = [this](TObject*) { TagsChanged(); };
    input_->SetBorderStyle(TCustomEdit::bsNone);
    input_->SetVisible(false);
    input_->SetParent(this);
    input_->OnKeyPress = [this](TObject*, QChar& key) { HandleInputKey(key); };
    // Text that is still in the field becomes a tag when the focus leaves. Escape therefore clears
    // the field before it moves the focus.
    input_->OnExit = [this](TObject*) {
        if (!input_->Text().isEmpty()) AcceptInput();
        HideEditor();
    };
    auto* const remove = new TMenuItem(menu_);
    // ShowMenu() stores the index of the tag in the item before the menu opens. Remove() checks it
    // again, since the list may have changed by then.
    remove->OnClick = [this, remove](TObject*) { Remove(int(remove->Tag)); };
    menu_->Items()->Add(remove);
}

// --- Tags ---

void TTagEditor::SetTags(TStrings* tags) {
    // The list would otherwise be cleared before it is copied from itself. A null pointer just
    // empties the list.
    if (tags == &tags_) return;
    const ListUpdate update(tags_);
    tags_.Clear();
    for (int i = 0; tags && i < tags->Count(); ++i) AddTag((*tags)[i], tags->StateAt(i));
}

void TTagEditor::AddTag(const QString& text, int object) {
    // Holds back the change event until the number is set too, so that the owner doesn't see the
    // tag without it.
    const ListUpdate update(tags_);
    tags_.SetStateAt(tags_.Add(text), object);
}

void TTagEditor::TagsChanged() {
    // With the default sizes, two rows need 8 + (32 + 8) * 2 = 88 pixels. The owner is told last,
    // when height and field already fit the new list.
    if (MultiLine && AutoHeight) SetHeight(Spacing + (TagHeight + Spacing) * Arrange().rows);
    PlaceInput();
    Invalidate();
    OnChange(this);
}

void TTagEditor::Remove(int index) {
    // Backspace in an empty field passes Count() - 1, which is -1 when there are no tags.
    if (index < 0 || index >= tags_.Count()) return;
    // Copied before the deletion, because OnTagRemoved still needs it. OnChange comes first, so
    // the index no longer denotes this tag when OnTagRemoved runs.
    const QString text = tags_[index];
    tags_.Delete(index);
    OnTagRemoved(this, index, text);
}

// `before` counts in the list as it is before the move. With A B C D, Move(0, 3) deletes A and
// inserts it at 2, which gives B C A D. Dropping a tag before itself or before its successor
// changes nothing.
void TTagEditor::Move(int from, int before) {
    if (before == from || before == from + 1) return;
    const QString text = tags_[from];
    const int object = TagObject(from);
    const int to = before > from ? before - 1 : before;
    const ListUpdate update(tags_);
    tags_.Delete(from);
    tags_.Insert(to, text);
    tags_.SetStateAt(to, object);
}

// Appends the tags from the clipboard. The existing tags keep their numbers.
void TTagEditor::Paste() {
    TStringList pasted;
    // Reads the same delimited form that KeyDown() writes when copying, so copied tags come back
    // as separate tags.
    pasted.SetDelimitedText(Clipboard().AsText());
    tags_.Append(pasted.ToList());
}

// --- Layout and painting ---

int TTagEditor::WidthOf(const QString& text) const { return Widget()->fontMetrics().horizontalAdvance(text); }

QSize TTagEditor::PreferredSize() const { return {UsualWidth, TagHeight + 2 * Spacing}; }

// Places the tags from left to right. `next` is the corner of the next box and, after the last
// tag, the start of the input field.
TTagEditor::Places TTagEditor::Arrange() const {
    const int room = ClientWidth();
    const int height = MultiLine ? TagHeight : ClientHeight() - 2 * Spacing;
    Places places;
    QPoint next;
    const auto startRow = [&] {
        next = {Spacing, next.y() + height + Spacing};
        ++places.rows;
    };
    // Can be repeated, since it starts again with an empty list of boxes. It doesn't reset `rows`,
    // but a second pass happens only in a single line, where no row is started.
    const auto layOut = [&](int widest) {
        places.tags.clear();
        next = {Spacing, Spacing};
        for (int i = 0; i < tags_.Count(); ++i) {
            const int width =
                std::min(WidthOf(places.hidesCloseMarks ? tags_[i] : tags_[i] + CloseMarkSuffix) + 2 * Spacing, widest);
            // The first tag stays in the first row even if it is too wide, otherwise that row
            // would be empty.
            if (MultiLine && i > 0 && next.x() + width + Spacing > room) startRow();
            places.tags.emplace_back(next, QSize(width, height));
            next.rx() += width + Spacing;
        }
    };
    // An empty list never counts as full, so the division by Count() below has a divisor.
    const auto isFull = [&] { return tags_.Count() > 0 && room < next.x() + MinInputWidth; };
    layOut(INT_MAX);
    if (MultiLine && isFull()) startRow();
    if (!MultiLine && isFull()) {
        // A single line gives way in two steps: first the close marks go, then the widest tags are
        // cut. With 320 pixels and 4 tags the limit is (320 - 16 - 64) / 4 - 8 = 52. The tags then
        // end at 8 + 4 * 60 = 248, and 72 pixels remain for the input.
        places.hidesCloseMarks = true;
        layOut(INT_MAX);
        if (isFull()) layOut(std::max((room - 2 * Spacing - MinInputWidth) / tags_.Count() - Spacing, 1));
    }
    places.input = next + QPoint(0, (height - Look::FieldHeight) / 2);
    return places;
}

QRect TTagEditor::TagRect(int index) const { return Arrange().tags.at(size_t(index)); }

TTagEditor::Hit TTagEditor::HitTest(QPoint point) const {
    const Places places = Arrange();
    // Everything to the right of and below the start of the field counts as input, even while the
    // field is hidden, so a click into the empty space starts typing.
    if (point.x() >= places.input.x() && point.y() >= places.input.y()) return {Hit::Input};
    for (int i = 0; const QRect& tag : places.tags) {
        // QRect::right() is the last column inside, hence + 1. A tag at 8 with a width of 100 has
        // its text end at 108 - 8 = 100, and the mark is the last glyph before that.
        const int markEnd = tag.right() + 1 - Spacing;
        const bool onMark =
            !places.hidesCloseMarks && point.x() >= markEnd - WidthOf(CloseMarkText) && point.x() <= markEnd;
        if (tag.contains(point)) return {onMark ? Hit::CloseMark : Hit::Body, i};
        ++i;
    }
    return {};
}

// Returns the index of the tag before which a dragged tag is inserted if it is dropped at `point`.
int TTagEditor::DropIndex(QPoint point) const {
    const std::vector<QRect> tags = Arrange().tags;
    // Points above the first row count as in it, because its top is Spacing. Points in the gap
    // below a row belong to that row.
    const int y = std::max(point.y(), Spacing + 1);
    const auto endOfRow = std::ranges::find_if(tags, [y](const QRect& tag) { return tag.top() > y; });
    // Happens only without tags, since the first tag never lies below the clamped y.
    if (endOfRow == tags.begin()) return int(tags.size());
    const int row = std::prev(endOfRow)->top();
    // Takes the first tag of the row that doesn't end left of the point. Behind the last one the
    // result is endOfRow, the first tag of the next row or the number of tags.
    return int(std::find_if(tags.begin(), endOfRow,
                            [&](const QRect& tag) { return tag.top() == row && point.x() <= tag.right(); }) -
               tags.begin());
}

void TTagEditor::Paint(TCanvas& canvas) {
    const auto drawBox = [&canvas](const QRect& box, TColor ground, TColor frame) {
        canvas.Brush()->Color = ground;
        canvas.Pen()->Color = frame;
        canvas.Rectangle(box.left(), box.top(), box.right() + 1, box.bottom() + 1);
    };
    drawBox(ClientRect(), BgColor, BorderColor);
    const Places places = Arrange();
    canvas.Font()->SetColor(TextColor);
    for (int i = 0; const QRect& tag : places.tags) {
        drawBox(tag, TagBgColor, TagBorderColor);
        // Must be the text that Arrange() measured, or the close mark would not be where HitTest()
        // expects it. An ampersand is drawn as it is.
        canvas.DrawText(tag.adjusted(Spacing, 0, 0, 0), places.hidesCloseMarks ? tags_[i] : tags_[i] + CloseMarkSuffix,
                        TCanvas::tfVerticalCenter | TCanvas::tfEndEllipsis | TCanvas::tfNoPrefix);
        ++i;
    }
    if (dropAt_ >= 0 && !places.tags.empty()) {
        // dropAt_ equals the number of tags when the drop goes to the end. The line is then drawn
        // behind the last tag instead of before one.
        const bool isLast = dropAt_ >= int(places.tags.size());
        const QRect& tag = isLast ? places.tags.back() : places.tags[size_t(dropAt_)];
        const int x = isLast ? tag.right() + Spacing / 2 : tag.left() - Spacing / 2;
        canvas.MoveTo(x, tag.top());
        canvas.LineTo(x, tag.bottom());
    }
    if (TabStop && Focused()) canvas.DrawFocusRect(ClientRect().adjusted(2, 2, -2, -2));
}

// --- Typing ---

void TTagEditor::PlaceInput() {
    const QPoint at = Arrange().input;
    input_->SetBounds(at.x(), at.y(), std::max(ClientWidth() - at.x() - Spacing, 1), Look::FieldHeight);
}

void TTagEditor::ShowEditor() {
    // The control may have got another size since the last change of the list.
    PlaceInput();
    input_->SetColor(EditorColor);
    input_->Clear();
    input_->Show();
    input_->SetFocus();
}

void TTagEditor::HideEditor() {
    input_->Clear();
    input_->Hide();
}

// Serves the keys of the field and the first key typed into the control itself. A key that is used
// up becomes a null character; any other is left for the field.
void TTagEditor::HandleInputKey(QChar& key) {
    const bool isEmpty = input_->Text().isEmpty();
    const bool ends = key == QChar(int(Key::Return)) || (key == u' ' && SpaceAccepts) ||
                      (key == u',' && CommaAccepts) || (key == u';' && SemicolonAccepts);
    if (ends && !isEmpty) {
        AcceptInput();
    } else if (key == QChar(int(Key::Back)) && isEmpty) {
        Remove(tags_.Count() - 1);
    } else if (key == QChar(int(Key::Escape))) {
        input_->Clear();
        SetFocus();
    } else if (!ends && !(key == u' ' && isEmpty && NoLeadingSpaceInput)) {
        return;
    }
    key = QChar();
}

void TTagEditor::AcceptInput() {
    QString text = input_->Text();
    int object = 0;
    // Cleared before the handlers run: if one of them moves the focus, OnExit finds an empty field
    // and doesn't accept the text twice.
    input_->Clear();
    // The handler may change text and number, so trimming and the search for duplicates come after
    // it. Emptying the text refuses the tag.
    OnBeforeAccept(this, text, object);
    if (TrimInput) text = text.trimmed();
    const auto isSame = [&](const QString& tag) {
        return CaseSensitive ? tag == text : CompareTurkishIgnoringCase(tag, text) == 0;
    };
    if (text.isEmpty() || (!AllowDuplicates && std::ranges::any_of(tags_.ToList(), isSame)))
        return QApplication::beep();
    AddTag(text, object);
    OnTagAdded(this, tags_.Count(), text);
}

void TTagEditor::KeyDown(quint16& key, TShiftState shift) {
    TWinControl::KeyDown(key, shift);
    const bool copies = shift.ctrl && (key == 'C' || key == 'X');
    // Copying comes before the clearing, so Ctrl+X finds the tags still there. Ctrl+C falls
    // through all branches and is only marked as used.
    if (copies) Clipboard().SetAsText(tags_.DelimitedText());
    if (key == Key::Delete || (copies && key == 'X'))
        tags_.Clear();
    else if (key == Key::Insert || (shift.ctrl && key == 'V'))
        Paste();
    else if (key == Key::End)
        ShowEditor();
    else if (!copies)
        return;
    key = Key::None;
}

void TTagEditor::KeyPress(QChar& key) {
    TWinControl::KeyPress(key);
    if (!key.isPrint() && key != QChar(int(Key::Back))) return;
    ShowEditor();
    // The field is empty now, so a separator is swallowed and Backspace removes the last tag. A
    // used key is null and not printable, which keeps it out of the field below.
    HandleInputKey(key);
    if (key.isPrint()) input_->SetSelText(key);
    key = QChar();
}

void TTagEditor::Enter() {
    TWinControl::Enter();
    Invalidate();
}

void TTagEditor::Exit() {
    TWinControl::Exit();
    // Ends a drag, so that no insertion line stays behind.
    dropAt_ = -1;
    Invalidate();
}

// --- Mouse ---

void TTagEditor::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    TWinControl::MouseDown(button, shift, x, y);
    // Only remembered here; MouseUp() acts if the release hits the same part of the same tag.
    pressed_ = HitTest({x, y});
    if (pressed_.part != Hit::Input) SetFocus();
}

void TTagEditor::MouseMove(TShiftState shift, int x, int y) {
    TWinControl::MouseMove(shift, x, y);
    const Hit hit = HitTest({x, y});
    // Small movements within the pressed tag are still a click and no drag.
    if (AllowDragging && shift.left && pressed_.tag >= 0 && (dropAt_ >= 0 || hit.tag != pressed_.tag)) {
        dropAt_ = DropIndex({x, y});
        Invalidate();
    }
    SetCursor(dropAt_ >= 0 ? crDrag : hit.part == Hit::Input ? crIBeam : hit.tag >= 0 ? crHandPoint : crArrow);
}

void TTagEditor::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    TWinControl::MouseUp(button, shift, x, y);
    // Both members are reset before any handler runs, so no old press or drag is left if a handler
    // throws or opens a window.
    const Hit hit = std::exchange(pressed_, {});
    if (std::exchange(dropAt_, -1) >= 0) {
        SetCursor(crArrow);
        Invalidate();
        if (hit.tag >= 0 && hit.tag < tags_.Count()) Move(hit.tag, DropIndex({x, y}));
        return;
    }
    if (hit != HitTest({x, y}) || hit.part == Hit::Nothing) return;
    if (hit.part == Hit::Input) return ShowEditor();
    if (button == TMouseButton::Right && ShowsMenu) return ShowMenu(hit.tag, {x, y});
    if (button != TMouseButton::Left) return;
    const QString text = tags_[hit.tag];
    if (hit.part == Hit::Body) return OnTagClick(this, hit.tag, text);
    // Without a handler the tag goes at once. With one, it stays unless the handler sets `goes` to
    // true.
    bool goes = !OnRemoveConfirm;
    OnRemoveConfirm(this, hit.tag, text, goes);
    if (goes) Remove(hit.tag);
}

void TTagEditor::ShowMenu(int index, QPoint point) {
    TMenuItem& remove = *menu_->Items()->Item(0);
    // A single ampersand would underline the next letter in a menu, so "R&D" is passed as "R&&D".
    remove.SetCaption(u"Delete tag \""_s + QString(tags_[index]).replace(u'&', u"&&"_s) + u'"');
    remove.Tag = index;
    menu_->Popup(ClientToScreen(point));
}

#include "moc_tag_editor.cpp"
