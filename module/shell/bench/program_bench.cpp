// Measures the time from the host's call until an entry form with 50 labels and 50 edits is open, over the sample
// company. The baseline opens a form with the same controls that belongs to no program and has no data.

#include <benchmark/benchmark.h>

#include "framework/data/sql.h"
#include "framework/database/sample_company.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/library_slots.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_text.h"
#include "module/shell/mir_main_form.h"
#include "module/shell/pchild_form.h"
#include "platform/controls/standard.h"
#include "platform/data/data_source.h"
#include "tests/support/company_session.h"

namespace {

constexpr int Rows = 50;  // each with a label and an edit

void AddControls(TForm& form, const TDataSet* data) {
    form.SetLayout(TWinControl::TLayout::rows);
    for (int i = 0; i < Rows; ++i) {
        auto* label = new TLabel(&form);
        label->SetParent(&form);
        label->SetCaption(data ? data->Field(i)->FieldName : u"Alan"_s);
        auto* edit = new TEdit(&form);
        edit->SetParent(&form);
        edit->SetText(data ? data->Field(i)->AsString() : u"1.234,50"_s);
    }
}

class TBenchForm : public TPFormChild {
public:
    using TPFormChild::TPFormChild;

protected:
    void DoAfterCreate() override {
        auto* employees = new TXQuery(this);
        employees->AfterOpenOpr = aoFirst;
        employees->RecSQL(u"SELECT * FROM SICIL"_s);
        AddControls(*this, employees);
        auto* source = new TDataSource(this);
        source->SetDataSet(employees);
        MirMainForm->SetDS(source);
    }
};

void OpenProgram(benchmark::State& state) {
    CompanySession<TPG_VClass> company(CreateSampleCompany);
    company->SetIsYeri(u"01"_s);
    company.Database.LogIn(u"01"_s, true);
    ProgramForms::Add(u"TPuanBilForm"_s, [](const ProgramStart& start) -> TForm* {
        return CreateComponent<TBenchForm>(start.owner, start.module, start.program);
    });
    const LibraryHandle module = LoadOutsideLibrary(u"libmodule.so"_s);
    const auto run = FindExport<void(DataGlobal, int, int, bool)>(module, "ProgramCalistir");
    const DataGlobal session = MakeDataGlobal(&*company, nullptr, 0, nullptr);
    run(session, PayrollModule, 24, false);  // starts the module
    for (auto _ : state) {
        run(session, PayrollModule, 24, false);
        Application().ProcessMessages();
        state.PauseTiming();
        MirMainForm->CloseOpenedForm();
        state.ResumeTiming();
    }
    FindExport<void()>(module, "ModulKapat")();
}
BENCHMARK(OpenProgram)->Unit(benchmark::kMillisecond);

void OpenBareForm(benchmark::State& state) {
    for (auto _ : state) {
        const std::unique_ptr<TForm> form(CreateComponent<TForm>());
        AddControls(*form, nullptr);
        form->Show();
        Application().ProcessMessages();
    }
}
BENCHMARK(OpenBareForm)->Unit(benchmark::kMillisecond);

}  // namespace
