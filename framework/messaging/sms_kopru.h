#pragma once

#include "framework/messaging/sms3_bridge.h"
#include "platform/runtime/date_time.h"

// Sends text messages through the company's account and keeps the record: a row of SMSMAS for each sending, of SMSTRA
// for each message, and of SMSLOG for each answer of the service.
//
// Open a message session, add messages, send them.
class SMSKopru {
public:
    // The program that sends, and the code by which it will know this sending again.
    SMSKopru(int ZelMdlNo, int ZelPrgNo, const QString& Referans);

    // With the account of the program parameters. Messages go at SDate, or at once when that isn't after today's
    // midnight.
    void yeniMesajOturumu(TDateTime SDate);
    // With another account; at once only when SDate is today.
    void yeniMesajOturumu(TDateTime SDate, const QString& SmsUserName, const QString& Password,
                          const QString& Originator, const QString& msisdn);
    void MesajOturumuAyarla(const QString& ZelSessionId) { FSessionID = ZelSessionId; }
    void MesajOturumuAyarla(const QString& ZelSessionId, const QString& SmsUserName, const QString& Password,
                            const QString& Originator);
    void ReferansEkle(const QString& ReferansAnahtar, const QString& ReferansDeger);

    // Nothing is added without a text or a number.
    void MesajEkle(const QString& Content, const QString& Dest, int OrderNo, const QString& Kod, const QString& Ilgili,
                   QChar pUserType = {});
    // VTKaydet keeps the record, InTransaction in the transaction that the caller has open. A message that the service
    // has answered is done with, also when it was refused; after a failure the others wait for the next call.
    void MesajlariGonder(bool InTransaction, bool VTKaydet, bool ShowFrm);
    const TSMSResponseDataList& Answers() const { return Client().SMSRespDataList; }

    int KontorSayisiAl();  // the credit that is left
    // Copies what became of the messages of these days into their rows.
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
    QString step_;  // how far the record had come when something failed
};
