/*
 * Unpacks the XML parts of the file and fills the book from them. Small parts are loaded as a
 * whole, while sheets, shared texts and comments run through StreamedPart, which calls Begin and
 * End of the derived classes. XlsxReader::Read sets the order: styles and shared texts come first,
 * since cells refer to them by number, then all sheets are added, and then each is read, followed
 * by its comments. One Context accompanies all this and holds the budget of items, which is
 * charged before they are stored. Broken XML or an exceeded limit raises an exception.
 */
#include <QDir>
#include <QXmlStreamReader>

#include "platform/workbook/number_format.h"
#include "platform/workbook/whole_setup.h"
#include "platform/workbook/workbook_readers.h"
#include "platform/workbook/xlsx_styles.h"
#include "platform/workbook/zip_archive.h"

namespace {

constexpr qint64 MostBytes = 512 << 20;
constexpr qsizetype LargestSmallPart = 16 << 20;  // for parts that are loaded into memory as a whole
constexpr qsizetype LongestText = 32'767;         // limit of the file format
constexpr qsizetype LongestMarkup = 1 << 20;      // limit for a single tag or text
constexpr qsizetype LongestFormula = 8192;
constexpr int DeepestElement = 64;
constexpr double DaysFrom1900To1904 = 1462;

[[noreturn]] void RaiseDamaged() { throw EStreamError(u"Dosya bozuk."_s); }
[[noreturn]] void RaiseTooLarge() { throw EStreamError(u"Dosya çok büyük."_s); }

// Removes namespace prefixes, since programs use different ones for the same names.
struct PrefixRemover : pugi::xml_tree_walker {
    bool for_each(pugi::xml_node& node) override {
        const auto remove = [](auto named) {
            // `colon` points into the name that set_name is about to replace, hence the copy.
            // Nodes and attributes are handles, so a change to `named` reaches the document.
            if (const char* colon = std::strchr(named.name(), ':')) named.set_name(std::string(colon + 1).c_str());
        };
        remove(node);
        for (const pugi::xml_attribute attribute : node.attributes()) remove(attribute);
        return true;
    }
};

// Replaces codes such as _x000D_ by the character with that hexadecimal number.
QString Unescape(QString text) {
    constexpr qsizetype length = 7;
    if (!text.contains(u"_x")) return text;
    QString plain;
    for (qsizetype i = 0; i < text.size(); ++i) {
        // A code has 7 characters: "_x0041_b" becomes "Ab". Past the end, mid gives an empty view,
        // so a code that is cut off stays as text, and so does one whose digits aren't
        // hexadecimal.
        bool isCode = QStringView(text).mid(i, 2) == u"_x" && QStringView(text).mid(i + length - 1, 1) == u"_";
        const ushort code = isCode ? QStringView(text).mid(i + 2, 4).toUShort(&isCode, 16) : 0;
        plain += isCode ? QChar(code) : text[i];
        if (isCode) i += length - 1;
    }
    return plain;
}

// A part of the file that may be of any size, so it is parsed while it is unpacked. End receives the text of each
// element.
class StreamedPart {
public:
    virtual ~StreamedPart() = default;

    // Feeds the parser piece by piece. A premature end only means that it needs the next piece,
    // but if the root element is still open after the last one, the file is cut off.
    void Read(ZipArchive& archive, const QString& entry) {
        xml_.setNamespaceProcessing(false);
        qsizetype undigested = 0;
        archive.Read(entry, [&](const QByteArray& piece) {
            // Counts the bytes since the last complete token. Without this limit, a single endless
            // tag would pile up in the parser.
            if ((undigested += piece.size()) > LongestMarkup) RaiseTooLarge();
            xml_.addData(piece);
            while (!isComplete_ && xml_.readNext() != QXmlStreamReader::Invalid) {
                undigested = 0;
                HandleToken();
            }
            if (xml_.hasError() && xml_.error() != QXmlStreamReader::PrematureEndOfDocumentError) RaiseDamaged();
        });
        if (!isComplete_) RaiseDamaged();
    }

protected:
    virtual void Begin(QStringView name, const QXmlStreamAttributes& attributes) = 0;
    virtual void End(QStringView name, const QString& text) = 0;

