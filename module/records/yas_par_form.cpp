#include "module/records/yas_par_form.h"

#include "module/common/minimum_wage_exemption.h"
#include "module/common/payroll_numbers.h"
#include "module/engine/incentives/k5510m80.h"
#include "module/engine/incentives/treasury_points.h"
#include "module/shell/mir_main_form.h"
#include "module/shell/save_transaction.h"
#include "module/shell/table_editor_parts.h"
#include "platform/runtime/number_text.h"

#include "module/records/yas_par_form.form.inc"

namespace {

const ProgramForm<TYasParForm> registration;

const QString Sides[] = {u"ISCI"_s, u"ISVR"_s};
const QString Kinds[] = {u"NOR"_s, u"EME"_s, u"YAB"_s, u"CIR"_s};

constexpr YearMonth FirstMonthOfUnemploymentInsurance{2000, 6};  // this insurance replaced the savings deduction

// The column of a premium rate, which is also the name of its edit.
QString RateColumn(const QString& side, const QString& branch, const QString& kind) {
    return side + u'_' + branch + u'_' + kind;
}

QString LegalParametersSql(const CompanyMonth& month) {
    return Sql(u"Select * From GLOB Where %1", month.ConditionOfAllParts());
}

TTableEditorForm::ColumnValues KeyOf(const CompanyMonth& month) {
    return {{u"ISYERI"_s, month.company}, {u"YIL"_s, month.year}, {u"AY"_s, month.month}};
}

// From 2022 on a new row exempts the minimum wage from tax. The columns for this are edited in another window, where
// nobody would look for them.
TTableEditorForm::ColumnValues ValuesOfNewRow(const CompanyMonth& month) {
    TTableEditorForm::ColumnValues values = KeyOf(month);
    if (month.year >= FirstYearOfExemptMinimumWage)
        values.insert(values.end(), {{u"ASGUCRGV_MUAF"_s, u"E"_s}, {u"ASGUCRDV_MUAF"_s, u"E"_s}});
    return values;
}

CompanyMonth January() {
    const CompanyMonth month = MirMainForm->Month();
    return month.Shifted(1 - month.month);
}

}  // namespace

void TYasParForm::FormCreate(TObject*) {
    const CompanyMonth month = MirMainForm->Month();
    HAS_L->SetCaption(GetIdText(TK5510M80::DoGetIsVersionOK() ? 569 : 214));
    ISZ_L->SetCaption(GetIdText(1347));
    hasUnemploymentInsurance_ = YearMonth(month) >= FirstMonthOfUnemploymentInsurance;
    ShowBranch(u"ISZ"_s, hasUnemploymentInsurance_);
    ShowBranch(u"TAS"_s, !hasUnemploymentInsurance_);
    BindJanuaryWage();
    EditTable({.source = YasPar_ds,
               .select = LegalParametersSql(month),
               .newRow = ValuesOfNewRow(month),
               .addsRows = false,
               .companion = IlkAy_ds});
}

// The minimum living allowance was based on January's minimum wage all year long, so this window can edit January's
// wage in later months.
void TYasParForm::BindJanuaryWage() {
    const CompanyMonth month = MirMainForm->Month();
    IlkAyAsgUcret->SetEnabled(month.year < FirstYearOfExemptMinimumWage);
    if (month.year >= FirstYearOfExemptMinimumWage || month.month == 1) return;
    IlkAyAsgUcret->SetDataSource(IlkAy_ds);
    xqIlkAyAsgUcret->RecSQL(LegalParametersSql(January()));
}

void TYasParForm::ShowBranch(const QString& branch, bool visible) {
    const auto show = [&](const QString& name) { dynamic_cast<TControl&>(*FindComponent(name)).SetVisible(visible); };
    show(branch + u"_L"_s);
    for (const QString& side : Sides)
        for (const QString& kind : Kinds) show(RateColumn(side, branch, kind));
}

void TYasParForm::AltPanelClick(TObject*) { ASG_UCRET->SetFocus(); }

// The points are in no column of the row, but are stored with it.
void TYasParForm::HazinePuaniChange(TObject*) {
    if (HazinePuani->AsFloat() != storedPoints_) MarkRowAsEdited();
}

// --- Totals and daily values ---

double TYasParForm::TotalRate(const QString& side, const QString& kind) const {
    const auto rate = [&](const QString& branch) { return Amount(*Qu_YasPar, RateColumn(side, branch, kind)); };
    return rate(u"ANA"_s) + rate(u"HAS"_s) + rate(u"MAL"_s) + (hasUnemploymentInsurance_ ? rate(u"ISZ"_s) : 0) +
           (kind == u"EME" ? rate(u"SGDP"_s) : 0);
}

void TYasParForm::YasPar_dsDataChange(TObject*, TField* Field) {
    if (!Field) {
        storedPoints_ = TreasuryPoints(MirMainForm->Month());
        HazinePuani->SetText(FloatToText(storedPoints_));
    }
    const std::array totals = {IsNorTop, IsEmTop, IsYabTop, IsCirTop, VerNorTop, VerEmTop, VerYabTop, VerCirTop};
    auto total = totals.begin();
    for (const QString& side : Sides)
        for (const QString& kind : Kinds) (*total++)->SetText(FloatToText(TotalRate(side, kind)));
    for (const auto& [daily, monthly] :
         {std::pair{GunlukTaban, SSK_TAB}, {GunlukTavan, SSK_TAV}, {GunlukKidem, KIDEM_TAV}})
        daily->SetText(FloatToText(DailyAmount(Amount(*Qu_YasPar, monthly->DataField()))));
}

// --- Storing ---

// The query is opened again after every save, so the module's copy is also read again then.
void TYasParForm::Qu_YasParAfterOpen(TObject*) { MirMainForm->glob->ReFresh(); }

void TYasParForm::Qu_YasParBeforePost(TObject*) {
    if (HazinePuani->Text().trimmed().isEmpty() || HazinePuani->AsFloat() < 0 || HazinePuani->AsFloat() > 5)
        Refuse(*HazinePuani, u"5763 Md.24 terkini 0 ile 5 puan arasında olmalı."_s);
    BeginSave(*Qu_YasPar);
}

void TYasParForm::Qu_YasParAfterPost(TObject*) {
    CompleteSave(*Qu_YasPar, [this] {
        if (xqIlkAyAsgUcret->Active()) xqIlkAyAsgUcret->Post();
        if (HazinePuani->AsFloat() != storedPoints_) StoreTreasuryPoints(MirMainForm->Month(), HazinePuani->AsFloat());
    });
}

void TYasParForm::xqIlkAyAsgUcretBeforePost(TObject*) {
    if (xqIlkAyAsgUcret->State() != TDataSetState::Insert) return;
    for (const auto& [column, value] : KeyOf(January())) xqIlkAyAsgUcret->FieldByName(column)->SetValue(value);
}

#include "moc_yas_par_form.cpp"
