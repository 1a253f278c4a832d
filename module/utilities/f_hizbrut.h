#pragma once

#include "module/shell/pchild_form.h"
#include "module/utilities/f_hizbrut.form.h"

// Program 186: finds the gross wage of everybody whose wage is agreed as net.
class TF_hizbrut : public TPFormChild, public TF_hizbrutComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    void FormActivate(TObject* Sender);
    void Button1Click(TObject* Sender);
    void iptalbtnClick(TObject* Sender);
};
