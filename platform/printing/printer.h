#pragma once

#include "platform/controls/dialogs.h"

enum TPrinterOrientation { poPortrait, poLandscape };

// The printer that the program prints on, and how. For the window thread only.
class TPrinter {
public:
    QStringList Printers() const;
    int PrinterIndex() const;         // -1 when there is no printer
    void SetPrinterIndex(int index);  // -1 for the machine's default one
    // The one that was chosen, even if it has gone since; empty when there is no printer.
    QString Name() const;
    void SetName(const QString& name) { chosen_ = name; }

    // For those who lay out pages by them; Print takes neither from here.
    TPrinterOrientation Orientation = poPortrait;
    int Copies = 1;

private:
    QString chosen_;
};

TPrinter& Printer();

// Lets the user choose the printer and the orientation; they are in Printer() afterwards.
class TPrinterSetupDialog : public TCommonDialog {
    Q_OBJECT

public:
    explicit TPrinterSetupDialog(TComponent* owner = nullptr) : TCommonDialog(owner) {}

protected:
    bool Ask() override;
};

// Asks for the printer, the pages and the copies of one job.
class TPrintDialog : public TCommonDialog {
    Q_OBJECT

public:
    explicit TPrintDialog(TComponent* owner = nullptr) : TCommonDialog(owner) {}

    int MaxPage = 1;
    int FromPage = 1;
    int ToPage = 1;
    int Copies = 1;

protected:
    bool Ask() override;
};
