/*
 * Helpers for entering an employee's wage: a check against the wage scale, a query for the month's
 * row with its daily hours, a mail about a changed wage, and the name of a currency. They share no
 * state; callers pass in the row or values and get back text, except for the notice, which is sent
 * directly.
 */
#include "module/entry/employee_wage.h"

#include "framework/data/sql.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/messaging/html.h"
#include "framework/messaging/mail_list.h"
#include "platform/runtime/number_text.h"
#include "platform/runtime/rounding.h"

// Returns the message to show, or an empty text if the wage is allowed. A scale wage of 0 or less
// sets no limit. A scale in foreign currency is compared with the currency wage even if it is also
// marked as net.
QString WageScaleRefusal(const TUcret& scale, double gross, double net, double currencyWage) {
    if (scale.Ucreti <= 0) return {};
    // Rounded, since a scale wage that was raised by a percentage may be off by the last digit of a binary fraction.
    const double above = RoundHalfAway((scale.DovTipi != 0 ? currencyWage
                                        : scale.NetAnlas   ? net
                                                           : gross) -
                                           scale.Ucreti,
                                       8);
    // B sets a lower limit, K an upper one, E an exact wage; other letters allow everything. With
    // 30000 and B, 29999 is refused and 30000 accepted.
    if (scale.Koru == 'B' && above < 0) return u"Ücret izin verilenden küçük.Kayıt yapılmayacak."_s;
    if (scale.Koru == 'K' && above > 0) return u"Ücret izin verilenden büyük.Kayıt yapılmayacak."_s;
    if (scale.Koru == 'E' && above != 0) return u"Ücret izin verilenden farklı.Kayıt yapılmayacak."_s;
    return {};
}

// The condition must name its columns with SICILAY, since HESAP has columns of the same names. A
// month whose wage code has no row in HESAP isn't returned.
QString EmployeeMonthWithDailyHoursSql(const Raw& conditionOnSicilay) {
    return Sql(
        u"SELECT SICILAY.*,Gunluk_saat FROM SICILAY,HESAP WHERE %1 AND HESAP.ISYERI=SICILAY.ISYERI AND "
        "HESAP.YIL=SICILAY.YIL AND HESAP.AY=SICILAY.AY AND HESAP.AYICI=SICILAY.AYICI AND "
        "HESAP.HESAPKODU=SICILAY.HESAPKODU",
        conditionOnSicilay);
}

// `SicilAy` must already hold the new wage and kind; the old ones can't be read from it any more
// and are passed in.
void SendWageNotice(const TDataSet& SicilAy, const QString& name, double oldWage, const QString& oldKind) {
    TMailList recipients;
    GetIslemTipiMailList(icitUcrDegisti, recipients);
    // Without a recipient in either list, no page is built.
    if (recipients.ToAdr.isEmpty() && recipients.CCAdr.isEmpty()) return;

    const QString title = u"Personel Ücret Girişi"_s;
    THTML page;
    page.InitPage(title);
    const auto line = [&page](const QString& label, const QString& value) {
        page.Wrt(htBold, hoStart);
        page.Txt(label);
        page.Wrt(htBold, hoStop);
        // Names and other values may contain characters that HTML would read as tags.
        page.Txt(value.toHtmlEscaped());
        page.Wrt(htBreak, hoStart);
    };
    line(u"İşyeri : "_s, Text(SicilAy, u"ISYERI"));
    line(u"Sicil No : "_s, Text(SicilAy, u"SICILNO"));
    line(u"Adı / Soyadı : "_s, name);
    line(u"Eski Ücreti : "_s, FormatFloatText(oldWage, 2));
    line(u"Eski Ücret Nevi : "_s, oldKind);
    line(u"Yeni Ücreti : "_s, FormatFloatText(Amount(SicilAy, u"UCRETI"), 2));
    line(u"Yeni Ücret Nevi : "_s, Text(SicilAy, u"UCRET_NEVI"));
    line(u"Yıl / Ay : "_s, Text(SicilAy, u"YIL") + u" / "_s + Text(SicilAy, u"AY"));
    page.DonePage();
    page.SendIt(recipients.ToAdr, recipients.CCAdr, title);
}

QString CurrencyName(const QString& code) {
    const std::optional<qint64> number = ParseInt(code.trimmed());
    // A code that isn't a number has no name and never reaches the query.
    if (!number) return {};
    return ReadText(Sql(u"SELECT ISIM FROM %1 WHERE SIRA=%2", Raw(GetCrossDBTableName(u"ZELVAR"_s, u"KUR"_s)), *number))
        .value_or(QString());
}
