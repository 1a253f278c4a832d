/*
 * Declares the window that passes a file, an item and the chosen options to the import. Its event
 * handlers are public, while the helpers that read and check the item stay private.
 */
#pragma once

#include "module/inputs/files/text_puantaj_ata_form.form.h"
#include "module/inputs/line_writes.h"
#include "module/shell/pchild_form.h"

// Program 135: imports one number for each employee into his payroll line of one item.
class TTextDosyadanPuantajAtaForm : public TPFormChild, public TTextDosyadanPuantajAtaFormComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    void FormCreate(TObject* Sender);
    void FormActivate(TObject* Sender);
    void kyksChange(TObject* Sender);
    void kyknoExit(TObject* Sender);
    void kykno_rehberClick(TObject* Sender);
    void btnBrowseClick(TObject* Sender);
    void TransferClick(TObject* Sender);
    void IptalClick(TObject* Sender);

private:
    ItemKey Item() const;
    bool ShowItemName();
    void CheckItem();
};
