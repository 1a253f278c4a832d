#include "framework/foundation/secrets.h"

#include <mutex>
#include <set>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"

namespace {

struct Secrets {
    std::mutex mutex;
    std::set<QString> texts;
};
Secrets& Known() {
    static Secrets secrets;
    return secrets;
}

void Hide(QString& text, QString secret) {
    if (secret.isEmpty()) return;
    text.replace(secret, u"***"_s);
    text.replace(secret.replace(u'\'', u"''"_s), u"***"_s);  // as it stands in a statement
}

}  // namespace

void HideInTraces(const QString& secret) {
    const std::lock_guard lock(Known().mutex);
    Known().texts.insert(secret);
}

QString WithoutSecrets(QString text) {
    if (const TBasisClass* session = ThreadSession)
        for (const QString& secret : {session->DB_PassWord(), session->SMTPUserPassword(), session->DBSecurityKey(),
                                      session->DBZelSecurityKey()})
            Hide(text, secret);
    const std::lock_guard lock(Known().mutex);
    for (const QString& secret : Known().texts) Hide(text, secret);
    return text;
}
