#pragma once

#include "module/shell/pchild_form.h"
#include "module/shell/sicil_sec_form.form.h"

// Whether the database has personnel files. It then has the view OZLUK_SICIL, which shows the employees of all
// companies.
bool HasPersonnelFiles();

// Picks an employee of any company. If he belongs to another company, the result is mrOk and the host changes to that
// company. Otherwise his number is in `ChosenHere`, for the form that opened this one.
class TSicilSecForm : public TPFormChild, public TSicilSecFormComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    QString ChosenHere;  // the employee's number; empty when nobody of the current company was chosen

    void FormClose(TObject* Sender, TCloseAction& Action);
    void RehberBtn1Click(TObject* Sender);
    void TamamBtnClick(TObject* Sender);
    void IptalBtnClick(TObject* Sender);

private:
    void StoreChoiceForHost(const QString& company) const;
};
