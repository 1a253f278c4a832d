#pragma once

#include "module/entry/hizli_deg_form.form.h"
#include "module/selection/change_wizard_form.h"

// Changes columns of one table with a single statement. The restrictions choose values of its key column, and every
// row with such a key is changed.
class THizliDegForm : public TChangeWizardForm, public ReportSelection, public THizliDegFormComponents {
    Q_OBJECT

public:
    using TChangeWizardForm::TChangeWizardForm;

    QString PrimaryField;
    // Where the keys are chosen from; the table itself and its key unless they are set.
    QString QueryTableName, QueryPrimaryField;

    void FormCreate(TObject* Sender);
    void FormShow(TObject* Sender);
    void FormActivate(TObject* Sender);
    void HelpButton1Click(TObject* Sender);
    void ChangeBtn2Click(TObject* Sender) override;

protected:
    // Of the columns of Kisit_Query, whose first one cannot be changed.
    void NameColumns(const QString& heading, const QStringList& captions);
    // Rows outside it are neither chosen nor changed.
    QString RowCondition;

private:
    bool CopyConfirmedRestrictions();
    QString BuildKeySelect() const;
    // Of the rows that change.
    QString BuildCondition();
    void Change(const QString& assignments);
};

// The same for a scale, of which only the current month changes.
class TScaleQuickChangeForm : public THizliDegForm {
    Q_OBJECT

public:
    using THizliDegForm::THizliDegForm;

    void ChangeBtn2Click(TObject* Sender) override;
};
