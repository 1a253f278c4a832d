/*
 * Converts scheduler tasks, with their settings, session data and history, to JSON and back, and
 * finds the display texts of a task's recurrence and status. ToJson nests the objects of the inner
 * types, and Serialize turns the result into text. Deserialize parses text and hands inner objects
 * on, as text again, to the Deserialize of their own type. The two directions are not mirror
 * images: some members are only read, and script code is written plain but read as Base64, a
 * difference that Clone has to bridge.
 */
#include "framework/messaging/tasks/scheduler_task.h"

#include <numeric>

#include "framework/foundation/messages.h"
#include "framework/messaging/rest/base64_ansi.h"
#include "platform/runtime/code_page.h"
#include "platform/services/json.h"

namespace {

int ReadInt(const Json& json, const char* key) { return JsonMember<int>(json, key); }
QString Text(const Json& json, const char* key) { return JsonMemberText(json, key); }
TDateTime Date(const Json& json, const char* key) { return ReadTaskDate(Text(json, key)); }

// Fills a newly constructed task, so that members it leaves alone keep their defaults. The order
// matters for ID, which must be read before the history.
void ReadTask(const Json& json, TSchedulerTask& task) {
    task.FID = ReadInt(json, "ID");
    task.FTITLE = Text(json, "TITLE");
    task.FMESSAGE = Text(json, "MESSAGE");
    task.FDESCRIPTION = Text(json, "DESCRIPTION");
    task.FTASKTYPE = TScheduleTaskType(ReadInt(json, "TASKTYPE"));
    // Without this key the task keeps the settings it was constructed with.
    if (json.contains("TASKSETTINGS")) task.FSETTINGS = TScheduleTaskSettings::Deserialize(Text(json, "TASKSETTINGS"));
    task.FAFTERTASKID = ReadInt(json, "AFTERTASKID");
    task.FBEFORETASKID = ReadInt(json, "BEFORETASKID");
    task.FCOMPANYNAME = Text(json, "COMPANYNAME");
    task.FBRANCHCODE = ReadInt(json, "BRANCHCODE");
    task.FSSOUSERID = ReadInt(json, "SSOUSERID");
    task.fRECORDDATE = Date(json, "RECORDDATE");
    task.FSTARTTIME = Date(json, "STARTTIME");
    task.FENDTIME = Date(json, "ENDTIME");
    task.FRECURRENCETYPE = TNotificationRecurrenceType(ReadInt(json, "RECURRENCETYPE"));
    task.FRECURRENCE = ReadInt(json, "RECURRENCE");
    task.FACTIVE = JsonMember<bool>(json, "ACTIVE");
    task.FCOMPLETED = JsonMember<bool>(json, "COMPLETED");

    // The kinds arrive as a sum of 1, 2 and 4: for 5, the test 5 & 2 gives 0, so 2 is erased and
    // {1, 4} remains. Outside 2 to 7 the default {1} stays, which is also the right answer for 1.
    if (const int kinds = ReadInt(json, "NOTIFICATIONTYPE"); kinds >= 2 && kinds <= 7) {
        task.FNOTIFICATIONTYPE = {1, 2, 4};
        std::erase_if(task.FNOTIFICATIONTYPE, [kinds](int kind) { return !(kinds & kind); });
    }
    for (const Json& recipient : JsonMember<Json>(json, "RECIPENTS"))
        task.AddRecipient(ReadInt(recipient, "SSOUSERID"), Text(recipient, "EMAILADD"));
    // AddHistory stamps FID on each entry, so the ZELSCHEDULERTASK_ID stored in an entry has no
    // effect here.
    for (const Json& entry : JsonMember<Json>(json, "SCHEDULERTASKTRAS"))
        task.AddHistory(TSchedulerTaskHistory::Deserialize(JsonText(entry)));

    task.FNEXTTIME = Date(json, "NEXTTIME");
    for (const Json& time : JsonMember<Json>(json, "TIMESCHEDULE"))
        task.FTIMESCHEDULE.push_back(ReadTaskDate(time.get<QString>()));
    // The number isn't checked against TaskStatus, so code that indexes by FSTATUS must test its
    // range, as STATUSDESC does.
    task.FSTATUS = qint8(ReadInt(json, "STATUS"));
    task.FLASTEXECUTIONDATE = Date(json, "LASTEXECUTIONDATE");
    task.FLASTEXECUTENDURATION = ReadInt(json, "LASTEXECUTENDURATION");
    task.FLASTERROR = Text(json, "LASTERROR");
    // Anything but an object leaves the pointer null, so readers must test it.
    if (const Json result = JsonMember<Json>(json, "TASKRESULTDATA"); result.is_object())
        task.fTASKRESULTDATA = std::make_shared<Json>(result);
}

}  // namespace

