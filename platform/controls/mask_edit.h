#pragma once

#include "platform/controls/edit.h"

// An edit whose text has a fixed form, such as "!90/90/0000;1;_" for a date: 0 is a digit, 9 an optional digit, "/" and
// ":" are the separators of dates and times. After the first ";", a 0 means that Text leaves out the mask's own
// characters. After the second ";" comes the sign that shows an empty place.
class TCustomMaskEdit : public TCustomEdit {
    Q_OBJECT

public:
    QString EditMask() const { return editMask_; }
    void SetEditMask(const QString& mask);
    bool IsMasked() const { return !editMask_.isEmpty(); }

    QString EditText() const;       // as the user sees it
    QString Text() const override;  // with blanks for empty places
    bool IsBlank() const;           // whether nothing was typed

    // Raises an error when a required place is empty, unless all places are.
    virtual void ValidateEdit();
    // Moves the caret to a place where something can be typed.
    void CheckCursor();

protected:
    explicit TCustomMaskEdit(TComponent* owner) : TCustomEdit(owner) {}
    bool HandleWidgetEvent(QEvent& event) override;
    void Exit() override;
    void KeyPress(QChar& key) override;
    // Turns "3.5.2024" into "03.05.2024": a single digit of a date or time moves to the end of its field.
    void AlignDigits();

private:
    struct Place {
        QChar letter;   // a fixed character of the mask, or null where one can type
        bool required;  // must not stay empty
    };

    QString editMask_;
    std::vector<Place> places_;
    QChar blank_ = u'_';
    bool savesLiterals_ = true;
    bool alignsDigits_ = false;
    int typingField_ = -1;  // start of the field to which typing has led; -1 after the caret was moved otherwise
};

class TMaskEdit : public TCustomMaskEdit {
    Q_OBJECT
    Q_PROPERTY(QString EditMask READ EditMask WRITE SetEditMask)
    Q_PROPERTY(QString Text READ Text WRITE SetText)
    Q_PROPERTY(int MaxLength READ MaxLength WRITE SetMaxLength)
    Q_PROPERTY(bool ReadOnly READ ReadOnly WRITE SetReadOnly)
    Q_PROPERTY(TAlignment Alignment READ Alignment WRITE SetAlignment)
    Q_PROPERTY(TEditCharCase CharCase READ CharCase WRITE SetCharCase)
    Q_PROPERTY(QString PasswordChar READ PasswordChar WRITE SetPasswordChar)
    Q_PROPERTY(bool AutoSelect MEMBER AutoSelect)
    Q_PROPERTY(TNotifyEvent OnChange MEMBER OnChange)

public:
    explicit TMaskEdit(TComponent* owner = nullptr) : TCustomMaskEdit(owner) {}
};
