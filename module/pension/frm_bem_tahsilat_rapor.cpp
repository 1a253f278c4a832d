#include "module/pension/frm_bem_tahsilat_rapor.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_mask_edit.h"
#include "framework/data/user_rights.h"
#include "framework/forms/form_status_line.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_text.h"
#include "module/entry/frm_bem_ata_sorgu.h"
#include "module/pension/bem_tahsilat_rapor_thread.h"
#include "module/pension/pension_companies.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/table_editor_parts.h"

#include "module/pension/frm_bem_tahsilat_rapor.form.inc"

namespace {

constexpr int ProgramNumber = 263;

// A month's wages are paid in the next month, on the day that is stored with the pension company.
TDateTime ProposedPayDay(YearMonth month) {
    const YearMonth next = month.Shifted(1);
    const int day = std::clamp(int(ReadNumber(u"SELECT UCRETODEMEGUNU FROM BEMSIRKET"_s)), 1, next.Days());
    return EncodeDate(next.year, next.month, day);
}

}  // namespace

TfrmBEMTahsilatRapor* TfrmBEMTahsilatRapor::Create(TComponent* owner, PensionReportKind kind) {
    auto* form = FormOlustur<TfrmBEMTahsilatRapor>({.owner = owner,
                                                    .module = PayrollModule,
                                                    .program = ProgramNumber,
                                                    .reportId = kind == StatusQuery
                                                                    ? u"AAA5ED66-C8DD-4C64-B976-F75BF54A3246"_s
                                                                    : u"7F9DFA33-96CB-46BE-81D1-0177AEA2257F"_s});
    new TFormStatusLine(*form);
    form->FRapTipi = kind;
    form->LandScape->SetItemIndex(1);
    form->needsSameMonth = true;
    form->GrpTahsilat->SetVisible(kind == Collection);
    if (kind == StatusQuery) form->SetCaption(u"Bireysel Emeklilik Sorgulama Raporu"_s);
    return form;
}

void TfrmBEMTahsilatRapor::FormShow(TObject* Sender) {
    TZuvuOnSorguFormEk::FormShow(Sender);
    OdemeTarihi->SetText(DateToText(ProposedPayDay(CompanyMonth::Current())));
}

void TfrmBEMTahsilatRapor::FormActivate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormActivate(Sender);
    PayrollSession().SetZelvar_Program(ProgramNumber);
}

void TfrmBEMTahsilatRapor::cbOnlineOlusClick(TObject*) {
    neFileName->SetEnabled(cbOnlineOlus->Checked());
    if (!cbOnlineOlus->Checked() || !neFileName->Text().isEmpty()) return;
    const CompanyMonth month = CompanyMonth::Current();
    neFileName->SetText((FRapTipi == StatusQuery ? u"BEMSORGULAMA"_s : u"BEMTAHSILAT"_s) +
                        FormatDateTime(u"yyyymm"_s, month.FirstDay()) +
                        (PayrollSession().MerkezMi ? QString() : month.company));
}

void TfrmBEMTahsilatRapor::IncBtnClick(TObject*) { AddDeduction(*OncekiKesNo, *LBEskiKesinti); }
void TfrmBEMTahsilatRapor::ExcBtnClick(TObject*) { LBEskiKesinti->DeleteSelected(); }
void TfrmBEMTahsilatRapor::RehberBtn1Click(TObject*) { edtsigortasirketi->SetText(Pick(PensionCompanyLookup())); }

void TfrmBEMTahsilatRapor::RaporBtn1Click(TObject* Sender) {
    PensionReportOptions options{.RRapTipi = FRapTipi,
                                 .period = CompanyMonth::Current(),
                                 .RSigortaSirket = edtsigortasirketi->Text().trimmed(),
                                 .RBanka = std::max(rgBanka->ItemIndex(), 0),
                                 .Skum = sirkum->Checked()};
    if (FRapTipi == Collection) {
        options.isAdditional = rgTahTipi->ItemIndex() == 1;
        options.Rayici = ayici->Checked();
        options.RKesList = DeductionNumbersIn(*LBEskiKesinti);
        if (options.RKesList.isEmpty())
            Refuse(*OncekiKesNo, u"Katkı payı kesintisinin numarasını yazıp \"Ekle\" düğmesine basınız."_s);
        options.ROdemeTar = ParseDate(OdemeTarihi->Text()).value_or(0);
        if (!IsDateSet(options.ROdemeTar)) Refuse(*OdemeTarihi, u"Geçerli bir ödeme tarihi giriniz."_s);
    }
    if (cbOnlineOlus->Checked()) {
        options.RFileName = UpperAscii(neFileName->Text().trimmed());
        if (options.RFileName.isEmpty()) Refuse(*neFileName, EmptyFieldText);
        if (!CheckUserRight(PayrollModule, ProgramNumber, InsertOperation, EmptyDate, true, false, {})) return;
        options.FOncekiJSONData =
            AgreesToDeleteStoredRequests(options.RFileName, sirket1->Text().trimmed(), sirket2->Text().trimmed());
    } else {
        neFileName->SetText({});
    }
    TZuvuOnSorguFormEk::RaporBtn1Click(Sender);
    RunReport<TBEMTahsilatRaporThread>(std::move(options));
}

#include "moc_frm_bem_tahsilat_rapor.cpp"
