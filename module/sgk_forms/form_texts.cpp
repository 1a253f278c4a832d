/*
 * Turns columns of employee cards and company rows into the strings that declarations print, and
 * reads code tables into lookups; no function keeps state between calls.
 */
#include "module/sgk_forms/form_texts.h"

#include "framework/data/sql.h"

// The time of day is cut off first, so that an exit on 31.12.2078 matches at any hour. Dates up to
// and including 01.01.1900 also count as no date.
TDateTime DateOf(const TDataSet& row, QStringView column) {
    const TDateTime date = std::trunc(row.FieldByName(column)->AsDateTime());
    return date > EncodeDate(1900, 1, 1) && date != EncodeDate(2078, 12, 31) ? date : 0;
}

QString WorkplaceNumberAsStored(const TDataSet& company) {
    return JoinedColumns(
        company, {u"SSK_SEKTOR", u"SSK_MESLEK", u"SSK_SUBE", u"SSK_DOSYANO", u"SSK_IL", u"SSK_ILCE", u"SSK_NO"}, u"");
}

QString QuarterOrVillage(const TDataSet& card) {
    const QString quarter = Text(card, u"NUFUS_MAH"), village = Text(card, u"NUFUS_KOY");
    return quarter.trimmed().isEmpty() || village.trimmed().isEmpty() ? quarter + village : quarter + u'/' + village;
}

bool IsTurkishNational(const QString& nationality) {
    return UpperAscii(nationality).contains(u"T.C.") || UpperAscii(nationality).contains(u"TC");
}

QStringList LettersForBoxes(const QString& text, int count) {
    QStringList letters;
    for (int i = 0; i < count; ++i) letters += text.mid(i, 1);
    return letters;
}

QString PlainMonthName(int month) {
    static const QStringList names =
        u"OCAK SUBAT MART NISAN MAYIS HAZIRAN TEMMUZ AGUSTOS EYLUL EKIM KASIM ARALIK"_s.split(u' ');
    // Without this check, month 0 would read names[-1].
    if (month < 1 || month > 12) throw Exception(u"Geçersiz ay: "_s + QString::number(month));
    return names[month - 1];
}

QHash<QString, QString> ReadCodeNames(const QString& table) {
    QHash<QString, QString> names;
    // Keys are trimmed because codes are looked up trimmed. If a code occurs twice, the last row
    // read wins.
    for (const TXQuery& row : Rows(Sql(u"SELECT GRUP_KOD, GRUP_ISIM FROM %1", Raw(table))))
        names[Text(row, u"GRUP_KOD").trimmed()] = Text(row, u"GRUP_ISIM");
    return names;
}
