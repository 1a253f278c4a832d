/*
 * Collects the numbers of the payroll items that take an employee's private insurance, and starts
 * the gross-up with them. The fields begin at 0, can be filled from a lookup, and are read and
 * checked together on confirmation, before the month's records are queried. The lines are written
 * only if the month has premiums, and the window then closes in either case. SicilNo must be set
 * before confirming.
 */
#include "module/entry/sigorta_brut_frm.h"

#include <set>

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_edit.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_text.h"
#include "module/common/months.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_items.h"
#include "module/common/payroll_settings.h"
#include "module/shell/mir_gform_dm.h"
#include "platform/controls/standard.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/moved_period.h"
#include "module/shell/refusal.h"

#include "module/entry/sigorta_brut_frm.form.inc"

InsuranceItems ReadInsuranceItems(TZelEdit& exempt, TZelEdit& taxed, TZelEdit& gross, TZelEdit& sgkLiable,
                                  const TZelEdit& taxedDeduction) {
    std::set<int> taken;
    for (TZelEdit* edit : {&exempt, &taxed, &gross, &sgkLiable}) {
        const int number = edit->AsInteger();
        // The optional number leaves the loop before it reaches the set, so its zero is not
        // compared with the others. Entering 5, 6, 5 and 0 is refused at the third field.
        if (number == 0 && edit == &sgkLiable) continue;
        if (number == 0) Refuse(*edit, u"Bu tutarın yazılacağı yardımın sıra numarasını giriniz."_s);
        // If two amounts had the same allowance, the later one would overwrite the earlier one.
        if (!taken.insert(number).second)
            Refuse(*edit, u"İki ayrı tutar aynı yardıma yazılamaz. Başka bir sıra numarası giriniz."_s);
    }
    return {exempt.AsInteger(), taxed.AsInteger(), gross.AsInteger(), sgkLiable.AsInteger(),
            taxedDeduction.AsInteger()};
}

TMirGFormDM& TSigortaBrutFrm::Module() const {
    return dynamic_cast<TMirGFormDM&>(*TZelvarMainFormDispatcher::GetBasGFrm(nullptr));
}

QString TSigortaBrutFrm::OfMonth() const { return CompanyMonth::Current(*Module().xqPerGenel).Condition().text; }

void TSigortaBrutFrm::FormCreate(TObject*) {
    // Zero is what the check on confirmation takes as not filled in.
    for (TControl* edit : std::initializer_list<TControl*>{SiraNo1, SiraNo2, nedtYardBrut, SiraNo3, SiraNo4})
        dynamic_cast<TZelEdit&>(*edit).SetText(u"0"_s);
}

void TSigortaBrutFrm::RehberClick(TObject* Sender) {
    const QString name = dynamic_cast<TComponent&>(*Sender).Name();
    // A lookup button must be named like its field plus four more characters, which are cut off
    // here to find the field. Renaming one without the other breaks the lookup.
    auto& edit = dynamic_cast<TZelEdit&>(*FindComponent(name.chopped(4)));
    const int type = &edit == SiraNo4 ? Deduction : Allowance;
    TLookup items = ItemLookup(type);
    items.title = GetIdText(394);
    // The gross allowance may be any item of the type. The other fields offer only items of the
    // type that have a line in hesapdet for the current month.
    items.restriction = &edit == nedtYardBrut
                            ? QString()
                            : Sql(u" tip = %1 and sira_no in (select sira_no from hesapdet where %2 and tip = %1)",
                                  type, Raw(OfMonth()));
    PickInto(edit, items);
}

void TSigortaBrutFrm::iptalClick(TObject*) { Close(); }

void TSigortaBrutFrm::tamamClick(TObject*) {
    const InsuranceItems items = ReadInsuranceItems(*SiraNo1, *SiraNo2, *nedtYardBrut, *SiraNo3, *SiraNo4);
    const TBordroGlobalQueries& queries = Module().GetGlobalQueries();
    const auto SicilAy = TBordroSicilAy::YeniSicilAyQuery(queries, SicilNo, CurrentCompany());
    if (const InsuranceGrossUp insurance(*SicilAy, queries, items); !insurance.HasPremiums()) {
        ShowMessageBox(
            u"Hiçbir tutar değişmedi: personelin bu ay özel sigorta kesintisi yok ya da kesintinin muafiyet "
            "oranı 21 numaralı programda girilmemiş."_s,
            InformationMessage);
    } else {
        // In a transaction, since the lines are cleared first and must not stay so when something fails.
        StoreInUnmovedPeriod(InsertOperation, [&] { insurance.Run(true); });
    }
    Close();
}

#include "moc_sigorta_brut_frm.cpp"
