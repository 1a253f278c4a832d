/*
 * Gives scripts two interfaces to the spreadsheet inside a TZelvarSpreadSheet, one through
 * ZelPRaporBook and one through ZelPTF1Book_5. Both wrap the inner control rather than the
 * component around it, and only if that control implements IRaporBook. CommonMembers supplies what
 * the two share, and each adds its own members. AutomationSelf turns the wrapper into the
 * IRaporBook on which the members work. Cell formats travel as separate objects, which the script
 * gets from GetCellFormat and hands back through SetCellFormat.
 */
#include "framework/script/rapor_book_wrapper.h"

#include "framework/foundation/type_library.h"
#include "framework/reports/rapor_book.h"
#include "framework/reports/zelvar_spread_sheet.h"
#include "moc_rapor_book_wrapper.cpp"
#include "platform/runtime/handles.h"

// Must stand before any use that instantiates AutomationSelf for IRaporBook, because a
// specialisation declared after that is an error in C++.
template <>
struct AutomationSelf<IRaporBook> {
    // The static_cast makes no test at run time, so a table of IRaporBook members may belong only
    // to wrappers derived from ZelRootObject.
    static IRaporBook& Of(AutomationObject& object) { return static_cast<ZelRootObject&>(object).Root<IRaporBook>(); }
};

namespace {

using ZelTObject = ZelPTObject::ZelTObject;

const ClassRegistration<ZelPRaporBook> registration;
const TypeLibraryEntry entry(ComponentLibraryId, ZelPRaporBook::ZelRaporBook::GetZelIID());

// A cell format that was created for the script. It exists as long as the script uses it. `format` may be null.
class ZelCellFormat : public ZelTObject {
public:
    // The base class is initialised before the member, so `format.get()` is read before the move
    // empties `format`.
    explicit ZelCellFormat(std::unique_ptr<TCellFormat> format)
        : ZelTObject(format.get()), format_(std::move(format)) {}

