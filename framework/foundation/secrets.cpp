/*
 * Replaces passwords and keys in a text with "***". They come from two places: the current
 * session, whose values are read at each call, and one process-wide set that HideInTraces fills.
 * The mutex guards that set, because threads may register and mask at the same time.
 */
#include "framework/foundation/secrets.h"

#include <mutex>
#include <set>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"
#include "platform/runtime/code_page.h"

namespace {

struct Secrets {
    std::mutex mutex;
    std::set<QString> texts;
};
Secrets& KnownSecrets() {
    static Secrets secrets;
    return secrets;
}

// Also hides the forms that a secret has in SQL statements: with doubled quotes, and with its Turkish letters encoded
// for the server.
void Hide(QString& text, const QString& secret) {
    // Replacing an empty text would insert "***" between the characters of the whole text.
    if (secret.isEmpty()) return;
    const QString quoted = QString(secret).replace(u'\'', u"''"_s);
    for (const QString& form : {secret, quoted, QString::fromLatin1(Encode(quoted))}) text.replace(form, u"***"_s);
}

}  // namespace

void HideInTraces(const QString& secret) {
    const std::lock_guard lock(KnownSecrets().mutex);
    KnownSecrets().texts.insert(secret);
}

QString WithoutSecrets(QString text) {
    // A thread without a session still hides the registered texts.
    if (const TBasisClass* session = ThreadSession)
        for (const QString& secret : {session->DB_PassWord(), session->SMTPUserPassword(), session->DBSecurityKey(),
                                      session->DBZelSecurityKey()})
            Hide(text, secret);
    const std::lock_guard lock(KnownSecrets().mutex);
    for (const QString& secret : KnownSecrets().texts) Hide(text, secret);
    return text;
}
