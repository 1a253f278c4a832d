#pragma once

#include <QStringList>

#include "framework/controls/zel_bit_button.h"
#include "framework/forms/input_box.form.h"
#include "framework/forms/zel_form.h"
#include "platform/runtime/variant.h"

enum TInputType { iString, iInteger, iFloat, iDateTime, iDate, iTime, iCombo };

// What the user is asked for.
struct TInputQuestion {
    QString Caption;
    TInputType InputType = iString;
    QString UyariMetni;  // a line above
    QStringList Value;   // the items of an iCombo
    QString initValue;
    std::function<void()> pRehberClick;  // opens a look-up, whose value is then taken over
    // May change the value; false keeps the box open.
    std::function<bool(Variant&)> pValidationProcedure;
    bool Multiple = false;  // asks for a pair, from and to
    TNotifyEvent TextBoxExit;
    int MaxLength = 0;
};

// The value, or an array of the two; of an iCombo the number and the text of each. Null when the user cancelled.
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
