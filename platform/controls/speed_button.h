#pragma once

#include "platform/controls/bitmap.h"
#include "platform/controls/control.h"

// A button for the mouse. It never gets the focus, so the user can press it without leaving an edit. In the layout
// `rows` it stands beside the control before it.
class TSpeedButton : public TControl {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)
    Q_PROPERTY(TBitmap* Glyph READ Glyph WRITE SetGlyph)
    Q_PROPERTY(int NumGlyphs READ NumGlyphs WRITE SetNumGlyphs)
    Q_PROPERTY(TButtonLayout Layout READ Layout WRITE SetLayout)
    Q_PROPERTY(bool Flat READ Flat WRITE SetFlat)
    Q_PROPERTY(int GroupIndex READ GroupIndex WRITE SetGroupIndex)
    Q_PROPERTY(bool AllowAllUp MEMBER AllowAllUp)
    Q_PROPERTY(bool Down READ Down WRITE SetDown)
    Q_PROPERTY(TPopupMenu* DropDownMenu READ DropDownMenu WRITE SetDropDownMenu)

public:
    enum TButtonLayout { blGlyphLeft, blGlyphRight, blGlyphTop, blGlyphBottom };
    Q_ENUM(TButtonLayout)

    explicit TSpeedButton(TComponent* owner = nullptr);

    QString Caption() const;
    void SetCaption(const QString& caption);
    TBitmap* Glyph() { return &glyph_; }
    void SetGlyph(TBitmap* glyph);
    int NumGlyphs() const { return numGlyphs_; }
    void SetNumGlyphs(int count);
    TButtonLayout Layout() const { return layout_; }
    void SetLayout(TButtonLayout layout);
    bool Flat() const;
    void SetFlat(bool flat);
    // Of the buttons in one group, only one stays down at a time. 0 means no group.
    int GroupIndex() const { return groupIndex_; }
    void SetGroupIndex(int index);
    bool AllowAllUp = false;
    bool Down() const;
    void SetDown(bool down);
    TPopupMenu* DropDownMenu() const { return menu_; }
    void SetDropDownMenu(TPopupMenu* menu);

    void Click() override;

protected:
    bool NeedsCaptionWidth() const override { return true; }
    bool ReportsClicksItself() const override { return true; }
    void Notification(TComponent* component, Operation operation) override;

private:
    void ShowGlyph();

    TBitmap glyph_;
    TPopupMenu* menu_ = nullptr;
    TButtonLayout layout_ = blGlyphLeft;
    int numGlyphs_ = 1;
    int groupIndex_ = 0;
};
