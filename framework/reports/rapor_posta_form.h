#pragma once

#include "framework/forms/basis_zel_form.h"
#include "framework/reports/rapor_posta_form.form.h"

class IRaporBook;
class TBasisRaporForm;

// Asks for the recipients, and mails them the report as a spreadsheet.
void RaporPostala(const TBasisRaporForm& report);

class TRaporPostaForm : public TBasisZelForm, public TRaporPostaFormComponents {
    Q_OBJECT

public:
    using TBasisZelForm::TBasisZelForm;

    IRaporBook* Book = nullptr;

    void GonderClick(TObject* Sender);
};
