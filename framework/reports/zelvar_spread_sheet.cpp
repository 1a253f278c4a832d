#include "framework/reports/zelvar_spread_sheet.h"

#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"
#include "framework/reports/rapor_book.h"
#include "moc_zelvar_spread_sheet.cpp"
#include "platform/controls/clipboard.h"
#include "platform/grids/cx_texts.h"
#include "platform/workbook/cell_clipboard.h"

TZelvarSpreadSheet::TZelvarSpreadSheet(TComponent* owner) : TdxSpreadSheet(owner) {
    ClearAll();
    AddSheet<TZelvarSpreadSheetTableView>();
}

// The spreadsheet has the owner of its book. One that is no report form has no rights to check.
bool TZelvarSpreadSheetTableView::HasEditRight() const {
    auto* const form = dynamic_cast<IRaporBookOwner*>(SpreadSheet().Owner());
    return !form || form->DuzeltmeHakki();
}

// Texts that were read from files bring the mark along, and other programs take it for a letter.
void TZelvarSpreadSheetTableView::CopyToClipboard() {
    if (!Controller().Allows(SheetCommand::Copy)) return;
    TdxSpreadSheetTableView::CopyToClipboard();
    if (QString text = Clipboard().AsText(); text.contains(QChar::ByteOrderMark))
        ReplaceClipboardText(text.remove(QChar::ByteOrderMark));
}

std::unique_ptr<TdxSpreadSheetTableViewController> TZelvarSpreadSheetTableView::CreateController() {
    return std::make_unique<TZelvarSheetTableViewController>(*this);
}

void LocalizeSpreadSheetTexts() {
    constexpr int english = 1;
    constexpr int sheetText = 1425;
    static const std::pair<int, QString> commands[] = {
        {27, u"Cu&t"_s},      {28, u"&Copy"_s},     {29, u"&Paste"_s},  {782, u"&Delete"_s},
        {1291, u"&Unhide"_s}, {1293, u"&Insert"_s}, {2083, u"&Hide"_s}, {5989, u"Clear Co&ntents"_s},
    };
    if (Session().Zelvar_Dil() == english) return;
    SetCxText(u"Sheet%d"_s, GetTextById(-sheetText) + u"%d"_s);
    for (const auto& [number, text] : commands) SetCxText(text, GetTextById(-number));
}
