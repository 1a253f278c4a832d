#pragma once

#include "platform/runtime/text.h"

class TBinaryTree;
class TObject;

// Types and functions of the approval workflow that the rest of the framework uses.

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

// The tables whose rows can wait for approval: those of the general product line, then those of the fixed-assets line.
constexpr QStringView WFTableNames[] = {
    u"STSABIT",   u"CASABIT",  u"MUPLAN",    u"FATUIRS",    u"STHAR",       u"CAHAR",       u"MUHAGEC",
    u"KASA",      u"SSATIRAC", u"SERITRA",   u"SIPAMAS",    u"SIPATRA",     u"MCEK",        u"MSEN",
    u"BCEK",      u"BSEN",     u"BNKHESTRA", u"TEKLIFMAS",  u"TEKLIFTRA",   u"BNKHESSABIT", u"BNKLOGTRA",
    u"STHAR_EKR", u"ISEMRI",   u"STOKFIAT",  u"BNKODEEMIR", u"CARISK",      u"DEKOMAS",     u"DEKOTRA",
    u"STOKFIAT",  u"ESNSTMAS", u"STOKURM",   u"BKMTALEP",   u"KULHAKDEVIR", u"MASRAFMAS",   u"MASRAFTRA"};
constexpr QStringView WFDemirbasTableNames[] = {u"DEMIRMAS"};

// "I" is an insert, "U" an update and "N" none. Any other code counts as an insert.
TWFDBOpType StrToWFDBOpType(QStringView code);

// Parameters for the path window of the workflow library. CallWorkFlowDll returns the window's answer, or an empty text
// when the library is missing.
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

// Returns the name of a user by number, or an empty text when there is none. With a cache, each number is read only
// once.
QString GetCachedUserName(TBinaryTree* cache, const QString& userNo);

bool IsOnlineApprovalOn();
bool IsWorkflowContinueSameJob();
