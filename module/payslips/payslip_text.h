#pragma once

#include "module/payslips/payslip.h"
#include "module/payslips/payslip_options.h"

// A payslip or a summary as lines of fixed width. ³ and Ä are the bars of the line printer's code page.

// The envelope, for pre-printed forms and for plain paper.
QStringList EnvelopeLines(const Payslip& slip, const PayslipOptions& options);
QStringList A4Lines(const Payslip& slip, const PayslipOptions& options);

// The note with the employee's values in the place of *ADI* and its like.
QString ExpandFooterNote(QString note, const Payslip& slip);
