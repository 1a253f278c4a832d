/*
 * Extends a string grid with column definitions, marked rows, hints, a search edit and a menu that
 * sends the grid to other programs. The cells hold the texts, with the titles in row 0, and the
 * definition of a cell's column is found by subtracting the fixed columns. SelectCell and KeyDown
 * work together to pass over columns that can't be selected, and copying runs from KeyPress
 * through a message to WndProc. ShowZelEdit leaves the column in the Tag of the search edit, where
 * OnDefaultZelEditExit picks it up.
 */
#include "framework/grids/str_grid.h"

#include <QAbstractScrollArea>
#include <QEvent>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/shell.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/zel_profiler.h"
#include "framework/grids/chart_dll_caller.h"
#include "framework/grids/grid_menu.h"
#include "framework/grids/grid_search_edit.h"
#include "framework/grids/host_tools.h"
#include "platform/components/type_info.h"
#include "platform/controls/canvas.h"
#include "platform/controls/clipboard.h"
#include "platform/controls/font.h"
#include "platform/controls/form.h"
#include "platform/runtime/number_text.h"

namespace {

const ClassRegistration<TStrGrid> registration;

constexpr int MinRowHeight = 14;
constexpr int TitlePadding = 12;  // space beside the title in a column that ApplyBestFit widens

int LineHeight(TStrGrid& grid) {
    TCanvas canvas;
    canvas.Font()->Assign(grid.Font());
    // Measures a capital with a mark above it, so that such letters fit. A text height of 16 gives
    // 19; one of 10 would give 13 and is raised to 14.
    return std::max(canvas.TextHeight(u"Ğ"_s) + 3, MinRowHeight);
}

// Whether the grid's form wants capital letters. The grid may lie on a frame, and not every form has the property.
bool FormForcesUpperCase(const TControl& grid) {
    const TObject* form = grid.ParentForm();
    if (!form) form = grid.Parent() ? grid.Parent()->Owner() : nullptr;
    constexpr QStringView property = u"ForceToUpperCase";
    // IsPublished is asked first, so the property is read just from forms that have it.
    return form && IsPublished(form, property) && PropertyValue(form, property).ToBool();
}

}  // namespace

TStrGrid::TStrGrid(TComponent* owner)
    : TStringGrid(owner),
      columns_(std::make_unique<TStrColumns>(this)),
      searchEdit_(MakeGridSearchEdit(*this)),
      oddRowColor_(IsThemed() ? clBtnFace : clInfoBk) {
    DefaultDrawing = false;  // this class draws every cell itself
    ShowHint = true;
    SetOptions(goFixedVertLine | goFixedHorzLine | goVertLine | goHorzLine | goColSizing);
    SetDefaultRowHeight(LineHeight(*this));
    // This is the default search; OnZelEditExit gives access to the same event, so a form can put
    // its own handler in its place.
    searchEdit_->OnExit = TNotifyEvent(this, &TStrGrid::OnDefaultZelEditExit);
    WatchFocus(*this, [this](const TControl* focused) { ScrollToColumnOfControl(focused); });
    static_cast<QAbstractScrollArea*>(Widget())->viewport()->setMouseTracking(true);  // for the hints
    BuildSendMenu();
}

// The item was created without an owner, so the grid deletes it. This happens while ownMenu_,
// which may contain it, still exists, because members are destroyed after this body.
TStrGrid::~TStrGrid() { delete sendItem_; }

void TStrGrid::Loaded() {
    TStringGrid::Loaded();
    // The definitions may have been read before the grid had all its columns.
    for (int i = 0; i < columns_->Count(); ++i) {
        columns_->Item(i)->TitleChanged();
        columns_->Item(i)->WidthChanged();
    }
    // A hint set in the form switches the automatic ones off, since MouseMove would otherwise
    // overwrite it.
    autoHint_ = Hint.isEmpty() && IsThemed();
    // A menu assigned in the form gets the send item added; the grid's own menu serves when there
    // is none.
    if (TPopupMenu* menu = PopupMenu()) {
        AppendToMenu(*menu, sendItem_);
    } else {
        AppendToMenu(*ownMenu_, sendItem_);
        PreparePopupMenu(*ownMenu_);
        SetPopupMenu(ownMenu_.get());
    }
    RefreshColumnsZDSValues();
}

void TStrGrid::Enter() {
    if (IsThemed()) {
        TitleFontColor = clHighlightText;
        SetTitleBrushColor(clActiveCaption);
    }
    TStringGrid::Enter();
}

