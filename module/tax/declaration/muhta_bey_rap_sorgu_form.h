#pragma once

#include "module/selection/zuvu_on_sorgu_form.h"
#include "module/tax/declaration/muhta_bey_rap_sorgu_form.form.h"

// Program 268: writes the information about each workplace that the withholding declaration needs to a file.
class TMuhtaBeyRapSorguForm : public TZuvuOnSorguForm, public TMuhtaBeyRapSorguFormComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguForm::TZuvuOnSorguForm;

    void FormCreate(TObject* Sender);
    void btnBrowseBtnClick(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);

private:
    bool isText_ = false;  // text format was chosen in the file dialog
};
