/*
 * Decides what the user may do with a sheet, and does it. Menu items and keys end in Execute,
 * which asks Allows; FillMenu asks it too, to disable items, so menu and keys follow the same
 * rules. Most commands work on the first selected area, those for comments and links on the
 * focused cell. The work itself is done by the view's clipboard methods, the worksheet or a window
 * that asks for more. Where code runs after an answer or a click, a QPointer tells whether the
 * view still exists.
 */
#include "platform/workbook/table_view_controller.h"

#include <QPointer>

#include "platform/controls/application.h"
#include "platform/controls/menu.h"
#include "platform/grids/cx_texts.h"
#include "platform/services/desktop.h"
#include "platform/workbook/cell_clipboard.h"
#include "platform/workbook/format_cells_form.h"
#include "platform/workbook/sheet_text_form.h"
#include "platform/workbook/spread_sheet.h"

using enum SheetCommand;

std::optional<Axis> TdxSpreadSheetTableViewController::SelectedLineAxis() const {
    // Rows are selected as lines if the area covers all columns, and columns if it covers all
    // rows. If all cells are selected, the answer is Rows, which is tested first. Several areas
    // give nothing.
    if (view_.Selection().size() != 1) return std::nullopt;
    for (const Axis axis : {Axis::Rows, Axis::Columns})
        if (view_.Selection().front().CoversAll(OtherAxis(axis))) return axis;
    return std::nullopt;
}

CellPosition TdxSpreadSheetTableViewController::CellOfNote() const {
    // Areas can be selected without a focus; the default position is then used.
    return view_.FocusedCell().value_or(CellPosition());
}

bool TdxSpreadSheetTableViewController::Allows(SheetCommand command) const {
    const TdxSpreadSheet::TOptionsBehavior& options = view_.SpreadSheet().OptionsBehavior;
    const Worksheet& cells = view_.Cells();
    const bool isOpen = !cells.ProtectionPassword, edits = view_.IsEditable();
    // Renaming, protecting and unprotecting concern the sheet as a whole, so they are decided
    // before the test for a selection.
    if (command == Rename) return !options.Protected;
    // Protect needs an open sheet and Unprotect a protected one. `edits` can't be used here: it is
    // false on every protected sheet and would forbid Unprotect.
    if (command == Protect || command == Unprotect) return options.Editing && isOpen == (command == Protect);
    if (view_.Selection().empty()) return false;
    const CellArea area = view_.Selection().front();
    // On a protected sheet this is empty, which forbids inserting, deleting, hiding and showing
    // lines all at once.
    const std::optional<Axis> lines = isOpen ? SelectedLineAxis() : std::nullopt;
    // False if all cells are selected: a sheet can't lose or hide all its lines. Unhide tests only
    // `lines`, so it works for the whole sheet.
    const bool someLines = lines && !area.CoversAll(*lines);
    const CellNote note = cells.Note(CellOfNote());
    switch (command) {
        case Cut: return edits && view_.CanCutToClipboard();
        case Copy: return view_.CanCopyToClipboard();
        case Clear: return edits && view_.CanClearCells();
        // Merging deletes the values it covers, so it needs the permission to clear. A single cell
        // has equal corners and can't be merged.
        case Merge: return Allows(Clear) && !lines && view_.Selection().size() == 1 && area.first != area.last;
        case Unmerge:
            return edits && std::ranges::any_of(cells.MergedAreas(), std::bind_front(&CellArea::Overlaps, area));
        case Insert: return options.Inserting && someLines;
        case Delete: return options.Deleting && someLines && view_.CanClearCells();
        case Hide: return !options.Protected && someLines;
        case Unhide: return !options.Protected && lines;
        case DeleteComment: return edits && !note.comment.isEmpty();
        case OpenLink: return IsLinkAddress(note.link);
        case RemoveLink: return edits && !note.link.isEmpty();
        // Paste, Format, EditComment and EditLink.
        default: return edits;
    }
}

void TdxSpreadSheetTableViewController::Execute(SheetCommand command) {
    if (!Allows(command)) return;
    Worksheet& cells = view_.Cells();
    // SetNote replaces comment and link together, so the commands that remove one of them pass on
    // the other from here.
    const CellNote note = cells.Note(CellOfNote());
    switch (command) {
        case Cut: return view_.CutToClipboard();
        case Copy: return view_.CopyToClipboard();
        case Paste: return view_.PasteFromClipboard();
        case Clear: return view_.ClearCells();
        case Format: return TFormatCellsForm::Ask(view_);
        case Merge: return MergeSelection();
        case Unmerge: return cells.Unmerge(view_.Selection().front());
        case Insert:
        case Delete:
        case Hide:
        // Allows has accepted the command, so there is an axis.
        case Unhide: return ChangeLines(command, *SelectedLineAxis());
        case DeleteComment: return cells.SetNote(CellOfNote(), {.link = note.link});
        case OpenLink: return OpenWithDesktop(note.link);
        case RemoveLink: return cells.SetNote(CellOfNote(), {.comment = note.comment});
        case Unprotect:
            // An empty password needs no question. Any other goes on to AskForText, whose default
            // case asks for it.
            if (cells.ProtectionPassword->isEmpty()) return cells.ProtectionPassword.reset();
            [[fallthrough]];
        default: return AskForText(command);
    }
}

