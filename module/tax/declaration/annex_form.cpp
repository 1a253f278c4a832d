#include "module/tax/declaration/annex_form.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_combo_box.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/xquery.h"
#include "module/common/payroll_session.h"
#include "module/common/running_rights.h"
#include "module/shell/range_end.h"
#include "module/shell/refusal.h"
#include "module/tax/declaration/annex_thread.h"
#include "platform/controls/standard.h"

#include "module/tax/declaration/annex_form.form.inc"

void TAnnexForm::FormCreate(TObject* Sender) {
    TZuvuOnSorguForm::FormCreate(Sender);
    const TPG_VClass& session = PayrollSession();
    for (TControl* control :
         std::initializer_list<TControl*>{sirkum, sirket1_l, sirket1, sirket2, SirketReh1, SirketReh2})
        control->SetVisible(session.MerkezMi);
    sirket1->SetText(session.IsYeri());
    sirket2->SetText(session.IsYeri());
    for (int month = 1; month <= 12; ++month) {
        cbBasAy->Items()->Add(GetMonthName(month));
        cbBasAy->Values()->Add(QString::number(month));
    }
    const YearMonth closed = CompanyMonth::Current().Shifted(-1);
    cbBasAy->SetItemIndex(closed.month - 1);
    basyil->SetText(QString::number(closed.year));
    OnSorguPCont->SetActivePage(genel_kisit);
}

void TAnnexForm::sirket1Exit(TObject*) {
    if (!sirket1->Text().isEmpty()) FillRangeEnd(*sirket1, *sirket2);
}

QString TAnnexForm::IsyeriKisit() const {
    return CompaniesBetweenCondition(sirket1->Text().trimmed(), sirket2->Text().trimmed());
}

AnnexOrder TAnnexForm::ReadOrder() {
    const int year = basyil->AsInteger();
    if (year < 1900 || year > 2079) Refuse(*basyil, u"Geçerli bir yıl giriniz."_s);
    AnnexOrder order{.first = sirket1->Text().trimmed(),
                     .last = sirket2->Text().trimmed(),
                     .open = CompaniesOpenToUser(ZelPrgNo(), u"ISYERI"_s),
                     .chosenMonth = {year, cbBasAy->ItemIndex() + 1},
                     .period = AnnexOrder::Period(donemTipRb->ItemIndex()),
                     .isCumulated = sirkum->Checked(),
                     .storedUnder = CompanyMonth::Current()};
    order.firstMonth = order.chosenMonth.Shifted(1 - order.MonthCount());
    return order;
}

#include "moc_annex_form.cpp"
