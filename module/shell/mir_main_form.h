#pragma once

#include <map>

#include "module/shell/mir_gform_dm.h"
#include "module/shell/mir_main_form.form.h"
#include "module/shell/program_table.h"

struct ProgramStart;

// The running payroll module: its menu with all programs, and the functions that open them.
class TMirMainForm : public TMirGFormDM, public TMirMainFormComponents {
    Q_OBJECT

public:
    using TMirGFormDM::TMirGFormDM;
    ~TMirMainForm() override;

    // Whether the user may run the program in the company's month; a refusal is shown.
    bool CheckProgramRight(int module, int program) const;
    void RecalcPayrollFormOnMove(TObject* Sender);
    // Whether the user may open the program, for a window that leads to it.
    bool IsOpenToUser(int program) const;
    void parbtnClick(TObject* Sender);  // opens the company's card, in hosts that show this button
    void RunProgram(const ProgramRow& program);

    CompanyMonth Month() const;           // the company's current month
    void ReadParametersAgain() override;  // also adapts the menu
    void WndProc(TMessage& message) override;

protected:
    void Loaded() override;
    void DataModuleCreate() override;

private:
    void AddPrograms();
    TMenuItem* FindOrAddMenu(const ProgramRow& menu);
    TMenuItem& ItemOf(int program) const;
    void Show(std::initializer_list<int> programs, bool visible) const;

    void ApplyVisibilityRules();
    void ApplyTaxYearRules();
    void ShowWageScales(std::initializer_list<int> programs) const;

    void OpenWindow(const ProgramRow& program);
    QString ChooseRefundReport(ProgramStart& start) const;
    void OpenByMessage(int program);
    void OpenForm(const QString& className, const ProgramStart& start, bool modal);
    ProgramStart StartOf(const ProgramRow& program) const;

    std::map<int, TMenuItem*> items_;
};

// The module that is in use: the last one that was started or called, in any thread. Null before the host has started
// one.
extern TMirMainForm* MirMainForm;
