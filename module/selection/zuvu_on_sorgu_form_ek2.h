#pragma once

#include "module/selection/zuvu_on_sorgu_form.h"
#include "module/selection/zuvu_on_sorgu_form_ek2.form.h"

// Asks which employees of the current company a program is for. It includes those who have entered by the end of the
// current month or, if that is later, of the month up to which leave was given.
class TZuvuOnSorguFormEk2 : public TZuvuOnSorguForm, public TZuvuOnSorguFormEk2Components {
    Q_OBJECT

public:
    using TZuvuOnSorguForm::TZuvuOnSorguForm;

    void FormCreate(TObject* Sender);
    void OnSorguExit(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
    void sicilno1Exit(TObject* Sender);
    void sicilno2Enter(TObject* Sender);
    void GorevRClick(TObject* Sender);

    void Kolaykisitlar();

private:
    TDateTime LatestEntryDate() const;
};
