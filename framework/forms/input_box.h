#pragma once

#include <QStringList>

#include "framework/controls/zel_bit_button.h"
#include "framework/forms/input_box.form.h"
#include "framework/forms/zel_form.h"
#include "platform/runtime/variant.h"

enum TInputType { iString, iInteger, iFloat, iDateTime, iDate, iTime, iCombo };

// What the input box asks the user.
struct TInputQuestion {
    QString Caption;
    TInputType InputType = iString;
    QString UyariMetni;  // a text above the input
    QStringList Value;   // the items of an iCombo
    QString initValue;
    std::function<void()> pRehberClick;  // opens a look-up, whose value is then entered
    // Checks the value and may change it. If it returns false, the box stays open.
    std::function<bool(Variant&)> pValidationProcedure;
    bool Multiple = false;  // asks for two values: from and to
    TNotifyEvent TextBoxExit;
    int MaxLength = 0;
};

// Returns the value, or an array of both values if Multiple is set. An iCombo returns the index and the text of each
// chosen item. The result is null if the user cancelled.
Variant ShowInputBox(TComponent* AOwner, const TInputQuestion& question);

class TfrmInputBox : public TZelForm, public TfrmInputBoxComponents {
    Q_OBJECT

public:
    using TZelForm::TZelForm;
    static TfrmInputBox* FormOlustur(TComponent* AOwner, const TInputQuestion& question);

    Variant RetVal = Variant::Null();

    void FormShow(TObject* Sender);
    void btnTamamClick(TObject* Sender);
    void btnIptalClick(TObject* Sender);
    void rhb1Click(TObject* Sender);
    void rhb2Click(TObject* Sender);

private:
    TWinControl* Editor(bool second) const;
    void Prepare();
    void ShowInitialValue(bool second);
    std::vector<Variant> EnteredValues(bool second) const;
    TDateTime EnteredDate(const TWinControl& editor) const;
    void PickByLookup(TWinControl& edit);

    TInputQuestion question_;
};
