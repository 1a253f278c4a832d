/*
 * Declares a form whose field handlers load an employee and a dependant, and whose print handler
 * writes them onto one page.
 */
#pragma once

#include "module/selection/graphic_form.h"
#include "module/selection/zuvu_on_sorgu_form.h"
#include "module/sgk_forms/vizite_liste.form.h"

// Programs 172 to 174: the papers that an employee, or a member of his family, takes to SGK's doctor.
class TViziteListe : public TZuvuOnSorguForm, public TViziteListeComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguForm::TZuvuOnSorguForm;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
    void RehberBtn1Click(TObject* Sender);
    void SicilnoExit(TObject* Sender);
    void YakderExit(TObject* Sender);
    void Vizite_SaatExit(TObject* Sender);
    void KazatarihExit(TObject* Sender);

private:
    // Returns false if the typed number has no employee. The queries are replaced in either case.
    bool ReadEmployee();
    void ReadDependant();
    void ShowValidity();

    void AddWorkplaceParams(FormPage page) const;
    // Needs the rows loaded by ReadEmployee.
    void AddInsuredParams(FormPage page) const;
    // Needs the row loaded by ReadDependant.
    void AddDependantParams(FormPage page) const;
    void AddAccidentParams(FormPage page) const;
};
