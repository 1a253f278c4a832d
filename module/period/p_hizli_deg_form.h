#pragma once

#include "module/period/p_hizli_deg_form.form.h"
#include "module/selection/change_wizard_form.h"
#include "module/period/bulk_changes.h"

// Quick changes of the current month's employees. Before the wizard's own pages it has a page with the usual
// restrictions.
class TPHizliDegForm : public TChangeWizardForm, public TPHizliDegFormComponents {
    Q_OBJECT

public:
    using TChangeWizardForm::TChangeWizardForm;

    void FormCreate(TObject* Sender);
    void FormShow(TObject* Sender);
    void FormClose(TObject* Sender, TCloseAction& Action);
    void HizDegPageControlChanging(TObject* Sender, bool& AllowChange);
    void HizDegPageControlChange(TObject* Sender);
    void PriorBtnClick(TObject* Sender);
    void NextBtnClick(TObject* Sender);
    void sicilno1Exit(TObject* Sender);
    void RehberClick(TObject* Sender);
    void ChangeBtn2Click(TObject* Sender) override;

    // Builds the list of restrictions again from the first page.
    void Kolaykisitlar();
    QString RehberIsyeriKisit() const;  // empty when no company is named

protected:
    // A column and its caption, which is a numbered text or the text itself.
    struct Column {
        QStringView name;
        int textNo = 0;
        QStringView caption;
    };
    // The restrictions offer the columns that the first page needs, followed by `otherRestricted`.
    void NameColumns(const QString& table, const QList<Column>& otherRestricted, const QList<Column>& changed);

    virtual void Change(BatchRun& /*run*/, QuickChange /*change*/) {}
    QString ObjectionTo(const QString& column, const QString& value) override;
    void KeyDown(quint16& key, TShiftState shift) override;
    void ShowButtons() override;

private:
    void RestrictRange(int field, const QString& first, const QString& last);
    void Restrict(RestrictionEntry entry);
    QStringList Conditions() const;  // all of which must hold

    QStringList generalConditions_;  // the conditions made from the first page
};
