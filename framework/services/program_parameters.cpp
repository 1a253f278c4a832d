/*
 * Reads and writes single parameters in TBLPRGPRM through one query that stays open as long as the
 * object. Find moves the query to the row of a key, and GetParam and SaveParam then work on that
 * row.
 */
#include "framework/services/program_parameters.h"

#include "framework/foundation/basis_class.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"
#include "platform/runtime/string_list.h"

ZelPrgParams::ZelPrgParams(PrgIds program) : program_(program) {
    const QString branchField = Session().TblWhrFN();
    query_.TableName = u"TBLPRGPRM"_s;
    // These three fields make the key, because another program or branch may have a parameter of the same name.
    for (const QString& field : {branchField, u"PRGID"_s, u"ANAHTAR"_s}) query_.MasterFields()->Add(field);
    query_.AfterInsertOpr = aiNone;
    query_.AfterUpdateOpr = auNone;
    QString select = u"SELECT * FROM TBLPRGPRM WHERE "_s;
    // Only piSMS limits the rows to the session's branch at construction. For piDev the condition
    // is just PRGID=1, and Find picks the branch "-1".
    if (program == piSMS)
        select += branchField + u'=' + QuotedSQLStr(Branch()) + u" AND "_s;
    else
        query_.DefDBValExceptions = u"SUBE_KODU;"_s + UpperAscii(branchField);
    query_.SQL()->SetText(select + u"PRGID="_s + QString::number(program));
    query_.Open();
}

QString ZelPrgParams::Branch() const { return program_ == piDev ? u"-1"_s : Session().GetValue(); }

bool ZelPrgParams::Find(const QString& key) {
    // The values must have the same order as the fields added to MasterFields.
    return query_.FindKey({Variant(Branch()), Variant(int(program_)), Variant(key)});
}

QString ZelPrgParams::GetParam(const QString& key) {
    return Find(key) ? query_.FieldByName(u"DEGER")->AsString() : QString();
}

void ZelPrgParams::SaveParam(const QString& key, const QString& value) {
    if (Find(key)) {
        query_.Edit();
    } else {
        // A new row needs all three key fields, or Find wouldn't find it again.
        query_.Insert();
        query_.FieldByName(u"PRGID")->SetAsInteger(program_);
        query_.FieldByName(Session().TblWhrFN())->SetAsString(Branch());
        query_.FieldByName(u"ANAHTAR")->SetAsString(key);
    }
    query_.FieldByName(u"DEGER")->SetAsString(value);
    query_.Post();
}
