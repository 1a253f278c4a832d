/*
 * Loads visuals with their data sets and arranges them on tabs for a dashboard page. Each
 * constructor fills YerlesimList from another source: the stored tabs of a user, a single item or
 * the keys of the filters. All of them register their visuals, which makes these available by id
 * and provides their chart details. PrepareGorselList registers further visuals and so changes the
 * shared maps, which means that it belongs to the loading phase, before several threads use the
 * engine.
 */
#include "framework/visuals/dw_engine.h"

#include "framework/data/sql.h"

namespace {

constexpr size_t VisualsPerTab = 4;

int ReadInteger(const TDataSet& row, QStringView column) { return int(row.FieldByName(column)->AsInteger()); }

void ReadDefinition(TGorsel& visual, const TDataSet& row) {
    const auto text = [&](QStringView column) { return row.FieldByName(column)->AsString(); };
    const auto number = [&](QStringView column) { return row.FieldByName(column)->AsFloat(); };
    visual.GORSELTIPI = TGorselTipi(ReadInteger(row, u"GORSELTIPI"));
    visual.BASLIK = text(u"BASLIK");
    visual.SAHALAR1 = text(u"SAHALAR1");
    visual.SAHALAR2 = text(u"SAHALAR2");
    visual.BASLIK_SAHASI = text(u"BASLIK_SAHASI");
    visual.GOSTERGE_MAKSDEGER = number(u"GOSTERGE_MAKSDEGER");
    visual.GOSTERGE_MINSDEGER = number(u"GOSTERGE_MINSDEGER");
    visual.GOSTERGE_YESILDEGER1 = number(u"GOSTERGE_YESILDEGER1");
    visual.GOSTERGE_YESILDEGER2 = number(u"GOSTERGE_YESILDEGER2");
    visual.GOSTERGE_SARIDEGER1 = number(u"GOSTERGE_SARIDEGER1");
    visual.GOSTERGE_SARIDEGER2 = number(u"GOSTERGE_SARIDEGER2");
    visual.GOSTERGE_KIRMIZIDEGER1 = number(u"GOSTERGE_KIRMIZIDEGER1");
    visual.GOSTERGE_KIRMIZIDEGER2 = number(u"GOSTERGE_KIRMIZIDEGER2");
    // front() needs a text that isn't empty. Without one the default u'0' remains.
    if (const QString lying = text(u"YATAYCUBUK"); !lying.isEmpty()) visual.YATAYCUBUK = lying.front();
    visual.XSAHABASLIK = text(u"XSAHABASLIK");
    visual.YSAHABASLIK = text(u"YSAHABASLIK");
    visual.GORSELSURE = ReadInteger(row, u"SURE");
}

// The SELECT returns each visual together with its data set in one row.
QString VisualsSql(QStringView join) {
    // Ends after the join, so that a caller can append its WHERE. LEFT also returns visuals
    // without a data set, while INNER leaves them out.
    return Sql(
        u"SELECT G.*, V.KOD VERIKOD, ACIKLAMA, VERIKAYNAGI, VTSUNUCUADRESI, VTKULADI, VTSUNUCUSIFRE, VTADI, VTSORGU, "
        "RCMETHOD, RCURL, RCAUTHMETHOD, RCSTRPRM1, RCSTRPRM2, RCSTRPRM3, RCSTRPRM4, RCSTRPRM5, RCSTRPRM6, RCROOT, "
        "RCHEADER FROM DWGORSEL G %1 JOIN DWVERISETI V %2 ON (G.VERISETIID=V.INCKEYNO)",
        Raw{join.toString()}, Raw{GetNoLockHint()});
}

std::shared_ptr<TGorsel> LoadGorselFromRow(const TDataSet& row) {
    auto visual = std::make_shared<TGorsel>();
    visual->INCKEYNO = ReadInteger(row, u"INCKEYNO");
    ReadDefinition(*visual, row);
    visual->VERISETI.Load(ReadInteger(row, u"VERISETIID"), row);
    return visual;
}

}  // namespace

std::shared_ptr<TGorsel> TGorsel::Read(int id) {
    TXQuery row(nullptr);
    if (row.RecSQL(Sql(u"%1 WHERE G.INCKEYNO=%2", Raw{VisualsSql(u"LEFT")}, id))) return LoadGorselFromRow(row);
    // A missing visual still gives an object with its id, so callers don't have to check for null.
    auto missing = std::make_shared<TGorsel>();
    missing->INCKEYNO = id;
    return missing;
}