Json TZelSessionInfo::ToJson() const {
    return {{"BRANCHCODE", FBRANCHCODE},
            {"COMPANYNAME", FCOMPANYNAME},
            {"DBTYPE", FDBTYPE},
            {"DBUSERNAME", FDBUSERNAME},
            {"DBUSERPASSWORD", FDBUSERPASSWORD},
            {"USERNAME", FUSERNAME},
            {"USERPASSWORD", FUSERPASSWORD},
            {"SSOUSERID", FSSOUSERID}};
}

QString TZelSessionInfo::Serialize() const { return JsonText(ToJson()); }

TZelSessionInfo TZelSessionInfo::Deserialize(const QString& text) {
    const Json json = ParseJson(text);
    // The values are matched by position, so they must follow the order in which the fields are
    // declared. Two swapped texts would still compile.
    return {ReadInt(json, "BRANCHCODE"), Text(json, "COMPANYNAME"),    ReadInt(json, "DBTYPE"),
            Text(json, "DBUSERNAME"),    Text(json, "DBUSERPASSWORD"), Text(json, "USERNAME"),
            Text(json, "USERPASSWORD"),  ReadInt(json, "SSOUSERID")};
}

Json TScheduleTaskSettings::ToJson() const {
    // Starting from an array makes a task without parameters write [] instead of null.
    Json params = Json::array();
    for (const auto& param : FPARAMS) params.push_back(param->ToJson());
    return {{"CODE", FCODE},
            {"LANGUAGE", FCODELANGUAGE},
            {"FILENAME", FFILENAME},
            {"ARGUMENT", FARGUMENT},
            {"ASSEMBLYNAME", FASSEMBLYNAME},
            {"DYNAMICDATE", FDYNAMICDATE},
            {"ZELVARSESSION", FZELVARSESSION.ToJson()},
            {"PARAMS", params},
            {"PREDEFINEDTASKTYPE", FPREDEFINEDTASKTYPE},
            {"TIMEOUT", FTIMEOUT},
            {"SYSTEMTASK", FSYSTEMTASK},
            {"SQLRECCOUNT", FSQLRECCOUNT},
            {"DAYS", FDAYS}};
}

QString TScheduleTaskSettings::Serialize() const { return JsonText(ToJson()); }

