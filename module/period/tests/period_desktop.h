#pragma once

#include <gmock/gmock.h>

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/controls/zel_mask_edit.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/months.h"
#include "module/common/payroll_settings.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/period/month_transfer.h"
#include "module/period/personel_transfer_form.h"
#include "module/shell/mir_main_form.h"
#include "module/shell/program_table.h"
#include "platform/controls/standard.h"
#include "tests/support/payroll_desktop.h"

using testing::ElementsAre;
using testing::IsEmpty;

// The sample companies in January 2025, with helpers for tests of the payroll periods.
class PeriodDesktop : public testing::Test, protected PayrollDesktop {
protected:
    PeriodDesktop() : PayrollDesktop(CreateSampleCompany, Recorded) {}

    const QString Done = u"İşlem tamamlandı."_s;
    const QString Failed = u"İşlem tamamlanamadı!"_s;

    QStringList Select(const char* select) { return Rows(QString::fromUtf8(select)); }
    QString One(const char* select) { return Select(select).join(u'\n'); }
    double Number(const char* select) { return Company.Database.Value(QString::fromUtf8(select)).ToDouble(); }
    void Do(const char* statement) { Change(QString::fromUtf8(statement)); }

    QStringList Tables(const QString& names, const QString& condition = u"1=1"_s) {
        QStringList rows;
        for (const QString& table : names.split(u' '))
            for (const QString& row : Rows(u"SELECT * FROM %1 WHERE %2"_s.arg(table, condition)))
                rows.append(table + u' ' + row);
        rows.sort();
        return rows;
    }
    QStringList Everything(const QString& condition = u"1=1"_s) {
        return Tables(
            u"TBLSIRKET TBLSIRKETAY TBLGLOB TBLHESAP TBLHESAPDET TBLSICIL TBLSICILAY TBLPUANTAJ TBLPUAN TBLGIRCIK "
            "TBLSICILGECMIS TBLKARTX TBLBORCTAKIP ES_COCUK"_s,
            condition);
    }

    void BecomeHeadOffice() {
        Company->MerkezMi = true;
        Company->Isletme_Kodu = int(Number("SELECT ISLETME_KODU FROM TBLSIRKET WHERE ISYERI = '01'"));
        Company->ZelSessionAyarla(true);
    }

    // A transfer from company 01 to 02, with `lastDay` of January as the last day in company 01.
    TBordroTransferObj PrepareTransfer(const QString& from, const QString& to, int lastDay = 15) {
        Company->SetZelvar_Program(131);
        TBordroTransferObj transfer(*MirMainForm->xqPerGenel);
        transfer.EskiIsyeri = u"01"_s;
        transfer.EskiSicil = from;
        transfer.YeniIsyeri = u"02"_s;
        transfer.YeniSicil = to;
        transfer.CikisTarihi = EncodeDate(2025, 1, 1) + lastDay - 1;
        transfer.GirisTarihi = transfer.CikisTarihi + 1;
        return transfer;
    }

    static QStringList CloseMonth(const QString& company) {
        const InCompany visit(company);
        BatchRun run(MonthTransferJob());
        SirketDevret(run, CompanyMonth::Current(company), NewLines::ThirtyDays, GirisCikisAyri());
        return run.Notes();
    }

    // Transfers an employee of company 01 to company 02, where he enters on the day after `exit`.
    void TransferByWindow(const QString& from, const QString& to, std::initializer_list<TModalResult> answers,
                          const QString& exit = u"15012025"_s) {
        User.Form([&](TForm& shown) {
            auto& form = dynamic_cast<TPersonelTransferForm&>(shown);
            for (const auto& [edit, text] :
                 std::initializer_list<std::pair<TCustomEdit*, QString>>{{form.sicilno, from},
                                                                         {form.cikistar, exit},
                                                                         {form.ayriliskodu, u"16"_s},
                                                                         {form.yeniisyeri, u"02"_s},
                                                                         {form.ysicilno, to}}) {
                edit->SetFocus();
                edit->SelectAll();
                Type(text);
            }
            form.Izin->SetChecked(true);
            KeepPicture(form, "employee_transfer");
            for (const TModalResult answer : answers) User.Box(answer);
            ClickOn(*form.tamambn);
        });
        MirMainForm->RunProgram(*FindProgram(131));
    }

    // Calculates what the current month still has to pay, as the payroll entry would show it.
    static puantaj_record Pay(const QString& employee, const QString& company = u"01"_s) {
        const InCompany visit(company);
        const TBordroGlobalQueries parameters(CompanyMonth::Current(company));
        puantaj_record Pj;
        CalculateBrut2Net(Pj, parameters.Parameters(), {.SicilNo = employee});
        return Pj;
    }
};
