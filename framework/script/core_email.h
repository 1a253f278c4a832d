#pragma once

#include "framework/script/core_objects.h"

// Sends mail as the session's user. Mails between opening and closing a batch have their results shown together.
class ZelvarCoreEMail : public CoreObject {
public:
    explicit ZelvarCoreEMail(std::shared_ptr<IStackGlobal> BSG);
    ~ZelvarCoreEMail() override;  // closes the batch that the script left open

    void TopluEpostaIcinOturumAc();
    void TopluEpostaIcinOturumKapat();
    // The body is HTML.
    bool EPostaGonder(const QString& to, const QString& cc, const QString& subject, const QString& body,
                      const QString& attachments);

protected:
    const AutomationMembers& Members() const override;

private:
    bool FSessionOpened = false;
};
