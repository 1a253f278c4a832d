#include "framework/foundation/settings.h"

#include "framework/foundation/basis_class.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"
#include "platform/runtime/string_list.h"

bool ReadPrgParamFlag(const QString& group, const QString& key) {
    const auto params = Session().PrgParam();
    return params && params->FindGrpVal(group, key) != 0;
}

QString ReadPrgParamText(const QString& group, const QString& key) {
    return ReadPrgParamFlag(group, key) ? Session().PrgParam()->Get_GrpStrValue(group, key) : QString();
}

QString BuildPrgOzelParamWhere(const QString& group, const QString& key) {
    const TBasisClass& session = Session();
    QString where = u" WHERE PAKETNO = "_s + QString::number(session.ZelvarPrg());
    if (session.ZelvarPrg() != npProf) {
        where += u" AND SIRKET_KODU = "_s + QuotedSQLStr(u"ZELVAR");
    } else {
        const bool isOracle = session.DataBaseType() == dtOracle;
        where += u" AND SIRKET_KODU = "_s + QuotedSQLStr(isOracle ? session.DB_UserName() : session.DataBaseName());
        const TStringList& defaults = session.DefaultDBValues();
        for (int i = 0; i < defaults.Count(); ++i) {
            const QString name = defaults.NameAt(i);
            if (!name.isEmpty()) where += u" AND ("_s + name + u" IN (-1,"_s + defaults.Value(name) + u") )"_s;
        }
    }
    if (!group.isEmpty()) where += u" AND GRUPKOD = "_s + QuotedSQLStr(group);
    if (!key.isEmpty()) where += u" AND ANAHTAR = "_s + QuotedSQLStr(key);
    return where;
}
