#include "module/shell/company_list.h"

#include "framework/data/sql.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "platform/controls/standard.h"

namespace {
constexpr int CodeWidth = 8;
}

QString CompanyLine(const CompanyMonth& month, const QString& name) {
    return month.company.leftJustified(CodeWidth) + QString::asprintf(" %02d/%d ", month.month, month.year) + name;
}

void ListCompanies(TCheckListBox& list, const CompanyMonth& own) {
    for (const TXQuery& row :
         Rows(u"SELECT ISYERI, SIMDIKIYIL, SIMDIKIAY, GIZLI, UNVAN FROM SIRKET ORDER BY ISYERI"_s)) {
        const CompanyMonth month = CompanyMonth::Current(row);
        const bool isOwn = CompareTextForDb(month.company, own.company) == 0;
        const bool isHidden = !isOwn && IsYes(row, u"GIZLI");
        const QString name = isHidden ? u"(Gizli)"_s : row.FieldByName(u"UNVAN")->AsString();
        const int line = list.Items()->Add(CompanyLine(month, name));
        list.SetChecked(line, isOwn);
        list.SetItemEnabled(line, !isOwn && !isHidden && YearMonth(month) == YearMonth(own));
    }
}

QStringList CheckedCompanies(const TCheckListBox& list) {
    QStringList companies;
    for (int line = 0; line < list.Items()->Count(); ++line)
        if (list.Checked(line)) companies.append((*list.Items())[line].left(CodeWidth).trimmed());
    return companies;
}
