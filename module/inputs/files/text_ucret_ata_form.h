/*
 * Declares the window for the wage import. It adds event handlers to its components and has no
 * fields of its own.
 */
#pragma once

#include "module/inputs/files/text_ucret_ata_form.form.h"
#include "module/shell/pchild_form.h"

// Program 249: reads new wages from a file.
class TFrmTxtUctAta : public TPFormChild, public TFrmTxtUctAtaComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    void FormCreate(TObject* Sender);
    void sbDosyaClick(TObject* Sender);
    void BtnTransferClick(TObject* Sender);
    void BtnIptalClick(TObject* Sender);
};
