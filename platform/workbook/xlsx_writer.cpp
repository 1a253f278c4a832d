/*
 * Writes a workbook as an XLSX file through libxlsxwriter and describes which parts of its page
 * setup have to be shortened. WriteXlsx makes one XlsxWriter, which goes through the sheets in
 * order and then saves the draft. Within a sheet, setup, columns, notes and merged areas come
 * before the rows, because the cells written last replace what links and merging put into them,
 * and streamed rows can't be changed afterwards. The helpers share the current worksheet and a
 * table of formats that serves all sheets.
 */
#include "platform/services/xlsx_draft.h"
#include "platform/workbook/cell_text.h"
#include "platform/workbook/whole_setup.h"
#include "platform/workbook/workbook_files.h"

namespace {

lxw_color_t ColorOf(TColor color) {
    // Masking comes first, so that black is recognised as 0 even if higher bits are set. The
    // library's own constant for black lies outside the 24 bits.
    const lxw_color_t rgb = ColorToRgb(color) & 0xFFFFFF;
    return rgb == 0 ? lxw_color_t(LXW_COLOR_BLACK) : rgb;  // for the library, 0 means no colour
}

// Expects a newly added format: it only sets what differs from the library's defaults, and never
// switches anything off that an earlier call has set.
void ApplyStyle(lxw_format* format, const CellStyle& style, bool withCharSet) {
    const CellFont& font = style.font;
    format_set_font_name(format, font.name.toUtf8().constData());
    format_set_font_size(format, std::clamp(font.size, 1, 409));
    format_set_font_color(format, ColorOf(font.color));
    if (font.bold) format_set_bold(format);
    if (font.italic) format_set_italic(format);
    if (font.underline) format_set_underline(format, LXW_UNDERLINE_SINGLE);
    if (font.strikeOut) format_set_font_strikeout(format);
    if (withCharSet && font.charSet == CellFont::OemCharSet) format_set_font_charset(format, CellFont::OemCharSet);
    if (!style.numberFormat.isEmpty()) format_set_num_format(format, style.numberFormat.toUtf8().constData());

    // Both tables are indexed by the enumerators, so a new alignment needs an entry at the same
    // position. Bottom is what the format assumes anyway and maps to LXW_ALIGN_NONE, which changes
    // nothing. The library keeps the two directions apart, so the second call doesn't undo the
    // first.
    constexpr uint8_t across[] = {LXW_ALIGN_NONE, LXW_ALIGN_LEFT,    LXW_ALIGN_CENTER,     LXW_ALIGN_RIGHT,
                                  LXW_ALIGN_FILL, LXW_ALIGN_JUSTIFY, LXW_ALIGN_DISTRIBUTED};
    constexpr uint8_t down[] = {LXW_ALIGN_VERTICAL_TOP, LXW_ALIGN_VERTICAL_CENTER, LXW_ALIGN_NONE,
                                LXW_ALIGN_VERTICAL_JUSTIFY, LXW_ALIGN_VERTICAL_DISTRIBUTED};
    format_set_align(format, across[int(style.horizontal)]);
    format_set_align(format, down[int(style.vertical)]);
    if (style.wordWrap) format_set_text_wrap(format);
    if (style.shrinksToFit) format_set_shrink(format);
    if (!style.locked) format_set_unlocked(format);
    if (style.formulaHidden) format_set_hidden(format);

    // The numbers are those of the library, in the order that ReadFill uses. A solid fill, pattern
    // 1, takes the other branch, where a background colour without a pattern is enough for the
    // library to fill the cell.
    if (style.pattern > 1 && style.pattern <= LXW_PATTERN_GRAY_0625) {
        format_set_pattern(format, uint8_t(style.pattern));
        if (style.patternColor != clNone) format_set_fg_color(format, ColorOf(style.patternColor));
        if (style.background != clNone) format_set_bg_color(format, ColorOf(style.background));
    } else if (style.Fill() != clNone && style.Fill() != clWhite) {  // white would only hide the grid
        format_set_bg_color(format, ColorOf(style.Fill()));
    }

    // Indexed by CellSide, so the order has to stay left, right, top, bottom. The line style is
    // passed on as a plain number and must agree with the library's border numbers.
    constexpr std::pair<void (*)(lxw_format*, uint8_t), void (*)(lxw_format*, lxw_color_t)> sides[] = {
        {format_set_left, format_set_left_color},
        {format_set_right, format_set_right_color},
        {format_set_top, format_set_top_color},
        {format_set_bottom, format_set_bottom_color}};
    for (const CellSide side : CellSides) {
        if (style.borders[side].style == LineStyle::None) continue;
        sides[side].first(format, uint8_t(style.borders[side].style));
        sides[side].second(format, ColorOf(style.borders[side].color));
    }
}

// The inserted space makes the text longer, so this has to run before the text is measured or cut.
// DescribeXlsxLosses measures the same result.
QString HeaderCodesOf(QString codes) {
    return codes.remove(u'\r').trimmed().replace(u"&G"_s, u"& G"_s);  // "&G" would ask for a picture
}

// The codes of a header or footer, cut to the length that the format allows.
QByteArray HeaderOf(const QString& codes) { return HeaderCodesOf(codes).left(LXW_HEADER_FOOTER_MAX).toUtf8(); }

class XlsxWriter {
public:
    XlsxWriter(const Workbook& book, const QString& fileName, const WriteOptions& options)
        : book_(book), options_(options), file_(fileName, RowsOf(book)), formats_(book.Styles().Count()) {}

