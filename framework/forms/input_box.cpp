/*
 * Asks the user for one value, or for a from-to pair, in a modal window and returns the answer as
 * a Variant. The question is stored first and drives everything after it: which editors appear,
 * how an initial value is written into them and how the entries are read back. Clicking OK
 * collects the entries, lets the question's own check change or refuse them, and only then fills
 * RetVal. RetVal starts as null, so every other way of closing the window gives null.
 */
#include "framework/forms/input_box.h"

#include <cmath>
#include <limits>

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_edit.h"
#include "framework/controls/zel_mask_edit.h"
#include "framework/foundation/lookups.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/shell.h"
#include "platform/controls/standard.h"
#include "framework/forms/input_box.form.inc"

namespace {

constexpr int CommonTexts = 255;
constexpr int LongestInteger = 12;  // longer than any integer, so that a digit too many is refused and not dropped

// Compares as a floating number first, because a value such as 99999999999 fits the edit but not
// an int. The limit applies to the absolute value, so -2147483648 is refused as well.
int EnteredInteger(const TZelEdit& edit) {
    if (std::abs(edit.AsFloat()) > std::numeric_limits<int>::max()) RaiseWarning(u"%1 çok büyük."_s.arg(edit.Text()));
    return edit.AsInteger();
}

Variant ArrayOf(std::vector<Variant> values) {
    auto array = std::make_shared<VariantArray>();
    // Both bounds are inclusive: two values give 0 to 1. The size must be read before the values
    // are moved away.
    array->bounds = {{0, int(values.size()) - 1}};
    array->items = std::move(values);
    return array;
}

void AllowOnlyDates(TZelMaskEdit& edit, bool withTime) {
    QString mask = BuildDateEditMask();
    // The time has to go in front of the mask's options, which begin at the first semicolon. In
    // it, 9 is an optional digit and 0 a required one, so the hour may have one digit. A mask
    // without exactly this ending stays a pure date mask.
    if (withTime) mask.replace(u";1;_"_s, u" 90:00;1;_"_s);
    edit.SetEditMask(mask);
}

}  // namespace

Variant ShowInputBox(TComponent* AOwner, const TInputQuestion& question) {
    // The pointer owns the form, and the result is copied out before the form is destroyed.
    const std::unique_ptr<TfrmInputBox> box(TfrmInputBox::FormOlustur(AOwner, question));
    box->Position = TForm::poMainFormCenter;
    box->SetFormStyle(TForm::fsStayOnTop);
    box->ShowModal();
    return box->RetVal;
}

TfrmInputBox* TfrmInputBox::FormOlustur(TComponent* AOwner, const TInputQuestion& question) {
    auto* const box = CreateComponent<TfrmInputBox>(AOwner);
    // Prepare and all later handlers read the stored question, so it must be in place before
    // Prepare runs.
    box->question_ = question;
    box->Prepare();
    return box;
}

// The one place that maps an input type to its controls. Callers cast the result without a check,
// so a change here must be matched in ShowInitialValue and EnteredValues. iDate and iDateTime
// share an editor and differ only in mask and text format.
TWinControl* TfrmInputBox::Editor(bool second) const {
    switch (question_.InputType) {
        case iInteger: return second ? edtInteger2 : edtInteger;
        case iFloat: return second ? edtFloat2 : edtFloat;
        case iDateTime:
        case iDate: return second ? edtDateTime2 : edtDateTime;
        case iTime: return second ? edtTime2 : edtTime;
        case iCombo: return second ? edtCombo2 : edtCombo;
        default: return second ? edtString2 : edtString;
    }
}

void TfrmInputBox::Prepare() {
    constexpr int cancel = 25, ok = 44;
    SetCaption(question_.Caption);
    btnIptal->SetCaption(GetTextById(cancel, CommonTexts));
    btnTamam->SetCaption(GetTextById(ok, CommonTexts));
    lblUyari->SetCaption(question_.UyariMetni);
    lblUyari->SetVisible(!question_.UyariMetni.isEmpty());
    lblBaslangic->SetVisible(question_.Multiple);
    lblBitis->SetVisible(question_.Multiple);
    pnlBitis->SetVisible(question_.Multiple);
    rhb1->SetVisible(bool(question_.pRehberClick));
    rhb2->SetVisible(bool(question_.pRehberClick));

    // Only the first editor of a text or integer question reports that it was left.
    if (question_.InputType == iString) edtString->OnExit = question_.TextBoxExit;
    if (question_.InputType == iInteger) edtInteger->OnExit = question_.TextBoxExit;
    for (TEdit* edit : {edtString, edtString2}) edit->SetMaxLength(question_.MaxLength);
    for (TZelEdit* edit : {edtInteger, edtInteger2}) edit->SetMaxLength(LongestInteger);
    for (TZelMaskEdit* edit : {edtDateTime, edtDateTime2}) AllowOnlyDates(*edit, question_.InputType == iDateTime);
    for (TComboBox* box : {edtCombo, edtCombo2}) {
        box->Items()->Append(question_.Value);
        if (!question_.Value.isEmpty()) box->SetItemIndex(0);
    }
    // Both editors of the type are shown even for a single question. Multiple alone decides
    // whether pnlBitis appears and whether the second value is read.
    Editor(false)->Show();
    Editor(true)->Show();
}

