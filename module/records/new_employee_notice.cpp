/*
 * Puts fields of an employee card into a two-column HTML page and mails it to the addresses kept
 * for the hiring transaction. The addresses are read first, since without a main recipient there
 * is nothing to build.
 */
#include "module/records/new_employee_notice.h"

#include "framework/messaging/html.h"
#include "framework/messaging/mail_list.h"
#include "module/common/parameter_row.h"

void SendNewEmployeeNotice(const TDataSet& Sicil) {
    constexpr int labelWidth = 20;
    TMailList recipients;
    GetIslemTipiMailList(icitPersonelKayit, recipients);
    // Addresses for copies alone don't cause a mail.
    if (recipients.ToAdr.isEmpty()) return;

    const auto date = [&](QStringView column) { return Sicil.FieldByName(column)->DisplayText(); };
    const std::pair<QString, QString> rows[] = {
        {u"İşyeri : "_s, Text(Sicil, u"ISYERI")},  {u"Sicil No : "_s, Text(Sicil, u"SICILNO")},
        {u"Adı / Soyadı : "_s, NameOf(Sicil)},     {u"Giriş Tarihi : "_s, date(u"GIRISTAR")},
        {u"Ünvan : "_s, Text(Sicil, u"UNVAN")},    {u"TC Kimlik No : "_s, Text(Sicil, u"MERNISNO")},
        {u"Doğum Tarihi : "_s, date(u"DOG_TARIH")}};
    const QString title = u"Yeni Personel Kaydı"_s;
    THTML page;
    page.InitPage(title);
    for (const auto& [label, value] : rows) {
        page.Wrt(htBreak, hoStart);
        page.Wrt(htBold, hoStart);
        page.Txt(label.rightJustified(labelWidth));
        page.Wrt(htBold, hoStop);
        // The value can hold typed text, so a name such as <CAN> must be escaped or it would be
        // read as markup.
        page.Txt(value.toHtmlEscaped());
    }
    page.DonePage();
    page.SendIt(recipients.ToAdr, recipients.CCAdr, title);
}