    void Write() {
        for (int i = 0; i < book_.SheetCount(); ++i) WriteSheet(book_.Sheet(i), i == options_.activeSheet);
        // The properties become part of the file when it's saved, so they must be set before Save.
        if (options_.keepsOemTexts && !DescribeXlsxLosses(book_).isEmpty()) WriteWholeSetup();
        file_.Save();
    }

private:
    // Merged cells and notes change rows that have already been written, so a workbook with any of them can't be
    // streamed.
    static XlsxDraft::Rows RowsOf(const Workbook& book) {
        // The choice holds for the whole file: a single note on the last sheet keeps the rows of
        // all sheets in memory.
        for (int i = 0; i < book.SheetCount(); ++i)
            if (!book.Sheet(i).MergedAreas().empty() || !book.Sheet(i).Notes().empty()) return XlsxDraft::InMemory;
        return XlsxDraft::Streamed;
    }

    void Check(lxw_error error) const { file_.Check(error); }

    // Makes each format once and reuses it for every sheet, so styles that nothing asks for don't
    // get into the file. The workbook owns the formats. The id must be below the count of styles
    // at the time the writer was made.
    lxw_format* FormatOf(StyleId id) {
        if (!formats_[id])
            ApplyStyle(formats_[id] = workbook_add_format(file_.Book()), book_.Styles()[id], options_.keepsOemTexts);
        return formats_[id];
    }

    void WriteSheet(const Worksheet& sheet, bool isActive) {
        const QByteArray name = sheet.Name().toUtf8();
        // The check also fails for a name that an earlier sheet has taken. With a null name the
        // library chooses one itself, so the sheet is still written.
        const bool isAllowed = workbook_validate_sheet_name(file_.Book(), name.constData()) == LXW_NO_ERROR;
        worksheet_ = workbook_add_worksheet(file_.Book(), isAllowed ? name.constData() : nullptr);
        // The library returns only null here, without an error code, so a fixed one is reported.
        if (!worksheet_) Check(LXW_ERROR_CREATING_TMPFILE);
        if (isActive) worksheet_activate(worksheet_);
        if (!options_.showsZeros) worksheet_hide_zero(worksheet_);
        if (sheet.FrozenAt != CellPosition())
            worksheet_freeze_panes(worksheet_, lxw_row_t(sheet.FrozenAt.row), lxw_col_t(sheet.FrozenAt.column));
        WriteSetup(sheet);
        WriteColumns(sheet);
        WriteNotes(sheet);
        // No password at all means an unprotected sheet, an empty one means protection that can be
        // lifted without a password.
        if (const auto& password = sheet.ProtectionPassword)
            worksheet_protect(worksheet_, password->isEmpty() ? nullptr : password->toUtf8().constData(), nullptr);
        // The library fills the area with an empty text and blanks, so this must precede WriteRow,
        // which then puts the real value into the corner. An area that reaches the end of the
        // sheet is cut to its used part. If a single cell remains, it isn't merged, since the
        // library refuses that.
        for (const CellArea& area : sheet.MergedAreas()) {
            const SheetCell* const corner = sheet.Find(area.first);
            const auto [first, last] =
                area.ReachesEnd(Axis::Rows) || area.ReachesEnd(Axis::Columns) ? sheet.UsedPartOf(area) : area;
            if (first != last)
                Check(worksheet_merge_range(worksheet_, lxw_row_t(first.row), lxw_col_t(first.column),
                                            lxw_row_t(last.row), lxw_col_t(last.column), "",
                                            FormatOf(corner ? corner->style : sheet.Blanks().At(first))));
        }
        for (int row = 0; row < sheet.StoredLineCount(Axis::Rows); ++row) WriteRow(sheet, row);
    }

