#pragma once

#include "framework/controls/zel_speed_button.h"
#include "platform/data/field_type.h"

struct TLookup;

// A button beside an edit. It opens the look-up in which the user picks the edit's value. The form sets its table and
// fields.
class TRehberBtn : public TZelSpeedButton {
    Q_OBJECT
    Q_PROPERTY(QString LUTableName MEMBER LUTableName)
    Q_PROPERTY(QString LU1_FieldName MEMBER LU1_FieldName)
    Q_PROPERTY(QString LU1_DisStr MEMBER LU1_DisStr)
    Q_PROPERTY(TFieldType LU1_FieldType MEMBER LU1_FieldType)
    Q_PROPERTY(QString LU2_FieldName MEMBER LU2_FieldName)
    Q_PROPERTY(QString LU2_DisStr MEMBER LU2_DisStr)
    Q_PROPERTY(TFieldType LU2_FieldType MEMBER LU2_FieldType)
    Q_PROPERTY(QString LU3_FieldName MEMBER LU3_FieldName)
    Q_PROPERTY(QString LU3_DisStr MEMBER LU3_DisStr)
    Q_PROPERTY(TFieldType LU3_FieldType MEMBER LU3_FieldType)
    Q_PROPERTY(QString LU4_FieldName MEMBER LU4_FieldName)
    Q_PROPERTY(QString LU4_DisStr MEMBER LU4_DisStr)
    Q_PROPERTY(TFieldType LU4_FieldType MEMBER LU4_FieldType)
    Q_PROPERTY(QString LU5_FieldName MEMBER LU5_FieldName)
    Q_PROPERTY(QString LU5_DisStr MEMBER LU5_DisStr)
    Q_PROPERTY(TFieldType LU5_FieldType MEMBER LU5_FieldType)
    Q_PROPERTY(QString LUFormCaption READ LUFormCaption WRITE SetLUFormCaption)
    Q_PROPERTY(QString LURestriction MEMBER LURestriction)
    Q_PROPERTY(quint8 LUReturnFieldId MEMBER LUReturnFieldId)
    Q_PROPERTY(QString LUMasterFields MEMBER LUMasterFields)
    Q_PROPERTY(TWinControl* LUCustomEdit READ LUCustomEdit WRITE SetLUCustomEdit)
    Q_PROPERTY(bool MultipleChoice MEMBER MultipleChoice)

public:
    explicit TRehberBtn(TComponent* owner = nullptr);

    QString LUTableName;
    // The columns that are shown, with their captions; "#1234" is text 1234 of the module.
    QString LU1_FieldName, LU2_FieldName, LU3_FieldName, LU4_FieldName, LU5_FieldName;
    QString LU1_DisStr, LU2_DisStr, LU3_DisStr, LU4_DisStr, LU5_DisStr;
    TFieldType LU1_FieldType = ftUnknown, LU2_FieldType = ftUnknown, LU3_FieldType = ftUnknown,
               LU4_FieldType = ftUnknown, LU5_FieldType = ftUnknown;
    QString LURestriction;  // a condition in SQL
    quint8 LUReturnFieldId = 0;
    QString LUMasterFields;
    bool MultipleChoice = false;
    // The title of the look-up window, which is also the button's hint.
    const QString& LUFormCaption() const { return formCaption_; }
    void SetLUFormCaption(const QString& caption);
    // The control that receives the picked value.
    TWinControl* LUCustomEdit() const { return edit_; }
    void SetLUCustomEdit(TWinControl* edit);

    QString ResultStr;  // what was picked last

    // Finds the look-up button that Alt+Down presses in a field: the button that names this field, or one without a
    // field right behind it. Returns null if there is none.
    static TRehberBtn* FindButtonOf(const TWinControl& field);

    TLookup Lookup() const;  // built from the button's properties
    void LoadLookUpIcon();
    // Opens the look-up, if the button has a table, and then calls OnClick.
    void Click() override;

protected:
    void Loaded() override;
    void Notification(TComponent* component, Operation operation) override;

private:
    bool PicksSeveral() const;
    void Pick();
    QString LookupKey() const;

    QString formCaption_;
    TWinControl* edit_ = nullptr;
};
