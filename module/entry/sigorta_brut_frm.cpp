#include "module/entry/sigorta_brut_frm.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/conn_transactions.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/sql_text.h"
#include "module/engine/gross_up/gross_up.h"
#include "module/engine/lines/line_amounts.h"
#include "module/common/months.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/engine/calculation/insurance_limits.h"
#include "module/shell/mir_gform_dm.h"
#include "platform/controls/standard.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/refusal.h"

#include "module/entry/sigorta_brut_frm.form.inc"

namespace {

constexpr int Allowance = 2;
constexpr int Deduction = 3;

// A premium rate and what the calculation has already exempted of it.
double ExemptedAt(const std::vector<InsuranceExemption>& used, double rate) {
    double amount = 0;
    for (const InsuranceExemption& exemption : used)
        if (exemption.ratio == rate) amount = exemption.amount;
    return amount;
}

}  // namespace

TMirGFormDM& TSigortaBrutFrm::Module() const {
    return dynamic_cast<TMirGFormDM&>(*TZelvarMainFormDispatcher::GetBasGFrm(nullptr));
}

QString TSigortaBrutFrm::OfMonth() const { return CompanyMonth::Current(*Module().xqPerGenel).Condition().text; }

void TSigortaBrutFrm::FormCreate(TObject*) {
    for (TControl* edit : std::initializer_list<TControl*>{SiraNo1, SiraNo2, nedtYardBrut, SiraNo3, SiraNo4})
        dynamic_cast<TZelEdit&>(*edit).SetText(u"0"_s);
}

void TSigortaBrutFrm::RehberClick(TObject* Sender) {
    const QString name = dynamic_cast<TComponent&>(*Sender).Name();
    auto& edit = dynamic_cast<TZelEdit&>(*FindComponent(name.chopped(4)));
    const int type = &edit == SiraNo4 ? Deduction : Allowance;
    TLookup items = ItemLookup(type);
    items.title = GetIdText(394);
    items.restriction = &edit == nedtYardBrut
                            ? QString()
                            : Sql(u" tip = %1 and sira_no in (select sira_no from hesapdet where %2 and tip = %1)",
                                  type, Raw(OfMonth()));
    PickInto(edit, items);
}

void TSigortaBrutFrm::iptalClick(TObject*) { Close(); }

void TSigortaBrutFrm::tamamClick(TObject*) {
    for (auto* edit : {SiraNo1, SiraNo2, nedtYardBrut})
        if (edit->AsInteger() == 0) Refuse(*edit, u"Bu tutarın yazılacağı yardımın sıra numarasını girin."_s);
    if (SiraNo2->AsInteger() == SiraNo1->AsInteger())
        Refuse(*SiraNo2, u"Vergiden muaf tutar ile vergilendirilecek tutar aynı yardıma yazılamaz."_s);
    if (const std::vector<Premium> premiums = ReadPremiums(); premiums.empty()) {
        ShowMessageBox(
            u"Personelin bu ay, hesap kodunda özel sigorta muafiyet oranı girilmiş bir kesintisi yok. "
            "Hiçbir tutar değişmedi."_s,
            InformationMessage);
    } else {
        // All lines are emptied first: they must not stay so when something fails.
        ConnTransaction transaction;
        GrossUp(premiums);
        transaction.Commit();
    }
    Close();
}

