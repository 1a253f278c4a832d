// "Basım Bilgileri" on the employee's card: shows the payslip of the employee and month that are named in a key.

#include "framework/foundation/messages.h"
#include "framework/data/sql.h"
#include "framework/forms/print_list.h"
#include "module/common/payroll_text.h"
#include "module/payslips/payslip_design.h"
#include "module/payslips/payslip_figures.h"
#include "platform/printing/print_output.h"

namespace {

constexpr int PayslipKind = 1;
constexpr int PayslipProgram = 141;
constexpr quint8 RunRight = 4;

// The key looks like XML, but nothing in it is escaped.
QString ValueOf(const QString& key, const QString& name) {
    return key.section(u'<' + name + u'>', 1).section(u"</"_s + name + u'>', 0, 0);
}

void ShowPayslip(int kind, const QString& key) {
    if (kind != PayslipKind) return;
    const CompanyMonth month{{ValueOf(key, u"YIL"_s).toInt(), ValueOf(key, u"AY"_s).toInt()},
                             ValueOf(key, u"YERKODU"_s)};
    // More users may open the card than may see wages, so the right to payslips is checked here.
    if (!CheckUserRight(PayrollModule, PayslipProgram, RunRight, month.FirstDay(), true, false, {})) return;
    const PayslipOptions options{.Basimtip = PayslipFormat::OwnDesign, .current = month, .first = month, .last = month};
    PayslipFigures figures(month, options);
    PayslipDocument document;
    for (const TXQuery& row : Rows(Sql(u"SELECT * FROM SICILAYOTRBORDRO WHERE %1",
                                       month.Employee(ValueOf(key, u"NO"_s)).ConditionOfEmployee())))
        if (const auto slip = figures.Of(row)) document.Add({*slip, options});
    if (document.PageCount() > 0)
        Preview(document);
    else
        ShowMessageBox(u"Bu personelin %1 bordrosu yok."_s.arg(month.Caption()), InformationMessage);
}

[[maybe_unused]] const auto isRegistered = PrintListOfModule = ShowPayslip;

}  // namespace