void TStrGrid::Exit() {
    TStringGrid::Exit();
    if (!IsThemed()) return;
    TitleFontColor = clBtnText;
    SetTitleBrushColor(clBtnFace);
}

bool TStrGrid::HandleWidgetEvent(QEvent& event) {
    const bool opensMenu = event.type() == QEvent::ContextMenu && PopupMenu();
    // A menu that has no item with this caption is left as it is.
    if (opensMenu && PopupMenu()->Items()->Find(sendItem_->Caption())) AppendToMenu(*PopupMenu(), sendItem_);
    return TStringGrid::HandleWidgetEvent(event);
}

// --- Cells and rows ---

void TStrGrid::SetZelCells(int ACol, int ARow, const QString& Value) {
    // Titles alone are changed. With a form that forces capitals, "ab" is stored as "AB" with two
    // spaces after it, so reading the cell back does not return Value.
    const bool isForced = ARow == 0 && IsThemed() && FormForcesUpperCase(*this);
    SetCells(ACol, ARow, isForced ? UpperTurkish(Value) + u"  "_s : Value);
}

QString TStrGrid::Text() const {
    return Row() >= FixedRows() && Col() >= FixedCols() ? Cells(Col(), Row()) : QString();
}

void TStrGrid::ClearAllLines() {
    // The texts are cleared before the count shrinks, because one data row remains and would keep
    // its old texts.
    for (int row = FixedRows(); row < RowCount(); ++row) ClearRow(row);
    SetDataRowCount(1);
}

void TStrGrid::RemoveActiveLine() {
    // Moves the rows below up by one. With rows 1 to 4 and row 2 active, 3 is copied to 2 and 4 to
    // 3, then 4 is cleared and dropped. A single data row is cleared but stays.
    for (int row = Row(); row < RowCount() - 1; ++row) CopyRow(row + 1, row);
    ClearRow(RowCount() - 1);
    if (DataRowCount() > 1) SetRowCount(RowCount() - 1);
}

void TStrGrid::SelectAndFocusCell(int R, int C) {
    SetFocus();
    SetRow(R);
    SetCol(C);
}

// Identifies a row by its texts, so a mark stays with the contents when rows move, is lost when a
// text changes and is shared by rows with equal texts. Column 0 takes part only with
// HashFromFixedCol.
QString TStrGrid::RowKey(int row) const {
    if (row == 0) return {};
    QStringList texts;
    for (int col = HashFromFixedCol ? 0 : 1; col < ColCount(); ++col) texts.append(Cells(col, row));
    // The separator keeps "ab", "c" apart from "a", "bc".
    return texts.join(QChar(27));
}

bool TStrGrid::SetRowColor(int RowNumber, TColorParam ColorParam) {
    // A pure query, which neither changes the marks nor repaints.
    if (ColorParam == cpCheck) return markedRows_.contains(RowKey(RowNumber));
    bool changed = false;
    if (ColorParam == cpEnable) {
        changed = markedRows_.insert(RowKey(RowNumber)).second;
    } else if (RowNumber == 0) {
        // Row 0 stands for all rows here: removing its mark removes every mark. The result tells
        // whether there were any.
        changed = !markedRows_.empty();
        markedRows_.clear();
    } else {
        changed = markedRows_.erase(RowKey(RowNumber)) > 0;
    }
    Invalidate();
    return changed;
}

// --- Columns ---

TStrColumn* TStrGrid::ColumnAt(int ACol) const {
    const int index = ACol - FixedCols();
    // Fixed columns and columns beyond the last definition have none, so callers must expect null.
    return index >= 0 && index < columns_->Count() ? columns_->Item(index) : nullptr;
}

void TStrGrid::SetFixedColWidth(const QString& TextWidth) {
    TCanvas canvas;
    canvas.Font()->Assign(Font());
    SetColWidths(0, canvas.TextWidth(TextWidth));
}

void TStrGrid::ApplyBestFit() {
    const ProfiledSection section(u"TStrGrid.ApplyBestFit");
    if (!IsThemed()) return;
    // A title must fit in the font of the form and in that of the grid.
    const auto* const form = qobject_cast<TControl*>(Owner());
    TCanvas forms, own;
    forms.Font()->Assign(form ? form->Font() : Font());
    own.Font()->Assign(Font());
    for (int col = 0; col < ColCount(); ++col) {
        // The wider of the two measurements counts. A title of 70 pixels wants 82, so a column of
        // 64 is widened to 82 and one of 90 stays as it is. Hidden columns, with width -1, are
        // left out below so that they don't reappear.
        const int wanted = std::max(forms.TextWidth(Cells(col, 0)), own.TextWidth(Cells(col, 0))) + TitlePadding;
        if (!Cells(col, 0).isEmpty() && ColWidths(col) >= 0 && ColWidths(col) < wanted) SetColWidths(col, wanted);
    }
}

