#pragma once

#include <QStringList>
#include <vector>

#include "platform/controls/bitmap.h"

class TStrings;

// The data behind a widget's export link. Titles and cells are lists, because a text may contain any separator.
struct TGridData_Rec {
    QStringList fSutunIsim;
    std::vector<QStringList> fSutunDeger;
};

enum class OverviewScreen : quint8 { Stock, CurrentAccount, Project, Production, Sustainability, Expense, Scrap };

struct TGrafikBilgi_Rec {
    OverviewScreen fFrmTip = OverviewScreen::Stock;
    bool fDetay = false;
    int fGrafikIndex = 0;  // the visual's key
    QString fGrafikBaslik;
    int fGrafikTip = 0;
    QString fGrafikBirim;
};

// Splits the text only at the delimiter; blanks and quotes stay.
void SplitDelimitedText(QChar delimiter, const QString& text, TStrings& list);
// Returns when the user has closed the window.
void ShowExportGrid(const TGridData_Rec& data);
// Raises EInvalidGraphic unless the text is a PNG.
TBitmap PngFromBase64(const QString& text);