void TdxSpreadSheetTableViewController::PasteSpecial(const PasteOptions& options) {
    // Doesn't go through Execute, which has no place for the options, so the check is made here.
    if (!Allows(Paste)) return;
    if (const auto place = PasteCells(view_.Cells(), view_.Selection().front(), options)) view_.Select(*place);
}

// A merged area shows only its first cell, and amounts in the others would still count in sums. So these are deleted,
// after a question to the user.
void TdxSpreadSheetTableViewController::MergeSelection() {
    // The user may close the sheet's window while the question is open, and `cells` would then
    // refer to a destroyed worksheet.
    const QPointer alive(&view_);
    Worksheet& cells = view_.Cells();
    const CellArea area = view_.Selection().front();
    std::vector<CellPosition> covered;
    cells.ForEachCell(area, [&](CellPosition at, const SheetCell& cell) {
        // With values in A1 and B2, merging A1:B2 collects B2 and asks. With a value only in A1
        // nothing is lost, so there is no question.
        if (at != area.first && !cell.IsBlank()) covered.push_back(at);
    });
    if (!covered.empty() &&
        Application().MessageBox(u"Yalnız sol üstteki hücrenin değeri kalacak. Hücreler birleştirilsin mi?"_s, {},
                                 TApplication::Question, TApplication::YesNo) != TControl::mrYes)
        return;
    if (!alive) return;
    for (const CellPosition at : covered) cells.SetValue(at, {});
    cells.Create(area.last);  // areas are shown as merged only up to the last existing cell
    cells.Merge(area);
}

void TdxSpreadSheetTableViewController::AskForText(SheetCommand command) {
    using enum TSheetTextForm::Question::Kind;
    Worksheet& cells = view_.Cells();
    const CellPosition at = CellOfNote();
    const CellNote note = cells.Note(at);
    // The window is modal, so `ask` returns only after it has closed. That's why the functions
    // below may refer to local variables. If the view is gone when the user confirms, the text is
    // dropped.
    const auto ask = [this](const TSheetTextForm::Question& question, const TSheetTextForm::Accept& accept) {
        TSheetTextForm::Ask(question, [&accept, alive = QPointer(&view_)](const QString& text) {
            if (alive) accept(text);
        });
    };
    switch (command) {
        case EditComment:
            return ask({u"Açıklama"_s, u"Hücrenin açıklaması"_s, note.comment, ManyLines}, [&](const QString& text) {
                cells.SetNote(at, {text.trimmed(), note.link});
            });
        case EditLink:
            return ask({u"Köprü"_s, u"Adres"_s, note.link}, [&](const QString& text) {
                const QString address = text.trimmed();
                // The exception comes before any change to the cell, and the window stays open
                // with the text.
                if (!IsLinkAddress(address))
                    throw ESpreadSheetError(u"Adres http://, https:// ya da mailto: ile başlamalıdır."_s);
                // A blank cell also gets the address as its value; a filled one keeps its own.
                if (cells.Value(at).IsBlank()) cells.SetValue(at, address);
                cells.SetNote(at, {note.comment, address});
            });
        case Rename:
            return ask({u"Yeniden Adlandır"_s, u"Sayfanın adı"_s, cells.Name()},
                       [&](const QString& text) { cells.SetName(text.trimmed()); });
        case Protect:
            // An empty text is stored as an empty password, which still protects the sheet.
            // Passwords aren't trimmed, here or when they are compared, unlike names, comments and
            // addresses.
            return ask({u"Sayfayı Koru"_s, u"Korumayı kaldıracak şifre (boş kalabilir)"_s, {}, Password},
                       [&](const QString& text) { cells.ProtectionPassword = text; });
        default:
            // Only Unprotect with a password that isn't empty gets here.
            return ask({u"Sayfa Korumasını Kaldır"_s, u"Şifre"_s, {}, Password}, [&](const QString& text) {
                if (text != cells.ProtectionPassword) throw ESpreadSheetError(u"Şifre yanlış."_s);
                cells.ProtectionPassword.reset();
            });
    }
}

// With some rows selected, the last loop's pass over the columns does nothing, because the area
// doesn't cover all rows. Both passes have an effect only if all cells are selected, and Allows
// accepts that for Unhide but not for Hide. Lines that are already in the wanted state aren't
// written.
void TdxSpreadSheetTableViewController::ChangeLines(SheetCommand command, Axis axis) {
    Worksheet& cells = view_.Cells();
    const CellArea area = view_.Selection().front();
    // As many lines as are selected are inserted at the first of them: three selected rows give
    // three new ones.
    if (command == Insert) return cells.Insert(axis, area.first[axis], area.Count(axis));
    if (command == Delete) return cells.Delete(axis, area.first[axis], area.Count(axis));
    // If all cells are selected, this shows hidden columns as well as hidden rows.
    for (const Axis each : {axis, OtherAxis(axis)})
        for (int line = area.first[each]; line <= area.last[each] && area.CoversAll(OtherAxis(each)); ++line)
            if (cells.Line(each, line).hidden != (command == Hide)) cells.SetHidden(each, line, command == Hide);
}