    // A text may consist of several runs, each with its own font. It may also come with its pronunciation, which is
    // left out.
    void CollectRun(QStringView name, const QString& text) {
        if (name == u"t" && !isInPronunciation_) runs_ += text;
        // Each character may be written as a code of 7, so the limit is 7 times that of the
        // finished text.
        if (runs_.size() > LongestText * 7) RaiseTooLarge();
    }
    // Empties the runs for the next item, so it must be called for each item, even if its text
    // isn't used.
    QString ExtractText() { return Unescape(std::exchange(runs_, {})); }

private:
    void HandleToken() {
        const QStringView name = xml_.qualifiedName().mid(xml_.qualifiedName().indexOf(u':') + 1);
        if (xml_.isDTD()) RaiseDamaged();  // no spreadsheet needs a DTD, and its entities could expand endlessly
        if (name == u"rPh") isInPronunciation_ = xml_.isStartElement();
        if (xml_.isStartElement()) {
            if (++depth_ > DeepestElement) RaiseDamaged();
            // Text is dropped at each tag, so End receives only what stands directly before the
            // closing tag.
            text_.resize(0);
            Begin(name, xml_.attributes());
        } else if (xml_.isCharacters()) {
            if ((text_ += xml_.text()).size() > LongestMarkup) RaiseTooLarge();
        } else if (xml_.isEndElement()) {
            End(name, text_);
            text_.resize(0);
            isComplete_ = --depth_ == 0;
        }
    }

    QXmlStreamReader xml_;
    QString text_, runs_;
    int depth_ = 0;
    bool isComplete_ = false;
    bool isInPronunciation_ = false;
};

// Data that all sheets of a file share.
struct Context {
    QStringList texts;
    std::vector<StyleId> styles;
    bool countsFrom1904 = false;
    qint64 itemsLeft = MostCellsOfAFile;  // for cells, texts, lines and merged areas together

    void CountItems(qint64 count = 1) {
        if ((itemsLeft -= count) < 0) RaiseTooLarge();
    }
    // A missing, unreadable or too large number gives style 0, so `styles` must have at least one
    // item before a sheet is read.
    StyleId Style(QStringView number) const { return styles[number.toUInt() < styles.size() ? number.toUInt() : 0]; }
};

class SharedTexts : public StreamedPart {
public:
    explicit SharedTexts(Context& context) : context_(context) {}

private:
    void Begin(QStringView, const QXmlStreamAttributes&) override {}
    void End(QStringView name, const QString& text) override {
        CollectRun(name, text);
        // Cells find a text by its position in the list, so an empty item must be added too.
        if (name != u"si") return;
        context_.CountItems();
        context_.texts += ExtractText();
    }

