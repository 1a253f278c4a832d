#include "framework/foundation/workflow.h"

#include "framework/foundation/basis_class.h"
#include "framework/foundation/binary_tree.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/scramblers.h"
#include "framework/foundation/session_data.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/thread_session.h"
#include "platform/data/dataset.h"
#include "platform/runtime/number_text.h"

namespace {

// The number becomes part of the SQL statement, so any other text is refused and gives an empty name.
QString ReadUserName(const QString& userNo) {
    const auto number = ParseInt(userNo);
    if (!number || *number < 0) return {};
    try {
        const auto row = SelectRows(u"SELECT KULLANICI_ISIM FROM KULLANP WHERE "_s + Session().WhereXValue() +
                                    u" AND KULLANICI_NO="_s + QString::number(*number));
        return row->IsEmpty() ? QString() : PlainUserName(row->FieldByName(u"KULLANICI_ISIM")->AsString());
    } catch (const Exception&) {
        return {};  // a list of approvals can be shown without the name
    }
}

}  // namespace

TWFDBOpType StrToWFDBOpType(QStringView code) {
    if (code == u"U") return wfOpUpdate;
    return code == u"N" ? wfOpNone : wfOpInsert;
}

QString CallWorkFlowDll(const WorkflowPathRequest& request) {
    using ShowPath = void(DataGlobal, int user, int module, int program, quint8 recordState, QString& path,
                          TObject* query, QString table, bool, bool, bool);
    const LibraryHandle library = LoadDll(CommonLibraryPath(u"WorkFlow.DLL"_s));
    if (!library) return {};
    struct Release {
        LibraryHandle library;
        ~Release() { FreeModuleDll(library); }
    } release{library};
    QString path;
    if (const auto show = FindExport<ShowPath>(library, "PathGoster"))
        CallLibrary(library, [&] {
            show(GetDataGlobal(), request.userNo, request.moduleNo, request.programNo, request.recordState, path,
                 request.query, request.table, request.flags[0], request.flags[1], request.flags[2]);
        });
    return path;
}

QString GetCachedUserName(TBinaryTree* cache, const QString& userNo) {
    if (!cache) return ReadUserName(userNo);
    const QString key = u"Kul"_s + userNo;
    int position = 0;
    const int known = cache->FindIndex(key, position);
    if (known >= 0) return cache->GetNode(known).Data;
    const QString name = ReadUserName(userNo);
    cache->Add(key, name, position);
    return name;
}

bool IsOnlineApprovalOn() {
    constexpr int generalParameters = 17;
    const TDataSet* parameters = CachedParameters(generalParameters);
    return parameters && parameters->FieldByName(u"ISAKIS_ONLINE_ONAY_SISTEMI")->AsString() == u"E";
}

bool IsWorkflowContinueSameJob() { return ReadPrgParamFlag(u"WORKFLOW"_s, u"ISAKISYOLU_AYNI_ISE_DEVAM_EDILSIN"_s); }
