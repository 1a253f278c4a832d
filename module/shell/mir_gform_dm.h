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
    // Reads the company's row and everything that depends on it.
    void CallWhenFormCreated();
    void PrepareQueryGlobalByYearInformation();
    // Called after a window has stored parameters, so that the next calculation uses them, also in a window that is
    // already open.
    virtual void ReadParametersAgain();
    // Shows the company's period in the status line, and tells the host that it may have changed.
    void SetApplicationInfo();
    // Opens the look-up of employees.
    void F2RehberBtnClick(TObject* Sender);

    void WndProc(TMessage& message) override;

protected:
    void DataModuleCreate() override;

private:
    void ReopenProgram();

    std::unique_ptr<TBordroGlobalQueries> globalQueries_;
};
