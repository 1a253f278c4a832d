#include "framework/messaging/sms_data.h"

#include "platform/runtime/exceptions.h"
#include "platform/services/json.h"

namespace {

int NumberOf(const Json& object, const char* name) { return JsonMemberText(object, name).toInt(); }

Json ParseAnswer(const QString& text, Json::value_t expected) {
    Json json = Json::parse(text.toStdString(), nullptr, false);
    if (json.type() != expected)
        throw EConvertError(
            u"Mesaj gitmiş olabilir, yeniden göndermeden önce alıcıya sorunuz. SMS servisinin yanıtı anlaşılamadı: "_s +
            text.left(200));
    return json;
}

TSMSReportData ReadDelivery(const Json& record) {
    return {.Reason = JsonMemberText(record, "reason"),
            .Receiver = JsonMemberText(record, "receiver"),
            .QueueId = NumberOf(record, "queueId"),
            .DeliveryDate = JsonMemberText(record, "deliveryDate"),
            .Status = NumberOf(record, "status")};
}

QString AnswerAsJson(const QString& text, int code) {
    return JsonText({{"ResponseText", text}, {"ResponseCode", code}});
}

}  // namespace

QString TSMSResponseData::ToAsJson() const { return AnswerAsJson(ResponseText, ResponseCode); }
QString TSMSReportData::ToAsJson() const { return AnswerAsJson(ResponseText, ResponseCode); }

TSMSReportData TSMSResponseDataFactory::GetSMSReportData(const QString& pJSONContent) {
    if (pJSONContent.isEmpty()) return {};
    TSMSReportData record = ReadDelivery(ParseAnswer(pJSONContent, Json::value_t::object));
    record.ResponseCode = record.Reason.toInt();
    record.ErrorCode = record.Reason;
    record.ResponseText = pJSONContent;
    return record;
}

TSMSResponseData TSMSResponseDataFactory::GetSMSResponseData(const QString& pJSONContent) {
    if (pJSONContent.isEmpty()) return {};
    const Json answer = ParseAnswer(pJSONContent, Json::value_t::object);
    return {.ResponseCode = NumberOf(answer, "error"),
            .ErrorCode = JsonMemberText(answer, "error"),
            .ResponseText = pJSONContent,
            .ResponseMsg = JsonMemberText(answer, "message"),
            .QueueId = NumberOf(answer, "queueId"),
            .ContactCount = NumberOf(answer, "contactCount"),
            .MessageCount = NumberOf(answer, "messageCount"),
            .BlacklistCount = NumberOf(answer, "blacklistCount"),
            .ZombieCount = NumberOf(answer, "zombieCount")};
}

std::optional<TSMSReportDataList> TSMSResponseDataFactory::GetSMSReportDataList(const QString& pJSONContent) {
    if (pJSONContent.isEmpty()) return std::nullopt;
    TSMSReportDataList list;
    for (const Json& record : ParseAnswer(pJSONContent, Json::value_t::array))
        if (!JsonMemberText(record, "queueId").isEmpty()) list.push_back(ReadDelivery(record));
    return list;
}
