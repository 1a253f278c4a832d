#pragma once

#include "module/records/harcama.form.h"
#include "module/shell/table_editor_form.h"

// The total of the receipts that each employee has handed in, and the income tax refund that he gets for them.
class Tharcama : public TTableEditorForm, public TharcamaComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    bool SicFatTut = false;  // the employee has a current employee month, which stores the total too

    void FormCreate(TObject* Sender);
    void harc_dsDataChange(TObject* Sender, TField* Field);
    void sicil_noExit(TObject* Sender);
    void SicRehBtnClick(TObject* Sender);
    void HarcamaToplamiChange(TObject* Sender);
    void HarcamaToplamiExit(TObject* Sender);
    void golgeEnter(TObject* Sender);
    void harcBeforePost(TObject* Sender);
    void harcAfterPost(TObject* Sender);
    void ListeWriteData(int Row);

private:
    void WriteTotalToCard();

    bool isShowing_ = false;
};
