#pragma once

#include <gmock/gmock.h>

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/foundation/custom_prm.h"
#include "module/common/payroll_settings.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/inputs/line_writes.h"
#include "module/period/period_pointer.h"
#include "module/period/within_month.h"
#include "module/selection/zuvu_on_sorgu_form.h"
#include "platform/controls/standard.h"
#include "tests/support/payroll_desktop.h"

// The sample company in January 2025. Employee 1001 earns 42,000 a month, so 1,400 a day and 280 for an hour of
// overtime. Employee 1002 earns 165 an hour, and 1003 has an agreed net wage of 35,000. Each has 25 normal days, 4 of
// weekly rest and a holiday.
class InputsDesktop : public testing::Test, protected PayrollDesktop {
protected:
    static constexpr ItemKey NormalDays{1, 1}, LeaveDays{1, 4}, Overtime{1, 5}, ClosedLeave{1, 7}, Meals{2, 1},
        Fares{2, 2}, Bonus{2, 5}, Exemption{4, 1};

    explicit InputsDesktop(Connections connections = Recorded) : PayrollDesktop(CreateSampleCompany, connections) {
        SetHeadOffice(false);
    }

    void SetHeadOffice(bool isHeadOffice = true) {
        Company->MerkezMi = isHeadOffice;
        Company->ZelSessionAyarla(true);
    }
    void TurnOnSetting(const QString& setting, const QString& value = {}) {
        Company->PrgParam()->AddPrgItem(u"MIRVALEN"_s, setting, value);
    }

    // January is opened again. The employee left on 15 January and enters again on 10 February.
    void SetReentryInFebruary(QStringView employee) {
        Change(
            Sql(u"DELETE FROM TBLGIRCIK WHERE ISYERI = '01' AND SICILNO = %1; INSERT INTO TBLGIRCIK (ISYERI, SICILNO, "
                "GIRISTAR, CIKISTAR) VALUES ('01', %1, '2023-05-02', '2025-01-15'), ('01', %1, '2025-02-10', NULL); "
                "UPDATE TBLSICIL SET GIRISTAR = '2025-02-10', CIKISTAR = NULL WHERE ISYERI = '01' AND SICILNO = %1",
                employee));
    }

    // The employee enters on 3 February, but this was recorded ahead, so he has a row for January. January is opened
    // again, so earned leave was already given for February.
    void SetEntryNextMonth(QStringView employee) {
        Change(
            Sql(u"DELETE FROM TBLGIRCIK WHERE ISYERI = '01' AND SICILNO = %1; UPDATE TBLSICIL SET GIRISTAR = "
                "'2025-02-03' WHERE ISYERI = '01' AND SICILNO = %1; UPDATE TBLSIRKET SET IZINYIL = 2025, IZINAY = 2",
                employee));
    }

    // The exit was recorded only in January, so the employee has a row for that month.
    void SetExitInDecember(QStringView employee) {
        for (const QString& table : {u"TBLSICIL"_s, u"TBLGIRCIK"_s})
            Change(Sql(u"UPDATE %1 SET CIKISTAR = '2024-12-31' WHERE ISYERI = '01' AND SICILNO = %2", Raw(table),
                       employee));
    }

    // Returns the rows of a SELECT in one line, separated by blanks.
    std::string Read(QStringView select) { return Rows(select.toString()).join(u' ').toStdString(); }
    void Write(QStringView statement) { Change(statement.toString()); }
    // "DEGER|TUTAR|NETI"
    std::string Line(QStringView employee, ItemKey item, const QString& company = u"01"_s) {
        return Read(Sql(u"SELECT DEGER, TUTAR, NETI FROM TBLPUANTAJ WHERE %1",
                        LineCondition(CompanyMonth::Current(company).Employee(employee.toString()), item)));
    }
    std::string AllLines() { return Read(u"SELECT * FROM TBLPUANTAJ"); }
    std::string LastMessage() const { return User.Shown.value(User.Shown.size() - 1).toStdString(); }

    // Calculates the employee's month as the payroll window shows it.
    static puantaj_record CalculatePay(QStringView employee) {
        puantaj_record month;
        CalculateBrut2Net(month, MirMainForm->GetGlobalQueries().Parameters(), {.SicilNo = employee.toString()});
        return month;
    }

    // Closes the first part of the month. The second part has the days that are left.
    static void ClosePart() {
        BatchRun run({});
        ClosePartOfMonth(run, RestOfMonth::RemainingDays);
        ReloadCompanyPeriod();
        MirMainForm->ReadParametersAgain();
    }

    void Confirm(TControl& button, int messages = 1) {
        for (int i = 0; i < messages; ++i) User.Box(mrOk);
        ClickOn(button);
    }
    // Shows the page of options, as a clerk does before he starts a run.
    static void TurnToOptions(TZuvuOnSorguForm& form) {
        form.OnSorguPCont->SetActivePage(form.genel_kisit);
        KeepPicture(form, std::to_string(form.ZelPrgNo()).c_str());
    }
    // Types each text into the field that has the focus, and leaves that field.
    static void Fill(std::initializer_list<QStringView> texts) {
        for (const QStringView text : texts) {
            if (!text.isEmpty()) Type(text.toString());
            Press("Tab");
        }
    }
};
