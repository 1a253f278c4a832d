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
    // The table and column from which the keys are selected. By default the changed table and its key.
    QString QueryTableName, QueryPrimaryField;

    void FormCreate(TObject* Sender);
    void FormShow(TObject* Sender);
    void FormActivate(TObject* Sender);
    void HelpButton1Click(TObject* Sender);
    void ChangeBtn2Click(TObject* Sender) override;

protected:
    // `captions` name the columns of Kisit_Query, of which the first cannot be changed.
    void NameColumns(const QString& heading, const QStringList& captions);
    // A condition that limits both the rows searched for keys and the rows that are changed.
    QString RowCondition;

private:
    bool CopyConfirmedRestrictions();
    QString BuildKeySelect() const;
    // The WHERE clause for the rows to change; empty for all rows.
    QString BuildCondition();
    void Change(const QString& assignments);
};

// The same for a scale, of which only the rows of the current month are changed.
class TScaleQuickChangeForm : public THizliDegForm {
    Q_OBJECT

public:
    using THizliDegForm::THizliDegForm;

    void ChangeBtn2Click(TObject* Sender) override;
};
