#pragma once

#include "platform/runtime/text.h"

class TBasisRaporForm;
class TOnSorguForm;
class TWinControl;

// Optional features of reports. Each one stores itself in the pointer below its class. Without it the forms hide its
// commands.

// Templates: selections that users save under a name. They read and set the state of the form through GetData and
// SetData.
class IReportTemplates {
public:
    virtual QByteArray SerializeOptions(TOnSorguForm& form) = 0;  // all options of the form with their values
    virtual bool Save(TOnSorguForm& form) = 0;                    // false if the user cancelled
    virtual void Read(TOnSorguForm& form) = 0;
    virtual void ListDates(TOnSorguForm& form, qint32 templateHandle) = 0;
    virtual bool HasDefault(const TOnSorguForm& form) = 0;
    virtual void ShowInformation(TOnSorguForm& form) = 0;
    virtual void Schedule(TOnSorguForm& form) = 0;

protected:
    ~IReportTemplates() = default;
};
extern IReportTemplates* ReportTemplates;

// Saves finished reports, so that users can open them again.
class ISavedResults {
public:
    virtual bool SaveRapor(TBasisRaporForm& report, const QString& description) = 0;
    virtual void ShowHistory(TOnSorguForm& form, TWinControl& page) = 0;  // called each time the page is shown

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

// How many results of each report the company keeps. 0: as many as users save themselves; -1: results are not kept.
int KeptResultCount();
