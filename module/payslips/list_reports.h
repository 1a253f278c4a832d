#pragma once

#include <QStringList>

class TRaporForm;
class TOnSorguForm;

// What the lists and fixed forms of the ledger cards share.

QString PayrollText(int number);

// A report window with what the user has chosen, which says that it is being filled.
TRaporForm& NewPreparingReport(TOnSorguForm& selection);
// A fixed form fills its sheet of paper.
void PrintWithoutHeader(TRaporForm& report);

// The lines of a picture, whose runs of # take the values in their order, each cut or padded to its run.
QStringList FillPicture(QStringView picture, const QStringList& values = {});
// Right-aligned with the decimals of amounts; blank for 0.
QString AmountIn(int width, double amount);
