/*
 * Reads form designs from text files and turns them into printable pages or into the sheets of a
 * workbook template. A design is parsed and checked against the table of kinds when it is
 * constructed, so the later steps meet only names that the table allows. LoadByName finds a design
 * in the folders. Render then lays out its Page objects with the caller's values, while
 * FillTemplate searches the designs for a Template and draws its Sheet objects into a workbook.
 */
#include "framework/reports/form_design.h"

#include <QDir>
#include <set>

#include "framework/reports/form_elements.h"
#include "platform/services/whole_file.h"
#include "platform/workbook/cell_metrics.h"
#include "platform/workbook/workbook.h"

namespace {

const QString DesignFileEnding = u".design"_s;

// The properties and the child objects that each kind of object may have.
struct Kind {
    // The names in `properties` and `children` are separated by single spaces, because CheckObject
    // splits them there. Each name used in `children` needs a row of its own in the table.
    QStringView name;
    QStringView properties;
    QStringView children;
};
constexpr QStringView ElementNames = u"Row Group Heading Text Field Boxes Tick Table Signature Space";
constexpr Kind Kinds[] = {
    {u"Design", u"Landscape FontSize Margin ExportOnly", u"Page Template"},
    {u"Page", u"Landscape FontSize", ElementNames},
    {u"Row", u"Width FontSize", ElementNames},
    {u"Group", u"Width FontSize Caption", ElementNames},
    {u"Heading", u"Width FontSize Text Align"},
    {u"Text", u"Width FontSize Text Align Bold"},
    {u"Field", u"Width FontSize Caption Value Align Lines"},
    {u"Boxes", u"Width FontSize Caption Value Count"},
    {u"Tick", u"Width FontSize Caption Value"},
    {u"Signature", u"Width FontSize Caption Value"},
    {u"Space", u"Width Height"},
    {u"Table", u"Width FontSize Rows First RowHeight", u"Column"},
    {u"Column", u"Width Caption Value Align Lines Total"},
    {u"Template", u"Also", u"Sheet"},
    {u"Sheet", u"Name Landscape FontSize Widths Columns ColumnWidth GapHeight Frames Merged Right", u"Caption Entry"},
    {u"Entry", u"Row Column To Caption From Rows RowStep Count Step Align"},
    {u"Caption", u"At Text Align"},
};

// Raises an error for an unknown name, because a misspelt one would silently drop a field from an official form.
void CheckObject(const FormObject& object, QStringView allowed, const QString& file) {
    const auto raise = [&](int line, const QString& word) {
        throw EFormError(u"%1:%2: \"%3\" does not belong here"_s.arg(file, QString::number(line), word));
    };
    // This test must come before the search below, which relies on finding the kind. It does so
    // because every allowed child has its row in Kinds.
    if (!allowed.split(u' ').contains(object.className)) raise(object.line, object.className);
    const Kind& kind = *std::ranges::find(Kinds, QStringView(object.className), &Kind::name);
    for (const FormProperty& property : object.properties)
        if (!kind.properties.split(u' ').contains(property.name)) raise(property.line, property.name);
    for (const FormObject& child : object.children) CheckObject(child, kind.children, file);
}

QFileInfoList DesignFiles() {
    QFileInfoList files;
    for (const QString& folder : FormDesign::Folders())
        files += QDir(folder).entryInfoList({u'*' + DesignFileEnding}, QDir::Files);
    return files;
}

CellArea AreaNamed(const QString& name, const FormObject& object, const QString& file) {
    const std::optional<CellArea> area = ParseArea(name);
    // Whole rows and columns such as "B:B" are refused too, as cells are later created up to the
    // area's last one.
    if (!area || area->ReachesEnd(Axis::Rows) || area->ReachesEnd(Axis::Columns))
        throw EFormError(u"%1:%2: \"%3\" names no cells"_s.arg(file, QString::number(object.line), name));
    return *area;
}

void AlignCells(Worksheet& sheet, const CellArea& area, int alignment) {
    sheet.Format(area, [&](CellStyle& style) {
        // Any alignment other than left or right ends up centred.
        style.horizontal = alignment == Qt::AlignLeft    ? HorizontalAlignment::Left
                           : alignment == Qt::AlignRight ? HorizontalAlignment::Right
                                                         : HorizontalAlignment::Center;
    });
}

// The cells are as large as on the paper form, so a longer value is printed smaller.
void FrameCells(Worksheet& sheet, const CellArea& area) {
    sheet.Format(area, [](CellStyle& style) {
        style.borders.fill({LineStyle::Thin});
        style.shrinksToFit = true;
    });
}

void PutCaption(Worksheet& sheet, const CellArea& area, const QString& text, int alignment) {
    sheet.Merge(area);
    sheet.SetValue(area.first, text);
    sheet.Format(area, [](CellStyle& style) {
        style.font.bold = true;
        // Only captions in framed cells wrap. The frames must therefore be drawn before the
        // captions, as FillSheet does.
        style.wordWrap = style.HasBorder();
    });
    AlignCells(sheet, area, alignment);
}

// Draws the framed cells of a value, of a row of boxes or of a column of values, and their caption.
void PutEntry(Worksheet& sheet, const DesignObject& entry, std::set<int>& usedRows) {
    // Designs count rows and columns from 1, the sheet from 0. `defaultValue` already counts from
    // 0, hence the added 1 that is taken off again.
    const auto place = [&](QStringView name, int defaultValue) {
        return int(entry.Number(name, defaultValue + 1)) - 1;
    };
    const int row = place(u"Row", 0), column = place(u"Column", 0);
    const int count = int(entry.Number(u"Count", 1)), rows = int(entry.Number(u"Rows", 1));
    // Width of one box in columns. Column 3 and To 6 give 4; a Step takes precedence over To.
    const int width = int(entry.Number(u"Step", place(u"To", column) - column + 1));
    // At least 1, since the loop below would never end with a step of 0.
    const int rowStep = std::max(int(entry.Number(u"RowStep", 1)), 1);
    // Row 5 with Rows 3 and RowStep 2 visits the indexes 4, 6 and 8. The rows between them aren't
    // marked as used, so GapHeight can apply to them.
    for (int r = row; r < row + rows * rowStep; r += rowStep) {
        usedRows.insert(r);
        for (int c = column; c < column + count * width; c += width) {
            const CellArea cell{{r, c}, {r, c + width - 1}};
            sheet.Create(cell.last);
            FrameCells(sheet, cell);
            sheet.Merge(cell);
            // Single characters in a row of boxes look right in the middle, so several boxes are
            // centred unless the entry has an Align of its own.
            AlignCells(sheet, cell, entry.Alignment(count > 1 ? Qt::AlignHCenter : Qt::AlignLeft));
        }
    }
    const QString caption = entry.Text(u"Caption");
    const int from = place(u"From", -1);
    // With From, the caption stands in the entry's first row and ends just before its first
    // column: From 2 and Column 5 give B to D. Without it, the caption goes into the row above and
    // spans all boxes, so a captioned entry in the first row needs From.
    const CellArea label = from >= 0 ? CellArea{{row, from}, {row, column - 1}}
                                     : CellArea{{row - 1, column}, {row - 1, column + count * width - 1}};
    if (caption.isEmpty()) return;
    PutCaption(sheet, label, caption, Qt::AlignLeft);
    usedRows.insert(label.first.row);
}

void FillSheet(Worksheet& sheet, const FormObject& layout, const QString& file) {
    const DesignObject given(layout);
    if (const QString name = given.Text(u"Name"); !name.isEmpty()) sheet.SetName(name);
    sheet.Setup = {.landscape = given.IsOn(u"Landscape"), .fitsToPages = true};
    sheet.Format(WholeSheet, [&](CellStyle& style) {
        style.font.size = int(given.Number(u"FontSize", style.font.size));
        style.vertical = VerticalAlignment::Center;
    });
    int column = 0;
    // The first columns get their widths in letters. The rest, up to Columns, get ColumnWidth in
    // pixels: three Widths and Columns 10 leave seven for the second loop.
    for (const FormValue& letters : given.List(u"Widths"))
        sheet.SetSize(Axis::Columns, column++, LettersToPixels(letters.number));
    while (column < given.Number(u"Columns", 0))
        sheet.SetSize(Axis::Columns, column++, int(given.Number(u"ColumnWidth", 1)));
    for (const FormValue& name : given.List(u"Merged")) sheet.Merge(AreaNamed(name.text, layout, file));
    for (const FormValue& name : given.List(u"Right"))
        sheet.Format(AreaNamed(name.text, layout, file),
                     [](CellStyle& style) { style.horizontal = HorizontalAlignment::Right; });
    for (const FormValue& name : given.List(u"Frames")) {
        const CellArea area = AreaNamed(name.text, layout, file);
        sheet.Create(area.last);
        FrameCells(sheet, area);
    }
    // Collects the rows that hold an entry or a caption. Frames and merged areas don't count, so a
    // row with nothing else in it still becomes a gap.
    std::set<int> usedRows;
    for (const FormObject& child : layout.children) {
        const DesignObject part(child);
        if (child.className == u"Entry") {
            PutEntry(sheet, part, usedRows);
            continue;
        }
        const CellArea area = AreaNamed(part.Text(u"At"), child, file);
        PutCaption(sheet, area, part.Text(u"Text"), part.Alignment(Qt::AlignLeft));
        for (int row = area.first.row; row <= area.last.row; ++row) usedRows.insert(row);
    }
    // Has to follow the loop over the children, when `usedRows` is complete.
    if (const int gap = int(given.Number(u"GapHeight", 0)); gap > 0)
        for (int row = 0; row < sheet.Count(Axis::Rows); ++row)
            if (!usedRows.contains(row)) sheet.SetSize(Axis::Rows, row, gap);
}

}  // namespace

