#pragma once

#include "framework/script/core_objects.h"
#include "platform/runtime/date_time.h"

class SMSKopru;

// Collects text messages, stores them and sends them at the begin date. The service has no end date.
class ZelvarCoreSMS : public CoreObject {
public:
    ZelvarCoreSMS(std::shared_ptr<IStackGlobal> BSG, const QString& Reference, TDateTime BeginDate, bool InTransaction);
    ~ZelvarCoreSMS() override;

    void MesajEkle(const QString& content, const QString& number, const QString& code, const QString& related);
    // Raises no error if the service refuses a message, because the others have been sent.
    void MesajlariYolla();
    // Like MesajlariYolla, but returns the error, or a line for each refused message. Empty only if all were accepted.
    QString MesajlariYollaHataMetni();

    // These two send one message by itself, without the messages that this object has collected. Dates have the form
    // that scripts use.
    void TekMesajYolla(const QString& reference, const Variant& begin, const Variant& end, const QString& content,
                       const QString& number, const QString& code, const QString& related);
    QString TekMesajYollaHataMetni(const QString& reference, const Variant& begin, const Variant& end,
                                   const QString& content, const QString& number, const QString& code,
                                   const QString& related);

protected:
    const AutomationMembers& Members() const override;

private:
    std::unique_ptr<SMSKopru> FSMSBridge;
    int FCounter = 1;
    bool fInTransaction;
};