    Context& context_;
};

bool IsOn(QStringView flag) { return flag == u"1" || flag == u"true"; }

// Returns the number, but at most `most`, and 0 if the text isn't a positive number.
double ParsePositive(QStringView text, double most) {
    // NaN fails the comparison and infinity becomes `most`, so callers may cast the result to an
    // int if `most` fits one.
    const double number = text.toDouble();
    return number > 0 ? std::min(number, most) : 0;
}

class SheetPart : public StreamedPart {
public:
    SheetPart(Worksheet& sheet, Context& context, const QHash<QString, QString>& relations)
        : sheet_(sheet), context_(context), relations_(relations) {}

private:
    void Begin(QStringView name, const QXmlStreamAttributes& given) override {
        if (name == u"c") {
            BeginCell(given);
        } else if (name == u"row") {
            // Rows in the file count from 1, so "0" or a text that isn't a number ends as -1 and
            // is refused. A row without "r" follows the previous one. Column -1 lets a first cell
            // without an address land in column 0.
            at_ = {given.hasAttribute("r"_L1) ? std::max(given.value("r"_L1).toInt(), 0) - 1 : at_.row + 1, -1};
            if (at_.row < 0 || at_.row >= LineLimit(Axis::Rows)) RaiseDamaged();
            const bool hasHeight = IsOn(given.value("customHeight"_L1));
            // The height is in points: 15 / 0.75 gives the usual 20 pixels. -1 means that the row
            // has no height of its own.
            ReadLine(Axis::Rows, at_.row, given, hasHeight ? ParsePositive(given.value("ht"_L1), 409) / 0.75 : -1);
        } else if (name == u"col") {
            ReadColumns(given);
        } else if (name == u"mergeCell") {
            context_.CountItems();
            if (const auto area = ParseArea(given.value("ref"_L1))) sheet_.AddMergedArea(*area);
        } else if (name == u"hyperlink") {
            ReadLink(given);
        } else if (name == u"sheetProtection") {
            // The file has only a hash of the password, so the sheet is protected with an empty one.
            if (IsOn(given.value("sheet"_L1))) sheet_.ProtectionPassword.emplace();
        } else if (name == u"rowBreaks" || name == u"colBreaks") {
            // Both lists contain "brk" elements, but only those for rows are kept.
            isInRowBreaks_ = name == u"rowBreaks";
        } else if (name == u"brk" && isInRowBreaks_) {
            // The id is the number of rows above the break, which is also the index of the row
            // that begins the page.
            sheet_.RowBreaks.insert(int(ParsePositive(given.value("id"_L1), WholeSheet.last.row)));
        } else if (name == u"pane" && given.value("state"_L1).startsWith(u"frozen")) {
            // A frozen pane gives the numbers of rows and columns that stay, which together are
            // the position of the first cell that scrolls. Panes that are merely split give
            // distances instead and are left out.
            sheet_.FrozenAt = {int(ParsePositive(given.value("ySplit"_L1), 1000)),
                               int(ParsePositive(given.value("xSplit"_L1), 1000))};
        } else if (name != u"v") {
            ReadSetup(name, given);
        }
    }

    void End(QStringView name, const QString& text) override {
        CollectRun(name, text);
        if (name == u"v") value_ = text;
        if (name == u"f") formula_ = text;
        if (name == u"c") EndCell();
        if (name == u"oddHeader") sheet_.Setup.header = text.left(LongestText);
        if (name == u"oddFooter") sheet_.Setup.footer = text.left(LongestText);
    }

    // The sheet stores all lines up to the last one that has settings or cells, so a single line far away costs as much
    // as many.
    void CountLinesUpTo(Axis axis, int index) {
        // With 4 lines stored, a line at index 9 costs 6 items, and one at index 3 costs none.
        // This must be called before the line is stored, since it would cost nothing afterwards.
        context_.CountItems(std::max(index + 1 - sheet_.StoredLineCount(axis), 0));
    }

    void ReadLine(Axis axis, int index, const QXmlStreamAttributes& given, double pixels) {
        const bool isHidden = IsOn(given.value("hidden"_L1));
        const int level = given.value("outlineLevel"_L1).toInt();
        if (pixels < 0 && !isHidden && level == 0) return;
        CountLinesUpTo(axis, index);
        if (pixels >= 0) sheet_.SetSize(axis, index, qRound(pixels));
        sheet_.SetHidden(axis, index, isHidden);
        sheet_.SetOutlineLevel(axis, index, level);
    }

    void ReadLink(const QXmlStreamAttributes& given) {
        QString address = relations_.value(u'#' + given.value("r:id"_L1).toString());
        // Without a relation, the address consists of the location alone, such as "#Sheet2!A1".
        // IsLinkAddress doesn't accept that, so links within the book are left out.
        if (given.hasAttribute("location"_L1)) address += u'#' + given.value("location"_L1).toString();
        const auto area = ParseArea(given.value("ref"_L1));
        // SetNote would create a missing cell, which the budget hasn't been charged for, so a link
        // needs a cell that exists.
        if (area && sheet_.Find(area->first) && IsLinkAddress(address)) sheet_.SetNote(area->first, {.link = address});
    }

