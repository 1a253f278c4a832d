#pragma once

#include "framework/forms/form_visuals.h"
#include "framework/visuals/page_links.h"
#include "framework/visuals/veri_seti.h"

// The kind of a visual. The designer stores these numbers, so don't change them. Tree map, radar and web page show no
// data.
enum TGorselTipi : int { gtSabit, gtGauge, gtPie, gtCubukCizgi, gtTrMap, gtTablo, gtRadar, gtDonut, gtWebPage };

// A visual. Its fields are named like the columns of DWGORSEL.
struct TGorsel {
    // If the database doesn't have the visual, its texts are empty.
    static std::shared_ptr<TGorsel> Read(int id);

    int INCKEYNO = 0;
    TVeriSeti VERISETI;
    TGorselTipi GORSELTIPI = gtSabit;
    QString BASLIK;
    QString SAHALAR1;  // fields with the values, separated by commas
    QString SAHALAR2;
    QString BASLIK_SAHASI;  // field with the labels
    double GOSTERGE_MAKSDEGER = 0, GOSTERGE_MINSDEGER = 0;
    double GOSTERGE_YESILDEGER1 = 0, GOSTERGE_YESILDEGER2 = 0;
    double GOSTERGE_SARIDEGER1 = 0, GOSTERGE_SARIDEGER2 = 0;
    double GOSTERGE_KIRMIZIDEGER1 = 0, GOSTERGE_KIRMIZIDEGER2 = 0;
    QChar YATAYCUBUK = u'0';
    QString XSAHABASLIK;
    QString YSAHABASLIK;
    int GORSELSURE = 0;
};

struct TSekme {
    int INCKEYNO = 0;
    QString BASLIK;
};

// A visual on a tab.
struct TYerlesim {
    std::shared_ptr<TGorsel> Gorsel;
    TSekme Sekme;
    int SiraNo = 0;
};

inline QString VisualKey(int id) { return QString::number(id); }
int GetScriptChartType(const TGorsel& visual);

// Holds the visuals of a dashboard and converts their rows into the script calls that fill its page. Once it is loaded,
// several threads may request different visuals at the same time.
class TDWEngine {
public:
    explicit TDWEngine(int ssoUser);                 // the user's own tabs
    explicit TDWEngine(const TYerlesim& item);       // one visual, without tabs
    explicit TDWEngine(VisualRestrictions filters);  // these visuals, four on a tab

    TGorsel* FindGorsel(int id) const;  // null for none
    // Returns the visuals of each tab. "7_3,5#9_4" means visuals 3 and 5 on tab 7, and visual 4 on tab 9.
    QString PrepareDefaultGraphList() const;
    // Returns "id=title" for all visuals that have a data set, and adds these visuals to the engine.
    QStringList PrepareGorselList();

    // These return the script calls that create and fill a widget, or an empty text for an unknown visual. AddWidgetStr
    // runs the data set.
    QString InitWidgetStr(int visual) const;
    QString AddWidgetStr(int tab, int visual, bool refresh, ExportEntries& exports) const;

    std::vector<TSekme> SekmeList;
    std::vector<TYerlesim> YerlesimList;
    std::map<QString, TGrafikBilgi_Rec> GrafikBilgiDict;  // by VisualKey

private:
    void AddVisual(int visual, const TSekme& tab, int position);
    void RegisterVisual(const std::shared_ptr<TGorsel>& visual);
    QString BuildWidgetData(int tab, TGorsel& visual, ExportEntries& exports) const;

    std::map<QString, std::shared_ptr<TGorsel>> FGorselDict;
    VisualRestrictions fFilterDic;
};
