#pragma once

#include "platform/runtime/text.h"

class TBasisRaporForm;
class TOnSorguForm;
class TWinControl;

// What reports can do beyond being run. Each enters itself here; while one is missing, the forms hide its commands.

// Selections that users keep under a name. They reach the form's state through GetData and SetData.
class IReportTemplates {
public:
    virtual QByteArray SerializeOptions(TOnSorguForm& form) = 0;  // with their values
    virtual bool Save(TOnSorguForm& form) = 0;                    // false when the user gave up
    virtual void Read(TOnSorguForm& form) = 0;
    virtual void ListDates(TOnSorguForm& form, qint32 templateHandle) = 0;
    virtual bool HasDefault(const TOnSorguForm& form) = 0;
    virtual void ShowInformation(TOnSorguForm& form) = 0;
    virtual void Schedule(TOnSorguForm& form) = 0;

protected:
    ~IReportTemplates() = default;
};
extern IReportTemplates* ReportTemplates;

// Finished reports that are kept to be opened again.
class ISavedResults {
public:
    virtual bool SaveRapor(TBasisRaporForm& report, const QString& description) = 0;
    virtual void ShowHistory(TOnSorguForm& form, TWinControl& page) = 0;  // each time the page is shown

protected:
    ~ISavedResults() = default;
};
extern ISavedResults* SavedResults;

// Columns that users add to the report of a template.
class IUserColumns {
public:
    virtual bool HasTemplate(TBasisRaporForm& report) = 0;
    virtual void Validate(TBasisRaporForm& report, int sheet, int row, int col, const QString& value) = 0;
    virtual void WriteResultsToRaporBook(TBasisRaporForm& report) = 0;
    virtual void ShowWizard(TBasisRaporForm& report) = 0;

protected:
    ~IUserColumns() = default;
};
extern IUserColumns* UserColumns;

// How many results the company keeps of each report; 0 for as many as users save, -1 where none are kept.
int KeptResultCount();
