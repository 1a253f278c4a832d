#pragma once

#include <optional>

#include "framework/reports/rave_producer.h"
#include "platform/controls/work_progress.h"
#include "platform/runtime/date_time.h"

class TOnSorguForm;
class TPrintOffsets;

// Takes the values of one page, as long as its form lives.
class FormPage {
public:
    explicit FormPage(TRavePage& page) : page_(&page) {}

    void Add(const QString& name, const QString& value, TemplateCell cell = {}) const;
    void Mark(const QString& name, bool isSet, TemplateCell cell = {}) const;  // "X" or a blank
    // A character each as NAME1, NAME2, …; in the spreadsheet they stand so many columns apart.
    void AddBoxes(const QString& name, const QString& text, int count, TemplateCell first = {}, int step = 0) const;
    // NAMEGun and NAMEAy with two digits, and NAMEYil.
    void AddDateParts(const QString& name, TDateTime date) const;

    TReportParams& Params() const { return *page_->Params(); }

private:
    TRavePage* page_;
};

// The template of a form's spreadsheet, and how many of its rows make a page.
struct FormExport {
    QString key;
    int rowsPerPage = 0;
    int rowsPerOtherPage = 0;  // of a template with two sheets
    QString company;           // where each has a file of its own
};

// One run of an official form. Each run makes its own, so that not even a failed one leaves a page to the next. Until
// it prints, it shows its progress and the user may give up: see WorkProgress.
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

    // To the screen or the printer, as the selection's print page says, and into the spreadsheet that it names.
    // Without pages the status line says that there is nothing to print.
    void Print(TOnSorguForm& selection, const TPrintOffsets* offsets = nullptr, const FormExport& spreadsheet = {});

    TZelRaveProducer ZelRave;

private:
    TRavePages& Pages() { return *ZelRave.RaveReports()->Item(0)->ReportPages(); }

    std::optional<WorkProgress> filling_;
};

// Where a run writes one file for each company: its code stands before the name that was entered.
QString FileOfCompany(const QString& path, const QString& company);

// For FormCreate: takes off the print page what only lists heed.
void ShowGraphicOutputOnly(TOnSorguForm& selection, bool hasSpreadsheet);