    void ReadColumns(const QXmlStreamAttributes& given) {
        constexpr double pixelsPerLetter = 7;
        const auto column = [&](QLatin1StringView end) {
            return int(ParsePositive(given.value(end), LineLimit(Axis::Columns))) - 1;
        };
        // Columns in the file count from 1. A missing or unreadable "max" gives -1, so the loop
        // below doesn't run.
        const int first = std::max(column("min"_L1), 0), last = column("max"_L1);
        // The width is in letters: 10 gives 70 pixels, and the maximum of 255 gives 1785, which is
        // within LargestSize.
        const double pixels =
            given.hasAttribute("width"_L1) ? ParsePositive(given.value("width"_L1), 255) * pixelsPerLetter : -1;
        // The whole range is charged even if none of it is stored, which limits the time that many
        // repeated ranges can take.
        context_.CountItems(std::max(last - first, 0) + 1);
        for (int each = first; each <= last; ++each) ReadLine(Axis::Columns, each, given, pixels);
        // Format also changes existing cells, which have styles of their own, so the style of a
        // column counts only while there are no rows.
        if (first <= last && given.hasAttribute("style"_L1) && sheet_.Count(Axis::Rows) == 0)
            sheet_.Format(CellArea::OfLines(Axis::Columns, first, last), [&](CellStyle& style) {
                style = sheet_.Book().Styles()[context_.Style(given.value("style"_L1))];
            });
    }

    void ReadSetup(QStringView name, const QXmlStreamAttributes& given) {
        PageSetup& setup = sheet_.Setup;
        const auto number = [&](QLatin1StringView key, double otherwise) {
            return given.hasAttribute(key) ? ParsePositive(given.value(key), INT16_MAX) : otherwise;
        };
        if (name == u"pageSetUpPr") {
            setup.fitsToPages = IsOn(given.value("fitToPage"_L1));
        } else if (name == u"pageMargins") {
            setup.leftMargin = number("left"_L1, setup.leftMargin);
            setup.rightMargin = number("right"_L1, setup.rightMargin);
            setup.topMargin = number("top"_L1, setup.topMargin);
            setup.bottomMargin = number("bottom"_L1, setup.bottomMargin);
        } else if (name == u"pageSetup") {
            setup.landscape = given.value("orientation"_L1) == u"landscape";
            setup.leftToRight = given.value("pageOrder"_L1) == u"overThenDown";
            setup.scale = int(number("scale"_L1, setup.scale));
            setup.pagesWide = int(number("fitToWidth"_L1, 1));
            // Without "fitToHeight", this is 1 page if the sheet fits to pages and 0 if not. The
            // file has pageSetUpPr before this element, so fitsToPages is already known.
            setup.pagesTall = int(number("fitToHeight"_L1, setup.fitsToPages));
        } else if (name == u"printOptions") {
            setup.centersHorizontally = IsOn(given.value("horizontalCentered"_L1));
            setup.centersVertically = IsOn(given.value("verticalCentered"_L1));
            setup.gridLines = IsOn(given.value("gridLines"_L1));
            setup.rowHeadings = setup.columnHeadings = IsOn(given.value("headings"_L1));
        }
    }

    void BeginCell(const QXmlStreamAttributes& given) {
        ++at_.column;
        if (given.hasAttribute("r"_L1)) {
            const std::optional<CellArea> named = ParseArea(given.value("r"_L1));
            if (!named || named->first != named->last) RaiseDamaged();
            at_ = named->first;
        }
        if (!at_.IsOnSheet()) RaiseDamaged();
        context_.CountItems();
        CountLinesUpTo(Axis::Rows, at_.row);
        CountLinesUpTo(Axis::Columns, at_.column);
        style_ = context_.Style(given.value("s"_L1));
        kind_ = given.value("t"_L1).toString();
        // A cell may lack a value or a formula, and would otherwise take over that of the cell
        // before it.
        value_.clear();
        formula_.clear();
    }

