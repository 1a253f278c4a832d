/*
 * Remembers the chosen printer by name and asks the spooler for the current list whenever it is
 * needed.
 */
#include "platform/printing/printer.h"

#include "moc_printer.cpp"
#include "platform/printing/printer_choice_form.h"
#include "platform/printing/spooler.h"

TPrinter& Printer() {
    static TPrinter printer;
    return printer;
}

QStringList TPrinter::Printers() const { return Spooler::Current().Queues(); }
int TPrinter::PrinterIndex() const { return int(Printers().indexOf(Name())); }
// An index past the end also gives an empty name, which means the default printer.
void TPrinter::SetPrinterIndex(int index) { chosen_ = index < 0 ? QString() : Printers().value(index); }
QString TPrinter::Name() const { return chosen_.isEmpty() ? Printers().value(0) : chosen_; }

bool TPrinterSetupDialog::Ask() { return TPrinterChoiceForm::Ask(nullptr); }
bool TPrintDialog::Ask() { return TPrinterChoiceForm::Ask(this); }