    // Call this before the cells are written, since a link also writes its address into its cell.
    void WriteNotes(const Worksheet& sheet) {
        for (const auto& [at, note] : sheet.Notes()) {
            const auto row = lxw_row_t(at.row);
            const auto column = lxw_col_t(at.column);
            if (!note.comment.isEmpty())
                Check(worksheet_write_comment(worksheet_, row, column, EscapeText(note.comment).constData()));
            if (!note.link.isEmpty())
                Check(worksheet_write_url(worksheet_, row, column, note.link.toUtf8().constData(), nullptr));
        }
    }

    void WriteSetup(const Worksheet& sheet) {
        constexpr uint8_t a4 = 9;
        const PageSetup& setup = sheet.Setup;
        worksheet_set_paper(worksheet_, a4);
        worksheet_set_margins(worksheet_, setup.leftMargin, setup.rightMargin, setup.topMargin, setup.bottomMargin);
        if (!setup.header.isEmpty()) worksheet_set_header(worksheet_, HeaderOf(setup.header).constData());
        if (!setup.footer.isEmpty()) worksheet_set_footer(worksheet_, HeaderOf(setup.footer).constData());
        if (setup.landscape) worksheet_set_landscape(worksheet_);
        if (setup.centersHorizontally) worksheet_center_horizontally(worksheet_);
        if (setup.centersVertically) worksheet_center_vertically(worksheet_);
        // Without this call the grid shows on the screen but isn't printed.
        if (setup.gridLines) worksheet_gridlines(worksheet_, LXW_SHOW_ALL_GRIDLINES);
        // The format has one switch for both kinds of headings, so either of them turns on both.
        if (setup.rowHeadings || setup.columnHeadings) worksheet_print_row_col_headers(worksheet_);
        if (setup.leftToRight) worksheet_print_across(worksheet_);
        // 0 lets the number of pages grow as needed. Counts that don't fit become 0 too: 2 stays
        // 2, but -1 and 40000 give 0.
        const auto pages = [](int count) { return uint16_t(count > 0 && count < INT16_MAX ? count : 0); };
        // Only one of the two may be called, because setting a scale switches fitting to pages off
        // again.
        if (setup.fitsToPages)
            worksheet_fit_to_pages(worksheet_, pages(setup.pagesWide), pages(setup.pagesTall));
        else
            worksheet_set_print_scale(worksheet_, uint16_t(std::clamp(setup.scale, 10, 400)));
        if (const auto rows = setup.TitleLines(Axis::Rows); !rows.IsEmpty())
            worksheet_repeat_rows(worksheet_, lxw_row_t(rows.first), lxw_row_t(rows.last));
        if (const auto columns = setup.TitleLines(Axis::Columns); !columns.IsEmpty())
            worksheet_repeat_columns(worksheet_, lxw_col_t(columns.first), lxw_col_t(columns.last));
        // The library reads the list up to the first 0, so breaks at row 0 are left out and a 0 is
        // added after cutting. Breaks at 0, 20 and 45 give 20, 45, 0. A list with nothing but the
        // final 0 isn't passed on.
        std::vector<lxw_row_t> breaks(sheet.RowBreaks.upper_bound(0), sheet.RowBreaks.end());
        breaks.resize(std::min<size_t>(breaks.size(), LXW_BREAKS_MAX));
        breaks.push_back(0);
        if (breaks.size() > 1) worksheet_set_h_pagebreaks(worksheet_, breaks.data());
    }

