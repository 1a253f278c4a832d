#include "platform/workbook/table_view_controller.h"

#include <QPointer>

#include "platform/controls/menu.h"
#include "platform/grids/cx_texts.h"
#include "platform/workbook/spread_sheet.h"

using enum SheetCommand;

std::optional<Axis> TdxSpreadSheetTableViewController::SelectedLines() const {
    if (view_.Selection().size() != 1) return std::nullopt;
    for (const Axis axis : {Axis::Rows, Axis::Columns})
        if (view_.Selection().front().HoldsAll(Across(axis))) return axis;
    return std::nullopt;
}

bool TdxSpreadSheetTableViewController::Allows(SheetCommand command) const {
    if (view_.Selection().empty()) return false;
    const TdxSpreadSheet::TOptionsBehavior& options = view_.SpreadSheet().OptionsBehavior;
    const std::optional<Axis> lines = SelectedLines();
    const bool someLines = lines && !view_.Selection().front().HoldsAll(*lines);
    switch (command) {
        case Cut: return options.Editing && view_.CanCutToClipboard();
        case Copy: return view_.CanCopyToClipboard();
        case Paste: return options.Editing;
        case Clear: return options.Editing && view_.CanClearCells();
        case Insert: return options.Inserting && someLines;
        case Delete: return options.Deleting && someLines && view_.CanClearCells();
        case Hide: return !options.Protected && someLines;
        case Unhide: return !options.Protected && lines;
    }
    return false;
}

void TdxSpreadSheetTableViewController::Execute(SheetCommand command) {
    if (!Allows(command)) return;
    switch (command) {
        case Cut: return view_.CutToClipboard();
        case Copy: return view_.CopyToClipboard();
        case Paste: return view_.PasteFromClipboard();
        case Clear: return view_.ClearCells();
        default: return ChangeLines(command, *SelectedLines());
    }
}

void TdxSpreadSheetTableViewController::ChangeLines(SheetCommand command, Axis axis) {
    Worksheet& cells = view_.Cells();
    const CellArea area = view_.Selection().front();
    if (command == Insert) return cells.Insert(axis, area.first[axis], area.Count(axis));
    if (command == Delete) return cells.Delete(axis, area.first[axis], area.Count(axis));
    // With all cells selected, hidden columns come back as well as hidden rows.
    for (const Axis each : {axis, Across(axis)})
        for (int line = area.first[each]; line <= area.last[each] && area.HoldsAll(Across(each)); ++line)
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
        if (keys.key != key || keys.ctrl != shift.ctrl || keys.shift != shift.shift || shift.alt) continue;
        Execute(keys.command);
        return true;
    }
    return false;
}

void TdxSpreadSheetTableViewController::FillMenu(TPopupMenu& menu) {
    const auto addItem = [&](const QString& caption) -> TMenuItem& {
        auto* const item = new TMenuItem(&menu);
        item->SetCaption(caption);
        menu.Items()->Add(item);
        return *item;
    };
    const auto add = [&](const QString& english, SheetCommand command) {
        TMenuItem& item = addItem(CxText(english));
        item.SetEnabled(Allows(command));
        item.OnClick = [view = QPointer(&view_), command](TObject*) {
            if (view) view->Controller().Execute(command);
        };
    };
    menu.Items()->Clear();
    add(u"Cu&t"_s, Cut);
    add(u"&Copy"_s, Copy);
    add(u"&Paste"_s, Paste);
    addItem(u"-"_s);
    add(u"Clear Co&ntents"_s, Clear);
    if (!SelectedLines()) return;
    addItem(u"-"_s);
    add(u"&Insert"_s, Insert);
    add(u"&Delete"_s, Delete);
    add(u"&Hide"_s, Hide);
    add(u"&Unhide"_s, Unhide);
}
