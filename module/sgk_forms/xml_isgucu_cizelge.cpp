/*
 * Keeps a list of persons as elements of an XML document, together with a vector of the same
 * elements in the same order. Insert writes a person to both, and Kisi reads one back through the
 * vector, so the two orders must stay equal.
 */
#include "module/sgk_forms/xml_isgucu_cizelge.h"

TXMLIsgucuCizelgeType::TXMLIsgucuCizelgeType()
    : OwnerDocument(
          XmlDocument::Parse(uR"(<?xml version="1.0" encoding="ISO-8859-9"?><ISGUCUCIZELGE XMLVERSION="1"/>)"_s)) {}

TXMLKisiType TXMLIsgucuCizelgeType::Kisi(int index) const {
    // Absent or unreadable values get defaults below: 0 for the date and -1 for ISTENCIKARMADUR,
    // which Insert in turn writes as an empty text.
    const auto text = [&](QStringView name) { return kisiler_.at(size_t(index)).Attribute(name); };
    return {text(u"SIRA").toInt(),
            text(u"TCKNO"),
            text(u"AD"),
            text(u"SOYAD"),
            text(u"SOSYALDURUM").toInt(),
            text(u"ISTIHDAMDURUMU").toInt(),
            text(u"MESLEKKODU"),
            IsoToDate(text(u"ALINMAAYRILMATAR").replace(u'T', u' ')).value_or(0),
            text(u"ALINMAAYRILMADUR"),
            int(ParseInt(text(u"ISTENCIKARMADUR")).value_or(-1))};
}

void TXMLIsgucuCizelgeType::Insert(int index, const TXMLKisiType& person) {
    const XmlElement root = OwnerDocument.Root();
    // The KISILER element is created with the first person, so an empty list has none.
    const XmlElement list = kisiler_.empty() ? root.Add(u"KISILER") : root.Child(u"KISILER");
    // An index equal to the count appends; a smaller one puts the person before the one now there.
    const XmlElement kisi = index == Count() ? list.Add(u"KISI") : list.Insert(index, u"KISI");
    kisiler_.insert(kisiler_.begin() + index, kisi);
    kisi.SetAttribute(u"SIRA", QString::number(person.SIRA))
        .SetAttribute(u"TCKNO", person.TCKNO)
        .SetAttribute(u"AD", person.AD)
        .SetAttribute(u"SOYAD", person.SOYAD)
        .SetAttribute(u"SOSYALDURUM", QString::number(person.SOSYALDURUM))
        .SetAttribute(u"ISTIHDAMDURUMU", QString::number(person.ISTIHDAMDURUMU))
        .SetAttribute(u"MESLEKKODU", person.MESLEKKODU)
        .SetAttribute(u"ALINMAAYRILMATAR",
                      FormatDateTime(u"yyyy-mm-dd'T'hh':'nn':'ss'.'zzz"_s, person.ALINMAAYRILMATAR))
        .SetAttribute(u"ALINMAAYRILMADUR", person.ALINMAAYRILMADUR)
        .SetAttribute(u"ISTENCIKARMADUR",
                      person.ISTENCIKARMADUR < 0 ? QString() : QString::number(person.ISTENCIKARMADUR));
}
