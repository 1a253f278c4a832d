/*
 * Turns entry and exit records into an XML document or into rows of a spreadsheet. For XML, a
 * frame with the workplace and an empty list of persons is made first, then each record adds one
 * person, and an exit also adds two periods. For the spreadsheet, Table writes the headings from
 * groups of columns, and each record then fills one row from left to right. Nothing ties a value
 * to its heading except this order, so a change to a column list needs the same change where the
 * values are put.
 */
#include "module/sgk_online/employment/employment_files.h"

#include "framework/foundation/messages.h"
#include "framework/reports/excel_writer.h"
#include "module/common/file_text.h"
#include "module/sgk_online/declarations.h"

namespace {

// --- XML ---

XmlDocument CreateXmlOfWorkplace(const QString& root, const NotifyingWorkplace& workplace) {
    // The root element starts out empty, for example <SGK4AISEGIRIS/>, and gets its content below.
    const auto xml = XmlDocument::Parse(uR"(<?xml version="1.0" encoding="utf-8" standalone="yes"?><%1/>)"_s.arg(root));
    xml.Root()
        .Add(u"ISYERI")
        .SetAttribute(u"ISYERISICIL", workplace.registrationNumber)
        .SetAttribute(u"ISYERIARACINO", workplace.subcontractor)
        .SetAttribute(u"ISYERIUNVAN", workplace.title)
        .SetAttribute(u"ISYERIADRES", workplace.address);
    // AddPerson looks this element up by name, so it must exist before the first person is added.
    xml.Root().Add(u"SIGORTALILAR");
    return xml;
}

// Adds the part of a person that entries and exits share and returns the element, so the caller
// can chain its own attributes. `date` is the name of the date attribute, which differs between
// the two. Texts are cut to the lengths used here: a name of 60 characters keeps its first 50.
XmlElement AddPerson(const XmlDocument& xml, const EmploymentRecord& record, QStringView date) {
    return xml.Root()
        .Child(u"SIGORTALILAR")
        .Add(u"SIGORTALI")
        .SetAttribute(u"TCKNO", record.tcKimlikNo.left(11))
        .SetAttribute(u"AD", record.adi.left(50))
        .SetAttribute(u"SOYAD", record.soyadi.left(50))
        .SetAttribute(date, FormatDateTime(u"yyyy-mm-dd"_s, record.date));
}

void AddPeriod(const XmlElement& person, QStringView name, const ExitPeriod& period, const QString& documentKind) {
    person.Add(name)
        .SetAttribute(u"BELGETURU", documentKind)
        .SetAttribute(u"HAKEDILENUCRET", FormatDeclarationAmount(period.wage))
        .SetAttribute(u"PRIMIKRAMIYE", period.bonus > 0 ? FormatDeclarationAmount(period.bonus) : u"0"_s)
        .SetAttribute(u"EKSIKGUNSAYISI", PlainNumber(period.missingDays))
        .SetAttribute(u"EKSIKGUNNEDENI", period.missingReason);
}

// --- The spreadsheet ---

struct Column {
    int heading;  // number of its text in the common texts
    double width = 15;
    bool isRightAligned = false;
};
using Columns = std::vector<Column>;

// These twelve headings belong to the first twelve values that Begin() writes. The date is the
// thirteenth value, and its heading is the first one in each caller's own group.
Columns LeadingColumns(int transferHeading) {
    return {{6470}, {6471}, {2741}, {6472, 30}, {2093}, {6473, 30}, {6475}, {transferHeading, 30},
            {2121}, {1977}, {2675}, {6476}};
}

QString YesOrNoText(bool yes) { return yes ? u"Evet"_s : u"Hayır"_s; }

// Writes one sheet through a writer that it doesn't own. The constructor makes the headings; after
// that, each record needs Begin() first and then its remaining values in heading order, and
// Finish() comes once after the last record.
class Table {
public:
    Table(TExcelWriter& sheet, const QString& name, std::initializer_list<Columns> groups) : sheet_(sheet) {
        sheet.ChangeSheetName(1, name);
        sheet.SetRowsHeight(12);
        sheet.SetRowHeight(1, 18);
        for (const Columns& group : groups)
            for (const Column& column : group) AddColumn(column);
    }