void TStrGrid::ApplyColumnRule(int column, bool enabled, bool visible) {
    // `column` counts definitions, so the fixed columns are not included.
    columns_->Item(column)->SetColVisible(visible);
    columns_->Item(column)->ColEnabled = enabled;
}

bool TStrGrid::CustomColumnsEnabled() const {
    // The answer is stored, so once it is false later calls return false without asking again.
    return customColumnsEnabled_ = customColumnsEnabled_ && MayUsersAddColumns();
}

// --- Selection, keys and mouse ---

bool TStrGrid::SelectCell(int col, int row) {
    // Noted even when the cell is then refused; KeyDown needs it to see where the arrow key wanted
    // to go.
    triedCol_ = col;
    const TStrColumn* column = ColumnAt(col);
    const bool can = TStringGrid::SelectCell(col, row);
    // A column without a definition can be selected unless its width is -1.
    return can && (!column || column->ColEnabled) && ColWidths(col) != -1;
}

void TStrGrid::KeyDown(quint16& key, TShiftState shift) {
    const quint16 pressed = key;
    // Starts at the current column, so that it differs from Col() afterwards only if a move was
    // tried and refused.
    triedCol_ = Col();
    TStringGrid::KeyDown(key, shift);
    // The space bar acts as a double click, but not if the key was changed or used up by the
    // inherited handling.
    if (pressed == Key::Space && key == pressed && !shift.ctrl && !shift.shift) {
        DblClick();
        key = Key::None;
    }
    if (pressed != Key::Left && pressed != Key::Right) return;
    // If the next column can't be selected, the arrow keys move on to the first one that can.
    const int step = triedCol_ < Col() ? -1 : 1;
    // Equal columns mean that the move succeeded or none was tried. If Right at column 2 is
    // refused by column 3, triedCol_ is 3 and Col() still 2, so the search goes on with 4. If no
    // column accepts, the selection stays.
    if (triedCol_ == Col()) return;
    for (int col = triedCol_ + step; col >= FixedCols() && col < ColCount(); col += step)
        if (MoveTo(col, Row())) return;
}

void TStrGrid::KeyPress(QChar& key) {
    // Copying takes the way of a message, so a CopyMessage sent from elsewhere has the same
    // effect.
    if (key == CopyKey) Perform(CopyMessage);
    TStringGrid::KeyPress(key);
}

void TStrGrid::WndProc(TMessage& message) {
    if (message.Msg == CopyMessage) return CopyToClipboard();
    // Column rules are offered to ApplyColumnRule first; messages that are not such rules take the
    // inherited way.
    if (!HandleColumnRule(message, std::bind_front(&TStrGrid::ApplyColumnRule, this))) TStringGrid::WndProc(message);
}

void TStrGrid::CopyToClipboard() const {
    // The position is checked although Text checks it too, because an empty text is ambiguous: a
    // blank data cell is copied, while a fixed cell leaves the clipboard alone.
    if (Row() >= FixedRows() && Col() >= FixedCols()) Clipboard().SetAsText(Text());
}

void TStrGrid::MouseMove(TShiftState shift, int x, int y) {
    TStringGrid::MouseMove(shift, x, y);
    if (!autoHint_) return;
    const Cell cell = MouseToCell(x, y);
    // The hint belongs to the selected cell; over other cells it is emptied, so that no old text
    // lingers.
    Hint = cell.col == Col() && cell.row == Row() ? HintAt(cell.col, cell.row) : QString();
}

// The hint of a cell: a date in words, or a text that doesn't fit into the cell.
QString TStrGrid::HintAt(int col, int row) const {
    const QString text = Cells(col, row);
    // A date gets its hint even if it fits into the cell.
    if (const auto date = ParseDate(text)) return FormatDateTime(u"d mmmm yyyy dddd"_s, *date);
    TCanvas canvas;
    canvas.Font()->Assign(Font());
    return canvas.TextWidth(text) + 2 * GridLineWidth() > ColWidths(col) ? text : QString();
}

// Scrolls the column of the focused control to the left edge.
void TStrGrid::ScrollToColumnOfControl(const TControl* focused) {
    if (const TCustomStrColumn* column = ColumnOfControl(*columns_, focused)) SetLeftCol(column->Index() + FixedCols());
}

