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
    virtual void SetMaxLength(int length);  // for typed or pasted text; 0: no limit
    virtual bool ReadOnly() const;
    virtual void SetReadOnly(bool readOnly);
    virtual bool Modified() const;  // whether the user has changed the text since code last set it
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
    bool AutoSelect = true;  // selects the whole text when the edit gets the focus

    virtual void SelectAll();
    virtual void Undo();
    virtual void ClearUndo();
    // Also called when the user chooses the command by a key or in the context menu.
    virtual void CopyToClipboard();
    virtual void CutToClipboard();
    virtual void PasteFromClipboard();
    void Clear() { SetText({}); }
    void ClearSelection() { SetSelText({}); }

    TNotifyEvent OnChange;

protected:
    explicit TCustomEdit(TComponent* owner);
    // For an edit with several lines. The derived class must then override all virtual functions above.
    TCustomEdit(TComponent* owner, QWidget* widget);

    // Called whenever the text has changed, by the user or by code.
    virtual void Change() { OnChange(this); }
    void Enter() override;
    void KeyPress(QChar& key) override;
    bool HandleKeyCommand(const QKeyEvent& event) override;
    bool HandleWidgetEvent(QEvent& event) override;
    QSize PreferredSize() const override;
    // The number of letters for which the edit is wide enough; 0 stands for any text.
    virtual int VisibleLetters() const { return MaxLength(); }
    // Creates Qt's own context menu.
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
