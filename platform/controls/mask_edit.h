#pragma once

#include "platform/controls/edit.h"

// An edit whose text has a form, such as "!90/90/0000;1;_" for a date: 0 is a digit, 9 one that may be missing,
// "/" and ":" are the separators of dates and times. After the first ";" stands whether Text has the signs that
// the form itself gives, after the second one what an empty place looks like.
class TCustomMaskEdit : public TCustomEdit {
    Q_OBJECT

public:
    QString EditMask() const { return editMask_; }
    void SetEditMask(const QString& mask);
    bool IsMasked() const { return !editMask_.isEmpty(); }

    QString EditText() const;       // as it is seen
    QString Text() const override;  // with blanks for empty places
    bool IsBlank() const;           // nothing was typed

    // Raises when a place that must be filled is empty, unless all are.
    virtual void ValidateEdit();
    // Moves the caret to a place where something can be typed.
    void CheckCursor();

protected:
    explicit TCustomMaskEdit(TComponent* owner) : TCustomEdit(owner) {}
    bool HandleWidgetEvent(QEvent& event) override;
    void Exit() override;
    void KeyPress(QChar& key) override;
    // "3.5.2024" is "03.05.2024": single digits of a date or time move to the end of their place.
    void AlignDigits();

private:
    struct Place {
        QChar letter;   // what the form itself gives, or nothing
        bool required;  // has to be filled
    };

    QString editMask_;
    std::vector<Place> places_;
    QChar blank_ = u'_';
    bool savesLiterals_ = true;
    bool alignsDigits_ = false;
    int typingField_ = -1;  // the field that typing has led to, as long as nobody moves the caret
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
