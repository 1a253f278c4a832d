/*
 * Hooks into its base form by two overrides: one returns a text for a column and value, the other
 * applies a change within a batch run.
 */
#pragma once

#include "module/period/hizli_degisiklik.form.h"
#include "module/period/p_hizli_deg_form.h"

// Changes fields of many employees' cards.
class THizliDegisiklik : public TPHizliDegForm, public THizliDegisiklikComponents {
    Q_OBJECT

public:
    using TPHizliDegForm::TPHizliDegForm;

    void FormCreate(TObject* Sender);
    void FormActivate(TObject* Sender);

protected:
    QString ObjectionTo(const QString& column, const QString& value) override;
    void Change(BatchRun& run, QuickChange change) override;
};
