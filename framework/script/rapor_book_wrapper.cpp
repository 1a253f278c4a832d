#include "framework/script/rapor_book_wrapper.h"

#include "framework/foundation/type_library.h"
#include "framework/reports/rapor_book.h"
#include "framework/reports/zelvar_spread_sheet.h"
#include "moc_rapor_book_wrapper.cpp"
#include "platform/runtime/handles.h"

template <>
struct AutomationSelf<IRaporBook> {
    static IRaporBook& Of(AutomationObject& object) { return static_cast<ZelRootObject&>(object).Root<IRaporBook>(); }
};

namespace {

using ZelTObject = ZelPTObject::ZelTObject;

const ClassRegistration<ZelPRaporBook> registration;
const TypeLibraryEntry entry(ComponentLibraryId, ZelPRaporBook::ZelRaporBook::GetZelIID());

// A format that was made for the script: it lives as long as the script holds it, and may be none.
class ZelCellFormat : public ZelTObject {
public:
    explicit ZelCellFormat(std::unique_ptr<TCellFormat> format)
        : ZelTObject(format.get()), format_(std::move(format)) {}

    Variant Invoke(int member, Access access, std::span<Variant> arguments) override {
        if (!format_ && member == FindMember(u"GetObject")) return HandleOf(nullptr);
        return ZelTObject::Invoke(member, access, arguments);
    }

private:
    std::unique_ptr<TCellFormat> format_;
};

void SetCellFormat(IRaporBook& book, std::shared_ptr<ZelTObject> format) {
    if (!format) RaiseFault(ScriptFault::ObjectNotSet);
    book.SetCellFormat(format->Root<TCellFormat>());
}

void SetSelection(IRaporBook& book, int row1, int col1, int row2, int col2) {
    book.BeginUpdate();
    book.SetSelection(row1, col1, row2, col2);
    book.EndUpdate();
}

// Scripts may write what only the book decides.
void Ignore(IRaporBook&, const Variant&) {}

}  // namespace

std::shared_ptr<AutomationObject> ZelPRaporBook::GetZelvarCOMInterface(TObject* object) const {
    TWinControl* const book = dynamic_cast<TZelvarSpreadSheet&>(*object).InterfacedControl();
    return dynamic_cast<IRaporBook*>(book) ? std::make_shared<ZelRaporBook>(book) : nullptr;
}

const AutomationMembers& ZelPRaporBook::ZelRaporBook::Members() const {
    using Book = IRaporBook;
    static const AutomationMembers members =
        MembersOf<Book>(u"IZelRaporBook"_s)
            .Property(u"Sheet"_s, &Book::Sheet, &Book::SetSheet)
            .Property(u"NumSheet"_s, &Book::NumSheets, &Book::SetNumSheets)
            .Item(u"SheetSelected"_s, &Book::GetSheetSelected, &Book::SetSheetSelected)
            .Item(u"SheetName"_s, &Book::GetSheetName, &Book::SetSheetName)
            .Item(u"RowText"_s, &Book::GetRowText, &Book::SetRowText)
            .Item(u"TextRC"_s, &Book::GetTextRC, &Book::SetTextRC)
            .Item(u"FormulaLocalRC"_s, &Book::GetFormulaLocalRC, &Book::SetFormulaLocalRC)
            .Item(u"FormulaRC"_s, &Book::GetFormulaRC, &Book::SetFormulaRC)
            .Item(u"NumberRC"_s, &Book::GetNumberRC,
                  [](Book& book, int row, int col, int whole) { book.SetNumberRC(row, col, whole); })
            .Property(u"NumberFormat"_s, &Book::NumberFormat, &Book::SetNumberFormat)
            .Property(u"TopRow"_s, &Book::TopRow, &Book::SetTopRow)
            .Property(u"MaxRow"_s, &Book::MaxRow, &Book::SetMaxRow)
            .Property(u"MaxCol"_s, &Book::MaxCol, &Book::SetMaxCol)
            .Property(u"DefaultFontName"_s, &Book::DefaultFontName, &Book::SetDefaultFontName)
            .Property(u"DefaultFontSize"_s, &Book::DefaultFontSize, &Book::SetDefaultFontSize)
            .Item(u"ColWidth"_s, &Book::GetColWidth,
                  [](Book& book, int col, int width) { book.SetColWidth(col, width); })
            .Property(
                u"Control"_s,
                [](Book& book) { return CreateScriptWrapperAs<ZelPTControl::ZelTControl>(book.Control()); }, Ignore)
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
            .Property(u"LastRow"_s, &Book::LastRow, Ignore)
            .Property(u"LastCol"_s, &Book::LastCol, Ignore)
            .Method(u"SetSelection"_s, SetSelection)
            .Method(u"GetCellFormat"_s,
                    [](Book& book) { return std::make_shared<ZelCellFormat>(book.GetCellFormat()); })
            .Method(u"SetCellFormat"_s, SetCellFormat);
    return members;
}