    CellValue Value() {
        // Both kinds of text come before the check for an empty value: an inline text isn't in
        // value_ but in the collected runs, and an empty "str" is an empty text, not a blank cell.
        if (kind_ == u"inlineStr") return ExtractText();
        if (kind_ == u"str") return Unescape(value_);
        if (value_.isEmpty()) return {};
        if (kind_ == u"b") return CellValue::Boolean(IsOn(value_));
        if (kind_ == u"e") return CellValue::FromName(value_).value_or(CellError::WrongValue);
        if (kind_ == u"d") return value_;
        bool isNumber = false;
        const double number = value_.toDouble(&isNumber);
        // The range is tested in a form that NaN fails too, and before the number is converted to
        // an index.
        if (!isNumber || (kind_ == u"s" && !(number >= 0 && number < double(context_.texts.size())))) RaiseDamaged();
        if (kind_ == u"s") return context_.texts[qsizetype(number)];
        // Day 1 in a file that counts from 1904 is day 1463 in the book. Only numbers with a date
        // format are moved. Those below 1 are times without a day, so they stay.
        const bool isLater = context_.countsFrom1904 && number >= 1 &&
                             NumberFormat(sheet_.Book().Styles()[style_].numberFormat).IsDate(number);
        return isLater ? number + DaysFrom1900To1904 : number;
    }

    void EndCell() {
        // The result from the file is stored first. It remains if the formula has no text, is too
        // long or can't be parsed.
        sheet_.SetValue(at_, Value());
        sheet_.SetStyle(at_, style_);
        if (formula_.isEmpty() || formula_.size() > LongestFormula) return;
        // Each character counts as an item, since the memory for a formula grows with its length.
        context_.CountItems(formula_.size());
        try {
            sheet_.SetFormula(at_, CellFormula::Parse(formula_, Notation::Standard, sheet_.Book()));
        } catch (const EInvalidFormula&) {
            // The formula needs a function that this program doesn't have, so the cell keeps the result from the file.
        }
    }

    Worksheet& sheet_;
    Context& context_;
    const QHash<QString, QString>& relations_;
    CellPosition at_ = {-1, -1};
    StyleId style_ = PlainStyle;
    QString kind_, value_, formula_;
    bool isInRowBreaks_ = false;
};

class Comments : public StreamedPart {
public:
    Comments(Worksheet& sheet, Context& context) : sheet_(sheet), context_(context) {}

private:
    void Begin(QStringView name, const QXmlStreamAttributes& given) override {
        if (name == u"comment") area_ = ParseArea(given.value("ref"_L1));
    }
    void End(QStringView name, const QString& text) override {
        CollectRun(name, text);
        if (name != u"comment") return;
        context_.CountItems();
        // The text is taken even if the comment is left out below, since it would otherwise run
        // into the next one.
        const QString comment = ExtractText();
        // Comments outside the used part are left out, since they would make the sheet larger.
        if (area_ && sheet_.UsedPartOf(WholeSheet).Contains(area_->first))
            sheet_.SetNote(area_->first, {comment, sheet_.Note(area_->first).link});
    }

    Worksheet& sheet_;
    Context& context_;
    std::optional<CellArea> area_;
};

class XlsxReader {
public:
    XlsxReader(const QString& fileName, Workbook& book) : archive_(fileName, MostBytes), book_(book) {}

    void Read() {
        // An empty name leads to "_rels/.rels", which lists the main parts of the file.
        const QHash<QString, QString> roots = ReadRelations(QString());
        const QString main = roots.value(u"officeDocument"_s);
        const QHash<QString, QString> parts = ReadRelations(main);
        const pugi::xml_document document = ReadSmallPart(main);
        const pugi::xml_node workbook = document.child("workbook");
        context_.countsFrom1904 = workbook.child("workbookPr").attribute("date1904").as_bool();
        const pugi::xml_document styles =
            parts.contains(u"styles"_s) ? ReadSmallPart(parts[u"styles"_s]) : pugi::xml_document();
        context_.styles = ReadXlsxStyles(styles.child("styleSheet"), book_.Styles());
        if (const QString texts = parts.value(u"sharedStrings"_s); archive_.Has(texts))
            SharedTexts(context_).Read(archive_, texts);

        // Adds all sheets before it reads them, since a formula may refer to a later sheet.
        QStringList entries;
        for (const pugi::xml_node sheet : workbook.child("sheets").children("sheet")) {
            AddSheetNamed(book_, QString::fromUtf8(sheet.attribute("name").value()));
            entries += parts.value(u'#' + QString::fromUtf8(sheet.attribute("id").value()));
        }
        // The book was empty at the start, so entry i belongs to sheet i.
        for (int i = 0; i < entries.size(); ++i) ReadSheet(book_.Sheet(i), entries[i]);
        for (const pugi::xml_node name : workbook.child("definedNames").children("definedName")) ReadTitles(name);
        if (const QString entry = roots.value(u"custom-properties"_s); archive_.Has(entry)) ReadProperties(entry);
    }

private:
    void ReadSheet(Worksheet& sheet, const QString& entry) {
        const auto relations = archive_.Has(RelationsEntry(entry)) ? ReadRelations(entry) : QHash<QString, QString>();
        SheetPart(sheet, context_, relations).Read(archive_, entry);
        // Comments come after the sheet, since they are kept only within its used part and must
        // preserve the links that it has set.
        if (const QString comments = relations.value(u"comments"_s); archive_.Has(comments))
            Comments(sheet, context_).Read(archive_, comments);
    }

