#pragma once

#include "framework/forms/zel_form.h"
#include "framework/reports/report_selection.h"
#include "module/selection/change_wizard_form.form.h"
#include "platform/data/field_type.h"

class TCustomMaskEdit;

// A line of the restriction list. Its values are as they were typed.
struct RestrictionEntry {
    int field = 0;  // a column's index in Kisit_Query
    TKisitTuru KisitTur = IsEqual;
    QString Value1s, Value2s;
    bool AndOrs = true;  // joined with and, not with or
    bool Nots = true;    // not negated
    QString KisitText;   // empty until the entry is confirmed
};

// A line of the change list.
struct ChangeEntry {
    QString ChangedField;
    QString expression;  // empty until the entry is confirmed
    QString ConstValue;  // as it was typed
    QString AccordingField;
    int HesapTipi = -1;
    int Yuvarla = -1;
    int field = 0;  // a column's index in HizliDeg_Query

    QString ChangedText() const { return expression.isEmpty() ? QString() : ChangedField + u" = "_s + expression; }
};

// Base of the quick change windows: one page restricts the rows, the other gives columns a value or a calculation. A
// derived class names the tables, gives the two queries their columns, fills SahaLB1 and SahaLB2 with a caption for
// each column and HesapTipiCombo with the names of the four calculations, and runs the statement in ChangeBtn2Click.
class TChangeWizardForm : public TZelForm, public TChangeWizardFormComponents {
    Q_OBJECT

public:
    using TZelForm::TZelForm;

    QString HizliDeg_TName;  // the table that is changed
    QString Kisit_TName;     // the table whose columns are restricted
    QStringList Kisit_Fields, Degisecek_Fields;
    QList<TFieldType> Kisit_Field_Types, Degisecek_Field_Types;
    // The entries behind the lines of KisitLB and of ChangeLB.
    QList<RestrictionEntry> Restrictions;
    QList<ChangeEntry> Changes;
    int MaxEntryCount = 66;

    void FormCreate(TObject* Sender);
    void FormShow(TObject* Sender);
    void HizDegPageControlChanging(TObject* Sender, bool& AllowChange);
    void ListKeyPress(TObject* Sender, QChar& Key);

    void IncBtn1Click(TObject* Sender);
    void ExcBtn1Click(TObject* Sender);
    void KisitLBDblClick(TObject* Sender);
    void KisitTurComboChange(TObject* Sender);
    void RehBtnClick(TObject* Sender);
    void OKBtn1Click(TObject* Sender);
    void CancelBtn1Click(TObject* Sender);
    void BrowseBtn1Click(TObject* Sender);

    void IncBtn2Click(TObject* Sender);
    void ExcBtn2Click(TObject* Sender);
    void ChangeLBDblClick(TObject* Sender);
    void ConstValueEditExit(TObject* Sender);
    void OKBtn2Click(TObject* Sender);
    void CancelBtn2Click(TObject* Sender);
    void BrowseBtn2Click(TObject* Sender);

    virtual void ChangeBtn2Click(TObject* /*Sender*/) {}
    void CancelButton1Click(TObject* Sender);

    // Shows the different values of the column that is selected in KisitLB or in ChangeLB.
    void BrowseData(const TListBox& list);
    static int GetFirstSelection(const TListBox& list);  // -1 for none
    QList<ChangeEntry> ConfirmedChanges() const;
    QStringList ConfirmedAssignments() const;  // the confirmed changes, such as "UCRETI = 5"

protected:
    // Returns SQL such as NOT(UCRETI BETWEEN 10.0 AND 20.0). Raises EConvertError for a value that doesn't suit its
    // column.
    virtual QString ConditionOf(const RestrictionEntry& entry) const;
    // Why the column cannot take that value; empty when it can.
    virtual QString ObjectionTo(const QString& /*column*/, const QString& /*value*/) { return {}; }
    // A condition for the rows whose values a list may show: at the head office the views contain all companies.
    QString PermittedRowsCondition() const;
    void AddRestriction(const RestrictionEntry& entry);
    void ClearRestrictions();
    bool IsEditing() const { return editedRestriction_ >= 0 || editedChange_ >= 0; }
    virtual void ShowButtons();  // enables the buttons at the bottom

private:
    void ShowEditors();
    void ShowRestrictionValues();
    TCustomMaskEdit& RestrictionEdit(bool second) const;
    QString RestrictionValue(bool second) const;
    void CheckChangeValue();
    void Calculate(ChangeEntry& entry);

    int editedRestriction_ = -1;
    int editedChange_ = -1;
    QStringList sources_;  // the columns behind the lines of AccordingCombo
};