std::vector<TSigortaBrutFrm::Premium> TSigortaBrutFrm::ReadPremiums() const {
    const QString isInsured = GetIsNullFunc() + u"(D.CYEDEK2, 'H') = 'E'"_s;
    TXQuery query(nullptr);
    std::vector<Premium> premiums;
    for (bool more = query.RecSQL(
             Sql(u"SELECT SUM(P.TUTAR) TOPLAM, D.FYEDEK2 ORAN, MIN(P.SIRA_NO) KALEM, SUM(CASE WHEN %1 THEN P.TUTAR "
                 "ELSE 0 END) SIGSSKMUAFDEGIL FROM PUANTAJ P, HESAPDET D, SICILAY A WHERE P.ISYERI=A.ISYERI AND "
                 "P.SICILNO=A.SICILNO AND P.YIL=A.YIL AND P.AY=A.AY AND P.AYICI=A.AYICI AND P.ISYERI=D.ISYERI AND "
                 "A.HESAPKODU=D.HESAPKODU AND P.YIL=D.YIL AND P.AY=D.AY AND P.AYICI=D.AYICI AND P.TIP=D.TIP AND "
                 "P.SIRA_NO=D.SIRA_NO AND P.ISYERI=%2 AND P.SICILNO=%3 AND P.YIL=%4 AND P.AY=%5 AND P.AYICI=0 AND "
                 "D.FYEDEK2>0 AND P.TUTAR>0 AND P.TIP=3 GROUP BY D.FYEDEK2 ORDER BY D.FYEDEK2",
                 Raw(isInsured), CurrentCompany(), SicilNo, Count(*Module().xqPerGenel, u"SIMDIKIYIL"),
                 Count(*Module().xqPerGenel, u"SIMDIKIAY")));
         more; more = !query.Eof()) {
        premiums.push_back({.rate = Amount(query, u"ORAN"),
                            .total = Amount(query, u"TOPLAM"),
                            .insured = Amount(query, u"SIGSSKMUAFDEGIL"),
                            .item = Count(query, u"KALEM")});
        query.Next();
    }
    return premiums;
}

// The exempt part of each premium has its own limit by the rate, all together that of the month or the year, and a
// share of what the employee earns.
TSigortaBrutFrm::Split TSigortaBrutFrm::SplitPremiums(const std::vector<Premium>& premiums, const puantaj_record& month,
                                                      const std::vector<InsuranceExemption>& used) const {
    Split split;
    for (const Premium& premium : premiums) {
        const double exempted = ExemptedAt(used, premium.rate);
        const double limit = month.SigortaMuafMat * premium.rate / 100;
        split.exempt += limit >= premium.total + exempted ? premium.total : limit - exempted;
        split.insured += premium.insured;
    }
    const TXQuery& company = *Module().xqPerGenel;
    const TXQuery& legal = *Module().glob;
    double limit = Amount(legal, u"MUAFASUCRET") > 0 ? Amount(legal, u"MUAFASUCRET") : Amount(legal, u"ASG_UCRET");
    double spent = month.SigortaMuaf;
    if (Text(company, u"YEDEK") != u"E") {
        TXQuery year(nullptr);
        limit = GetYearlyInsuranceExemptionLimit(year, CurrentCompany());
        spent += SumDirectExpensesOfYear(year, CurrentCompany(), SicilNo);
    }
    if (SiraNo3->AsInteger() == 0) split.insured = 0;
    split.insured = std::min(split.insured, split.exempt);
    if (split.exempt + spent - split.insured > limit) split.exempt = limit - spent;
    split.exempt = std::max(split.exempt, 0.0);
    const double share = Amount(legal, u"MAXSIGORTAMUAF") > 0 ? Amount(legal, u"MAXSIGORTAMUAF") : 10;
    const double most = month.SigortaMuafMat * share / 100;
    if (split.exempt + month.SigortaMuaf > most) split.exempt = std::max(most - month.SigortaMuaf, 0.0);
    split.exempt = RoundAmount(split.exempt);
    split.insured = std::min(split.insured, split.exempt);
    return split;
}

// A month agreed as net pays the minimum living allowance on top.
double TSigortaBrutFrm::Entitlement(const TDataSet& employeeMonth, const puantaj_record& month) const {
    const bool addsAllowance = IsYes(employeeMonth, u"NETTENGIT") && IsYes(*Module().glob, u"C_YEDEK2");
    return month.istihkak + (addsAllowance ? month.vi_mat : 0);
}