FormDesign::FormDesign(QStringView text, const QString& file) : root_(ParseForm(text, file)), file_(file) {
    // An unknown name raises an error here, so no FormDesign with one ever exists.
    CheckObject(root_, u"Design", file);
}

// The list is shared by the whole program, and callers can change it through the reference. The
// order matters: of two designs with the same name, LoadByName takes the one from the earlier
// folder.
QStringList& FormDesign::Folders() {
    static QStringList folders = {u":/designs"_s};
    return folders;
}

QStringList FormDesign::Names() {
    QStringList names;
    for (const QFileInfo& file : DesignFiles()) names += file.completeBaseName();
    return names;
}

FormDesign FormDesign::LoadByName(const QString& name) {
    for (const QFileInfo& file : DesignFiles())
        if (SameName(file.completeBaseName(), name))
            return {QString::fromUtf8(ReadWholeFile(file.filePath())), file.fileName()};
    throw EFormError(u"Form hazırlanamadı, sistem yöneticinize başvurunuz. Bulunamayan tasarım: "_s + name);
}

void FormDesign::FillTemplate(const QString& keyName, Workbook& book) {
    for (const QString& name : Names()) {
        // Each design is parsed in turn until the template turns up. An error in one of them
        // therefore ends the search, even if the template stands in a later file.
        const FormDesign design = LoadByName(name);
        for (const FormObject& object : design.root_.children) {
            // A template answers to its own name and to a second one given by Also.
            const bool isMeant =
                SameName(object.name, keyName) || SameName(DesignObject(object).Text(u"Also"), keyName);
            if (object.className != u"Template" || !isMeant) continue;
            for (const FormObject& layout : object.children) FillSheet(book.AddSheet(u"Sayfa"_s), layout, design.file_);
            // The first match wins, and later templates of the same name are ignored.
            return;
        }
    }
    throw EFormError(u"Form hazırlanamadı, sistem yöneticinize başvurunuz. Bulunamayan şablon: "_s + keyName);
}