TScheduleTaskSettings TScheduleTaskSettings::Deserialize(const QString& text) {
    const Json json = ParseJson(text);
    // CODE is turned from text into bytes, decoded from Base64 and turned back into text.
    // Designated initializers must keep the order of the fields; the session and the parameters
    // are filled in afterwards.
    TScheduleTaskSettings settings{.FCODE = Decode(Base64DecodeAnsi(Encode(Text(json, "CODE")))),
                                   .FCODELANGUAGE = TCodeLanguage(ReadInt(json, "LANGUAGE")),
                                   .FFILENAME = Text(json, "FILENAME"),
                                   .FARGUMENT = Text(json, "ARGUMENT"),
                                   .FASSEMBLYNAME = Text(json, "ASSEMBLYNAME"),
                                   .FDYNAMICDATE = ReadInt(json, "DYNAMICDATE"),
                                   .FPREDEFINEDTASKTYPE = quint8(ReadInt(json, "PREDEFINEDTASKTYPE")),
                                   .FTIMEOUT = ReadInt(json, "TIMEOUT"),
                                   .FSYSTEMTASK = JsonMember<bool>(json, "SYSTEMTASK"),
                                   .FSQLRECCOUNT = ReadInt(json, "SQLRECCOUNT"),
                                   .FDAYS = Text(json, "DAYS")};
    if (json.contains("ZELVARSESSION"))
        settings.FZELVARSESSION = TZelSessionInfo::Deserialize(Text(json, "ZELVARSESSION"));
    // Parameters that come back as null are dropped, because ToJson dereferences each pointer in
    // FPARAMS.
    for (const Json& stored : JsonMember<Json>(json, "PARAMS"))
        if (auto param = TScheduleTaskParam::Deserialize(JsonText(stored))) settings.FPARAMS.push_back(param);
    return settings;
}

Json TSchedulerTaskHistory::ToJson() const {
    Json json = {{"ID", FID},
                 {"ZELSCHEDULERTASK_ID", FTASKID},
                 {"DESCRIPTION", FDESCRIPTION},
                 {"ACTIONTYPE", FACTIONTYPE},
                 {"SUCCESS", FISSUCCESS},
                 {"EXECUTIONTIME", FEXECUTIONTIME}};
    WriteTaskDate(json, "ACTIONDATE", FACTIONDATE);
    return json;
}

QString TSchedulerTaskHistory::Serialize() const { return JsonText(ToJson()); }

TSchedulerTaskHistory TSchedulerTaskHistory::Deserialize(const QString& text) {
    const Json json = ParseJson(text);
    // Positional as well: the date stands fourth here, though ToJson writes it last.
    return {ReadInt(json, "ID"),           ReadInt(json, "ZELSCHEDULERTASK_ID"), Text(json, "DESCRIPTION"),
            Date(json, "ACTIONDATE"),      qint8(ReadInt(json, "ACTIONTYPE")),   JsonMember<bool>(json, "SUCCESS"),
            ReadInt(json, "EXECUTIONTIME")};
}

void TSchedulerTask::AddRecipient(int ssoUserId, const QString& address) {
    address.isEmpty() ? fRECIPENTS.push_back(ssoUserId) : FOUTERRECIPIENTS.append(address);
}

void TSchedulerTask::AddHistory(TSchedulerTaskHistory entry) {
    // Replaces the task number the entry came with, so FID must be final before entries are added.
    entry.FTASKID = FID;
    FHISTORY.push_back(std::move(entry));
}

