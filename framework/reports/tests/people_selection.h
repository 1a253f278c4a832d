/*
 * Opens a selection form over the employee table of a sample company, with rows chosen so that
 * sorting, letter case and NULL values matter. The constructor signs in and writes the rows before
 * it creates the module and the form, so a derived test can start on form_ at once. Further rows
 * go in through Change and AddPerson.
 */
#pragma once

#include <gmock/gmock.h>

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/controls/zel_mask_edit.h"
#include "framework/data/sql.h"
#include "framework/database/sample_company.h"
#include "framework/forms/bas_gfrm_dm.h"
#include "platform/controls/standard.h"
#include "platform/runtime/handles.h"
#include "tests/support/company_session.h"
#include "tests/support/recording_host.h"
#include "tests/support/selection_user.h"

inline const QString PeopleSelect =
    u"SELECT SICILNO, ADI, GRUP, KOD1, EKKIDEMGUNSAY, KUL_NUMERIC_1, GIRISTAR FROM TBLSICIL"_s;
inline const QString Name = u"Adı"_s, Group = u"Grup"_s, Code = u"Kod"_s, Days = u"Gün"_s, Wage = u"Ücret"_s,
                     Entry = u"Giriş"_s;

class TPeopleForm : public TOnSorguForm {
public:
    using TOnSorguForm::TOnSorguForm;

protected:
    void DoCreate() override {
        SetCaption(u"Personel"_s);
        stquery->TableName = u"TBLSICIL"_s;
        // The condition is never true, so the query supplies its columns without fetching a row.
        stquery->SQL()->SetText(PeopleSelect + u" WHERE 1 = 0"_s);
        // The captions follow the order of the columns in PeopleSelect, so Gün in fifth place
        // stands for EKKIDEMGUNSAY. ::Name picks the constant, since the form has a Name of its
        // own.
        for (TListBox* list : {SahaLB, OrderSahaLB})
            list->Items()->Append({u"Sicil"_s, ::Name, Group, Code, Days, Wage, Entry});
        TOnSorguForm::DoCreate();
    }
};

class CompanyOfPeople : public TBasisClass {
    QString GetClassTblWhrFN() const override { return u"ISYERI"_s; }
};

// Four employees, 1001 to 1004, and the selection form of a report about them.
class PeopleSelection : public testing::Test {
protected:
    explicit PeopleSelection(TZelvarProgram line = npMirvalen)
        : company_([](SqlDriver& driver) { CreateTestCompany(driver); }, line) {
        company_->SetMainFormHandle(HandleOf(&host_));
        company_->SetTblWhrFNValue(u"01"_s);
        company_->SetZelvar_Modul(301);
        company_->OnayliVer().SetMajor(9);
        company_.Database.LogIn(u"01"_s, true);
        // Has no WHERE, so it turns what the sample company already holds into Ali. It must run
        // before the others are added, or it would overwrite them too.
        Change(
            u"UPDATE TBLSICIL SET ADI = 'Ali', GRUP = 'A', KOD1 = 'x', EKKIDEMGUNSAY = 30, KUL_NUMERIC_1 = 100, "
            "GIRISTAR = '2020-01-15'"_s);
        AddPerson(u"'1002', 'O''Neil', 'a', 'y', 10, 200.5, '2021-03-01'"_s);
        AddPerson(u"'1003', 'SANDAL', 'B', 'y', NULL, 50, '2022-12-31'"_s);
        AddPerson(u"'1004', 'Işık', 'B', 'y', 5, NULL, NULL"_s);
        module_.reset(CreateComponent<TBasGFrmDM>(301));
        form_ = TOnSorguForm::FormOlustur<TPeopleForm>({.module = 301, .program = 140, .reportId = u"A7F8"_s});
        Settle();
    }

    void Change(const QString& statement) { company_.Database.Driver().Execute(statement); }
    // The values go in raw, so the caller writes the quotes, doubles them inside a text and starts
    // with the staff number.
    void AddPerson(const QString& values) {
        Change(
            Sql(u"INSERT INTO TBLSICIL (ISYERI, SICILNO, ADI, GRUP, KOD1, EKKIDEMGUNSAY, KUL_NUMERIC_1, GIRISTAR) "
                "VALUES ('01', %1)",
                Raw{values}));
    }

    Answers user_;
    CompanySession<CompanyOfPeople> company_;
    RecordingHost host_;
    std::unique_ptr<TBasGFrmDM> module_;
    TOnSorguForm* form_;
};
