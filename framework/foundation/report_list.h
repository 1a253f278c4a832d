#pragma once

#include <vector>

#include "platform/runtime/object.h"

struct TRaporType {
    quint8 Tip = 0;
    int Modul = 0;
    QString Grup;
    QString Baslik;
    QString DosyaAdi;
};

// A list of reports that the host keeps in the session. The payroll module neither fills nor reads it.
class TReportList : public TObject {
    Q_OBJECT
    Q_PROPERTY(QString XMLData READ XMLData WRITE SetXMLData)

public:
    std::vector<TRaporType> Items;
    void ClearReportList() { Items.clear(); }

    // The list as XML: RaporListesi with Raporlar, and in it a Rapor for each report. It has no XML declaration.
    QString XMLData() const;
    // Raises EXmlError for a broken text and leaves the list unchanged.
    void SetXMLData(const QString& text);
};