    // With a null format, GetObject answers with the handle of a null object instead of going to
    // the base class; all other calls go there. As `format_` is tested first, the lookup by name
    // happens only for an empty format.
    Variant Invoke(int member, Access access, std::span<Variant> arguments) override {
        if (!format_ && member == FindMember(u"GetObject")) return HandleOf(nullptr);
        return ZelTObject::Invoke(member, access, arguments);
    }

private:
    // Owns the object whose address the base class also holds. As a member of the derived class it
    // is destroyed before the base part, so the destructor of the base must not use the format.
    std::unique_ptr<TCellFormat> format_;
};

// Accepts any ZelTObject, not just a ZelCellFormat, so a format wrapped in another way can be
// passed as long as its root is a TCellFormat. An empty reference from the script arrives as null
// and is refused before the book is touched.
void SetCellFormat(IRaporBook& book, std::shared_ptr<ZelTObject> format) {
    if (!format) RaiseFault(ScriptFault::ObjectNotSet);
    book.SetCellFormat(format->Root<TCellFormat>());
}

// The corners are given row first: 2, 3, 5, 4 means rows 2 to 5 and columns 3 to 4. BeginUpdate
// and EndUpdate belong together, so a step added here goes between them.
void SetSelection(IRaporBook& book, int row1, int col1, int row2, int col2) {
    book.BeginUpdate();
    book.SetSelection(row1, col1, row2, col2);
    book.EndUpdate();
}

// Ignores a value for a property that only the book itself determines.
void IgnoreValue(IRaporBook&, const Variant&) {}

using Book = IRaporBook;

// Returns the unfinished builder, not AutomationMembers, so that both interfaces can go on adding
// members. ColWidth needs a lambda because SetColWidth is also called with four arguments, and its
// bare name would be ambiguous. LastRow and LastCol accept an assignment and drop it, so a script
// that writes them runs on.
MembersOf<Book> CommonMembers(const QString& interfaceName) {
    return MembersOf<Book>(interfaceName)
        .Property(u"Sheet"_s, &Book::Sheet, &Book::SetSheet)
        .Item(u"SheetSelected"_s, &Book::GetSheetSelected, &Book::SetSheetSelected)
        .Item(u"SheetName"_s, &Book::GetSheetName, &Book::SetSheetName)
        .Item(u"RowText"_s, &Book::GetRowText, &Book::SetRowText)
        .Item(u"TextRC"_s, &Book::GetTextRC, &Book::SetTextRC)
        .Item(u"FormulaLocalRC"_s, &Book::GetFormulaLocalRC, &Book::SetFormulaLocalRC)
        .Item(u"FormulaRC"_s, &Book::GetFormulaRC, &Book::SetFormulaRC)
        .Property(u"NumberFormat"_s, &Book::NumberFormat, &Book::SetNumberFormat)
        .Property(u"TopRow"_s, &Book::TopRow, &Book::SetTopRow)
        .Property(u"MaxRow"_s, &Book::MaxRow, &Book::SetMaxRow)
        .Property(u"MaxCol"_s, &Book::MaxCol, &Book::SetMaxCol)
        .Property(u"DefaultFontName"_s, &Book::DefaultFontName, &Book::SetDefaultFontName)
        .Property(u"DefaultFontSize"_s, &Book::DefaultFontSize, &Book::SetDefaultFontSize)
        .Item(u"ColWidth"_s, &Book::GetColWidth, [](Book& book, int col, int width) { book.SetColWidth(col, width); })
        .Property(u"ShowZeroValues"_s, &Book::ShowZeroValues, &Book::SetShowZeroValues)
        .Property(u"FontName"_s, &Book::FontName, &Book::SetFontName)
        .Property(u"FontSize"_s, &Book::FontSize, &Book::SetFontSize)
        .Property(u"FontBold"_s, &Book::FontBold, &Book::SetFontBold)
        .Property(u"FontItalic"_s, &Book::FontItalic, &Book::SetFontItalic)
        .Property(u"FontStrikeOut"_s, &Book::FontStrikeout, &Book::SetFontStrikeout)
        .Property(u"FontUnderLine"_s, &Book::FontUnderline, &Book::SetFontUnderline)
        .Property(u"FontColor"_s, &Book::FontColor, &Book::SetFontColor)
        .Property(u"Title"_s, &Book::Title, &Book::SetTitle)
        .Property(u"HAlign"_s, &Book::HAlign, &Book::SetHAlign)
        .Property(u"VAlign"_s, &Book::VAlign, &Book::SetVAlign)
        .Property(u"LastRow"_s, &Book::LastRow, IgnoreValue)
        .Property(u"LastCol"_s, &Book::LastCol, IgnoreValue)
        .Method(u"SetSelection"_s, SetSelection)
        .Method(u"GetCellFormat"_s, [](Book& book) { return std::make_shared<ZelCellFormat>(book.GetCellFormat()); })
        .Method(u"SetCellFormat"_s, SetCellFormat);
}

constexpr QStringView ClassicInterfaceId = u"{5B0E7C52-93A4-4F1D-B8C6-2E71D40A9F35}";
const TypeLibraryEntry classicEntry(ComponentLibraryId, ClassicInterfaceId);
const ClassRegistration<ZelPTF1Book_5> classicRegistration;

// Stays in the anonymous namespace, because other code gets it only as an AutomationObject from
// ZelPTF1Book_5.
class ClassicBook : public ZelRootObject {
public:
    explicit ClassicBook(TObject* root) : ZelRootObject(root, ClassicInterfaceId) {}

protected:
    const AutomationMembers& Members() const override {
        // Row and Col have no setter here; SetActiveCell takes the place of one. Some names lead
        // to functions called otherwise: Read calls LoadFromFile, and FilePrint(true) becomes
        // FilePrintEx(true, false). The method SetColWidth sets a range of columns, whereas the
        // shared property ColWidth sets a single one.
        static const AutomationMembers members =
            CommonMembers(u"IF1Book"_s)
                .Property(u"NumSheets"_s, &Book::NumSheets, &Book::SetNumSheets)
                .Item(u"NumberRC"_s, &Book::GetNumberRC, &Book::SetNumberRC)
                .Item(u"FormattedTextRC"_s, &Book::GetFormatedTextRC, &Book::SetFormatedTextRC)
                .Property(u"Row"_s, &Book::Row)
                .Property(u"Col"_s, &Book::Col)
                .Property(u"FixedRows"_s, &Book::FixedRows, &Book::SetFixedRows)
                .Property(u"FixedCols"_s, &Book::FixedCols, &Book::SetFixedCols)
                .Property(u"ViewScale"_s, &Book::ViewScale, &Book::SetViewScale)
                .Property(u"DefaultFontCharSet"_s, &Book::DefaultFontCharSet, &Book::SetDefaultFontCharSet)
                .Property(u"PrintHeader"_s, &Book::PrintHeader, &Book::SetPrintHeader)
                .Property(u"PrintFooter"_s, &Book::PrintFooter, &Book::SetPrintFooter)
                .Property(u"PrintTitles"_s, &Book::PrintTitles, &Book::SetPrintTitles)
                .Property(u"PrintGridLines"_s, &Book::PrintGridLines, &Book::SetPrintGridLines)
                .Property(u"PrintLandscape"_s, &Book::PrintLandscape, &Book::SetPrintLandscape)
                .Property(u"PrintLeftMargin"_s, &Book::PrintLeftMargin, &Book::SetPrintLeftMargin)
                .Property(u"PrintRightMargin"_s, &Book::PrintRightMargin, &Book::SetPrintRightMargin)
                .Property(u"PrintTopMargin"_s, &Book::PrintTopMargin, &Book::SetPrintTopMargin)
                .Property(u"PrintScale"_s, &Book::PrintScale, &Book::SetPrintScale)
                .Property(u"PrintScaleFitToPage"_s, &Book::PrintScaleFitToPage, &Book::SetPrintScaleFitToPage)
                .Property(u"PrintScaleFitHPages"_s, &Book::PrintScaleFitHPages, &Book::SetPrintScaleFitHPages)
                .Property(u"PrintScaleFitVPages"_s, &Book::PrintScaleFitVPages, &Book::SetPrintScaleFitVPages)
                .Method(u"SetActiveCell"_s, &Book::SetActiveCell)
                .Method(u"SetAlignment"_s, &Book::SetAlignment)
                .Method(u"SetBorder"_s, &Book::SetBorder)
                .Method(u"SetFont"_s, &Book::SetFont)
                .Method(u"SetColWidthAuto"_s, &Book::SetColWidthAuto)
                .Method(u"SetRowHeight"_s, &Book::SetRowHeight)
                .Method(u"SetRowHidden"_s, &Book::SetRowHidden)
                .Method(u"SetColHidden"_s, &Book::SetColHidden)
                .Method(u"ClearRange"_s, &Book::ClearRange)
                .Method(u"AddRowPageBreak"_s, &Book::AddRowPageBreak)
                .Method(u"RemoveRowPageBreak"_s, &Book::RemoveRowPageBreak)
                .Method(u"NextRowPageBreak"_s, &Book::NextRowPageBreak)
                .Method(u"Refresh"_s, &Book::Refresh)
                .Method(u"FilePrintEx"_s, &Book::FilePrintEx)
                .Method(u"Write"_s, &Book::Write)
                .Method(u"SetColWidth"_s, [](Book& book, int col1, int col2, qint16 width,
                                             bool isDefault) { book.SetColWidth(col1, col2, width, isDefault); })
                .Method(u"FilePrint"_s, [](Book& book, bool showsDialog) { book.FilePrintEx(showsDialog, false); })
                .Method(u"FilePrintPreview"_s, [](Book& book) { book.FilePrintPreview(true); })
                .Method(u"Read"_s, &Book::LoadFromFile);
        return members;
    }
};

}  // namespace