    // Begins a row and fills it up to the date of the entry or exit.
    void Begin(const EmploymentRecord& record) {
        const NotifyingWorkplace& workplace = *record.workplace;
        // A workplace without stored credentials gets empty cells here, so the sheet can still be
        // written.
        const PortalCredentials credentials = workplace.credentials.value_or(PortalCredentials());
        // row_ starts at the heading row, so the first record lands in FirstEmploymentRow.
        // Resetting column_ makes the next value go to column 1.
        ++row_;
        column_ = 0;
        Put({workplace.month.company, credentials.userName, credentials.workplaceCode, workplace.fSecurNr});
        PutNumber(workplace.month.year);
        PutNumber(workplace.month.month);
        Put({YesOrNoText(record.transferWorkplaceNumber.has_value()),
             record.transferWorkplaceNumber.value_or(QString()), record.sicilNo, record.adi, record.soyadi,
             record.tcKimlikNo});
        sheet_.WriteToCellAsDate(row_, ++column_, DateToText(record.date));
    }
    void Put(const QStringList& texts) {
        for (const QString& text : texts) sheet_.WriteToCell(row_, ++column_, text);
    }
    void PutNumber(int number) { sheet_.WriteToCellAsNumber(row_, ++column_, QString::number(number)); }

    void Finish() {
        // The frame covers all columns that have a heading, also the empty ones for results.
        // Entries with results have 33 columns, so three records are framed from A2 to AG4.
        sheet_.DrawBorder(u"A2"_s, GetExcelColumnName(columns_) + QString::number(row_));
        sheet_.SetColumnAutoFit(4);
        sheet_.SetColumnAutoFit(6);
    }

private:
    void AddColumn(const Column& column) {
        constexpr int lightGrey = 15;
        const QString name = GetExcelColumnName(++columns_);
        sheet_.SetColumnWidth(columns_, column.width);
        // "@" is Excel's text format. It keeps leading zeros in values such as "007", which Excel
        // would otherwise drop when it reads them as numbers.
        sheet_.SetColumnDataType(name, u"@"_s);
        sheet_.SetColumnAlignment(name, column.isRightAligned ? xlRight : xlLeft, xlCenter);
        sheet_.WriteToCell(1, columns_, GetTextById(column.heading, CommonTextsModule));
        // ExcelRange is given positions that count from 0, while columns_ counts from 1.
        ExcelRange heading(sheet_.Sheet(), {{0, columns_ - 1}, {0, columns_ - 1}});
        heading.SetFont({.size = 12, .bold = true});
        heading.SetHorizontalAlignment(xlLeft);
        heading.SetInteriorColorIndex(lightGrey);
    }

    TExcelWriter& sheet_;
    int columns_ = 0;
    int row_ = FirstEmploymentRow - 1;
    // The column written last, counted from 1; each Put raises it before writing.
    int column_ = 0;
};

QString EducationText(int code) {
    constexpr int unknownText = 6495;  // texts for codes from 2 on follow it
    // Codes 0 and 1 both use text 6495, code 2 uses 6496 and code 7 uses 6501. The code itself
    // stays in front, as in "2-" followed by the text.
    return u"%1-%2"_s.arg(code).arg(GetTextById(unknownText + std::max(code - 1, 0), CommonTextsModule));
}

// Fills the five cells of one period. A document kind that is a number is written as one, so "01"
// becomes 1; an empty or other text is written unchanged.
void PutPeriod(Table& table, const ExitPeriod& period) {
    bool isNumber = false;
    const int kind = period.documentKind.toInt(&isNumber);
    isNumber ? table.PutNumber(kind) : table.Put({period.documentKind});
    table.Put({FormatDeclarationAmount(period.wage), FormatDeclarationAmount(period.bonus),
               QString::number(int(period.missingDays)), period.missingReason});
}

}  // namespace

XmlDocument EmploymentXml(std::span<const zelSrvEmpInRec> entries) {
    // The workplace comes from the first record, so `entries` must not be empty.
    const XmlDocument xml = CreateXmlOfWorkplace(u"SGK4AISEGIRIS"_s, *entries.front().workplace);
    for (const zelSrvEmpInRec& entry : entries)
        AddPerson(xml, entry, u"ISEGIRISTARIHI")
            .SetAttribute(u"SIGORTAKOLU", QString::number(entry.sigTur))
            .SetAttribute(u"OZURLUKODU", YesOrNoLetter(entry.isDisabled))
            .SetAttribute(u"ESKIHUKUMLU", entry.esHukumlu)
            .SetAttribute(u"OGRENIMKODU", u"0")
            .SetAttribute(u"MEZUNIYETYILI", u"0")
            .SetAttribute(u"MEZUNIYETBOLUMU", u"")
            .SetAttribute(u"CSGBISKOLU", entry.workplace->csgbCode)
            .SetAttribute(u"MESLEKKODU", entry.meslekKodu.left(7))
            .SetAttribute(u"GOREVKODU", WorkerDutyCode.right(1));
    return xml;
}

