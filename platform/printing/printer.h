#pragma once

#include "platform/controls/dialogs.h"

enum TPrinterOrientation { poPortrait, poLandscape };

// The printer that the program uses, and its settings. Only for the window thread.
class TPrinter {
public:
    QStringList Printers() const;
    int PrinterIndex() const;         // -1 when there is no printer
    void SetPrinterIndex(int index);  // -1 for the machine's default printer
    // The chosen printer, even if it has been removed since, or else the default one. Empty when there is neither.
    QString Name() const;
    void SetName(const QString& name) { chosen_ = name; }

    // Orientation and Copies are only for code that lays out pages. Print ignores them.
    TPrinterOrientation Orientation = poPortrait;
    int Copies = 1;

private:
    QString chosen_;
};

TPrinter& Printer();

// Lets the user choose the printer and the orientation, and stores them in Printer().
class TPrinterSetupDialog : public TCommonDialog {
    Q_OBJECT

public:
    explicit TPrinterSetupDialog(TComponent* owner = nullptr) : TCommonDialog(owner) {}

protected:
    bool Ask() override;
};

// Lets the user choose the printer, the pages and the number of copies for one job.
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
