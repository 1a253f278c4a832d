/*
 * Finds further cards with the same identity number, in the current company and in those that
 * share its V_HESAPNO, and words their numbers for the user.
 */
#include "module/common/other_cards.h"

#include "framework/data/sql.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"

bool OtherCard::IsHere() const { return company == CurrentCompany(); }

QString OtherCard::Number() const { return IsHere() ? employee : company + u" işyerinde "_s + employee; }

std::vector<OtherCard> OtherCards(const QString& employee, const QString& column, const QString& identity) {
    std::vector<OtherCard> cards;
    // An empty identity would otherwise match cards on which the column is empty.
    if (identity.trimmed().isEmpty()) return cards;
    // C is the current company and O the company of the card found. NULLIF keeps companies without
    // a V_HESAPNO from matching each other. Only the employee's own card is left out; the same
    // number in another company still counts.
    for (const TXQuery& row :
         Rows(Sql(u"SELECT S.ISYERI, S.SICILNO, S.ADI, S.SOYADI, S.GIRISTAR, S.CIKISTAR FROM TBLSICIL S, TBLSIRKET O, "
                  "TBLSIRKET C WHERE C.ISYERI = %1 AND O.ISYERI = S.ISYERI AND (O.ISYERI = C.ISYERI OR "
                  "NULLIF(O.V_HESAPNO, '') = C.V_HESAPNO) AND NOT (S.ISYERI = %1 AND S.SICILNO = %2) AND S.%3 = %4 "
                  "ORDER BY S.GIRISTAR",
                  CurrentCompany(), employee, Raw(column), identity.trimmed()))) {
        // Unset dates become 0 here, because HasLeftBefore takes any other value for a real exit.
        const TDateTime exit = row.FieldByName(u"CIKISTAR")->AsDateTime();
        cards.push_back({Text(row, u"ISYERI"), Text(row, u"SICILNO"), Text(row, u"ADI") + u' ' + Text(row, u"SOYADI"),
                         row.FieldByName(u"GIRISTAR")->AsDateTime(), IsDateSet(exit) ? exit : 0});
    }
    return cards;
}
