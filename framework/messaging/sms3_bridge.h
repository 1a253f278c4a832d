#pragma once

#include "framework/messaging/sms_data.h"
#include "platform/runtime/event.h"
#include "platform/web/soap_client.h"

// The client of the text message service. Its host and namespace are the installation settings "SmsSunucusu" and
// "SmsAdAlani". The customer "SmsTestMusterisi" uses the host "SmsTestSunucusu" while he works in the domain
// "SmsTestEtkiAlani".
class SMS3Bridge {
public:
    SMS3Bridge();

    // Raises a warning when the login is refused.
    void OpenConnection(const QString& SmsUserName, const QString& SmsPassword);
    bool CloseConnection();
    const QString& SessionID() const { return FSessionID; }

    // Makes one call for each message. A failed call ends the sending, a refused message doesn't. pSendDate is empty or
    // a moment in the format of FormatIsoDateTime.
    void WriteMessage(const TSMSBucket& SMSBucket, const QString& pOriginator, const QString& pSendDate);
    int GetCredit(const QString& pOriginator) const;
    // The delivery reports of these days. An empty receiver or queue number stands for all.
    std::optional<TSMSReportDataList> GetDravix(const QString& originator, const QString& receiver,
                                                const QString& queueId, const QString& pstartDate,
                                                const QString& pendDate) const;

    QString BridgeMSISDN;                                    // the account's own phone number
    TSMSResponseDataList SMSRespDataList;                    // the answers so far
    Event<int /*under way*/, int /*all*/> OnMessageSending;  // raised before each package
    Event<const TSMSResponseData&> OnSMSResponseReceived;

private:
    SoapElement Call(const QString& operation, std::vector<SoapElement> parameters) const;
    SoapElement CallForAccount(const QString& operation, const QString& originator,
                               const std::vector<SoapElement>& parameters) const;
    void Send(const TSMSBucketElement& message, const QString& originator, const QString& date);

    SoapClient FService;
    QString FSessionID;
};

// An error with a line each for the text, for a service that could not be reached, and for the cause.
Exception BuildServiceError(const QString& text, const Exception& cause);
