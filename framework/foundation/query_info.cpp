#include "framework/foundation/query_info.h"

#include "framework/foundation/basis_class.h"

QString QueryInfoText(const TBasisClass& session, const QueryInfoProgram& program, bool logged) {
    QString text = u"<?xml version=\"1.0\" encoding=\"iso-8859-9\"?><ZelQInfo>"_s;
    // The database reads the text as XML, so a value must not contain the "]]>" that ends its section.
    const auto add = [&text](QStringView name, const QString& given) {
        const QString value = given.trimmed().replace(u"]]>"_s, u"]]]]><![CDATA[>"_s);
        text.append(u'<').append(name).append(u"><![CDATA[").append(value.isEmpty() ? u" "_s : value);
        text.append(u"]]></").append(name).append(u'>');
    };
    add(u"MNo", QString::number(program.moduleNo));
    add(u"PNo", QString::number(program.programNo));
    add(u"NKul", QString::number(session.Zelvar_User()));
    add(u"LName", session.LoginName());
    add(u"PCName", session.ClientName());
    add(u"Log", logged ? u"E"_s : u"H"_s);
    add(u"OldLogRec", session.OldLogRec());
    add(u"ExPrgName", program.libraryName);
    add(u"FrmCap", program.formCaption);
    return text += u"</ZelQInfo>\r\n";
}
