#pragma once

#include "module/inputs/travel/harcirah_olustur_form.form.h"
#include "module/selection/zuvu_on_sorgu_form_ek2.h"

// Program 202: writes the travel allowances for the month's trips into the payroll lines.
class THarcOlusFrm : public TZuvuOnSorguFormEk2, public THarcOlusFrmComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk2::TZuvuOnSorguFormEk2;

    // Shows a message and returns null if the company has no table of travel allowances.
    static TForm* Open(const ProgramStart& start);

    void FormCreate(TObject* Sender);
    void FormActivate(TObject* Sender);
    void NetBrutClick(TObject* Sender);
    void Ulke__1Exit(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);

private:
    bool IsNet() const;
    int ExemptionKind() const;
};
