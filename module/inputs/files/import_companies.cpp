/*
 * Reads all companies and their current months once, so that the codes in a file are looked up in
 * memory, and supplies the texts for lines that are refused.
 */
#include "module/inputs/files/import_companies.h"

#include "framework/data/sql.h"

ImportCompanies::ImportCompanies(BatchRun& run) : run_(run), own_(CompanyMonth::Current()) {
    for (const TXQuery& company : Rows(u"SELECT ISYERI, SIMDIKIYIL, SIMDIKIAY FROM TBLSIRKET"_s)) {
        const CompanyMonth month = CompanyMonth::Current(company);
        months_.insert(DatabaseKey(month.company), month);
    }
}

bool ImportCompanies::IsOwn(const QString& code) const { return CompareAsDatabase(code, own_.company) == 0; }

std::optional<CompanyMonth> ImportCompanies::Find(const QString& code) const {
    // The map was filled with the same kind of key, so a code matches as it would in the database.
    const auto found = months_.find(DatabaseKey(code));
    if (found == months_.end()) return {};
    // An unknown code has already returned empty, so rights are only demanded for companies that
    // exist.
    run_.DemandRightInCompany(found->company);
    return *found;
}

QString OtherCompanyText(const QString& code) {
    return code.isEmpty() ? u"Satırda işyeri kodu yok. Bu satır aktarılmadı."_s
                          : u"Satır başka bir işyerine (%1) ait. Bu satır aktarılmadı."_s.arg(code);
}

QString OtherMonthText(const QString& code) {
    return u"FARKLI TARİHTE BULUNAN %1 ŞİRKETİNE İŞLEM YAPILAMIYOR !..."_s.arg(code);
}