bool TdxSpreadSheetTableViewController::KeyDown(quint16 key, TShiftState shift) {
    struct Keys {
        quint16 key;
        bool ctrl;
        bool shift;
        SheetCommand command;
    };
    static constexpr Keys all[] = {
        {'X', true, false, Cut},
        {Key::Delete, false, true, Cut},
        {'C', true, false, Copy},
        {Key::Insert, true, false, Copy},
        {'V', true, false, Paste},
        {Key::Insert, false, true, Paste},
        {Key::Delete, false, false, Clear},
    };
    for (const Keys& keys : all) {
        // Ctrl and Shift must match exactly and Alt must be up, so Ctrl+Shift+C isn't a copy and
        // is left to others.
        if (keys.key != key || keys.ctrl != shift.ctrl || keys.shift != shift.shift || shift.alt) continue;
        Execute(keys.command);
        // Also if Execute refused the command: Delete on a protected sheet is used up without
        // effect.
        return true;
    }
    return false;
}

void TdxSpreadSheetTableViewController::FillMenu(TPopupMenu& menu) {
    using enum PasteOptions::Formats;
    // Static, because the click functions below refer to its elements after this method has
    // returned. The captions stay English here and go through CxText at each filling.
    static const std::pair<QString, PasteOptions> pastes[] = {
        {u"&Formulas"_s, {true, NoFormats}},
        {u"F&ormulas and Number Formatting"_s, {true, NumberFormats}},
        {u"&Keep Source Formatting"_s, {true, AllFormats}},
        {u"Keep Source Column &Widths"_s, {true, AllFormats, true}},
        {u"&Values"_s, {false, NoFormats}},
        {u"V&alues and Number Formatting"_s, {false, NumberFormats}},
        {u"Valu&es and Source Formatting"_s, {false, AllFormats}},
    };
    const auto addTo = [&](TMenuItem& parent, const QString& english) -> TMenuItem& {
        auto* const item = new TMenuItem(&menu);
        item->SetCaption(CxText(english));
        parent.Add(item);
        return *item;
    };
    const auto add = [&](const QString& english, SheetCommand command) {
        TMenuItem& item = addTo(*menu.Items(), english);
        item.SetEnabled(Allows(command));
        // The click comes later, when the view may be gone or its state different. So the pointer
        // is tested, and Execute asks Allows again.
        item.OnClick = [view = QPointer(&view_), command](TObject*) {
            if (view) view->Controller().Execute(command);
        };
    };
    const auto separate = [&] { addTo(*menu.Items(), u"-"_s); };
    menu.Items()->Clear();
    add(u"Cu&t"_s, Cut);
    add(u"&Copy"_s, Copy);
    add(u"&Paste"_s, Paste);
    TMenuItem& special = addTo(*menu.Items(), u"Paste Special"_s);
    // Needs cells copied by the program itself in addition to the permission; the plain Paste
    // above is enabled without them.
    special.SetEnabled(Allows(Paste) && HasCopiedCells());
    for (const auto& paste : pastes)
        addTo(special, paste.first).OnClick = [view = QPointer(&view_), &paste](TObject*) {
            if (view) view->Controller().PasteSpecial(paste.second);
        };
    separate();
    add(u"Clear Co&ntents"_s, Clear);
    add(u"&Format Cells..."_s, Format);
    separate();
    // Unlike Allows, this ignores protection: on a protected sheet with whole rows selected, these
    // four items are shown, but disabled.
    if (SelectedLineAxis()) {
        add(u"&Insert"_s, Insert);
        add(u"&Delete"_s, Delete);
        add(u"&Hide"_s, Hide);
        add(u"&Unhide"_s, Unhide);
    } else {
        const auto [comment, link] = view_.Cells().Note(CellOfNote());
        add(u"&Merge Cells"_s, Merge);
        add(u"U&nmerge Cells"_s, Unmerge);
        separate();
        // Both captions belong to the same command, which starts with the present comment.
        add(comment.isEmpty() ? u"Insert Co&mment..."_s : u"&Edit Comment..."_s, EditComment);
        if (!comment.isEmpty()) add(u"Delete Co&mment"_s, DeleteComment);
        add(u"&Hyperlink..."_s, EditLink);
        if (!link.isEmpty()) {
            add(u"&Open Hyperlink"_s, OpenLink);
            add(u"&Remove Hyperlink"_s, RemoveLink);
        }
    }
    separate();
    add(u"&Rename..."_s, Rename);
    // Only the command that fits the sheet's state is offered; Allows would refuse the other one.
    if (view_.Cells().ProtectionPassword)
        add(u"Un&protect Sheet..."_s, Unprotect);
    else
        add(u"&Protect Sheet..."_s, Protect);
}
