#pragma once

#include "framework/messaging/sms_data.h"
#include "platform/runtime/event.h"
#include "platform/web/soap_client.h"

// The client of the text message service. Where that is, the installation says: "SmsSunucusu" is its host and
// "SmsAdAlani" its namespace. The customer "SmsTestMusterisi" is served by "SmsTestSunucusu" while he works in the
// domain "SmsTestEtkiAlani".
class SMS3Bridge {
public:
    SMS3Bridge();

    // Raises a warning when the login is refused.
    void OpenConnection(const QString& SmsUserName, const QString& SmsPassword);
    bool CloseConnection();
    const QString& SessionID() const { return FSessionID; }

    // One call for each message; the first that fails ends it, but not one that is refused. pSendDate is empty, or the
    // moment as FormatIsoDateTime writes it.
    void WriteMessage(const TSMSBucket& SMSBucket, const QString& pOriginator, const QString& pSendDate);
    int GetCredit(const QString& pOriginator) const;
    // The delivery records of these days; an empty receiver or queue number stands for all.
    std::optional<TSMSReportDataList> GetDravix(const QString& originator, const QString& receiver,
                                                const QString& queueId, const QString& pstartDate,
                                                const QString& pendDate) const;

    QString BridgeMSISDN;                                    // the account's own number
    TSMSResponseDataList SMSRespDataList;                    // the answers so far
    Event<int /*under way*/, int /*all*/> OnMessageSending;  // before each package
    Event<const TSMSResponseData&> OnSMSResponseReceived;

private:
    SoapElement Call(const QString& operation, std::vector<SoapElement> parameters) const;
    SoapElement CallForAccount(const QString& operation, const QString& originator,
                               const std::vector<SoapElement>& parameters) const;
    void Send(const TSMSBucketElement& message, const QString& originator, const QString& date);

    SoapClient FService;
    QString FSessionID;
};

// The text, whether the service was out of reach, and the cause, a line each.
Exception BuildServiceError(const QString& text, const Exception& cause);
