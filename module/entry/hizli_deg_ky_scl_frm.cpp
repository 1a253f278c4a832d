#include "module/entry/hizli_deg_ky_scl_frm.h"

#include <set>

#include "framework/data/sql.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/payroll_items.h"
#include "module/common/payroll_settings.h"
#include "module/shell/mir_main_form.h"
#include "module/wagecodes/wage_code_items.h"

#include "module/entry/hizli_deg_ky_scl_frm.form.inc"

namespace {
const ProgramForm<THizliDegKYSclFrm> registration;
}

void THizliDegKYSclFrm::FormCreate(TObject* Sender) {
    THizliDegForm::FormCreate(Sender);
    HizliDeg_TName = u"HESAPCALSURE"_s;
    PrimaryField = u"HESAPKODU"_s;
    QStringList captions;
    for (const int text : {579, 260, 1309, 172, 1489, 365, 366}) captions.append(GetIdText(text));
    NameColumns(u"Sahalar"_s, captions);
}

// This month's lines are paid by the new multipliers at once.
void THizliDegKYSclFrm::ChangeRows(const QString& statement, const QString& condition) {
    std::set<std::tuple<QString, QString, ItemKey>> changed;
    for (const TXQuery& row : Rows(u"SELECT ISYERI, HESAPKODU, TIP, SIRA_NO FROM HESAPCALSURE"_s + condition))
        changed.emplace(Text(row, u"ISYERI"), Text(row, u"HESAPKODU"), ItemKey::OfRow(row));
    TScaleQuickChangeForm::ChangeRows(statement, condition);
    for (const auto& [company, code, item] : changed) {
        const CompanyMonth month = CompanyMonth::Current(company);
        if (YearMonth(month) != MirMainForm->Month()) continue;
        const InCompany visit(company);
        RecalculateItems(TBordroGlobalQueries(month).xqPerGenel(), code, item.Condition().text);
    }
}

#include "moc_hizli_deg_ky_scl_frm.cpp"
