#pragma once

#include <gmock/gmock.h>

#include "framework/controls/zel_edit.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/period/month_move.h"
#include "module/period/month_transfer.h"
#include "module/period/period_pointer.h"
#include "module/period/within_month.h"
#include "module/shell/program_table.h"
#include "platform/controls/standard.h"
#include "tests/support/payroll_desktop.h"

// Types each text into a field and leaves the field by Tab.
inline void Fill(std::initializer_list<const char*> texts) {
    for (const char* text : texts) {
        Type(QString::fromUtf8(text));
        Press("Tab");
    }
}

// The sample companies in January 2025. Employee 1009 earns the minimum wage, 26,005.50, with 3,750 for meals and 1,500
// for fares. Each further lira of gross pay adds 0.85 × 0.85 - 0.00759 = 0.71491 to the net.
class ToolsDesktop : protected PayrollDesktop {
protected:
    ToolsDesktop() : PayrollDesktop(CreateSampleCompany, Recorded) {}

    // Opens the program's window for `work`, even if the menu hides the program.
    void InWindow(int program, const std::function<void(TForm&)>& work) {
        const ProgramRow& row = *FindProgram(program);
        if (row.Has(ProgramRow::Modal)) User.Form(work);
        MirMainForm->RunProgram(row);
        Settle();
        if (row.Has(ProgramRow::Modal)) return;
        TForm& form = *Screen().ActiveForm();
        const qint32 handle = HandleOf(&form);
        work(form);
        if (TForm* open = ObjectOf<TForm>(handle); open && open->Visible()) open->Close();
        Settle();
    }

    // Fills in controls by their names, as in "kykno=5 dts=1 SskGun=1": an edit gets the text, a choice the index of
    // its item, and a check box is ticked by 1.
    static void Enter(TForm& form, const QString& entries) {
        for (const QString& entry : entries.split(u' ', Qt::SkipEmptyParts)) {
            TComponent* const control = form.FindComponent(entry.section(u'=', 0, 0));
            const QString value = entry.section(u'=', 1);
            if (auto* edit = dynamic_cast<TZelEdit*>(control)) {
                edit->SetText(value);
            } else if (auto* group = dynamic_cast<TRadioGroup*>(control)) {
                group->SetItemIndex(value.toInt());
                group->OnClick(group);
            } else if (auto* box = dynamic_cast<TCheckBox*>(control)) {
                box->SetChecked(value == u"1");
                box->OnClick(box);
            } else if (auto* list = dynamic_cast<TCheckListBox*>(control)) {
                list->SetChecked(value.toInt(), true);
            } else {
                auto& combo = dynamic_cast<TComboBox&>(*control);
                combo.SetItemIndex(value.toInt());
                combo.OnChange(&combo);
            }
        }
    }

    // Runs the program, answers its message boxes by `boxes` in turn, and returns what they said.
    QString RunTool(int program, const QString& entries, const std::vector<TModalResult>& boxes = {mrOk}) {
        User.Shown.clear();
        InWindow(program, [&](TForm& form) {
            if (auto* run = dynamic_cast<TWinControl*>(form.FindComponent(u"RaporBtn1"_s))) run->SetFocus();
            Enter(form, entries);
            for (const TModalResult answer : boxes) User.Box(answer);
            for (const QString& name : {u"RaporBtn1"_s, u"Button1"_s, u"Tamam"_s})
                if (auto* button = dynamic_cast<TControl*>(form.FindComponent(name))) return ClickOn(*button);
        });
        return User.Shown.join(u'\n');
    }

    void Do(const char* statement) { Change(QString::fromUtf8(statement)); }
    QString Shown(const QString& select) { return Rows(select).join(u' '); }
    double Number(const QString& select) { return Company.Database.Value(select).ToDouble(); }
    // Returns a payroll line as "value|amount|net", for the current month of company 01.
    QString Line(const QString& employee, int kind, int number) {
        return Shown(Sql(u"SELECT DEGER, ROUND(TUTAR, 2), NETI FROM TBLPUANTAJ WHERE %1 AND TIP = %2 AND SIRA_NO = %3",
                         CompanyMonth::Current(u"01"_s).Employee(employee).Condition(), kind, number));
    }
    static double NetOf(const QString& employee) {
        puantaj_record Pj;
        CalculateBrut2Net(Pj, MirMainForm->GetGlobalQueries().Parameters(), {.SicilNo = employee});
        return Pj.net_ucret;
    }
    static void NextMonth() {
        BatchRun run(MonthTransferJob());
        ASSERT_TRUE(SirketDevret(run, CompanyMonth::Current(u"01"_s), NewLines::ThirtyDays, true));
        ReloadCompanyPeriod();
        MirMainForm->ReadParametersAgain();
    }
    // Closes a part of the month. The rest of the month has the days that are left.
    static void ClosePart() {
        BatchRun run({});
        ClosePartOfMonth(run, RestOfMonth::RemainingDays);
        ReloadCompanyPeriod();
        MirMainForm->ReadParametersAgain();
    }
    static void GoBackTo(YearMonth month) {
        BatchRun run({});
        GecmisAyaDon(run, {month, u"01"_s});
        ReloadCompanyPeriod();
        MirMainForm->ReadParametersAgain();
    }

    const QString Done = u"İşlem tamamlandı."_s;
};