void TSigortaBrutFrm::GrossUp(const std::vector<Premium>& premiums) {
    const PayrollParameters parameters = Module().GetGlobalQueries().Parameters();
    const int exemptItem = SiraNo1->AsInteger();
    const int grossItem = nedtYardBrut->AsInteger();
    const int insuredItem = SiraNo3->AsInteger();
    const int deductionItem = SiraNo4->AsInteger();

    TXQuery query(nullptr);
    double taxedDeduction = 0;
    if (deductionItem != 0 &&
        query.RecSQL(Sql(u"SELECT TUTAR FROM PUANTAJ WHERE %1 and sicilno=%2 and tip=3 and SIRA_NO=%3", Raw(OfMonth()),
                         SicilNo, deductionItem)))
        taxedDeduction = Amount(query, u"TUTAR");
    for (const int item : {exemptItem, SiraNo2->AsInteger(), grossItem, insuredItem})
        Update(u"Tutar=0,neti=0"_s, Allowance, item);
    query.Execute(Sql(u"Update puantaj set neti=0 Where %1 and sicilno=%2 and tip=3", Raw(OfMonth()), SicilNo));

    puantaj_record before;
    std::vector<InsuranceExemption> used;
    CalculateBrut2Net(before, parameters, {.SicilNo = SicilNo, .SigortaMuafList = &used});
    const Split split = SplitPremiums(premiums, before, used);
    double total = 0;
    for (const Premium& premium : premiums) total += premium.total;

    TXQuery employeeMonth(nullptr);
    employeeMonth.RecSQL(
        TXQuery::SQLWithNoLock(Sql(u"Select * from sicilay where %1 and sicilno=%2", Raw(OfMonth()), SicilNo)));
    if (split.insured > 0) WriteAllowance(employeeMonth, insuredItem, split.insured, false);
    WriteAllowance(employeeMonth, exemptItem, split.exempt - split.insured, false);
    WriteAllowance(employeeMonth, SiraNo2->AsInteger(), total - split.exempt + taxedDeduction, false);

    // How much of each premium was exempt stands on its line.
    double left = split.exempt;
    for (const Premium& premium : premiums) {
        if (left <= 0) break;
        const double part = std::min({left, premium.rate * before.SigortaMuafMat / 100, premium.total});
        Update(Sql(u"Neti=%1", part), Deduction, premium.item);
        left -= part;
    }
    Update(u"Tutar=Neti"_s, Allowance, exemptItem);

    puantaj_record after;
    CalculateBrut2Net(after, parameters, {.SicilNo = SicilNo});
    const double missing =
        Entitlement(employeeMonth, before) + taxedDeduction - (Entitlement(employeeMonth, after) - total);
    Update(Sql(u"Neti=%1", missing), Allowance, grossItem);
    if (missing > 0) WriteAllowance(employeeMonth, grossItem, missing, true);
}

void TSigortaBrutFrm::WriteAllowance(const TDataSet& employeeMonth, int item, double net, bool keepPetition) {
    const std::unique_ptr<TDataSet> line = MakeScratchLine(CurrentCompany(), SicilNo, Allowance, item);
    line->FieldByName(u"TUTAR")->SetAsFloat(net);
    if (net > 0) {
        line->FieldByName(u"NETI")->SetAsFloat(net);
        GrossUpKYKLine(*line, employeeMonth, Module().GetGlobalQueries().Parameters(), keepPetition);
    }
    Update(Sql(u"Tutar=%1,neti=%2", Amount(*line, u"TUTAR"), Amount(*line, u"NETI")), Allowance, item);
}

void TSigortaBrutFrm::Update(const QString& values, int type, int item) const {
    if (item == 0) return;
    TXQuery(nullptr).Execute(Sql(u"Update puantaj set %1 Where %2 and sicilno=%3 and tip=%4 and sira_no=%5",
                                 Raw(values), Raw(OfMonth()), SicilNo, type, item));
}

#include "moc_sigorta_brut_frm.cpp"
