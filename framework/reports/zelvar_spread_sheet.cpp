/*
 * Adapts the general spreadsheet to reports. It starts with one sheet of its own view class, which
 * asks the owning form for the right to edit, creates its own controller and cleans copied texts.
 * Separately, LocalizeSpreadSheetTexts replaces the control's English texts by those of the
 * session's language.
 */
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

// The spreadsheet has the same owner as its book. If that isn't a report form, there are no rights to check.
bool TZelvarSpreadSheetTableView::HasEditRight() const {
    auto* const form = dynamic_cast<IRaporBookOwner*>(SpreadSheet().Owner());
    return !form || form->DuzeltmeHakki();
}

// Texts that were read from a file may contain a byte order mark, which other programs would show as a letter.
void TZelvarSpreadSheetTableView::CopyToClipboard() {
    // When copying isn't allowed, the clipboard still holds something else, and without this check
    // its text would be changed below.
    if (!Controller().Allows(SheetCommand::Copy)) return;
    TdxSpreadSheetTableView::CopyToClipboard();
    if (QString text = Clipboard().AsText(); text.contains(QChar::ByteOrderMark))
        ReplaceClipboardText(text.remove(QChar::ByteOrderMark));
}

std::unique_ptr<TdxSpreadSheetTableViewController> TZelvarSpreadSheetTableView::CreateController() {
    return std::make_unique<TZelvarSheetTableViewController>(*this);
}

// Reads the language from the session, so that must be set before the call. In an English session
// the control keeps its own texts.
void LocalizeSpreadSheetTexts() {
    constexpr int english = 1;
    constexpr int sheetText = 1425;
    // The English text is the key by which SetCxText finds what to replace, so it must match the
    // control's text exactly, including "&" and the dots. The number is that of the translation.
    static const std::pair<int, QString> commands[] = {
        {27, u"Cu&t"_s},
        {28, u"&Copy"_s},
        {29, u"&Paste"_s},
        {57, u"&Format Cells..."_s},
        {782, u"&Delete"_s},
        {1291, u"&Unhide"_s},
        {1293, u"&Insert"_s},
        {1680, u"&Values"_s},
        {2083, u"&Hide"_s},
        {4168, u"&Hyperlink..."_s},
        {4185, u"&Remove Hyperlink"_s},
        {5983, u"&Merge Cells"_s},
        {5984, u"Paste Special"_s},
        {5985, u"U&nmerge Cells"_s},
        {5986, u"Delete Co&mment"_s},
        {5987, u"&Edit Comment..."_s},
        {5988, u"Insert Co&mment..."_s},
        {5989, u"Clear Co&ntents"_s},
        {5990, u"V&alues and Number Formatting"_s},
        {5991, u"Valu&es and Source Formatting"_s},
        {5992, u"&Formulas"_s},
        {5993, u"F&ormulas and Number Formatting"_s},
        {5994, u"&Keep Source Formatting"_s},
        {5995, u"Keep Source Column &Widths"_s},
        {5996, u"&Rename..."_s},
        {5997, u"&Protect Sheet..."_s},
        {5998, u"Un&protect Sheet..."_s},
    };
    if (Session().Zelvar_Dil() == english) return;
    // The placeholder for the sheet's number isn't part of the translated word and is added here:
    // "Sayfa" would become "Sayfa%d".
    SetCxText(u"Sheet%d"_s, GetTextById(-sheetText) + u"%d"_s);
    SetCxText(u"&Open Hyperlink"_s, u"Köprüyü A&ç"_s);  // the text table has no number for it
    // The numbers are listed as positive but looked up as negative: 27 is read as -27.
    for (const auto& [number, text] : commands) SetCxText(text, GetTextById(-number));
}
