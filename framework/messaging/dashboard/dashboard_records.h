#pragma once

#include <QStringList>
#include <vector>

#include "platform/controls/bitmap.h"

class TStrings;

// What stands behind a widget's export link. Lists, because a label may hold any sign that could part them.
struct TGridData_Rec {
    QStringList fSutunIsim;
    std::vector<QStringList> fSutunDeger;
};

enum class OverviewScreen : quint8 { Stock, CurrentAccount, Project, Production, Sustainability, Expense, Scrap };

struct TGrafikBilgi_Rec {
    OverviewScreen fFrmTip = OverviewScreen::Stock;
    bool fDetay = false;
    int fGrafikIndex = 0;  // the visual's number
    QString fGrafikBaslik;
    int fGrafikTip = 0;
    QString fGrafikBirim;
};

// Nothing but the delimiter parts the text: blanks and quotes stay.
void SplitDelimitedText(QChar delimiter, const QString& text, TStrings& list);
// Returns when the user has closed the window.
void ShowExportGrid(const TGridData_Rec& data);
// Raises EInvalidGraphic.
TBitmap PngFromBase64(const QString& text);
