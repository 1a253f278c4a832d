#pragma once

#include "platform/controls/bitmap.h"
#include "platform/controls/win_control.h"

class TCustomButton : public TWinControl {
    Q_OBJECT

public:
    QString Caption() const;
    void SetCaption(const QString& caption);
    // Enter presses the default button, unless another button has the focus. Esc presses the cancel button.
    bool Default() const { return default_; }
    void SetDefault(bool on);
    bool Cancel() const { return cancel_; }
    void SetCancel(bool on) { cancel_ = on; }
    bool WordWrap() const;
    void SetWordWrap(bool wrap);
    // With a result other than mrNone, a click also ends the form's dialog with that result, after the button's
    // handler.
    TModalResult ModalResult = mrNone;
    // Opens from an arrow at the end of the button. The rest of the button works as usual.
    TPopupMenu* DropDownMenu() const { return menu_; }
    void SetDropDownMenu(TPopupMenu* menu);

    void Click() override;

protected:
    explicit TCustomButton(TComponent* owner);
    bool NeedsCaptionWidth() const override { return true; }
    bool ReportsClicksItself() const override { return true; }
    void Notification(TComponent* component, Operation operation) override;

private:
    TPopupMenu* menu_ = nullptr;
    bool default_ = false;
    bool cancel_ = false;
};

class TButton : public TCustomButton {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)
    Q_PROPERTY(bool Default READ Default WRITE SetDefault)
    Q_PROPERTY(bool Cancel READ Cancel WRITE SetCancel)
    Q_PROPERTY(bool WordWrap READ WordWrap WRITE SetWordWrap)
    Q_PROPERTY(TModalResult ModalResult MEMBER ModalResult)
    Q_PROPERTY(TPopupMenu* DropDownMenu READ DropDownMenu WRITE SetDropDownMenu)

public:
    explicit TButton(TComponent* owner = nullptr) : TCustomButton(owner) {}
};

// A button with a picture. Its kind sets its caption, its result and the key that presses it.
class TBitBtn : public TCustomButton {
    Q_OBJECT
    Q_PROPERTY(TBitBtnKind Kind READ Kind WRITE SetKind)
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)
    Q_PROPERTY(TBitmap* Glyph READ Glyph WRITE SetGlyph)
    Q_PROPERTY(int NumGlyphs READ NumGlyphs WRITE SetNumGlyphs)
    Q_PROPERTY(TButtonLayout Layout READ Layout WRITE SetLayout)
    Q_PROPERTY(int Spacing READ Spacing WRITE SetSpacing)
    Q_PROPERTY(bool Default READ Default WRITE SetDefault)
    Q_PROPERTY(bool Cancel READ Cancel WRITE SetCancel)
    Q_PROPERTY(bool WordWrap READ WordWrap WRITE SetWordWrap)
    Q_PROPERTY(TModalResult ModalResult MEMBER ModalResult)

public:
    enum TBitBtnKind { bkCustom, bkOK, bkCancel, bkHelp, bkYes, bkNo, bkClose, bkAbort, bkRetry, bkIgnore, bkAll };
    Q_ENUM(TBitBtnKind)
    enum TButtonLayout { blGlyphLeft, blGlyphRight, blGlyphTop, blGlyphBottom };
    Q_ENUM(TButtonLayout)

    explicit TBitBtn(TComponent* owner = nullptr);

    TBitBtnKind Kind() const { return kind_; }
    void SetKind(TBitBtnKind kind);
    TBitmap* Glyph() { return &glyph_; }
    void SetGlyph(TBitmap* glyph);
    int NumGlyphs() const { return numGlyphs_; }  // pictures side by side in Glyph: normal, disabled
    void SetNumGlyphs(int count);
    TButtonLayout Layout() const;
    void SetLayout(TButtonLayout layout);
    int Spacing() const;
    void SetSpacing(int spacing);

    void Click() override;

private:
    void ShowGlyph();

    TBitBtnKind kind_ = bkCustom;
    TBitmap glyph_;
    int numGlyphs_ = 1;
};