    // Spreads the encoded setup over numbered properties, as one holds at most 255 characters: 600
    // bytes become pieces 0 and 1 with 255 each and piece 2 with 90. Joined by number they give
    // the encoding again.
    void WriteWholeSetup() {
        constexpr int longestProperty = 255;
        const QByteArray letters = EncodeWholeSetup(book_);
        for (int piece = 0; piece * longestProperty < letters.size(); ++piece)
            Check(workbook_set_custom_property_string(
                file_.Book(), (WholeSetupProperty + QString::number(piece)).toLatin1().constData(),
                letters.mid(piece * longestProperty, longestProperty).constData()));
    }

    void WriteColumns(const Worksheet& sheet) {
        for (int column = 0; column < sheet.StoredLineCount(Axis::Columns); ++column) {
            const SheetLine line = sheet.Line(Axis::Columns, column);
            // The blank style in the last row of the sheet is taken as the style of the whole
            // column.
            const StyleId style = sheet.Blanks().At({WholeSheet.last.row, column});
            lxw_row_col_options state = {.hidden = line.hidden, .level = line.outlineLevel};
            Check(worksheet_set_column_pixels_opt(worksheet_, lxw_col_t(column), lxw_col_t(column),
                                                  uint32_t(sheet.SizeOf(Axis::Columns, column)),
                                                  style == PlainStyle ? nullptr : FormatOf(style), &state));
        }
    }

    void WriteRow(const Worksheet& sheet, int row) {
        const SheetLine line = sheet.Line(Axis::Rows, row);
        // Ordinary rows get no settings of their own. Row heights are in points, unlike the pixels
        // used for columns: a size of 40 gives 30 points.
        if (line.size != SheetLine::UsualSize || line.hidden || line.outlineLevel > 0) {
            lxw_row_col_options state = {.hidden = line.hidden, .level = line.outlineLevel};
            const double points = line.size == SheetLine::UsualSize ? LXW_DEF_ROW_HEIGHT : line.size * 0.75;
            Check(worksheet_set_row_opt(worksheet_, lxw_row_t(row), points, nullptr, &state));
        }
        // `next` is the first column not yet written. With cells in columns 2 and 5, blanks are
        // considered for 0 to 1, 3 to 4 and from 6 on. This relies on the cells coming in
        // ascending order.
        int next = 0;
        for (const SheetCell& cell : sheet.CellsOfRow(row)) {
            WriteBlanks(sheet, row, next, cell.column);
            WriteCell(sheet, lxw_row_t(row), cell);
            next = cell.column + 1;
        }
        if (row < sheet.Count(Axis::Rows)) WriteBlanks(sheet, row, next, sheet.Count(Axis::Columns));
    }

    // Writes the blank cells that have a colour or a border.
    void WriteBlanks(const Worksheet& sheet, int row, int first, int end) {
        if (first >= end) return;
        const BlankStyles::Runs& runs = sheet.Blanks().OfRow(row);
        // A run is stored by its first column and lasts until the next one starts. The search
        // steps back to the run that contains `first`, so one must start at or before it. With
        // runs at 0, 3 and 6, `first` 4 and `end` 10, the run at 3 covers columns 4 and 5, and the
        // last one 6 to 9.
        for (auto run = std::prev(runs.upper_bound(first)); run != runs.end() && run->first < end; ++run) {
            if (!book_.Styles()[run->second].ShowsWhenEmpty()) continue;
            const int stop = std::next(run) == runs.end() ? end : std::min(std::next(run)->first, end);
            for (int column = std::max(run->first, first); column < stop; ++column)
                Check(worksheet_write_blank(worksheet_, lxw_row_t(row), lxw_col_t(column), FormatOf(run->second)));
        }
    }

