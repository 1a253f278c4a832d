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
    QString PhoneNumber;  // without the country's
    QChar UserType;
    int IncKeyNo = 0;  // of its row, once it has one
};

// The messages of one sending. Progress is told package by package.
struct TSMSBucket {
    int PackageSize = 1;
    std::vector<TSMSBucketElement> Items;
};

// What the service answered to one message.
struct TSMSResponseData {
    int ResponseCode = 0;  // the error code, when that is a number
    QString ErrorCode;
    QString ResponseText;  // the whole answer
    QString ResponseMsg;
    int TraInckeyNo = 0;  // of the message's row
    QString PhoneNumber;  // that it was meant for
    int QueueId = 0;
    int ContactCount = 0;
    int MessageCount = 0;
    int BlacklistCount = 0;
    int ZombieCount = 0;

    bool IsAccepted() const { return ErrorCode.isEmpty() && !ResponseText.isEmpty(); }
    QString ToAsJson() const;
};
using TSMSResponseDataList = std::vector<TSMSResponseData>;

// What became of a message that the service had accepted.
struct TSMSReportData {
    QString Reason;
    QString Receiver;
    int QueueId = 0;
    QString DeliveryDate;
    int Status = 0;
    // Only of one that came alone.
    int ResponseCode = 0;
    QString ErrorCode;
    QString ResponseText;

    QString ToAsJson() const;
};
using TSMSReportDataList = std::vector<TSMSReportData>;

// Reads the service's JSON texts, which write numbers now as numbers, now as texts. Raises EConvertError.
class TSMSResponseDataFactory {
public:
    static TSMSResponseData GetSMSResponseData(const QString& pJSONContent);
    static TSMSReportData GetSMSReportData(const QString& pJSONContent);
    // Nothing for an empty text. Records without a queue number are left out.
    static std::optional<TSMSReportDataList> GetSMSReportDataList(const QString& pJSONContent);
};
