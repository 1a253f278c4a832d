#include "framework/foundation/report_list.h"

#include "platform/services/xml.h"

namespace {

const ClassRegistration<TReportList> registration;

}  // namespace

QString TReportList::XMLData() const {
    const XmlElement root = XmlDocument::Parse(u"<RaporListesi/>"_s).Root();
    const XmlElement reports = root.Add(u"Raporlar");
    for (const TRaporType& item : Items)
        reports.Add(u"Rapor")
            .SetAttribute(u"Tip", QString::number(item.Tip))
            .SetAttribute(u"Modul", QString::number(item.Modul))
            .SetAttribute(u"Grup", item.Grup)
            .SetAttribute(u"Baslik", item.Baslik)
            .SetAttribute(u"DosyaAdi", item.DosyaAdi);
    return root.ToText();
}

void TReportList::SetXMLData(const QString& text) {
    const XmlElement root = XmlDocument::Parse(text).Root();
    Items.clear();
    for (const XmlElement& report : root.Find(u"Raporlar").Children(u"Rapor"))
        Items.push_back({quint8(report.Attribute(u"Tip").toInt()), report.Attribute(u"Modul").toInt(),
                         report.Attribute(u"Grup"), report.Attribute(u"Baslik"), report.Attribute(u"DosyaAdi")});
}

#include "moc_report_list.cpp"