    static QString FolderOf(const QString& part) { return part.left(part.lastIndexOf(u'/') + 1); }
    // "xl/workbook.xml" becomes "xl/_rels/workbook.xml.rels".
    static QString RelationsEntry(const QString& part) {
        return FolderOf(part) + u"_rels/"_s + part.section(u'/', -1) + u".rels"_s;
    }

    pugi::xml_document ReadSmallPart(const QString& entry) {
        QByteArray bytes;
        archive_.Read(entry, [&](const QByteArray& piece) {
            if ((bytes += piece).size() > LargestSmallPart) RaiseTooLarge();
        });
        pugi::xml_document document;
        if (!document.load_buffer(bytes.constData(), size_t(bytes.size()))) RaiseDamaged();
        PrefixRemover remover;
        document.traverse(remover);
        return document;
    }

    // The entries that a part of the file refers to. Each is found by "#" with the relation's Id, and by the relation's
    // type.
    QHash<QString, QString> ReadRelations(const QString& part) {
        const pugi::xml_document document = ReadSmallPart(RelationsEntry(part));
        QHash<QString, QString> entries;
        for (const pugi::xml_node relation : document.child("Relationships").children("Relationship")) {
            const auto text = [&](const char* name) { return QString::fromUtf8(relation.attribute(name).value()); };
            const QString target = text("Target");
            // A target is relative to the folder of its part: "../comments1.xml" in
            // "xl/worksheets/sheet1.xml" becomes "xl/comments1.xml". One that begins with a slash
            // counts from the root, and an external one, such as a web address, stays as it is.
            const QString entry =
                text("TargetMode") == u"External"
                    ? target
                    : QDir::cleanPath(target.startsWith(u'/') ? target.sliced(1) : FolderOf(part) + target);
            entries[u'#' + text("Id")] = entries[text("Type").section(u'/', -1)] = entry;
        }
        return entries;
    }

    void ReadProperties(const QString& entry) {
        const pugi::xml_document document = ReadSmallPart(entry);
        QByteArray letters;
        int piece = 0;
        for (const pugi::xml_node property : document.child("Properties").children("property")) {
            // The setup is spread over properties numbered from 0, and a piece is taken only if
            // its number is the next one.
            if (QString::fromUtf8(property.attribute("name").value()) != WholeSetupProperty + QString::number(piece))
                continue;
            letters += property.child_value("lpwstr");
            ++piece;
        }
        if (piece > 0 && !DecodeWholeSetup(letters, book_)) RaiseDamaged();
    }

    void ReadTitles(pugi::xml_node name) {
        const int sheet = name.attribute("localSheetId").as_int(-1);
        if (std::string_view(name.attribute("name").value()) != "_xlnm.Print_Titles" || sheet < 0 ||
            sheet >= book_.SheetCount())
            return;
        QStringList areas;
        // "Sheet1!$A:$B,Sheet1!$1:$2" becomes "$A:$B,$1:$2", since the titles belong to the sheet
        // that stores them.
        for (const QString& area : QString::fromUtf8(name.text().get()).split(u',')) areas += area.section(u'!', -1);
        book_.Sheet(sheet).Setup.titles = areas.join(u',');
    }

    ZipArchive archive_;
    Workbook& book_;
    Context context_;
};

}  // namespace

void ReadXlsx(const QString& fileName, Workbook& book) { XlsxReader(fileName, book).Read(); }
