/*
 * Adds one row to the mail log for a mail that was sent or refused, joining the mail's own data
 * with the branch, user and module of the session. Errors aren't caught here, so a caller that
 * must go on without the log entry has to guard the call.
 */
#include "framework/messaging/mail_log.h"

#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"
#include "framework/data/record_writer.h"
#include "framework/data/session_branch.h"
#include "platform/runtime/clock.h"

void WriteMailLog(const MailRecord& mail) {
    const TBasisClass& session = Session();
    // TARIH holds only the day, KAYITTARIHI also the time. Both are taken when the row is written.
    RecordWriter(u"TBLEPOSTALOG"_s)
        .Insert({{u"SUBE_KODU"_s, SessionBranch::Read().Code},
                 {u"TARIH"_s, Variant::Date(Today())},
                 {u"KAYITYAPANKUL"_s, session.Zelvar_User_Name()},
                 {u"KIMDEN"_s, mail.From},
                 {u"KIME"_s, mail.To},
                 {u"KOPYA"_s, mail.CC},
                 {u"KONU"_s, mail.Subject},
                 {u"MESAJ"_s, mail.Body},
                 {u"DOSYALAR"_s, mail.Attachments},
                 {u"MODNO"_s, QString::number(session.Zelvar_Modul())},
                 {u"PRGNO"_s, QString::number(session.Zelvar_Program())},
                 {u"GONDERIMDURUM"_s, mail.IsSent() ? u"1"_s : u"0"_s},
                 {u"HATA"_s, mail.Error},
                 {u"KAYITTARIHI"_s, Variant::Date(Now())}});
}
