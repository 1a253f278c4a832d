#pragma once

#include "framework/forms/form_visuals.h"
#include "framework/visuals/page_links.h"
#include "framework/visuals/veri_seti.h"

// The designer stores it by its number. Tree map, radar and web page have no data.
enum TGorselTipi : int { gtSabit, gtGauge, gtPie, gtCubukCizgi, gtTrMap, gtTablo, gtRadar, gtDonut, gtWebPage };

// A visual, named as the columns of DWGORSEL are.
struct TGorsel {
    // One that the tables don't have is left with empty texts.
    static std::shared_ptr<TGorsel> Read(int id);

    int INCKEYNO = 0;
    TVeriSeti VERISETI;
    TGorselTipi GORSELTIPI = gtSabit;
    QString BASLIK;
    QString SAHALAR1;  // the fields with the values, parted by commas
    QString SAHALAR2;
    QString BASLIK_SAHASI;  // the field with the labels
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

// Holds the definitions of a dashboard, and turns their rows into the calls that fill its page. Once it is loaded,
// threads may ask it for different visuals at the same time.
class TDWEngine {
public:
    explicit TDWEngine(int ssoUser);                 // the user's own tabs
    explicit TDWEngine(const TYerlesim& item);       // one visual, without tabs
    explicit TDWEngine(VisualRestrictions filters);  // these visuals, four on a tab

    TGorsel* FindGorsel(int id) const;  // null for none
    // The visuals of each tab: "7_3,5#9_4".
    QString PrepareDefaultGraphList() const;
    // "id=title" of all visuals that have a data set; it knows them from then on.
    QStringList PrepareGorselList();

    // Both are empty for a visual that it doesn't know. The second runs the data set.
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
