#pragma once

#include <optional>
#include <vector>

#include "platform/runtime/text.h"

// One text message.
struct TSMSBucketElement {
    int Order = 0;
    QString CustomerCode;
    QString Receiver;
    QString Content;
    QString CountryCode;
    QString PhoneNumber;  // without the country code
    QChar UserType;
    int IncKeyNo = 0;  // key of its row in SMSTRA, once it is stored
};

// The messages that are sent together. Progress is reported once for each package.
struct TSMSBucket {
    int PackageSize = 1;
    std::vector<TSMSBucketElement> Items;
};

// The service's answer to one message.
struct TSMSResponseData {
    int ResponseCode = 0;  // ErrorCode, if that is a number
    QString ErrorCode;
    QString ResponseText;  // the whole answer
    QString ResponseMsg;
    int TraInckeyNo = 0;  // key of the message's row in SMSTRA
    QString PhoneNumber;  // number to which the message was sent
    int QueueId = 0;
    int ContactCount = 0;
    int MessageCount = 0;
    int BlacklistCount = 0;
    int ZombieCount = 0;

    bool IsAccepted() const { return ErrorCode.isEmpty() && !ResponseText.isEmpty(); }
    QString ToAsJson() const;
};
using TSMSResponseDataList = std::vector<TSMSResponseData>;

// The delivery report of a message that the service had accepted.
struct TSMSReportData {
    QString Reason;
    QString Receiver;
    int QueueId = 0;
    QString DeliveryDate;
    int Status = 0;
    // Only set by GetSMSReportData, which reads a single report.
    int ResponseCode = 0;
    QString ErrorCode;
    QString ResponseText;

    QString ToAsJson() const;
};
using TSMSReportDataList = std::vector<TSMSReportData>;

// Reads the service's JSON answers, in which a number may also be written as a text. Raises EConvertError.
class TSMSResponseDataFactory {
public:
    static TSMSResponseData GetSMSResponseData(const QString& pJSONContent);
    static TSMSReportData GetSMSReportData(const QString& pJSONContent);
    // Returns nothing for an empty text. Leaves out reports without a queue number.
    static std::optional<TSMSReportDataList> GetSMSReportDataList(const QString& pJSONContent);
};