TDWEngine::TDWEngine(int ssoUser) {
    // The left join keeps tabs without visuals. Sorting by INCKEYNO after SIRA keeps the rows of a
    // tab together even if two tabs have the same SIRA, which the comparison with the last tab
    // below needs.
    for (const TXQuery& row : Rows(Sql(u"SELECT S.INCKEYNO, S.BASLIK, Y.GORSELID, Y.SIRANO FROM DWSEKME S "
                                       "LEFT JOIN DWYERLESIM Y ON Y.SEKMEID=S.INCKEYNO WHERE S.SSOUSERID=%1 "
                                       "ORDER BY S.SIRA, S.INCKEYNO, Y.SIRANO",
                                       ssoUser))) {
        const TSekme tab{ReadInteger(row, u"INCKEYNO"), row.FieldByName(u"BASLIK")->AsString()};
        if (SekmeList.empty() || SekmeList.back().INCKEYNO != tab.INCKEYNO) SekmeList.push_back(tab);
        // An id of 0 marks a tab without visuals, which is listed but gets no entry in
        // YerlesimList.
        if (const int visual = ReadInteger(row, u"GORSELID")) AddVisual(visual, tab, ReadInteger(row, u"SIRANO"));
    }
}

// Shares the caller's visual instead of reading it again, so this also works for one that isn't
// stored.
TDWEngine::TDWEngine(const TYerlesim& item) : YerlesimList{item} { RegisterVisual(item.Gorsel); }

TDWEngine::TDWEngine(VisualRestrictions filters) : fFilterDic(std::move(filters)) {
    for (const auto& [visual, conditions] : fFilterDic) {
        // The fifth visual finds four entries, and 4 % 4 is 0, so it opens "Sekme-2" and gets
        // position 1 there.
        const size_t position = YerlesimList.size() % VisualsPerTab;
        if (position == 0) {
            const int number = int(SekmeList.size()) + 1;
            SekmeList.push_back({number, u"Sekme-"_s + QString::number(number)});
        }
        AddVisual(visual, SekmeList.back(), int(position) + 1);
    }
}

void TDWEngine::AddVisual(int visual, const TSekme& tab, int position) {
    RegisterVisual(YerlesimList.emplace_back(TGorsel::Read(visual), tab, position).Gorsel);
}

void TDWEngine::RegisterVisual(const std::shared_ptr<TGorsel>& visual) {
    TVeriSeti& data = visual->VERISETI;
    // The right is determined here for this kind of source only; other data sets keep the YetkiVar
    // they have.
    if (data.VERIKAYNAGI == vkZelvar) data.YetkiVar = data.CustomWidgetHakKontrol();
    const QString key = VisualKey(visual->INCKEYNO);
    GrafikBilgiDict[key] = {.fGrafikIndex = visual->INCKEYNO,
                            .fGrafikBaslik = visual->BASLIK,
                            .fGrafikTip = GetScriptChartType(*visual),
                            .fGrafikBirim = u"['']"_s};
    // If a visual is on several tabs, the first object stays the one that FindGorsel returns,
    // while the chart details above are replaced.
    FGorselDict.try_emplace(key, visual);
}

TGorsel* TDWEngine::FindGorsel(int id) const {
    const auto found = FGorselDict.find(VisualKey(id));
    return found == FGorselDict.end() ? nullptr : found->second.get();
}

QString TDWEngine::PrepareDefaultGraphList() const {
    QStringList tabs;
    for (size_t i = 0; i < YerlesimList.size(); ++i) {
        const TYerlesim& item = YerlesimList[i];
        // Only neighbours are compared, so the items of a tab must be adjacent in YerlesimList.
        // The first item always opens a group, which gives tabs.last() something to extend.
        if (i == 0 || item.Sekme.INCKEYNO != YerlesimList[i - 1].Sekme.INCKEYNO)
            tabs.append(QString::number(item.Sekme.INCKEYNO) + u'_');
        else
            tabs.last() += u',';
        tabs.last() += VisualKey(item.Gorsel->INCKEYNO);
    }
    return tabs.join(u'#');
}

QStringList TDWEngine::PrepareGorselList() {
    QStringList lines;
    for (const TXQuery& row : Rows(VisualsSql(u"INNER"))) {
        const int id = ReadInteger(row, u"INCKEYNO");
        lines.append(VisualKey(id) + u'=' + row.FieldByName(u"BASLIK")->AsString());
        // Visuals that are already registered keep their object. New ones aren't added to
        // YerlesimList, so PrepareDefaultGraphList doesn't place them on a tab.
        if (!FindGorsel(id)) RegisterVisual(LoadGorselFromRow(row));
    }
    return lines;
}
