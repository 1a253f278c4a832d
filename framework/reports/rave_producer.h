#pragma once

#include "platform/components/collection.h"
#include "platform/components/component.h"

// A cell in the spreadsheet template of a form, counted from 1. A value without a cell isn't written to the
// spreadsheet.
struct TemplateCell {
    int row = 0;
    int column = 0;
};

// The value of the form field `Name`.
class TReportParam : public TCollectionItem {
    Q_OBJECT

public:
    void Assign(TPersistent* source) override;  // doesn't copy the cells

    QString Name;
    QString Value;
    int FirstPageRow = 0;
    int FirstPageColumn = 0;
    int OtherPageRow = 0;
    int OtherPageColumn = 0;
};

class TReportParams : public TCollectionOf<TReportParam> {
public:
    using TCollectionOf::TCollectionOf;
    TReportParam* GetReportParam(int index) const { return Item(index); }
    void SetReportParam(int index, TReportParam* param) { Item(index)->Assign(param); }

    //   page->Params()->AddParam(u"Yili"_s, year, {.row = 3, .column = 17});
    void AddParam(const QString& name, const QString& value, TemplateCell cell = {}) {
        AddParam(name, value, cell, cell);
    }
    void AddParam(const QString& name, const QString& value, TemplateCell firstPage, TemplateCell otherPages);
};

// A page of values. It is printed with the page of the design that has its Name, or else with the one that has its
// CloneRef.
class TRavePage : public TCollectionItem {
    Q_OBJECT

public:
    void Assign(TPersistent* source) override;
    TReportParams* Params() { return &params_; }

    QString Name;
    QString IsCloneTemp;
    QString CloneRef;

private:
    TReportParams params_{this};
};

class TRavePages : public TCollectionOf<TRavePage> {
public:
    using TCollectionOf::TCollectionOf;
    TRavePage* GetRavePage(int index) const { return Item(index); }
    void SetRavePage(int index, TRavePage* page) { Item(index)->Assign(page); }
};

class TRaveReport : public TCollectionItem {
    Q_OBJECT

public:
    void Assign(TPersistent* source) override;
    TRavePages* ReportPages() { return &pages_; }
    void SetReportPages(TRavePages* pages) { pages_.Assign(pages); }

private:
    TRavePages pages_{this};
};

class TRaveReports : public TCollectionOf<TRaveReport> {
public:
    using TCollectionOf::TCollectionOf;
    TRaveReport* GetRaveReport(int index) const { return Item(index); }
    void SetRaveReport(int index, TRaveReport* report) { Item(index)->Assign(report); }
};

// Collects the values of an official form page by page, and prints them with the form's design (form_design.h).
class TZelRaveProducer : public TComponent {
    Q_OBJECT
    Q_PROPERTY(QString ResourceName MEMBER ResourceName)
    Q_PROPERTY(TRavePrintOption PrintOption MEMBER PrintOption)
    Q_PROPERTY(QString Title MEMBER Title)
    Q_PROPERTY(QString ResourceDLL MEMBER ResourceDLL)
    Q_PROPERTY(int NumberOfCopy MEMBER NumberOfCopy)
    Q_PROPERTY(QString InternalResName MEMBER InternalResName)
    Q_PROPERTY(bool PrinterSetup MEMBER PrinterSetup)
    Q_PROPERTY(double UserDeltaY MEMBER UserDeltaY)
    Q_PROPERTY(double UserDeltaX MEMBER UserDeltaX)

public:
    enum TRavePrintOption { rpoPrintPreview, rpoPrint, rpoExcel, rpoWord };  // the last two save a PDF
    Q_ENUM(TRavePrintOption)

    explicit TZelRaveProducer(TComponent* owner = nullptr) : TComponent(owner) {}

    TRaveReports* RaveReports() { return &reports_; }
    void SetRaveReports(TRaveReports* reports) { reports_.Assign(reports); }

    QString GetXMLData() const;
    void RunReport();
    // Runs the report, and also writes each page into a copy of the spreadsheet template. If the template has two
    // sheets, the first page goes to the first sheet and all others to the second. Raises an error if the file can't be
    // saved.
    void RunReportAndExportXls(const QString& keyName, const QString& exportFullPath, const QString& resourceDLLName,
                               int noOfRowsPerPageToCopy, int noOfRowsPerOtherPageToCopy);

    QString ResourceName;  // name of the design, unless InternalResName is set
    TRavePrintOption PrintOption = rpoPrint;
    QString Title;
    QString ResourceDLL;
    int NumberOfCopy = 1;
    QString InternalResName;
    bool PrinterSetup = false;
    double UserDeltaY = 0;  // shift of all pages in millimetres
    double UserDeltaX = 0;

private:
    TRaveReports reports_{this};
};
