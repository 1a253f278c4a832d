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

// Reports that the host keeps with the session. The module neither fills nor reads it.
class TReportList : public TObject {
    Q_OBJECT
    Q_PROPERTY(QString XMLData READ XMLData WRITE SetXMLData)

public:
    std::vector<TRaporType> Items;
    void ClearReportList() { Items.clear(); }

    // RaporListesi, Raporlar, and a Rapor for each; without a declaration.
    QString XMLData() const;
    // Raises EXmlError, and the list is then as it was.
    void SetXMLData(const QString& text);
};
