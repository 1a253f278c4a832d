#pragma once

#include "framework/data/xquery.h"

// Calls one stored procedure of the suite's database without reading a result. Arguments are texts whose first
// character says how they are written: "$" quoted, "#" as it is, "%" null. The first empty one ends the list.
class TZSPCall : public TComponent {
    Q_OBJECT

public:
    explicit TZSPCall(TComponent* owner);

    bool DefaultDataBase = true;  // uses the session's login
    TDataBaseType DataBaseType = dtMsSQL;
    QString DatabaseName;
    QString UserName;
    QString PassWord;
    TZelvarProgram ZelvarProgram = npProf;
    QString StoredProcName;

    const QString& GetParams(int index) const { return params_[size_t(index)]; }
    void SetParams(int index, const QString& value) { params_[size_t(index)] = value; }
    TXQuery& XQuery() { return query_; }

    void Run();  // the arguments are empty afterwards
    void Send();

    // If set, Run only collects the call. Send then runs all collected calls together, in their order, because each
    // request to a server takes time.
    bool Collects = false;

private:
    QStringList calls_;
    TZelParams params_;
    TXQuery query_;
};
