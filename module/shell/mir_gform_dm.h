#pragma once

#include "framework/forms/bas_gfrm_dm.h"
#include "module/common/bordro_global_queries.h"
#include "module/shell/mir_gform_dm.form.h"

// The data module of the payroll: keeps the parameters of the company's month open for all forms and calculations.
class TMirGFormDM : public TBasGFrmDM, public TMirGFormDMComponents {
    Q_OBJECT

public:
    using TBasGFrmDM::TBasGFrmDM;

    const TBordroGlobalQueries& GetGlobalQueries() const { return *globalQueries_; }
    // The company's row and all that depends on it.
    void CallWhenFormCreated();
    void PrepareQueryGlobalByYearInformation();
    // After a window has stored any of them: the next calculation goes by them, also in a window that is open already.
    virtual void ReadParametersAgain();
    // Tells the host that it shows another company or period.
    void SetApplicationInfo();
    // Picks an employee.
    void F2RehberBtnClick(TObject* Sender);

    void WndProc(TMessage& message) override;

protected:
    void DataModuleCreate() override;

private:
    void ReopenProgram();

    std::unique_ptr<TBordroGlobalQueries> globalQueries_;
};
