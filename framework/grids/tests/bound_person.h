/*
 * Gives the grid tests an object with text, boolean, number and list properties to bind columns
 * to, and a form class whose name becomes part of layout keys.
 */
#pragma once

#include "platform/controls/form.h"
#include "platform/runtime/string_list.h"

class TBoundPerson : public TObject {
    Q_OBJECT
    Q_PROPERTY(QString Adi MEMBER Adi)
    Q_PROPERTY(bool Secili MEMBER Secili)
    Q_PROPERTY(double Ucret MEMBER Ucret)
    Q_PROPERTY(TStringList* Satirlar READ Satirlar)

public:
    QString Adi;
    bool Secili = false;
    double Ucret = 0;
    TStringList* Satirlar() { return &lines_; }

private:
    TStringList lines_;
};

class TfrmX : public TForm {
    Q_OBJECT

public:
    using TForm::TForm;
};
