#pragma once

#include "platform/controls/win_control.h"

// Text that can be typed: one line here, several in a memo.
class TCustomEdit : public TWinControl {
    Q_OBJECT

public:
    enum TEditCharCase { ecNormal, ecUpperCase, ecLowerCase };
    Q_ENUM(TEditCharCase)
    enum TBorderStyle { bsNone, bsSingle };
    Q_ENUM(TBorderStyle)

    virtual QString Text() const;
    virtual void SetText(const QString& text);
    virtual int SelStart() const;
    virtual void SetSelStart(int start);
    virtual int SelLength() const;
    virtual void SetSelLength(int length);
    virtual QString SelText() const;
    virtual void SetSelText(const QString& text);  // replaces what is selected
    virtual int MaxLength() const;
    virtual void SetMaxLength(int length);  // of what is typed or pasted; 0 sets no limit
    virtual bool ReadOnly() const;
    virtual void SetReadOnly(bool readOnly);
    virtual bool Modified() const;  // since the text was last set by code
    virtual void SetModified(bool modified);
    virtual TAlignment Alignment() const;
    virtual void SetAlignment(TAlignment alignment);
    virtual QString TextHint() const;  // shown in gray while there is no text
    virtual void SetTextHint(const QString& hint);

    TEditCharCase CharCase() const { return charCase_; }
    void SetCharCase(TEditCharCase charCase);
    QString PasswordChar() const;
    void SetPasswordChar(const QString& letter);  // "*" hides the text, "" and "#0" show it
    TBorderStyle BorderStyle() const;
    void SetBorderStyle(TBorderStyle style);
    bool AutoSelect = true;  // all of it when the focus comes

    virtual void SelectAll();
    virtual void Undo();
    virtual void ClearUndo();
    // Also called for the keys and the menu of the user.
    virtual void CopyToClipboard();
    virtual void CutToClipboard();
    virtual void PasteFromClipboard();
    void Clear() { SetText({}); }
    void ClearSelection() { SetSelText({}); }

    TNotifyEvent OnChange;

protected:
    explicit TCustomEdit(TComponent* owner);
    // For several lines: all functions that are virtual above are the derived class's then.
    TCustomEdit(TComponent* owner, QWidget* widget);

    // The text is another one, by whatever way.
    virtual void Change() { OnChange(this); }
    void Enter() override;
    void KeyPress(QChar& key) override;
    bool HandleKeyCommand(const QKeyEvent& event) override;
    bool HandleWidgetEvent(QEvent& event) override;
    QSize PreferredSize() const override;
    // How many it is wide enough for; 0 for any text.
    virtual int VisibleLetters() const { return MaxLength(); }
    // The toolkit's own, for the right mouse button.
    virtual QWidget* CreateStandardMenu();

private:
    void TextChanged();

    TEditCharCase charCase_ = ecNormal;
    int maxLength_ = 0;
};

class TEdit : public TCustomEdit {
    Q_OBJECT
    Q_PROPERTY(QString Text READ Text WRITE SetText)
    Q_PROPERTY(int MaxLength READ MaxLength WRITE SetMaxLength)
    Q_PROPERTY(bool ReadOnly READ ReadOnly WRITE SetReadOnly)
    Q_PROPERTY(TAlignment Alignment READ Alignment WRITE SetAlignment)
    Q_PROPERTY(QString TextHint READ TextHint WRITE SetTextHint)
    Q_PROPERTY(TEditCharCase CharCase READ CharCase WRITE SetCharCase)
    Q_PROPERTY(QString PasswordChar READ PasswordChar WRITE SetPasswordChar)
    Q_PROPERTY(TBorderStyle BorderStyle READ BorderStyle WRITE SetBorderStyle)
    Q_PROPERTY(bool AutoSelect MEMBER AutoSelect)
    Q_PROPERTY(TNotifyEvent OnChange MEMBER OnChange)

public:
    explicit TEdit(TComponent* owner = nullptr) : TCustomEdit(owner) {}
};