Json TSchedulerTask::ToJson() const {
    Json json = {{"ID", FID}, {"TITLE", FTITLE}, {"MESSAGE", FMESSAGE}, {"SSOUSERID", FSSOUSERID}};
    WriteTaskDate(json, "STARTTIME", FSTARTTIME);
    WriteTaskDate(json, "ENDTIME", FENDTIME);
    // The keys keep the order in which they are inserted. NOTIFICATIONTYPE is the sum of the set,
    // {2, 4} becoming 6; as each kind is a separate bit and a set has no duplicates, ReadTask can
    // take the sum apart again.
    json.update({{"RECURRENCE", FRECURRENCE},
                 {"RECURRENCETYPE", FRECURRENCETYPE},
                 {"COMPLETED", FCOMPLETED},
                 {"ACTIVE", FACTIVE},
                 {"COMPANYNAME", FCOMPANYNAME},
                 {"BRANCHCODE", FBRANCHCODE},
                 {"BEFORETASKID", FBEFORETASKID},
                 {"AFTERTASKID", FAFTERTASKID},
                 {"TASKSETTINGS", FSETTINGS.ToJson()},
                 {"DESCRIPTION", FDESCRIPTION},
                 {"TASKTYPE", FTASKTYPE},
                 {"NOTIFICATIONTYPE", std::accumulate(FNOTIFICATIONTYPE.begin(), FNOTIFICATIONTYPE.end(), 0)}});
    // Without history the key SCHEDULERTASKTRAS is absent, whereas RECIPENTS is written even when
    // empty.
    for (const TSchedulerTaskHistory& entry : FHISTORY) json["SCHEDULERTASKTRAS"].push_back(entry.ToJson());
    json["RECIPENTS"] = Json::array();
    const auto addRecipient = [&](int user, const QString& address) {
        json["RECIPENTS"].push_back({{"SCHEDULETASKID", FID}, {"SSOUSERID", user}, {"EMAILADD", address}});
    };
    for (const int user : fRECIPENTS) addRecipient(user, {});
    // The user number -1 is only a filler: on reading, AddRecipient looks at the address first and
    // ignores the number if there is one.
    for (const QString& address : FOUTERRECIPIENTS) addRecipient(-1, address);
    WriteTaskDate(json, "RECORDDATE", fRECORDDATE);
    return json;
}

QString TSchedulerTask::Serialize() const { return JsonText(ToJson()); }

std::unique_ptr<TSchedulerTask> TSchedulerTask::Deserialize(const QString& text) {
    const Json json = ParseJson(text);
    const EConvertError unreadable(u"Zamanlanmış görev okunamadı."_s);
    // Valid JSON of another kind, such as an array, is refused in the same way as members that
    // can't be converted.
    if (!json.is_object()) throw unreadable;
    auto task = std::make_unique<TSchedulerTask>();
    try {
        ReadTask(json, *task);
    } catch (const Json::exception&) {
        throw unreadable;
    }
    return task;
}

// Copies by way of JSON, so what ToJson omits, such as FUSERNAME, FLASTERROR and the result data,
// isn't carried over.
std::unique_ptr<TSchedulerTask> TSchedulerTask::Clone() const {
    constexpr int typeWithoutParameters = 13;
    Json json = ToJson();
    // Deserialize decodes CODE from Base64, so the plain text that ToJson wrote has to be encoded
    // first, or the copy would get garbled code.
    json["TASKSETTINGS"]["CODE"] = Base64EncodeAnsi(Encode(FSETTINGS.FCODE)).toStdString();
    auto copy = Deserialize(JsonText(json));
    // -1 is also the number of a newly constructed task.
    copy->FID = -1;
    copy->FCOMPLETED = false;
    copy->FACTIVE = true;
    copy->FHISTORY.clear();
    if (FSETTINGS.FPREDEFINEDTASKTYPE == typeWithoutParameters) copy->FSETTINGS.FPARAMS.clear();
    return copy;
}

QString TSchedulerTask::RECURRENCETYPEDESC() const {
    // Indexed by TNotificationRecurrenceType, where 0 means no text: rtDay is 4 and gives 6177,
    // passed on as -6177, while rtsecond gives an empty string. New enumerators need an entry at
    // their own position.
    constexpr int texts[] = {2084, 0, 0, 6176, 6177, 6178, 6179, 0, 6291, 6292, 4369, 4376};
    // The cast turns a negative number into a huge one, so a single comparison guards both ends of
    // the table.
    const int text = size_t(FRECURRENCETYPE) < std::size(texts) ? texts[FRECURRENCETYPE] : 0;
    return text ? GetIdText(-text) : QString();
}

QString TSchedulerTask::STATUSDESC() const {
    constexpr int texts[] = {-4275, -1261, -5289, -4616, -6160};
    // The range is tested before the table is indexed, so NoTaskStatus and unknown numbers give an
    // empty string.
    return FSTATUS >= TaskWaits && FSTATUS <= TaskCancelled ? GetIdText(texts[FSTATUS]) : QString();
}
