#pragma once

#include "module/records/grup_giris.form.h"
#include "module/records/pgrup_form.h"

struct ProgramStart;

// Window for the employees' group codes and five free codes, and for the reasons of missing days and exits.
class TGrupGiris : public TPGrupForm, public TGrupGirisComponents {
    Q_OBJECT

public:
    using TPGrupForm::TPGrupForm;

    static TGrupGiris* Open(const ProgramStart& start);
    static TGrupGiris* Grup_kod_giris(TComponent* AOwner, const QString& table, const QString& caption, int program,
                                      const QString& codeCaption, const QString& nameCaption);

    void FormCreate(TObject* Sender);
    void mnXMLYukleClick(TObject* Sender);

private:
    void OfferSharing();
    int BusinessUnit() const;
};
