/*
 * Declares the form that turns a typed month and two wage codes into a DifferenceRun and carries
 * it out; the handlers start the work and the private methods do it.
 */
#pragma once

#include "module/shell/pchild_form.h"
#include "module/entry/fark_hes_form.form.h"

class BatchRun;
struct DifferenceRun;

// Calculates what employees are owed for a past month.
class TFarkHesForm : public TPFormChild, public TFarkHesFormComponents {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;

    void FormCreate(TObject* Sender);
    void FormShow(TObject* Sender);
    void HesKod1_RehClick(TObject* Sender);
    void HesKod2_RehClick(TObject* Sender);
    void TamamClick(TObject* Sender);

private:
    void HesKodReh(TZelEdit& code);
    DifferenceRun ReadEnteredRun();
    void Calculate(BatchRun& run, const DifferenceRun& wanted);

    // Both stay 0 until ReadEnteredRun stores a month.
    quint16 farkay = 0;
    quint16 farkyil = 0;
};
