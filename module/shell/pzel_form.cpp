/*
 * Gives payroll windows the F2 key for picking an employee, and reads back what was stored for a
 * change of company. KeyDown lets the base class act first and then calls PickEmployeeByKey. The
 * picked number goes to a field bound to an employee number, else to the window if it can show an
 * employee, else to a free text field; otherwise it is dropped.
 */
#include "module/shell/pzel_form.h"

#include "framework/controls/control_text.h"
#include "framework/controls/zel_edit.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_text.h"
#include "module/common/payroll_session.h"
#include "module/shell/program_table.h"
#include "platform/controls/edit.h"
#include "platform/data_controls/data_bound.h"
#include "platform/services/settings_registry.h"
#include "module/shell/payroll_lookups.h"

namespace {

std::optional<RegistryKey> CompanyChange() { return RegistryKey::Open(RegistryRoot::User, CompanyChangeKey()); }

// Any field name that contains SICILNO counts, in upper or lower case. A control without a data
// link doesn't.
bool IsBoundToEmployee(TWinControl& control) {
    const TFieldDataLink* const link = DataLinkOf(&control);
    return link && link->FieldName().contains(u"SICILNO", Qt::CaseInsensitive);
}

// Whether the field takes any text, as the two ends of a range of employees do, and isn't an amount, a date or the
// field of a record.
bool IsFreeText(TWinControl& control) {
    if (const auto* edit = dynamic_cast<TZelEdit*>(&control))
        return edit->TypeOfField == TZelEdit::taString && !edit->IsMasked();
    return dynamic_cast<TEdit*>(&control);
}

}  // namespace

QString CompanyChangeKey() { return Session().FormInfoKey() + u"\\OtoSirDeg"_s; }

void TPZelForm::KeyDown(quint16& key, TShiftState shift) {
    TBasisZelForm::KeyDown(key, shift);
    PickEmployeeByKey(*this, key, shift);
}

void PickEmployeeByKey(TBasisZelForm& form, quint16& key, TShiftState shift) {
    TWinControl* const control = form.ActiveControl();
    // Shift+F2 still opens the look-up, as only Alt and Ctrl are excluded.
    if (key != Key::F2 || shift.alt || shift.ctrl || !control || control->ClassName() == u"TDataStrGrid") return;
    const QString number = Pick(EmployeeLookup());
    // The key is used up even when the user cancels.
    key = Key::None;
    if (number.isEmpty()) return;
    auto* const window = dynamic_cast<TPZelForm*>(&form);
    // A bound field skips this step, because there the number is input for the record and
    // shouldn't move the window to another employee.
    if (!IsBoundToEmployee(*control) && window && window->ShowEmployeeNumbered(number)) return;
    if (IsBoundToEmployee(*control) || IsFreeText(*control)) SetControlText(control, number);
}

const TZDSVal& TPZelForm::NumberFormats() const { return ThreadPGVSession->ZDSVal; }

QString ReadOtoSirDegEmployee() {
    const auto change = CompanyChange();
    return change ? change->ReadText(u"PerKod") : QString();
}

int ReadOtoSirDegProgram() {
    const auto change = CompanyChange();
    return change ? change->ReadInteger(u"ProgramNo", -1) : -1;
}

#include "moc_pzel_form.cpp"
