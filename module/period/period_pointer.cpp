/*
 * Keeps a company's monthly values in step between its card (SIRKET and KODPRM) and the month's
 * row in SIRKETAY, and carries the company into the next month. The table MonthlyColumns drives
 * reading, storing and restoring, so these can't differ in their columns. Opening a month first
 * saves the closed one, then writes the new month's row and finally restores the card from that
 * row. The remaining functions tell whether the session is alone in the company and bring the
 * session and the main form up to date after a change of month.
 */
#include "module/period/period_pointer.h"

#include "framework/data/sql.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/shell/mir_main_form.h"

namespace {

// A column of SIRKETAY, and the column of the company (S) or its parameters (K) from which it is filled.
struct MonthlyColumn {
    // Also the alias of the source in the query of the card, so a row of the card and a row of
    // SIRKETAY are read by the same names.
    const char* column;
    // The prefix decides which table RestoreCompanyCard writes to, and is cut off there.
    const char* source;
    // Decides whether ValueOf reads the column as text or as a number.
    bool isText = false;
};
// A new line takes part in storing and restoring at once, so the column must exist in SIRKETAY as
// well as in the source table. The two names may differ: K.YEDEK15 is kept as ASGARIUCRETBAZTUTAR.
constexpr MonthlyColumn MonthlyColumns[] = {
    {"HESAPLANDI", "S.HESAPLANDI"},
    {"HESAPLANACAK", "S.HESAPLANACAK"},
    {"SINIF", "S.SINIF"},
    {"TEH_ORANI", "S.TEH_ORANI"},
    {"SINIF_ORAN", "S.SINIF_ORAN", true},
    {"YUVARLAMABAZI", "S.YUVARLAMABAZI"},
    {"MADENMALULORAN", "S.MADENMALULORAN"},
    {"MADENISKAZAORAN", "S.MADENISKAZAORAN"},
    {"MALULORAN", "S.MALULORAN"},
    {"F_YEDEK1", "S.FP_YEDEK1"},
    {"F_YEDEK2", "S.FP_YEDEK2"},
    {"K7166M8GUNTUTAR", "S.K7166M8GUNTUTAR"},
    {"K7256M28GUNTUTAR", "S.K7256M28GUNTUTAR"},
    {"ASGARIUCRETBAZYIL", "K.ASGARIUCRETBAZYIL"},
    {"ASGARIUCRETBAZAY", "K.ASGARIUCRETBAZAY"},
    {"ASGARIUCRETBAZTUTAR", "K.YEDEK15"},
    {"ASGARIUCRETDESTEKTUTAR", "K.YEDEK16"},
    {"ISYERI_TURU", "S.ISYERI_TURU", true},
    {"ISYERI_SUBE_KODU", "S.ISYERI_SUBE_KODU", true},
    {"TIC_SIC_MUD", "S.TIC_SIC_MUD", true},
    {"NACE_KODU", "S.NACE_KODU", true},
    {"ISYERI_ADRES_NO", "S.ISYERI_ADRES_NO", true},
    {"MULKIYET_DURUMU", "S.MULKIYET_DURUMU", true},
    {"VD_KODU", "S.VD_KODU", true},
    {"BOLGE", "S.BOLGE", true},
};

// The outer join gives a company without a KODPRM row its values too, with the K columns null. The
// result is false when the company itself isn't found.
bool ReadMonthlyColumns(TXQuery& company, const QString& Isyeri) {
    QStringList sources;
    for (const MonthlyColumn& kept : MonthlyColumns)
        sources.append(QString::fromLatin1(kept.source) + u' ' + QString::fromLatin1(kept.column));
    return company.RecSQL(
        Sql(u"SELECT %1 FROM SIRKET S LEFT OUTER JOIN KODPRM K ON K.ISYERI = S.ISYERI WHERE S.ISYERI = %2",
            Raw(sources.join(u", ")), Isyeri));
}

// The value as it stands in an SQL statement. RestoreCompanyCard also compares these texts to find
// out what has changed.
QString ValueOf(const MonthlyColumn& kept, const TDataSet& row) {
    const QString column = QString::fromLatin1(kept.column);
    return kept.isText ? Sql(u"%1", Text(row, column)) : Sql(u"%1", Amount(row, column));
}

// The given row may come from the card or from SIRKETAY, since both have the same column names.
// Names and values are collected in one pass, so their order agrees in the INSERT.
void StoreMonthRow(const CompanyMonth& month, const TDataSet& company) {
    QStringList columns, values, assignments;
    for (const MonthlyColumn& kept : MonthlyColumns) {
        const QString column = QString::fromLatin1(kept.column);
        columns.append(column);
        values.append(ValueOf(kept, company));
        assignments.append(column + u" = "_s + values.last());
    }
    // An existing row is updated only in the monthly columns; its other columns keep their
    // contents.
    if (HasRow(TXQuery::SQLWithNoLock(Sql(u"SELECT AY FROM SIRKETAY WHERE %1", month.Condition()))))
        return ExecuteSql(Sql(u"UPDATE SIRKETAY SET %1 WHERE %2", Raw(assignments.join(u", ")), month.Condition()));
    ExecuteSql(Sql(u"INSERT INTO SIRKETAY (ISYERI, YIL, AY, AYICI, %1) VALUES (%2, %3, %4, %5, %6)",
                   Raw(columns.join(u", ")), month.company, month.year, month.month, month.part,
                   Raw(values.join(u", "))));
}

// The amount remitted in the month by law 5921, additional article 2, which has one limit for all months together.
double RemittedAmount(const CompanyMonth& month) {
    // Only employees whose flag is 'E' count; a missing flag is read as 'H' and a missing amount
    // as 0. The name of the function that replaces nulls depends on the database, so it is
    // inserted at both places.
    return ReadNumber(
        Sql(u"SELECT SUM(%1(P.TK5921_EM2_TERKIN_TUTAR, 0)) K5921EM2TOPLAM FROM PUAN P INNER JOIN SICILAY S ON "
            "(P.ISYERI = S.ISYERI AND P.SICILNO = S.SICILNO AND P.YIL = S.YIL AND P.AY = S.AY) WHERE "
            "%1(S.K5921_EM2_TERKIN, 'H') = 'E' AND %2",
            Raw(GetIsNullFunc()), month.Condition(u"S")));
}

void NameCurrency(TPG_VClass& session) {
    constexpr int yearOfNewLira = 2005;
    const auto name = [&](const QString& whole, const QString& fraction) {
        session.SetTamSayiParaBr(whole);
        session.SetOndalikParaBr(fraction);
    };
    // The company's own names need both parameters and a year after 2005. With them set, 2004
    // still gives TL and 2005 gives YTL; 2010 without them gives TL.
    if (MirvalenFlag("TAMSAYIPARABR") && MirvalenFlag("ONDALIKPARABR") && session.SirketYili() > yearOfNewLira)
        name(MirvalenText("TAMSAYIPARABR").trimmed(), MirvalenText("ONDALIKPARABR").trimmed());
    else if (session.SirketYili() == yearOfNewLira)
        name(u"YTL"_s, u"YKr"_s);
    else
        name(u"TL"_s, u"Kr"_s);
}

}  // namespace

