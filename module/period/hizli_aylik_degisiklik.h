#pragma once

#include "module/period/hizli_aylik_degisiklik.form.h"
#include "module/period/p_hizli_deg_form.h"

// Changes the wages and the other monthly fields of many employees.
class THizliAylikDegisiklik : public TPHizliDegForm, public THizliAylikDegisiklikComponents {
    Q_OBJECT

public:
    using TPHizliDegForm::TPHizliDegForm;

    void FormCreate(TObject* Sender);
    void FormActivate(TObject* Sender);

protected:
    QString ObjectionTo(const QString& column, const QString& value) override;
    void Change(BatchRun& run, QuickChange change) override;
};