    void WriteCell(const Worksheet& sheet, lxw_row_t row, const SheetCell& cell) {
        const CellValue value = sheet.ValueOf(cell);
        lxw_format* const format = FormatOf(cell.style);
        // Formulas come first, since their cells have a value as well. It's stored as the last
        // result, which programs show until they recalculate. A result that is neither text nor
        // number is stored as 0.
        if (cell.Formula()) {
            const QByteArray formula = cell.Formula()->Text(Notation::Standard).toUtf8();
            Check(value.IsText() ? worksheet_write_formula_str(worksheet_, row, cell.column, formula.constData(),
                                                               format, value.AsText().toUtf8().constData())
                                 : worksheet_write_formula_num(worksheet_, row, cell.column, formula.constData(),
                                                               format, value.AsNumber().value_or(0)));
        } else if (value.IsNumber()) {
            Check(worksheet_write_number(worksheet_, row, cell.column, *value.AsNumber(), format));
        } else if (value.GetKind() == CellValue::Kind::Boolean) {
            Check(worksheet_write_boolean(worksheet_, row, cell.column, value.AsNumber() != 0, format));
        } else {
            // Every other kind of value ends up as text. For an empty one the library writes a
            // blank cell that keeps the format.
            const QString text = options_.keepsOemTexts ? value.AsText() : ReadableText(value, sheet.StyleOf(cell));
            Check(worksheet_write_string(worksheet_, row, cell.column, EscapeText(text).constData(), format));
        }
    }

    // Escapes texts that would be misread: the library takes a text in <r> and </r> for its own markup, and programs
    // that open the file read _x0041_ as "A".
    static QByteArray EscapeText(const QString& text) {
        // A zero byte would end the text early in the C interface. "_x" is escaped before "<r>",
        // or the underscore of the added "_x003C_" would be escaped too. "_x0041_" becomes
        // "_x005F_x0041_", and "<r>a" becomes "_x003C_r>a".
        QByteArray bytes = text.toUtf8().replace('\0', ' ').replace("_x", "_x005F_x");
        return bytes.startsWith("<r>") ? bytes.replace(0, 1, "_x003C_") : bytes;
    }

    const Workbook& book_;
    WriteOptions options_;
    XlsxDraft file_;
    // The sheet being written. WriteSheet sets it before it calls the other methods, and the
    // workbook owns it.
    lxw_worksheet* worksheet_ = nullptr;
    std::vector<lxw_format*> formats_;  // by StyleId, made when first needed
};

}  // namespace

void WriteXlsx(const Workbook& book, const QString& fileName, const WriteOptions& options) {
    XlsxWriter(book, fileName, options).Write();
}

// Repeats the limits of WriteSetup, so change both together. Write also uses the result: a list
// that isn't empty makes it store the whole setup if OEM texts are kept.
QStringList DescribeXlsxLosses(const Workbook& book) {
    QStringList lost;
    for (int i = 0; i < book.SheetCount(); ++i) {
        const Worksheet& sheet = book.Sheet(i);
        // Counts as WriteSetup does, without a break at row 0.
        const auto breaks = std::distance(sheet.RowBreaks.upper_bound(0), sheet.RowBreaks.end());
        if (breaks > LXW_BREAKS_MAX)
            lost += u"%1: %2 sayfa sonunun yalnızca ilk %3 tanesi saklandı."_s.arg(
                sheet.Name(), QString::number(breaks), QString::number(LXW_BREAKS_MAX));
        // The length counts after the replacement: 254 characters with two "&G" grow to 256 and
        // are cut. A sheet gets one message even if both texts are too long.
        if (std::max(HeaderCodesOf(sheet.Setup.header).size(), HeaderCodesOf(sheet.Setup.footer).size()) >
            LXW_HEADER_FOOTER_MAX)
            lost += sheet.Name() + u": Üst ya da alt bilgi çok uzun olduğu için kısaltıldı."_s;
    }
    return lost;
}
