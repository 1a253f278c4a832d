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
    NameItem(*HesKyAdi, *HesKy, *kykmradio);
    NameItem(*TargetAdi, *TargetSira, [this] { return TargetKind(); });
    kykmradioClick(Sender);
}

// Earnings and allowances may change places; the others stay among their kind.
int TPuantajDegFrm::TargetKind() const { return (KYRadio->Enabled() ? KYRadio : kykmradio)->ItemIndex() + 1; }

void TPuantajDegFrm::kykmradioClick(TObject* Sender) {
    const int kind = kykmradio->ItemIndex() + 1;
    KYRadio->SetEnabled(kind <= Allowance);
    KyReh->LURestriction = Sql(u" tip = %1", kind);
    KYRadioClick(Sender);
}

void TPuantajDegFrm::KYRadioClick(TObject*) {
    TKYKMReh->LURestriction = Sql(u" tip = %1", TargetKind());
    TargetSira->OnChange(TargetSira);
}

void TPuantajDegFrm::RaporBtn1Click(TObject* Sender) {
    TCompaniesToolForm::RaporBtn1Click(Sender);
    const auto move = [this](BatchRun& run) {
        RequireNumber(*HesKy);
        RequireNumber(*TargetSira);
        const ItemKey from = ItemIn(*kykmradio, *HesKy), to{TargetKind(), TargetSira->AsInteger()};
        if (from == to) Refuse(*TargetSira, u"Bir kalem kendi yerine taşınamaz."_s);
        const SelectedEmployees employees = Selected();
        if (MoveReplacesLines(employees, from, to) &&
            !Agrees(
                u"%1 satırında değeri olan personel var. Taşınan değer onun yerine geçsin mi?"_s.arg(ShortCaption(to))))
            return;
        employees.Together(run, [&](const CompanyRun& company) { MoveLines(company, from, to); });
    };
    if (RunBatch(*this, {.logKind = PayrollLog, .right = InsertOperation}, move) == BatchEnd::Done) Close();
}

#include "moc_puantaj_deg_frm.cpp"
