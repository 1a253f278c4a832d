/*
 * Locks an employee's card in another user's name and builds the text that reports such a lock.
 */
#pragma once

#include "framework/forms/belge_kilitleme_ayarlar_engine.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/text_routines.h"
#include "framework/foundation/thread_session.h"

// Locks an employee's card as `user` does it in the card's window.
inline void LockCard(const QString& company, const QString& number, TBelgeKilitlenecekIslem against = bkiTumu,
                     int user = 2) {
    // The session's user is switched just for the lock and then put back, so the caller goes on as
    // himself.
    const int own = Session().Zelvar_User();
    Session().SetZelvar_User(user);
    TBelgeKilitlemeAyarlarEngine lock(JoinLinkData({company, number}), 301, 22);
    lock.KilitDurumu = bkdSadeceBanaAcik;
    lock.KilitlenecekIslem = against;
    lock.LockOrUnLockData();
    Session().SetZelvar_User(own);
}

// Company "01" and number "1001" give a text that starts with "Personel 1001 (işyeri 01)".
inline QString LockedCardText(const QString& company, const QString& number) {
    return u"Personel %1 (işyeri %2): Kayıt kilitli. "
           "Kilidini kaldırması için kaydı kilitleyen kullanıcıya başvurunuz."_s.arg(number, company);
}
