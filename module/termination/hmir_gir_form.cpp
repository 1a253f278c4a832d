/*
 * Gives an employee another number through a small dialog with a box for the old number and one
 * for the new. The two Read methods hold the checks: the exit handlers call them for early
 * feedback, and the OK button calls them again inside the batch before RenumberEmployee does the
 * work. The code after a refusal counts on the refusal not returning.
 */
#include "module/termination/hmir_gir_form.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/shell/batch_window.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/refusal.h"
#include "module/termination/employee_numbers.h"
#include "platform/controls/standard.h"

#include "module/termination/hmir_gir_form.form.inc"

namespace {

const ProgramForm<THMirGirForm> registration;

QString CardSql(const QString& number) {
    return Sql(u"SELECT SICILNO, ADI, SOYADI FROM SICIL WHERE ISYERI=%1 AND SICILNO=%2", CurrentCompany(), number);
}

}  // namespace

void THMirGirForm::FormCreate(TObject* Sender) {
    constexpr int quickEntry = 129, quickEntryText = 121, newNumberText = 103;
    TPFormChild::FormCreate(Sender);
    SetCaption(GetIdText(ZelPrgNo() == quickEntry ? quickEntryText : newNumberText));
}

void THMirGirForm::FormActivate(TObject*) { PayrollSession().SetZelvar_Program(ZelPrgNo()); }

QString THMirGirForm::ReadOldNumber() {
    const QString typed = ESicNo->Text().trimmed();
    TXQuery card(nullptr);
    const bool found = card.RecSQL(CardSql(typed));
    // Clears the name when no card is found, so that the previous employee's name doesn't stay
    // beside a wrong number.
    Adi->SetText(found ? Text(card, u"ADI") : QString());
    Soyadi->SetText(found ? Text(card, u"SOYADI") : QString());
    if (!found)
        RefuseQuietly(*ESicNo,
                      typed.isEmpty() ? GetIdText(EmptyFieldText) : u"%1 sicil numaralı personel yok."_s.arg(typed));
    // Returns the number as the card holds it, not as it was typed.
    return Text(card, u"SICILNO");
}

QString THMirGirForm::ReadNewNumber() {
    const QString number = UpperTurkish(YSicNo->Text().trimmed());
    YSicNo->SetText(number);
    if (number.isEmpty()) RefuseQuietly(*YSicNo, GetIdText(EmptyFieldText));
    // The employee's present number is refused too, since the card still has it at this point.
    if (HasRow(CardSql(number))) RefuseQuietly(*YSicNo, u"Bu sicil numarası kullanılıyor. Başka bir numara giriniz."_s);
    return number;
}

void THMirGirForm::ESicNo_RehClick(TObject*) { PickInto(*ESicNo, EmployeeLookup()); }

void THMirGirForm::ESicNoExit(TObject*) {
    if (ActiveControl() != iptalbtn) ReadOldNumber();
}

void THMirGirForm::YSicNoExit(TObject*) {
    // Going back to the old number is allowed with the new one still empty or in use.
    if (ActiveControl() != iptalbtn && ActiveControl() != ESicNo) ReadNewNumber();
}

void THMirGirForm::tamambtnClick(TObject*) {
    const BatchEnd end = RunBatch(*this, {.logKind = u"SICIL"_s, .right = InsertOperation}, [this](BatchRun& run) {
        // Read into a variable first, because C++ doesn't fix the order in which arguments are
        // evaluated, and the old number should be refused before the new one.
        const QString oldNumber = ReadOldNumber();
        RenumberEmployee(run, oldNumber, ReadNewNumber());
    });
    if (end != BatchEnd::NotRun) Close();
}

#include "moc_hmir_gir_form.cpp"
