#pragma once

#include "framework/script/core_objects.h"

// Sends mail as the session's user. For mails that are sent between opening and closing a batch, the results are shown
// together.
class ZelvarCoreEMail : public CoreObject {
public:
    explicit ZelvarCoreEMail(std::shared_ptr<IStackGlobal> BSG);
    ~ZelvarCoreEMail() override;  // closes a batch that the script has left open

    void TopluEpostaIcinOturumAc();
    void TopluEpostaIcinOturumKapat();
    // `body` is HTML.
    bool EPostaGonder(const QString& to, const QString& cc, const QString& subject, const QString& body,
                      const QString& attachments);

protected:
    const AutomationMembers& Members() const override;

private:
    bool FSessionOpened = false;
};
