/*
 * Holds the checks and texts that the tool windows share: it trims the selection form, turns its
 * filters into a SELECT, and validates what was typed.
 */
#include "module/utilities/tool_window.h"

#include "module/selection/zuvu_on_sorgu_form.h"
#include "platform/controls/page_control.h"

void HideReportPages(TZuvuOnSorguForm& form) {
    for (TTabSheet* page : {form.SiralamaTabSheet, form.tsOlcek, form.PrintTabSheet}) page->SetTabVisible(false);
}

QString SelectedNumbersSql(const TZuvuOnSorguForm& form, const Raw& condition) {
    TXQuery chosen(nullptr);
    // The query object only carries the text: the form adds its filters to it, and running the
    // SELECT is left to the caller.
    chosen.SQL()->SetText(Sql(u"SELECT SICILNO FROM SICILAYOTR WHERE YIL <> 0 AND %1", condition));
    form.SetWhereClause_NoSheet(chosen);
    return chosen.SQL()->Text();
}

void RequireNumber(TZelEdit& number) {
    if (number.AsInteger() < 1) Refuse(number, u"Bu alan boş geçilemez !..."_s);
}

YearMonth MonthIn(TZelEdit& month, TZelEdit& year) {
    if (month.AsInteger() < 1 || month.AsInteger() > 12) RefuseQuietly(month, u"Ay 1 ile 12 arasında olmalı."_s);
    if (year.AsInteger() < 1900) RefuseQuietly(year, u"Yıl geçersiz."_s);
    return {year.AsInteger(), month.AsInteger()};
}

void ShowLines(const QStringList& lines, int messageKind) {
    constexpr qsizetype most = 20;
    if (lines.isEmpty()) return;
    // With 23 lines the box shows the first 20 and reports 3 more; with exactly 20 nothing is
    // added.
    const QString rest = lines.size() > most ? u"\r\n... ve %1 uyarı daha."_s.arg(lines.size() - most) : QString();
    ShowMessageBox(lines.mid(0, most).join(u"\r\n") + rest, messageKind);
}