std::shared_ptr<AutomationObject> ZelPRaporBook::GetZelvarCOMInterface(TObject* object) const {
    // A cast to a reference throws std::bad_cast if the component isn't a TZelvarSpreadSheet, so
    // the factory must be used for that class alone.
    TWinControl* const book = dynamic_cast<TZelvarSpreadSheet&>(*object).InterfacedControl();
    // The pointer cast covers two cases at once: a missing inner control and one that isn't an
    // IRaporBook both give null, and the caller then receives no wrapper.
    return dynamic_cast<IRaporBook*>(book) ? std::make_shared<ZelRaporBook>(book) : nullptr;
}

// The number of sheets is called NumSheet here but NumSheets in the classic interface, so scripts
// for one don't fit the other without changes. NumberRC is written as a whole number here, while
// the classic interface binds SetNumberRC directly. Control wraps the book's control as a
// ZelTControl, and assigning to it has no effect.
const AutomationMembers& ZelPRaporBook::ZelRaporBook::Members() const {
    static const AutomationMembers members =
        CommonMembers(u"IZelRaporBook"_s)
            .Property(u"NumSheet"_s, &Book::NumSheets, &Book::SetNumSheets)
            .Item(u"NumberRC"_s, &Book::GetNumberRC,
                  [](Book& book, int row, int col, int whole) { book.SetNumberRC(row, col, whole); })
            .Property(
                u"Control"_s,
                [](Book& book) { return CreateScriptWrapperAs<ZelPTControl::ZelTControl>(book.Control()); },
                IgnoreValue);
    return members;
}

// Makes the same tests as ZelPRaporBook but returns the classic wrapper, so the registered class
// alone decides which interface a script sees. A change to the tests belongs in both functions.
std::shared_ptr<AutomationObject> ZelPTF1Book_5::GetZelvarCOMInterface(TObject* object) const {
    TWinControl* const book = dynamic_cast<TZelvarSpreadSheet&>(*object).InterfacedControl();
    return dynamic_cast<IRaporBook*>(book) ? std::make_shared<ClassicBook>(book) : nullptr;
}
