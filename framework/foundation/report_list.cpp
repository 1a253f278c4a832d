#include "framework/foundation/report_list.h"

#include <pugixml.hpp>
#include <sstream>

#include "platform/runtime/exceptions.h"

namespace {

const ClassRegistration<TReportList> registration;

}  // namespace

QString TReportList::XMLData() const {
    pugi::xml_document document;
    pugi::xml_node reports = document.append_child("RaporListesi").append_child("Raporlar");
    for (const TRaporType& item : Items) {
        pugi::xml_node report = reports.append_child("Rapor");
        report.append_attribute("Tip") = int(item.Tip);
        report.append_attribute("Modul") = item.Modul;
        report.append_attribute("Grup") = item.Grup.toUtf8().constData();
        report.append_attribute("Baslik") = item.Baslik.toUtf8().constData();
        report.append_attribute("DosyaAdi") = item.DosyaAdi.toUtf8().constData();
    }
    std::ostringstream text;
    document.first_child().print(text, "", pugi::format_raw);
    return QString::fromStdString(text.str());
}

void TReportList::SetXMLData(const QString& text) {
    pugi::xml_document document;
    if (!document.load_string(text.toUtf8().constData()) || !document.child("RaporListesi"))
        throw EConvertError(u"Rapor listesi okunamadı."_s);
    Items.clear();
    for (const pugi::xml_node report : document.child("RaporListesi").child("Raporlar").children("Rapor")) {
        const auto textOf = [&](const char* name) { return QString::fromUtf8(report.attribute(name).value()); };
        Items.push_back({quint8(report.attribute("Tip").as_uint()), report.attribute("Modul").as_int(), textOf("Grup"),
                         textOf("Baslik"), textOf("DosyaAdi")});
    }
}

#include "moc_report_list.cpp"
