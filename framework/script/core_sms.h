#pragma once

#include "framework/script/core_objects.h"
#include "platform/runtime/date_time.h"

class SMSKopru;

// Collects text messages and sends them, with a record, at the begin date. The service knows no end date.
class ZelvarCoreSMS : public CoreObject {
public:
    ZelvarCoreSMS(std::shared_ptr<IStackGlobal> BSG, const QString& Reference, TDateTime BeginDate, bool InTransaction);
    ~ZelvarCoreSMS() override;

    void MesajEkle(const QString& content, const QString& number, const QString& code, const QString& related);
    // A message that the service refuses is no error here: the others have gone.
    void MesajlariYolla();
    // Empty only when all were accepted; otherwise the failure, or a line for each refused message.
    QString MesajlariYollaHataMetni();

    // The same for one message, apart from those that this object has collected. Dates are as scripts give them.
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
