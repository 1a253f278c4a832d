#pragma once

#include <optional>

#include "framework/reports/rave_producer.h"
#include "platform/controls/work_progress.h"
#include "platform/runtime/date_time.h"

class TOnSorguForm;
class TPrintOffsets;

// Collects the values of one page. It must not be used after its GraphicForm is gone.
class FormPage {
public:
    explicit FormPage(TRavePage& page) : page_(&page) {}

    void Add(const QString& name, const QString& value, TemplateCell cell = {}) const;
    void Mark(const QString& name, bool isSet, TemplateCell cell = {}) const;  // "X" or a blank
    // Adds the characters of a text one by one as NAME1, NAME2, … In the spreadsheet they are `step` columns apart.
    void AddBoxes(const QString& name, const QString& text, int count, TemplateCell first = {}, int step = 0) const;
    // Adds NAMEGun and NAMEAy, the day and month with two digits, and NAMEYil, the year.
    void AddDateParts(const QString& name, TDateTime date) const;

    TReportParams& Params() const { return *page_->Params(); }

private:
    TRavePage* page_;
};

// The template of a form's spreadsheet, and how many of its rows make a page.
struct FormExport {
    QString key;
    int rowsPerPage = 0;
    int rowsPerOtherPage = 0;  // on the second sheet, if the template has two
    QString company;           // set when each company gets a file of its own
};

// One run of an official form. Create a new object for each run, so that a failed one leaves no pages to the next.
// Until Print is called, it shows its progress, and the user may cancel: see WorkProgress.
//
//   GraphicForm form(u"SigBildirim"_s, title);
//   for (const TXQuery& row : Rows(*stquery)) form.AddPage().Add(u"adi"_s, Text(row, u"ADI"), {20, 16});
//   form.Print(*this, Koordinat, {u"SigortaliBildirimBelgesi"_s, 108});
class GraphicForm {
public:
    GraphicForm(const QString& design, const QString& title);

    FormPage AddPage();  // PAGE1, and then its clones PAGE2, PAGE3, …
    FormPage AddPage(const QString& name, bool isTemplate);
    FormPage AddClone(const QString& name, const QString& of);
    FormPage PageAt(int index);  // from 0
    int PageCount();

    // Prints to the screen or the printer, as chosen on the selection's print page, and into the spreadsheet that is
    // named there. Without pages the status line says that there is nothing to print.
    void Print(TOnSorguForm& selection, const TPrintOffsets* offsets = nullptr, const FormExport& spreadsheet = {});

    TZelRaveProducer ZelRave;

private:
    TRavePages& Pages() { return *ZelRave.RaveReports()->Item(0)->ReportPages(); }

    std::optional<WorkProgress> filling_;
};

// Returns the path for one company's file when each company gets its own: the company's code comes before the file name
// that was entered.
QString FileOfCompany(const QString& path, const QString& company);

// To be called in FormCreate: hides the options on the print page that only lists use.
void ShowGraphicOutputOnly(TOnSorguForm& selection, bool hasSpreadsheet);
