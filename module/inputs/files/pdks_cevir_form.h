#pragma once

#include "module/inputs/files/pdks_cevir_form.form.h"
#include "module/shell/pchild_form.h"

// Program 54: imports a time-attendance system's file into the month's payroll lines.
class Tpdkscev : public TPFormChild, public TpdkscevComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    void FormCreate(TObject* Sender);
    void FormActivate(TObject* Sender);
    void pdRehClick(TObject* Sender);
    void pdBtnClick(TObject* Sender);
    void Button1Click(TObject* Sender);
    void iptalClick(TObject* Sender);
};