std::vector<const FormObject*> FormDesign::LayoutsOf(const QString& pageName, const QString& cloneRef) const {
    std::vector<const FormObject*> all;
    for (const FormObject& object : root_.children)
        if (object.className == u"Page") all.push_back(&object);
    const auto named = [&](const QString& name) {
        std::vector<const FormObject*> found;
        std::ranges::copy_if(all, std::back_inserter(found),
                             [&](const FormObject* page) { return SameName(page->name, name); });
        return found;
    };
    std::vector<const FormObject*> layouts = named(pageName);
    if (layouts.empty()) layouts = named(cloneRef);
    // The last resort takes all pages, but only if they all share one name. In a design with
    // differently named pages an unknown page name raises an error, as it isn't clear which one is
    // meant.
    if (layouts.empty() && !all.empty() && named(all.front()->name) == all) layouts = all;
    if (layouts.empty())
        throw EFormError(u"Form hazırlanamadı, sistem yöneticinize başvurunuz. Tasarımda bu sayfa yok: %1, %2"_s.arg(
            file_, pageName));
    return layouts;
}

Page FormDesign::Render(const FormObject& layout, FormValues& values) const {
    constexpr double usualFontSize = 9, usualMargin = 12;
    const DesignObject design(root_);
    // These values are marked as read whether or not the layout shows them.
    for (const FormValue& name : design.List(u"ExportOnly")) values.MarkRead(name.text);
    // Margin is given in millimetres and the page is measured in points, so the usual 12 become
    // about 34.
    const double margin = design.Number(u"Margin", usualMargin) * PointsPerMillimetre;
    // A page's own Landscape takes precedence over that of the design.
    const bool isLandscape = DesignObject(layout).IsOn(u"Landscape", design.IsOn(u"Landscape"));
    Page page{.size = isLandscape ? A4Portrait.transposed() : A4Portrait};
    LayOutElements(layout, design.Number(u"FontSize", usualFontSize), values, page,
                   QRectF({}, page.size).adjusted(margin, margin, -margin, -margin));
    return page;
}

std::vector<Page> FormDesign::Render(const QString& pageName, const QString& cloneRef, FormValues& values) const {
    std::vector<Page> pages;
    // Layouts of the same name give one page each, in the order of the design, and all draw on the
    // same `values`.
    for (const FormObject* layout : LayoutsOf(pageName, cloneRef)) pages.push_back(Render(*layout, values));
    return pages;
}