XmlDocument EmploymentXml(std::span<const zelSrvEmpOutRec> exits) {
    const XmlDocument xml = CreateXmlOfWorkplace(u"SGK4AISTENCIKIS"_s, *exits.front().workplace);
    for (const zelSrvEmpOutRec& exit : exits) {
        const XmlElement person = AddPerson(xml, exit, u"ISTENCIKISTARIHI")
                                      .SetAttribute(u"MESLEKKODU", exit.meslekKodu.left(7))
                                      .SetAttribute(u"ISTENAYRILISNEDENI", exit.ayrilisNeden)
                                      .SetAttribute(u"CSGBISKOLU", exit.workplace->csgbCode)
                                      .SetAttribute(u"UCRETYUZDEUSULU", u"H");
        // An employee who wasn't on the payroll in the month before has no document kind there, so
        // the XML repeats the current one: empty and "1" give "1" for both periods. The request to
        // SGK's service sends 0 in this case.
        const QString& kindBefore = exit.previous.documentKind;
        AddPeriod(person, u"ONCEKIDONEM", exit.previous, kindBefore.isEmpty() ? exit.current.documentKind : kindBefore);
        AddPeriod(person, u"BULUNDUGUMUZDONEM", exit.current, exit.current.documentKind);
    }
    return xml;
}

void WriteEmploymentSheet(TExcelWriter& sheet, std::span<const zelSrvEmpInRec> entries, bool withResults) {
    // Twelve leading columns and these twelve make 24, so the results begin at column 25.
    // FirstEntryResultColumn must change together with either list.
    const Columns own = {{6477}, {6478, 15, true}, {6479}, {6480},     {6481}, {6482},
                         {6483}, {6484, 22},       {6485}, {6486, 20}, {6489}, {6488, 18, true}};
    const Columns results = {{2200, 15, true}, {6490, 40}, {4233, 15, true}, {2596, 40}, {5238, 20},
                             {6491, 20},       {6492, 25}, {6493, 20},       {6494, 20}};
    Table table(sheet, u"IseGiris"_s, {LeadingColumns(6474), own, withResults ? results : Columns()});
    for (const zelSrvEmpInRec& entry : entries) {
        table.Begin(entry);
        // Begin() has already filled the first column of `own` with the date, so eleven values
        // follow here. The number of days stays blank for full-time employees.
        table.Put({QString::number(entry.sigTur), entry.meslekKodu, YesOrNoText(entry.isDisabled),
                   YesOrNoText(entry.esHukumlu == u"E"), WorkerDutyCode.toString(), entry.workplace->csgbCode,
                   EducationText(entry.ogrKodu), u"0"_s, QString(), YesOrNoText(entry.isPartTime),
                   entry.isPartTime ? QString::number(entry.az30Gun) : QString()});
    }
    table.Finish();
}

void WriteEmploymentSheet(TExcelWriter& sheet, std::span<const zelSrvEmpOutRec> exits, bool withResults) {
    const Columns own = {{6524, 18}, {6525, 20}, {6479}, {6483}};
    // Five columns for the month before, then five for the month of the exit, in the order of the
    // two PutPeriod() calls. With twelve leading columns and four own ones this makes 26, which is
    // why FirstExitResultColumn is 27.
    const Columns periods = {{6532, 30, true}, {6533, 32, true}, {6534, 30, true}, {6535, 35, true}, {6531, 35, true},
                             {6526, 35, true}, {6527, 40, true}, {6528, 40, true}, {6529, 42, true}, {6530, 42, true}};
    const Columns results = {{2200, 15, true}, {6490, 60}, {4233, 20, true}, {2596, 60}, {5238, 25},
                             {6491, 20},       {6536, 30}, {6493, 25},       {6494, 30}, {6537, 40}};
    Table table(sheet, u"IstenCikis"_s, {LeadingColumns(6523), own, periods, withResults ? results : Columns()});
    for (const zelSrvEmpOutRec& exit : exits) {
        table.Begin(exit);
        table.Put({exit.ayrilisNeden, exit.meslekKodu, exit.workplace->csgbCode});
        PutPeriod(table, exit.previous);
        PutPeriod(table, exit.current);
    }
    table.Finish();
}