bool BaskaKullaniciYok() {
    // A yes is final, but a no may come from sessions that no longer run, so the question is asked
    // again after the clean-up.
    if (PayrollSession().WorksAlone()) return true;
    // When a session registers itself, the database removes the sessions of clients that were killed.
    PayrollSession().ZelSessionAyarla(true);
    return PayrollSession().WorksAlone();
}

void SirketAyGuncelle(const CompanyMonth& month) {
    TXQuery company(nullptr);
    if (ReadMonthlyColumns(company, month.company)) StoreMonthRow(month, company);
}

void RestoreCompanyCard(const CompanyMonth& month) {
    TXQuery company(nullptr), row(nullptr);
    // Without both the card and the month's row nothing is changed.
    if (!ReadMonthlyColumns(company, month.company) ||
        !row.RecSQL(Sql(u"SELECT * FROM SIRKETAY WHERE %1", month.Condition())))
        return;
    // One UPDATE for each table, made only of the columns whose source has that table's prefix.
    for (const auto& [table, prefix] : {std::pair{u"SIRKET"_s, u"S."_s}, {u"KODPRM"_s, u"K."_s}}) {
        QStringList changes;
        for (const MonthlyColumn& kept : MonthlyColumns) {
            const QString column = QString::fromLatin1(kept.column), source = QString::fromLatin1(kept.source);
            const QString value = ValueOf(kept, row);
            // Rows of older versions have no minimum wage support, so the company keeps its current values.
            const bool isKept = table == u"SIRKET" || !row.IsNull(row.FieldByName(column));
            // Equal values are left out, and a table without differences gets no UPDATE at all.
            // For K.YEDEK15 the prefix is cut off, which leaves YEDEK15 = value.
            if (source.startsWith(prefix) && isKept && value != ValueOf(kept, company))
                changes.append(source.mid(prefix.size()) + u" = "_s + value);
        }
        if (!changes.isEmpty())
            ExecuteSql(Sql(u"UPDATE %1 SET %2 WHERE ISYERI = %3", Raw(table), Raw(changes.join(u", ")), month.company));
    }
}