void TfrmInputBox::FormShow(TObject*) {
    if (!question_.initValue.isEmpty()) {
        ShowInitialValue(false);
        ShowInitialValue(true);
    }
    SetActiveControl(Editor(false));
}

// Writes the initial value in the form that the editor's mask expects. An integer goes only into
// the first editor, and only if the text parses as one.
void TfrmInputBox::ShowInitialValue(bool second) {
    const QString& value = question_.initValue;
    TWinControl* const editor = Editor(second);
    switch (question_.InputType) {
        case iString: static_cast<TEdit*>(editor)->SetText(value); break;
        case iInteger:
            if (!second && ParseInt(value)) edtInteger->SetText(value);
            break;
        // The whole part of a TDateTime is the day and the fraction is the time, so 45000.75
        // becomes 45000 before it is shown.
        case iDate: static_cast<TMaskEdit*>(editor)->SetText(DateToText(std::trunc(Variant(value).ToDate()))); break;
        case iDateTime:
            static_cast<TMaskEdit*>(editor)->SetText(
                FormatDateTime(ProcessFormat().shortDateFormat + u" hh:nn"_s, Variant(value).ToDate()));
            break;
        case iTime:
            static_cast<TMaskEdit*>(editor)->SetText(FormatDateTime(u"hh:nn"_s, Variant(value).ToDate()));
            break;
        default: break;
    }
}

TDateTime TfrmInputBox::EnteredDate(const TWinControl& editor) const {
    constexpr int noDate = -2577;
    const QString text = static_cast<const TMaskEdit&>(editor).Text();
    const auto value = question_.InputType == iTime ? ParseTime(text) : ParseDate(text);
    // The dereference below relies on RaiseWarning not returning.
    if (!value) RaiseWarning(GetTextById(noDate));
    return *value;
}

// Returns a list because a combo box yields two entries, the zero-based index as text and the
// item's text; the other types yield one. Dates are marked as dates, while a time is passed on as
// a bare TDateTime.
std::vector<Variant> TfrmInputBox::EnteredValues(bool second) const {
    const TWinControl& editor = *Editor(second);
    switch (question_.InputType) {
        case iInteger: return {EnteredInteger(static_cast<const TZelEdit&>(editor))};
        case iFloat: return {static_cast<const TZelEdit&>(editor).AsFloat()};
        case iDateTime:
        case iDate: return {Variant::Date(EnteredDate(editor))};
        case iTime: return {EnteredDate(editor)};
        case iCombo: {
            const auto& box = static_cast<const TComboBox&>(editor);
            return {QString::number(box.ItemIndex()), box.Text()};
        }
        default: return {static_cast<const TEdit&>(editor).Text()};
    }
}

void TfrmInputBox::btnTamamClick(TObject*) {
    btnTamam->SetFocus();  // leaving the editor completes a partly typed date, which Enter alone does not
    // If the focus did not arrive at the button, the editor has not been left properly, so nothing
    // is read and the box stays open.
    if (ActiveControl() != btnTamam) return;
    std::vector<Variant> values = EnteredValues(false);
    if (question_.Multiple)
        for (Variant& value : EnteredValues(true)) values.push_back(std::move(value));
    // One entry is returned as it is, several as an array. A combo box with Multiple gives four:
    // index and text of the first, then index and text of the second.
    Variant result = values.size() == 1 ? values.front() : ArrayOf(std::move(values));
    // The check gets the result by reference, so RetVal must be set after it to include its
    // changes. When it refuses, RetVal stays as it was.
    if (question_.pValidationProcedure && !question_.pValidationProcedure(result)) return;
    RetVal = result;
    ModalResult = mrOk;
}

void TfrmInputBox::btnIptalClick(TObject*) { Close(); }

// The look-up hands over its value through ThreadLastValue. That is cleared first, so that a value
// left from an earlier look-up is not taken when the user picks nothing. The callback is called
// without a test, because the buttons that lead here are visible only if it is set.
void TfrmInputBox::PickByLookup(TWinControl& edit) {
    ThreadLastValue.clear();
    question_.pRehberClick();
    if (ThreadLastValue.isEmpty()) return;
    static_cast<TEdit&>(edit).SetText(ThreadLastValue);
    TryFocusControl(&edit);
}

void TfrmInputBox::rhb1Click(TObject*) { PickByLookup(*edtString); }

void TfrmInputBox::rhb2Click(TObject*) {
    SendToBack();
    PickByLookup(*edtString2);
    BringToFront();
}

#include "moc_input_box.cpp"
