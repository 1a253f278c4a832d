/*
 * Declares the form that keeps an ordered, ticked list of register columns and starts the register
 * from it. Pno is set on creation and steers the other handlers.
 */
#pragma once

#include "module/payslips/register_columns.h"
#include "module/payslips/yatay_bordro.form.h"
#include "module/selection/zuvu_on_sorgu_form_ek.h"

// Programs 140 and 112: the payroll register of the current month, and of a difference payroll.
class TYatay_bordro : public TZuvuOnSorguFormEk, public TYatay_bordroComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    void FormCreate(TObject* Sender);
    void FormShow(TObject* Sender);
    void FormActivate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
    void btnOkuClick(TObject* Sender);
    void cblbAlanlarDragOver(TObject* Sender, TObject* Source, int X, int Y, bool& Accept);
    void cblbAlanlarDragDrop(TObject* Sender, TObject* Source, int X, int Y);
    void cblbAlanlarKeyDown(TObject* Sender, quint16& Key, TShiftState Shift);
    void btnHepsiClick(TObject* Sender);
    void BitBtn2Click(TObject* Sender);

private:
    // Any number but 140 counts as a difference payroll, even the initial 0, so nothing may ask
    // before FormCreate has set Pno.
    bool IsDifference() const { return Pno != 140; }
    void AddColumn(TYatayBrdAlanTip kind, bool ticked);
    void MoveColumn(int from, int to);
    // Returns the number in the field if it lies between least and most, both included; otherwise
    // it refuses the input with the given text.
    int NumberIn(TZelEdit& edit, int least, int most, const QString& refusal);

    int Pno = 0;
    std::vector<TYatayBrdAlanTip> YatayBrdAlanlar;  // one for each item of cblbAlanlar
};
