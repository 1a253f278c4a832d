/*
 * Moves payroll lines of the selected employees from one item to another. The radio buttons decide
 * which kinds the two item numbers belong to, and each change passes from the source kind to the
 * target kind and on to the lookups and the shown name. The run compares both items, asks before
 * values are replaced and then moves the lines company by company.
 */
#include "module/utilities/puantaj_deg_frm.h"

#include "module/common/questions.h"
#include "module/utilities/line_moves.h"
#include "module/utilities/tool_window.h"

#include "module/utilities/puantaj_deg_frm.form.inc"

namespace {
const ProgramForm<TPuantajDegFrm> registration;
}

void TPuantajDegFrm::FormCreate(TObject* Sender) {
    TCompaniesToolForm::FormCreate(Sender);
    BindItemName(*HesKyAdi, *HesKy, *kykmradio);
    BindItemName(*TargetAdi, *TargetSira, [this] { return TargetKind(); });
    // Brings the target buttons, the lookups and the name in line with the button chosen at the
    // start. It follows the bindings because it ends in a call of TargetSira->OnChange.
    kykmradioClick(Sender);
}

// Earnings and allowances may also be moved to each other's items, other lines only to items of their own kind.
int TPuantajDegFrm::TargetKind() const { return (KYRadio->Enabled() ? KYRadio : kykmradio)->ItemIndex() + 1; }

void TPuantajDegFrm::kykmradioClick(TObject* Sender) {
    const int kind = kykmradio->ItemIndex() + 1;
    // Must be set before KYRadioClick runs, since TargetKind reads this state: while KYRadio is
    // disabled, the target has the same kind as the source.
    KYRadio->SetEnabled(kind <= Allowance);
    KyReh->LURestriction = Sql(u" tip = %1", kind);
    KYRadioClick(Sender);
}

void TPuantajDegFrm::KYRadioClick(TObject*) {
    TKYKMReh->LURestriction = Sql(u" tip = %1", TargetKind());
    // The number is unchanged but may now denote an item of another kind, so its name has to be
    // looked up again.
    TargetSira->OnChange(TargetSira);
}

void TPuantajDegFrm::RaporBtn1Click(TObject* Sender) {
    TCompaniesToolForm::RaporBtn1Click(Sender);
    const auto move = [this](BatchRun& run) {
        // Both numbers are required before the keys are built from them. The keys are compared as
        // a whole, so the same number under another kind is a valid target.
        RequireNumber(*HesKy);
        RequireNumber(*TargetSira);
        const ItemKey from = EnteredItem(*kykmradio, *HesKy), to{TargetKind(), TargetSira->AsInteger()};
        if (from == to) Refuse(*TargetSira, u"Taşınacak kalem ile yeni kalem aynı olamaz. Başka bir kalem seçiniz."_s);
        const SelectedEmployees employees = Selected();
        if (MoveReplacesLines(employees, from, to) &&
            !Agrees(u"Bazı personelin puantajında %1 için zaten değer var. Bu değer silinip yerine taşınan "
                    "kalemin değeri yazılsın mı?"_s.arg(ShortCaption(to))))
            return;
        employees.Together(run, [&](const CompanyRun& company) { MoveLines(company, from, to); });
    };
    if (RunBatch(*this, {.logKind = PayrollLog, .right = InsertOperation}, move) == BatchEnd::Done) Close();
}

#include "moc_puantaj_deg_frm.cpp"
