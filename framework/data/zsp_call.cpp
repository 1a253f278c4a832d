/*
 * Turns a procedure name and prefixed arguments into the text of a call, for Oracle or in EXEC
 * form, and executes it. Run takes the arguments, checks the names and appends the call to calls_;
 * Send joins what has gathered there into one request. With Collects set, nothing reaches the
 * server until Send is called.
 */
#include "framework/data/zsp_call.h"

#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"

TZSPCall::TZSPCall(TComponent* owner) : TComponent(owner), query_(nullptr) {
    query_.SetLog(true);
    if (!ThreadSession) return;
    DataBaseType = ThreadSession->DataBaseType();
    DatabaseName = ThreadSession->DataBaseName();
    UserName = ThreadSession->DB_UserName();
    PassWord = ThreadSession->DB_PassWord();
    ZelvarProgram = ThreadSession->ZelvarPrg();
}

void TZSPCall::Run() {
    // The arguments are taken before the checks, so they are gone even if an error is raised
    // below.
    const TZelParams params = std::exchange(params_, {});
    if (ThreadSession) {
        DataBaseType = ThreadSession->DataBaseType();
        if (DefaultDataBase)
            DatabaseName = ThreadSession->DataBaseName();
        else
            query_.SwitchMultiLogin(ZelvarProgram, DataBaseType, DatabaseName, UserName, PassWord);
    }
    const bool oracle = DataBaseType == dtOracle;
    if (!oracle && DatabaseName.isEmpty()) query_.RaiseDBError(GetTextById(-1409));
    if (StoredProcName.trimmed().isEmpty()) query_.RaiseDBError(GetTextById(-1415));

    QString list;
    for (const QStringView param : params) {
        if (param.isEmpty()) break;
        switch (param.front().unicode()) {
            case u'$': list += QuotedSQLStr(param.sliced(1)); break;
            case u'#': list += param.sliced(1); break;
            case u'%': list += u"NULL"; break;
            default: break;
        }
        list += u',';
    }
    // Removes the last comma; "$A", "#5" and "%" give 'A',5,NULL. An empty list stays empty.
    list.chop(1);
    calls_.append(
        oracle ? StoredProcName + u'(' + list + u')'
               : (u"EXEC "_s + StoredProcName + (StoredProcName.endsWith(u' ') ? QString() : u" "_s) + list).trimmed());
    if (!Collects) Send();
}

void TZSPCall::Send() {
    if (calls_.isEmpty()) return;
    // The list is emptied before executing, so calls that fail are not sent again by the next
    // Send.
    const QString calls = std::exchange(calls_, {}).join(u";\r\n");
    query_.Execute(DataBaseType == dtOracle ? u"Begin "_s + calls + u"; End;"_s : calls);
    query_.Close();
}

#include "moc_zsp_call.cpp"
