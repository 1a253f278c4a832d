/*
 * Turns the user numbers stored for an operation into mail addresses and mobile numbers.
 * GetIslemTipiMailList reads the stored lists and passes three of them to ExpandUserIdList, which
 * fetches each user's contact through GetKullaniciMailList, with one query per user.
 */
#include "framework/messaging/mail_list.h"

#include "framework/data/xquery.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/sql_text.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/versions.h"
#include "framework/data/session_branch.h"

namespace {

// A query without a row gives empty texts, so unknown users and operations need no special
// treatment.
QString TextOf(TXQuery& row, QStringView field) {
    return row.IsEmpty() ? QString() : row.FieldByName(field)->AsString();
}

QString ContactOf(const QString& user, bool phone) {
    TMailList list;
    GetKullaniciMailList(int(TextToIntStrict(user)), list);
    return phone ? list.PhoneNumber : list.ToAdr;
}

}  // namespace

void GetIslemTipiMailList(TIcIslemTipi type, TMailList& list) {
    // Cleared first, so that fields not filled below, such as ToName, keep nothing from an earlier
    // use.
    ClearMailList(list);
    QString select = u"Select EMailKulID, CCMailKulID, SMSKulID,NOTIF_SSO_USERID From KulEMail Where IslemTipi = "_s +
                     QuotedSQLStr(IcIslemTipiKod(type));
    // The head office sees the rows of all branches, so its own are selected.
    if (const SessionBranch branch = SessionBranch::Read(); branch.IsHeadOffice && IsApprovedVersionAtLeast(9, 0, 30))
        select += Sql(u"\r\nAND SUBE_KODU = %1", branch.Code);
    TXQuery row(nullptr);
    row.RecSQL(select);
    list.ToAdr = ExpandUserIdList(TextOf(row, u"EMailKulID"), false);
    list.CCAdr = ExpandUserIdList(TextOf(row, u"CCMailKulID"), false);
    list.PhoneNumber = ExpandUserIdList(TextOf(row, u"SMSKulID"), true);
    // Passed on as stored, without being expanded to contacts.
    list.SSOUserID = TextOf(row, u"NOTIF_SSO_USERID");
}

void GetKullaniciMailList(int user, TMailList& list) {
    TXQuery row(nullptr);
    row.RecSQL(Sql(u"Select * From KullanP %1 Where %2\r\nAnd Kullanici_No = %3", Raw(GetNoLockHint()),
                   Raw(Session().WhereXValue()), user));
    list.ToAdr = TextOf(row, u"EMAIL");
    list.PhoneNumber = TextOf(row, u"CEPTEL");
    list.CCAdr.clear();
    list.ToName = TextOf(row, u"ISIM_SOYAD");
}

QString ExpandUserIdList(const QString& users, bool phones) {
    QStringList numbers = users.split(u';');
    // Splitting gives at least one item, even for an empty text, so there is always a last one. It
    // is handled apart because it takes no ";" after it.
    const QString last = numbers.takeLast();
    numbers.removeAll(QString());
    // If user 13 has neither address nor phone, "12;13;15" gives two addresses, but three places
    // for phone numbers, the middle one empty.
    QString contacts;
    // A missing phone number keeps its place, so that callers can pair numbers with users.
    for (const QString& number : std::as_const(numbers))
        if (const QString contact = ContactOf(number, phones); phones || !contact.isEmpty()) contacts += contact + u';';
    // A list that ends with ";" keeps that ending. The result also ends with ";" if the last user
    // has no contact.
    return last.isEmpty() ? contacts : contacts + ContactOf(last, phones);
}
