// The card's menu: other windows about the employee, and help with finding a new number.

#include "framework/foundation/not_installed.h"
#include "module/common/employee_list.h"
#include "module/common/payroll_numbers.h"
#include "module/records/gircik_izle_frm.h"
#include "module/records/ky_sabit.h"
#include "module/records/mir_sabit_form.h"
#include "module/records/new_employee_notice.h"
#include "module/shell/mir_main_form.h"
#include "module/shell/mir_gform_dm.h"
#include "module/shell/program_table.h"
#include "module/shell/table_editor_parts.h"
#include "platform/components/type_info.h"

void TMirSabitForm::btnEkIslemClick(TObject*) {
    sicilekislem->Popup(btnEkIslem->ClientToScreen(QPoint(0, btnEkIslem->Height())));
}

void TMirSabitForm::sicilekislemPopup(TObject*) {
    constexpr int lastThatBeginsSo = 14271;
    KazanYardmSabitleme1->SetEnabled(!IsHiring());
    Personeltenklemi1->SetEnabled(!IsHiring());
    SonSicilNoyagit1->SetEnabled(MirvalenFlag("AYNISICILEIZINVERME"));
    BalayanlarnSonuncusu1->SetCaption(u" (%1)"_s.arg(sicil_no->Text().left(8)) + GetIdText(lastThatBeginsSo));

    const auto credentials = ReadText(Sql(u"Select YEDEK2 from KODPRM where  isyeri=%1", CurrentCompany()));
    if (!credentials) return;
    const bool isOnline = IsVersionAtLeast5010() && !credentials->isEmpty();
    const bool hasExit = IsDateSet(MirSabitQ->FieldByName(u"CIKISTAR")->AsDateTime());
    OnlineSgkBildirge->SetVisible(isOnline && MirMainForm->IsOpenToUser(260));
    OnlineSgkCikisBildirge->SetVisible(isOnline && MirMainForm->IsOpenToUser(261));
    OnlineSgkBildirge->SetEnabled(isOnline && !IsBeingChanged() && !hasExit);
    OnlineSgkCikisBildirge->SetEnabled(isOnline && !IsBeingChanged() && hasExit);
}

void TMirSabitForm::KazanYardmSabitleme1Click(TObject* Sender) {
    if (IsHiring()) return;
    ShowKySabitForm(SicilNo(), Text(*sicil_aylik, u"HESAPKODU"), Yil(), Ay());
    FormActivate(Sender);
}

void TMirSabitForm::Personeltenklemi1Click(TObject*) {
    if (IsHiring()) return;
    const std::unique_ptr<TForm> history(TGircikIzleFrm::GCFormOlustur(this, SicilNo()));
    history->ShowModal();
}

// --- The highest employee number ---

// Puts the highest employee number that `select` finds into the field, as if it had been typed. The employee who is
// shown keeps his own number.
void TMirSabitForm::ShowLastNumber(const QString& select) {
    QString number;
    for (const TXQuery& row : Rows(select))
        if (const QString his = Text(row, u"SICILNO").trimmed(); EmployeeNumberComesBefore(number, his)) number = his;
    ShowFirstPage();
    if (sicil_no->CanFocus()) sicil_no->SetFocus();
    if (ActiveControl() == sicil_no) sicil_no->SetText(number);
}

void TMirSabitForm::SonSicilNoyagit1Click(TObject*) { ShowLastNumber(u"SELECT SICILNO FROM TBLSICIL"_s); }

void TMirSabitForm::BalayanlarnSonuncusu1Click(TObject*) {
    ShowLastNumber(Sql(u"SELECT SICILNO FROM SICIL WHERE ISYERI = %1 AND SICILNO LIKE %2", CurrentCompany(),
                       QString(sicil_no->Text().trimmed() + u'%')));
}

// --- Declarations and the notice of a new employee ---

void TMirSabitForm::OnlineSgkBildirgeClick(TObject*) { OpenDeclaration(260); }
void TMirSabitForm::OnlineSgkCikisBildirgeClick(TObject*) { OpenDeclaration(261); }

// The declarations are in a higher folder, which this one may not include, so their window and its fields are found by
// name.
void TMirSabitForm::OpenDeclaration(int program) {
    if (IsBeingChanged()) return;
    const ProgramRow& row = *FindProgram(program);
    const ProgramForms::Maker* make = ProgramForms::Find(row.form.toString());
    if (!make) return ShowNotInstalled(row.caption.toString());
    TForm& form = *(*make)({.owner = this, .program = program, .reportId = row.argument.toString()});
    for (const QString& bound : {u"sicilno1"_s, u"sicilno2"_s})
        dynamic_cast<TCustomEdit&>(*form.FindComponent(bound)).SetText(SicilNo());
    dynamic_cast<TCheckBox&>(*form.FindComponent(u"CBSgkGonder"_s)).SetChecked(true);
    form.Show();
}

// The employee has already been stored, so an error of the e-mail is only shown.
void TMirSabitForm::ReportHiring() const {
    try {
        SendNewEmployeeNotice(*MirSabitQ);
    } catch (const Exception& error) {
        ShowMessageBox(
            u"Personel kaydedildi, ancak ilgililere haber veren e-posta gönderilemedi.\r\n"_s + error.Message(),
            InformationMessage);
    }
}
