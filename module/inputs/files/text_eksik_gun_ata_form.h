/*
 * Declares the window for the missing-days import: its handlers choose the file, look up the
 * default reason's description and start the transfer.
 */
#pragma once

#include "module/inputs/files/text_eksik_gun_ata_form.form.h"
#include "module/shell/pchild_form.h"

// Program 252: reads absences from a file into the leave entries.
class TTextDosyadanEksikGunAtaForm : public TPFormChild, public TTextDosyadanEksikGunAtaFormComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    void FormCreate(TObject* Sender);
    void FormActivate(TObject* Sender);
    void NedenKodExit(TObject* Sender);
    void btnBrowseClick(TObject* Sender);
    void TransferClick(TObject* Sender);
    void IptalClick(TObject* Sender);
};
