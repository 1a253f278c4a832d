#pragma once

#include <set>

#include "framework/messaging/tasks/schedule_task_param.h"
#include "platform/runtime/clock.h"
#include "platform/runtime/object.h"

// A job for the suite's scheduler, and its JSON, in which enumerations are written as numbers.

enum TScheduleTaskType {
    sttScript,
    sttPreDefined,
    sttRunApp,
    sttRunReport,
    sttRestCall,
    sttExternalDll,
    sttScriptCSharp,
    sttNotification,
    sttSQL,
};
enum class TCodeLanguage {
    VbsScript,
    RestMethod,
    ExternalAssembly,
    CSharpScript,
    JsScript,
    PredefinedScript,
    AppExecute,
    ReportExecute,
    NotificationExecute,
    SQLExecute,
    PythonScript,
};
enum TNotificationRecurrenceType {
    rtnone,
    rtsecond,
    rtminute,
    rtHour,
    rtDay,
    rtWeek,
    rtMonth,
    rtyear,
    rtOnLogOn,
    rtOnLogOff,
    rtDaysOfTheWeek,
    rtDaysOfTheMonth,
};
enum TaskStatus : qint8 { NoTaskStatus = -1, TaskWaits, TaskRuns, TaskDone, TaskFailed, TaskCancelled };

// This program never fills it, so a task contains no password.
struct TZelSessionInfo {
    int FBRANCHCODE = 0;
    QString FCOMPANYNAME;
    int FDBTYPE = 0;
    QString FDBUSERNAME, FDBUSERPASSWORD, FUSERNAME, FUSERPASSWORD;
    int FSSOUSERID = 0;

    nlohmann::ordered_json ToJson() const;
    QString Serialize() const;
    static TZelSessionInfo Deserialize(const QString& text);
};

struct TScheduleTaskSettings {
    QString FCODE;  // ToJson writes it unchanged, but Deserialize expects Base64: encode it before it is sent
    TCodeLanguage FCODELANGUAGE = TCodeLanguage::VbsScript;
    QString FFILENAME, FARGUMENT, FASSEMBLYNAME;
    int FDYNAMICDATE = 0;
    TZelSessionInfo FZELVARSESSION;
    TScheduleTaskParams FPARAMS;
    quint8 FPREDEFINEDTASKTYPE = 0;
    int FTIMEOUT = 0;
    bool FSYSTEMTASK = false;
    int FSQLRECCOUNT = 0;
    QString FDAYS;

    nlohmann::ordered_json ToJson() const;
    QString Serialize() const;
    static TScheduleTaskSettings Deserialize(const QString& text);
    // Appends the parameters of a predefined job of the suite; none for an unknown type.
    static void SetDefaultParams(int predefinedType, TScheduleTaskParams& target);
};

struct TSchedulerTaskHistory {
    int FID = 0;
    int FTASKID = 0;
    QString FDESCRIPTION;
    TDateTime FACTIONDATE = 0;
    qint8 FACTIONTYPE = 0;
    bool FISSUCCESS = false;
    int FEXECUTIONTIME = 0;

    nlohmann::ordered_json ToJson() const;
    QString Serialize() const;
    static TSchedulerTaskHistory Deserialize(const QString& text);
};

class TSchedulerTask : public TObject {
public:
    int FID = -1;
    QString FTITLE, FMESSAGE, FDESCRIPTION;
    TScheduleTaskType FTASKTYPE = sttScript;
    TScheduleTaskSettings FSETTINGS;
    int FAFTERTASKID = 0, FBEFORETASKID = 0;
    QString FCOMPANYNAME;
    int FBRANCHCODE = 0;
    int FSSOUSERID = 0;
    QString FUSERNAME;  // not part of the JSON
    TDateTime fRECORDDATE = Now();

    TDateTime FSTARTTIME = NoTaskDate, FENDTIME = NoTaskDate;
    TNotificationRecurrenceType FRECURRENCETYPE = rtnone;
    int FRECURRENCE = 1;
    bool FACTIVE = true, FCOMPLETED = false;

    std::set<int> FNOTIFICATIONTYPE = {1};  // any of 1, 2 and 4
    std::vector<int> fRECIPENTS;
    QStringList FOUTERRECIPIENTS;
    std::vector<TSchedulerTaskHistory> FHISTORY;

    // Only the scheduler sets these, so they are read from JSON but never written.
    TDateTime FNEXTTIME = 0;
    std::vector<TDateTime> FTIMESCHEDULE;
    qint8 FSTATUS = TaskWaits;
    TDateTime FLASTEXECUTIONDATE = 0;
    int FLASTEXECUTENDURATION = 0;
    QString FLASTERROR;
    std::shared_ptr<nlohmann::ordered_json> fTASKRESULTDATA;

    void AddRecipient(int ssoUserId, const QString& address);  // adds the address if there is one, else the user
    void AddHistory(TSchedulerTaskHistory entry);

    nlohmann::ordered_json ToJson() const;
    QString Serialize() const;
    static std::unique_ptr<TSchedulerTask> Deserialize(const QString& text);  // raises EConvertError
    std::unique_ptr<TSchedulerTask> Clone() const;                            // a copy that has never run

    QString RECURRENCETYPEDESC() const;
    QString STATUSDESC() const;
};
