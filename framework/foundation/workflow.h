#pragma once

#include "platform/runtime/text.h"

class TBinaryTree;
class TObject;

// What the approval workflow shares with the rest of the framework.

enum TWFDurum {
    wfDBeklemede,
    wfDOnaylanmis,
    wfDRed,
    wfDDelayed,
    wfDSilindi,
    wfDNone,
    wfDImzaliOnay,
    wfPathTreeChanged,
};
enum TWFDBOpType { wfOpInsert, wfOpUpdate, wfOpNone };
enum TWFProcessType { wfProInsert, wfProOnay, wfProRed, wfProNone, wfProDelayed, wfProBackAssignment };
enum TWFPLCProcessType { wfPlcAdd, wfPlcDrop };
enum TWFMailType {
    wfmailFirst,
    wfmailNext,
    wfmailEveryone,
    wfmailPreEveryone,
    wfmailLast,
    wfmailDefine,
    wfmailRecordOwner,
};
enum TWFDelegationType { wfDelegateToNext, wfDelegateToFirst, wfDelegateToLast, wfDelegateToDefine };

// The tables whose rows wait for approval, of the general line and of the fixed assets.
constexpr QStringView WFTableNames[] = {
    u"STSABIT",   u"CASABIT",  u"MUPLAN",    u"FATUIRS",    u"STHAR",       u"CAHAR",       u"MUHAGEC",
    u"KASA",      u"SSATIRAC", u"SERITRA",   u"SIPAMAS",    u"SIPATRA",     u"MCEK",        u"MSEN",
    u"BCEK",      u"BSEN",     u"BNKHESTRA", u"TEKLIFMAS",  u"TEKLIFTRA",   u"BNKHESSABIT", u"BNKLOGTRA",
    u"STHAR_EKR", u"ISEMRI",   u"STOKFIAT",  u"BNKODEEMIR", u"CARISK",      u"DEKOMAS",     u"DEKOTRA",
    u"STOKFIAT",  u"ESNSTMAS", u"STOKURM",   u"BKMTALEP",   u"KULHAKDEVIR", u"MASRAFMAS",   u"MASRAFTRA"};
constexpr QStringView WFDemirbasTableNames[] = {u"DEMIRMAS"};

// "I", "U" and "N"; anything else counts as an insert.
TWFDBOpType StrToWFDBOpType(QStringView code);

// What the path window of the workflow library answers; empty when there is no such library.
struct WorkflowPathRequest {
    int userNo = 0;
    int moduleNo = 0;
    int programNo = 0;
    quint8 recordState = 0;
    TObject* query = nullptr;
    QString table;
    bool flags[3] = {};
};
QString CallWorkFlowDll(const WorkflowPathRequest& request);

// The name of a user by number; empty when there is none. Each number is asked once for a cache.
QString GetCachedUserName(TBinaryTree* cache, const QString& userNo);

bool IsOnlineApprovalOn();
bool IsWorkflowContinueSameJob();