void SirketAyDevret(const CompanyMonth& closed, int Hesaplandi, int Hesaplanacak) {
    // Must come first: the last step overwrites the card, and the closed month's values would be
    // lost.
    SirketAyGuncelle(closed);
    const CompanyMonth opened = closed.Shifted(1);
    TXQuery company(nullptr), openedMonth(nullptr);
    if (!ReadMonthlyColumns(company, closed.company)) return;
    // A running total: 1000 on the card and 250 remitted in the closed month give 1250. It starts
    // from the card, as a row of the new month stored earlier may hold an outdated total.
    const double remitted = Amount(company, u"F_YEDEK2") + RemittedAmount(closed);
    // If the new month was opened before, it keeps the values that were entered for it then.
    TXQuery& card =
        openedMonth.RecSQL(Sql(u"SELECT * FROM SIRKETAY WHERE %1 ORDER BY AYICI DESC", opened.ConditionOfAllParts()))
            ? openedMonth
            : company;
    // These three are set in the row in memory, whichever row was chosen, and reach the database
    // with StoreMonthRow.
    card.FieldByName(u"HESAPLANDI")->SetAsInteger(Hesaplandi);
    card.FieldByName(u"HESAPLANACAK")->SetAsInteger(Hesaplanacak);
    card.FieldByName(u"F_YEDEK2")->SetAsFloat(remitted);
    // Removes the parts above 0 of the new month and of later ones. The chosen row may be one of
    // them, so it has to be read before this.
    ExecuteSql(Sql(u"DELETE FROM SIRKETAY WHERE %1 AND AYICI > 0", FromMonthOn(opened)));
    StoreMonthRow(opened, card);
    // The card takes its values from the row just stored, which is also how HESAPLANDI and
    // HESAPLANACAK reach SIRKET.
    RestoreCompanyCard(opened);
}

void ReloadCompanyPeriod() {
    TPG_VClass& session = PayrollSession();
    // Has to precede NameCurrency, which chooses the names by this year.
    session.SetSirketYili(CompanyMonth::Current(session.IsYeri()).year);
    NameCurrency(session);
    if (!MirMainForm) return;
    // Open windows use the module's queries, so these objects stay and only their rows are read again.
    MirMainForm->xqPerGenel->ReFresh();
    // Built from the rows just read again, so it must follow the refresh.
    BuildCompanyHeaderText(*MirMainForm->xqPerGenel);
    MirMainForm->PrepareQueryGlobalByYearInformation();
}

// For March 2024 this keeps March 2024 and January 2025 but not February 2024, since AY is
// compared only within the first year.
Raw FromMonthOn(const CompanyMonth& month) {
    return {Sql(u"ISYERI = %1 AND YIL >= %2 AND (YIL > %2 OR AY >= %3)", month.company, month.year, month.month)};
}
