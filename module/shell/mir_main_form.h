#pragma once

#include <map>

#include "module/shell/mir_gform_dm.h"
#include "module/shell/mir_main_form.form.h"
#include "module/shell/program_table.h"

struct ProgramStart;

// The payroll module in use: its menu with all programs, and what opens them.
class TMirMainForm : public TMirGFormDM, public TMirMainFormComponents {
    Q_OBJECT

public:
    using TMirGFormDM::TMirGFormDM;
    ~TMirMainForm() override;

    // Whether the user may run the program in the company's month; a refusal is shown.
    bool CheckProgramRight(int module, int program) const;
    void RecalcPayrollFormOnMove(TObject* Sender);
    // For a window that leads to another program.
    bool IsOpenToUser(int program) const;
    void parbtnClick(TObject* Sender);  // for hosts that show this button: the company's card
    void RunProgram(const ProgramRow& program);

    CompanyMonth Month() const;           // in which the company is
    void ReadParametersAgain() override;  // the menu follows them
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

// The one that works; null before the host has started the module. The last one that was started, whatever thread.
extern TMirMainForm* MirMainForm;
