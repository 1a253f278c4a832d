#pragma once

#include "platform/controls/color.h"
#include "platform/runtime/object.h"

// A cell format, as GetCellFormat of a report book returns it and SetCellFormat applies it. An alignment of 0, the
// default, leaves that of the cells unchanged; in a TRaporBookDevX, so does a fill colour of 0.
class TCellFormat : public TObject {
    Q_OBJECT

public:
    static std::unique_ptr<TCellFormat> DefaultCellFormat();

    int AlignHorizontal = 0;  // 1 general, 2 left, 3 centre, 4 right, 5 fill, 6 justify, 7 distributed
    bool WordWrap = false;
    int AlignVertical = 0;  // 1 top, 2 centre, 3 bottom, 4 justify, 5 distributed
    QString FontName;
    int FontCharSet = 0;
    qint16 FontSize = 0;
    bool FontBold = false;
    bool FontItalic = false;
    bool FontUnderline = false;
    bool FontStrikeout = false;
    TColor FontColor = clBlack;
    qint16 PatternStyle = 0;
    TColor PatternFG = 0;
    TColor PatternBG = 0;
    bool ProtectionLocked = false;
    bool ProtectionHidden = false;  // set by KirilimSatiriYap to mark rows that are no records, such as captions
    QString ValidationText;
};
