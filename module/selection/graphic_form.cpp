/*
 * Builds the pages of a report in memory and then hands them to the report producer. The
 * constructor adds the one report to which the pages belong, AddPage and AddClone append to it,
 * and the FormPage they return writes named values into the parameters of its page. Print comes
 * last: it ends the progress display, takes the output options from the selection form and runs
 * the report, with a spreadsheet if one was asked for.
 */
#include "module/selection/graphic_form.h"

#include <QFileInfo>

#include "framework/controls/zel_edit.h"
#include "module/shell/batch_window.h"
#include "framework/reports/on_sorgu_form.h"
#include "module/selection/print_offsets.h"
#include "platform/controls/speed_button.h"
#include "platform/controls/standard.h"

void FormPage::Add(const QString& name, const QString& value, TemplateCell cell) const {
    Params().AddParam(name, value, cell);
}

void FormPage::Mark(const QString& name, bool isSet, TemplateCell cell) const {
    Add(name, isSet ? u"X"_s : u" "_s, cell);
}

void FormPage::AddBoxes(const QString& name, const QString& text, int count, TemplateCell first, int step) const {
    // Adds a value for each box, even past the end of the text, where mid returns an empty string.
    // The text "12" with count 3, first column 5 and step 2 gives "1" in column 5, "2" in column 7
    // and an empty value in column 9.
    for (int i = 0; i < count; ++i)
        Add(name + QString::number(i + 1), text.mid(i, 1), {first.row, first.column + i * step});
}

void FormPage::AddDateParts(const QString& name, TDateTime date) const {
    const DateParts parts = DecodeDate(date);
    Add(name + u"Gun"_s, QString::number(parts.day).rightJustified(2, u'0'));
    Add(name + u"Ay"_s, QString::number(parts.month).rightJustified(2, u'0'));
    Add(name + u"Yil"_s, QString::number(parts.year));
}

GraphicForm::GraphicForm(const QString& design, const QString& title) : filling_(std::in_place, title) {
    ZelRave.InternalResName = design;
    ZelRave.Title = title;
    // Pages() reads report 0, so it must exist before a page is added or counted.
    ZelRave.RaveReports()->Add();
}

FormPage GraphicForm::AddPage() {
    const QString first = u"PAGE1"_s;
    return PageCount() == 0 ? AddPage(first, true) : AddClone(u"PAGE"_s + QString::number(PageCount() + 1), first);
}

FormPage GraphicForm::AddPage(const QString& name, bool isTemplate) {
    WorkProgress::Step(u"Doldurulan sayfa"_s, PageCount() + 1);
    TRavePage& page = *Pages().Add();
    page.Name = name;
    page.IsCloneTemp = isTemplate ? u"E"_s : u"H"_s;
    return FormPage(page);
}

FormPage GraphicForm::AddClone(const QString& name, const QString& of) {
    const FormPage page = AddPage(name, false);
    // AddPage has just appended the page, so it is the last one.
    Pages().Item(PageCount() - 1)->CloneRef = of;
    return page;
}

FormPage GraphicForm::PageAt(int index) { return FormPage(*Pages().Item(index)); }
int GraphicForm::PageCount() { return Pages().Count(); }

void GraphicForm::Print(TOnSorguForm& selection, const TPrintOffsets* offsets, const FormExport& spreadsheet) {
    constexpr int toPrinter = 1;
    // Ends the progress display before the status line is written or the report runs, also when
    // there are no pages.
    filling_.reset();
    if (PageCount() == 0) return ShowStatus(selection, u"Kısıtlara uygun kayıt bulunamadı."_s);
    ShowStatus(selection, {});
    const bool prints = selection.EkranYazici->ItemIndex() == toPrinter;
    ZelRave.PrintOption = prints ? TZelRaveProducer::rpoPrint : TZelRaveProducer::rpoPrintPreview;
    ZelRave.NumberOfCopy = std::max(selection.Kopya->AsInteger(), 1);
    ZelRave.PrinterSetup = selection.YaziciAyar->Checked();
    ZelRave.UserDeltaX = offsets ? offsets->DeltaX() : 0;
    ZelRave.UserDeltaY = offsets ? offsets->DeltaY() : 0;
    const QString file = spreadsheet.key.isEmpty() ? QString() : selection.ChosenFile(*selection.ExcelDosya);
    if (file.isEmpty()) return ZelRave.RunReport();
    ZelRave.RunReportAndExportXls(spreadsheet.key, FileOfCompany(file, spreadsheet.company), u"MirExcelGr.dll"_s,
                                  spreadsheet.rowsPerPage, spreadsheet.rowsPerOtherPage);
}

QString FileOfCompany(const QString& path, const QString& company) {
    // Only the file name is split off, so the folder stays as it was: "out/list.xls" for the
    // company "0/1" becomes "out/0_1list.xls".
    const QString name = QFileInfo(path).fileName();
    // A company's code may contain a slash, which must not lead into another folder.
    return path.chopped(name.size()) + QString(company).replace(u'/', u'_').replace(u'\\', u'_') + name;
}

void ShowGraphicOutputOnly(TOnSorguForm& selection, bool hasSpreadsheet) {
    selection.tsOlcek->SetTabVisible(false);
    for (TControl* control : std::initializer_list<TControl*>{
             selection.LandScape, selection.HeaderFooter, selection.TaslakPanel, selection.TextDosya_L,
             selection.TextDosya, selection.HTMLDosya_L, selection.HTMLDosya, selection.PdfDosya_L, selection.PdfDosya,
             selection.PdfPassWordEdit_L, selection.PdfPassWordEdit, selection.imgShowPass, selection.cbSignFiles})
        control->Hide();
    if (!hasSpreadsheet) selection.DosyaPanel->Hide();
}
