#pragma once

#include "framework/messaging/sms3_bridge.h"
#include "platform/runtime/date_time.h"

// Sends text messages through the company's account and keeps the record: a row of SMSMAS for each sending, of SMSTRA
// for each message, and of SMSLOG for each answer of the service.
//
// Open a message session, add messages, send them.
class SMSKopru {
public:
    // The program that sends the messages, and a code by which it can recognise them later.
    SMSKopru(int ZelMdlNo, int ZelPrgNo, const QString& Referans);

    // Uses the account in the program parameters. Messages are sent at SDate, or at once if that isn't later than 0:00
    // today.
    void yeniMesajOturumu(TDateTime SDate);
    // Uses another account. Messages are sent at once only if SDate is 0:00 today.
    void yeniMesajOturumu(TDateTime SDate, const QString& SmsUserName, const QString& Password,
                          const QString& Originator, const QString& msisdn);
    void MesajOturumuAyarla(const QString& ZelSessionId) { FSessionID = ZelSessionId; }
    void MesajOturumuAyarla(const QString& ZelSessionId, const QString& SmsUserName, const QString& Password,
                            const QString& Originator);
    void ReferansEkle(const QString& ReferansAnahtar, const QString& ReferansDeger);

    // Adds nothing when the text or the number is empty.
    void MesajEkle(const QString& Content, const QString& Dest, int OrderNo, const QString& Kod, const QString& Ilgili,
                   QChar pUserType = {});
    // VTKaydet records the messages in the database, InTransaction does so in the caller's open transaction. A message
    // that the service has answered is not sent again, even if it was refused; after a failure the others wait for the
    // next call.
    void MesajlariGonder(bool InTransaction, bool VTKaydet, bool ShowFrm);
    const TSMSResponseDataList& Answers() const { return Client().SMSRespDataList; }

    int KontorSayisiAl();  // the remaining credit
    // Stores the delivery states of the messages of these days in their rows.
    void MesajDurumSorgulaEx(TDateTime SDate, TDateTime EDate);
    Event<int /*updated*/, int /*all*/> OnUpdatingMessage;

private:
    SMS3Bridge& Client() const;
    void LogOut();
    template <class Ask>
    auto WhileLoggedIn(Ask ask);
    void Record(bool InTransaction);
    void WriteMessageRows();
    void SendToService();
    void OnSMSResponseReceived(const TSMSResponseData& answer);
    int CountMessages(TDateTime from, TDateTime to) const;

    QString FReferansYapi;
    std::unique_ptr<SMS3Bridge> FSMS3Bridge;
    TSMSBucket FBucket;
    QString FSessionID;
    QString FOriginator;  // the name that receivers see
    QString FSmsUserName;
    QString FSmsPassword;
    std::optional<TDateTime> FSendDate;
    QString step_;  // the last step of recording, for error messages
};
