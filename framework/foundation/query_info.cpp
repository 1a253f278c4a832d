#include "framework/foundation/query_info.h"

#include "framework/foundation/basis_class.h"

namespace {

// One part of the audit text. The database reads it as XML, so that a value must not end its own section.
QString AuditElement(const QString& name, QString value) {
    value = value.trimmed().replace(u"]]>"_s, u"]]]]><![CDATA[>"_s);
    return u"<%1><![CDATA[%2]]></%1>"_s.arg(name, value.isEmpty() ? u" "_s : value);
}

}  // namespace

QString QueryInfoText(const TBasisClass& session, const QueryInfoProgram& program, bool logged) {
    return u"<?xml version=\"1.0\" encoding=\"iso-8859-9\"?><ZelQInfo>"_s +
           AuditElement(u"MNo"_s, QString::number(program.moduleNo)) +
           AuditElement(u"PNo"_s, QString::number(program.programNo)) +
           AuditElement(u"NKul"_s, QString::number(session.Zelvar_User())) +
           AuditElement(u"LName"_s, session.LoginName()) + AuditElement(u"PCName"_s, session.ClientName()) +
           AuditElement(u"Log"_s, logged ? u"E"_s : u"H"_s) + AuditElement(u"OldLogRec"_s, session.OldLogRec()) +
           AuditElement(u"ExPrgName"_s, program.libraryName) + AuditElement(u"FrmCap"_s, program.formCaption) +
           u"</ZelQInfo>\r\n"_s;
}