// --- Search ---

TNotifyEvent& TStrGrid::OnZelEditExit() const { return searchEdit_->OnExit; }

bool TStrGrid::ShowZelEdit(int MouseX) {
    // Only the horizontal position matters; any place above a column opens the search for it.
    const int col = MouseToCell(MouseX, 0).col;
    if (col < FixedCols()) return false;
    const QRect title = CellRect(col, 0);
    searchEdit_->Tag = col;
    // Places the edit just below the title: with a title 20 high and a line of 1, it is moved down
    // by 21.
    OpenGridSearchEdit(*searchEdit_, title.translated(0, title.height() + GridLineWidth()));
    return true;
}

void TStrGrid::OnDefaultZelEditExit(TObject*) {
    const QString text = searchEdit_->Text();
    const int col = int(searchEdit_->Tag);
    // The whole text must match exactly, and the first such row is selected. With an empty text or
    // no match the selection stays, but the edit is closed all the same.
    for (int row = DataRowStart(); !text.isEmpty() && row < RowCount(); ++row) {
        if (Cells(col, row) != text) continue;
        MoveTo(col, row);
        break;
    }
    CloseGridSearchEdit(*searchEdit_);
    Invalidate();
}

void TStrGrid::ColWidthsChanged() {
    if (!searchEdit_ || !searchEdit_->Visible()) return;
    // The edit no longer lies under its title once widths change. Emptied first, it makes
    // OnDefaultZelEditExit search for nothing, should closing call it.
    searchEdit_->Clear();
    CloseGridSearchEdit(*searchEdit_);
}

// --- Sending the grid to other programs ---

void TStrGrid::BuildSendMenu() {
    ownMenu_ = std::make_unique<TPopupMenu>();
    sendItem_ = new TMenuItem;
    sendItem_->SetName(u"mnInternalGonderItem"_s);
    // Sets the caption of sendItem_, which must therefore exist by now.
    DoLoadLanguages();
    const auto add = [this](const QString& name, int textNo, const QString& caption, int tag,
                            void (TStrGrid::*click)(TObject*)) {
        // The tag travels with the item, and SendIt passes it to the library as the kind of
        // target, for example 1 for Excel.
        AddGridMenuItem(*sendItem_, name, GridMenuText(textNo, caption), tag, TNotifyEvent(this, click));
    };
    add({}, -5420, u"Excel"_s, 1, &TStrGrid::SendIt);
    if (!IsThemed()) {
        add({}, -5647, u"Word"_s, 2, &TStrGrid::SendIt);
        add({}, -5648, u"Calculator"_s, 3, &TStrGrid::SendIt);
        add({}, -5649, u"Writer"_s, 4, &TStrGrid::SendIt);
    }
    add({}, -2494, u"Grafik Hazırla"_s, 5, &TStrGrid::ChartCizdir);
    add(u"MiSendDevX"_s, -5646, u"Akıllı Gride Gönder"_s, 6, &TStrGrid::SendItDevx);
}

void TStrGrid::DoLoadLanguages() { sendItem_->SetCaption(GridMenuText(-1466, u"Gönder"_s)); }

void TStrGrid::SendIt(TObject* Sender) {
    const LibraryHandle library = LoadDll(CommonLibraryPath(u"RoviZoze.DLL"_s));
    if (!library) return;
    // Frees the library and restores the cursor on each way out, including the exception below.
    // The exported function can thus be called only while this object lives.
    struct Loaded {
        explicit Loaded(LibraryHandle handle) : library(handle) { SetScreenCursor(crHourGlass); }
        ~Loaded() {
            FreeModuleDll(library);
            SetScreenCursor(crDefault);
        }
        LibraryHandle library;
    } loaded(library);
    const auto send = FindExport<void(DataGlobal, TObject*, int)>(library, "GridAktar");
    // A missing function is reported to the user, unlike a library that did not load, for which
    // this method just returns.
    if (!send) throw Exception(u"RoviZoze.DLL içinde GridAktar fonksiyonu bulanamadı"_s);
    const int kind = int(static_cast<TComponent*>(Sender)->Tag);
    CallLibrary(library, [&] { send(GetDataGlobal(), this, kind); });
}

void TStrGrid::ChartCizdir(TObject*) { ChartDLLCaller::LoadChartFunction(this); }
void TStrGrid::SendItDevx(TObject*) { ShowSmartGridOfGrid(); }
void TStrGrid::ShowSmartGridOfGrid() { ShowSmartGrid(this); }

#include "moc_str_grid.cpp"
