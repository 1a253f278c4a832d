/*
 * Declares the occupation window, which a program start opens through static functions.
 */
#pragma once

#include "module/records/frm_meslek_kod_giris.form.h"
#include "module/records/pgrup_form.h"

struct ProgramStart;

// Window for the occupation codes.
class TfrmMeslekKodGiris : public TPGrupForm, public TfrmMeslekKodGirisComponents {
    Q_OBJECT

public:
    using TPGrupForm::TPGrupForm;

    static TfrmMeslekKodGiris* Open(const ProgramStart& start);
    // The captions, the table and the program number are fixed at creation, since FormCreate
    // already needs the captions.
    static TfrmMeslekKodGiris* Grup_kod_giris(TComponent* AOwner, const QString& table, const QString& caption,
                                              int program, const QString& codeCaption, const QString& nameCaption);

    void FormCreate(TObject* Sender);
    void Excel1Click(TObject* Sender);
};
