/*
 * Builds the declaration as an XML tree. The root gets one ISYERI and one BORDRO element, then a
 * BILDIRGELER for each pair of law and document kind. DeclarationXml has an empty element made for
 * each row of the data and then fills it. No separate index of documents is kept: the tree is
 * searched for each row, so documents stand in the order of their first rows.
 */
#include "module/sgk_online/premium/declaration_xml.h"

#include "module/sgk_online/premium/law_codes.h"

namespace {

// The difference flag matters only for an additional declaration; an original one gets A even if
// the flag is set.
QString NatureLetter(const TBORDROData& period) {
    if (period.nature == DocumentNature::Additional) return period.isDifference ? u"T"_s : u"E"_s;
    return period.nature == DocumentNature::Original ? u"A"_s : u"İ"_s;
}

void WriteRow(const XmlElement& element, const TSIGORTALIData& row) {
    // An empty value leaves the attribute out altogether. The attributes set directly are written
    // even when empty or 0.
    const auto setIfAny = [&](QStringView name, const QString& value) {
        if (!value.isEmpty()) element.SetAttribute(name, value);
    };
    element.SetAttribute(u"SIRA", QString::number(row.SIRA));
    setIfAny(u"SIGORTALISICIL", row.SIGORTALISICIL);
    setIfAny(u"TCKNO", row.TCKNO);
    element.SetAttribute(u"AD", row.AD).SetAttribute(u"SOYAD", row.SOYAD);
    setIfAny(u"ILKSOYAD", row.ILKSOYAD);
    element.SetAttribute(u"PEK", row.PEK);
    setIfAny(u"PRIM_IKRAMIYE", row.PRIM_IKRAMIYE);
    element.SetAttribute(u"GUN", QString::number(row.GUN));
    setIfAny(u"GIRISGUN", row.GIRISGUN);
    setIfAny(u"CIKISGUN", row.CIKISGUN);
    setIfAny(u"EKSIKGUNNEDENI", row.EKSIKGUNNEDENI);
    setIfAny(u"EKSIKGUNSAYISI", row.EKSIKGUNSAYISI);
    setIfAny(u"ISTENCIKISNEDENI", row.ISTENCIKISNEDENI);
    if (row.MESLEKKOD) element.SetAttribute(u"MESLEKKOD", *row.MESLEKKOD);
    setIfAny(u"RAPCALISTI", row.RAPCALISTI);
}

}  // namespace

XmlDocument NewDeclarationXml(const TISYERIData& workplace, const TBORDROData& period) {
    const auto xml = XmlDocument::Parse(
        uR"(<?xml version="1.0"  encoding="utf-8" standalone="yes"?><AYLIKBILDIRGELER></AYLIKBILDIRGELER>)"_s);
    xml.Root()
        .Add(u"ISYERI")
        .SetAttribute(u"ISYERISICIL", workplace.ISYERISICIL)
        .SetAttribute(u"KONTROLNO", workplace.KONTROLNO)
        .SetAttribute(u"ISYERIARACINO", workplace.ISYERIARACINO)
        .SetAttribute(u"ISYERIUNVAN", workplace.ISYERIUNVAN)
        .SetAttribute(u"ISYERIADRES", workplace.ISYERIADRES)
        .SetAttribute(u"ISYERIVERGINO", workplace.ISYERIVERGINO);
    xml.Root()
        .Add(u"BORDRO")
        .SetAttribute(u"DONEMAY", QString::number(period.DONEMAY).rightJustified(2, u'0'))
        .SetAttribute(u"DONEMYIL", QString::number(period.DONEMYIL))
        .SetAttribute(u"BELGEMAHIYET", NatureLetter(period));
    return xml;
}

// Both values must match the stored attributes exactly, so pass the law padded and the kind with
// two characters. Without a match, the result is an empty element that tests as false.
XmlElement FindDeclarationNode(const XmlElement& root, const QString& lawCode, const QString& documentKind) {
    for (const XmlElement& document : root.Children(u"BILDIRGELER"))
        if (document.Attribute(u"KANUN") == lawCode && document.Attribute(u"BELGETURU") == documentKind)
            return document;
    return {};
}

XmlElement AddRowToDocument(const XmlElement& root, const QString& lawCode, const QString& documentKind) {
    // Both keys get their stored form before the search. Otherwise a longer kind would never match
    // its shortened attribute, and each row would start another document.
    const QString law = PaddedLaw(lawCode);
    const QString kind = documentKind.left(2);
    XmlElement document = FindDeclarationNode(root, law, kind);
    if (!document) {
        document = root.Add(u"BILDIRGELER").SetAttribute(u"BELGETURU", kind).SetAttribute(u"KANUN", law);
        document.Add(u"SIGORTALILAR");
    }
    return document.Child(u"SIGORTALILAR").Add(u"SIGORTALI");
}

XmlDocument DeclarationXml(const TAYLIKBILDIRGELERData& data) {
    const XmlDocument xml = NewDeclarationXml(data.ISYERIData, data.BORDROData);
    // Documents of the data that share law and kind after this shortening are merged into one
    // element. SIRA is copied unchanged, not renumbered.
    data.ForEachRow([&](const TBILDIRGELERData& document, const TSIGORTALIData& row) {
        WriteRow(AddRowToDocument(xml.Root(), document.KANUN, document.BELGETURU), row);
    });
    return xml;
}
