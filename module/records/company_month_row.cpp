/*
 * Opens, creates and fills the SIRKETAY row for the current period of a company. Both open
 * functions derive the period from the company's data set through PeriodOf, so they address the
 * same row. CopyCardToMonthRow only sets fields; the caller must have the row open for editing and
 * must post it.
 */
#include "module/records/company_month_row.h"

#include "framework/data/xquery.h"
#include "module/common/months.h"
#include "module/common/parameter_row.h"
#include "platform/runtime/string_list.h"

namespace {
CompanyMonth PeriodOf(const TDataSet& company) {
    return CompanyMonth::Current(company).Part(Count(company, u"KACAYICI"));
}
}  // namespace

bool OpenCompanyMonthRow(TXQuery& row, const TDataSet& PerGenel) {
    row.Close();
    row.TableName = u"SIRKETAY"_s;
    // EditCompanyMonthRow fills these fields by position, so their order must match that of
    // CompanyMonth::Key().
    row.MasterFields()->SetText(u"ISYERI\nYIL\nAY\nAYICI"_s);
    row.AfterOpenOpr = aoFirst;
    row.AfterInsertOpr = aiFirst;
    row.AfterUpdateOpr = auFirst;
    row.RightChecking = false;  // a copy; the right to the copied data was checked before
    return row.RecSQL(Sql(u"select * from sirketay where %1", PeriodOf(PerGenel).Condition()));
}

void EditCompanyMonthRow(TXQuery& row, const TDataSet& PerGenel) {
    // An existing row is left as it was read; the key and the states below are set only in a new
    // one.
    if (OpenCompanyMonthRow(row, PerGenel)) return;
    row.Insert();
    const std::vector<Variant> key = PeriodOf(PerGenel).Key();
    for (size_t i = 0; i < key.size(); ++i) row.FieldByName((*row.MasterFields())[int(i)])->SetValue(key[i]);
    for (const QStringView state : {u"HESAPLANDI", u"HESAPLANACAK"})
        row.FieldByName(state)->SetValue(PerGenel.FieldByName(state)->Value());
}

// Column names are the same in both tables except for the prefix FP_, which is F_ in the month's
// row: FP_YEDEK1 goes to F_YEDEK1.
void CopyCardToMonthRow(const TDataSet& card, TXQuery& row) {
    for (const QStringView column :
         {u"SINIF", u"TEH_ORANI", u"SINIF_ORAN", u"YUVARLAMABAZI", u"MADENMALULORAN", u"MADENISKAZAORAN", u"MALULORAN",
          u"FP_YEDEK1", u"FP_YEDEK2", u"K7166M8GUNTUTAR", u"K7256M28GUNTUTAR", u"ISYERI_TURU", u"ISYERI_SUBE_KODU",
          u"TIC_SIC_MUD", u"NACE_KODU", u"ISYERI_ADRES_NO", u"MULKIYET_DURUMU", u"VD_KODU", u"BOLGE"})
        row.FieldByName(column.toString().replace(u"FP_"_s, u"F_"_s))->SetValue(card.FieldByName(column)->Value());
}
