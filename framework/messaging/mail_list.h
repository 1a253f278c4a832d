#pragma once

#include "framework/messaging/operation_types.h"

// Who is told of something. Lists are parted by ";".
struct TMailList {
    QString ToAdr;
    QString CCAdr;
    QString PhoneNumber;
    QString AuthorizedPerson;
    QString ToName;
    QString SSOUserID;
    QString DizaynBilgileri;  // how this addressee wants his mails designed
    bool DosyaEkOlarakGonderilsin = false;
};
inline void ClearMailList(TMailList& list) { list = {}; }

// Those whom the company wants told of an operation.
void GetIslemTipiMailList(TIcIslemTipi type, TMailList& list);
// Address, number and name of one user, empty for an unknown one. Of the rest only the copies are emptied.
void GetKullaniciMailList(int user, TMailList& list);
// The addresses or mobile numbers of users "12;15". Raises EConvertError for what is no number.
QString ExpandUserIdList(const QString& users, bool phones);
