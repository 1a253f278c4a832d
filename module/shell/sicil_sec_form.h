#pragma once

#include "module/shell/pchild_form.h"
#include "module/shell/sicil_sec_form.form.h"

// Databases with personnel files show the employees of all companies in a view of its own, OZLUK_SICIL.
bool HasPersonnelFiles();

// Picks an employee of any company. One of another company is left for the host, which then changes to it: the result
// is OK. One of the current company is for the form below.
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
