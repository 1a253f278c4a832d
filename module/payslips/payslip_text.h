#pragma once

#include "module/payslips/payslip.h"
#include "module/payslips/payslip_options.h"

// Payslips and summaries as lines of fixed width. In the line printer's code page, ³ and Ä are vertical and horizontal
// bars.

// The payslip that is printed on an envelope, either a pre-printed form or plain paper.
QStringList EnvelopeLines(const Payslip& slip, const PayslipOptions& options);
QStringList A4Lines(const Payslip& slip, const PayslipOptions& options);

// Replaces placeholders in the note, such as *ADI*, by the employee's values.
QString ExpandFooterNote(QString note, const Payslip& slip);
