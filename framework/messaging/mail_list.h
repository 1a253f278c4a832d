#pragma once

#include "framework/messaging/operation_types.h"

// The recipients of a mail, a text message or a notification. Lists are separated by ";".
struct TMailList {
    QString ToAdr;
    QString CCAdr;
    QString PhoneNumber;
    QString AuthorizedPerson;
    QString ToName;
    QString SSOUserID;
    QString DizaynBilgileri;  // XML with the recipient's settings for mail designs
    bool DosyaEkOlarakGonderilsin = false;
};
inline void ClearMailList(TMailList& list) { list = {}; }

// Reads the contacts that the company wants notified of an operation.
void GetIslemTipiMailList(TIcIslemTipi type, TMailList& list);
// Reads one user's address, phone number and name; they are empty for an unknown user. Clears CCAdr and leaves the
// other fields as they are.
void GetKullaniciMailList(int user, TMailList& list);
// The addresses or mobile numbers of the users in a list such as "12;15". Raises EConvertError for a user that isn't a
// number.
QString ExpandUserIdList(const QString& users, bool phones);
