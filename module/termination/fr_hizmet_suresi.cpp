/*
 * Builds a frame with six bands of service length and ties its edits to numbered columns of a
 * query that the caller passes in. The notice and the severance version differ in component name,
 * column prefixes and one caption; a shared function creates both.
 */
#include "module/termination/fr_hizmet_suresi.h"

#include "module/shell/table_editor_parts.h"

#include "module/termination/fr_hizmet_suresi.form.inc"

namespace {

TFrHizmetSuresi* HizmetSuresiFrameOlustur(TXQuery& query, const QString& name, TComponent& owner, TWinControl& host,
                                          const TFrHizmetSuresi::ColumnPrefixes& columns, const QString& valueCaption) {
    auto* frame = CreateComponent<TFrHizmetSuresi>(&owner);
    frame->SetName(name);
    frame->SetParent(&host);
    frame->SetAlign(TControl::alClient);
    frame->lblHizmetSureBaslik->SetCaption(u"Hizmet Süreleri"_s);
    frame->lblSureBaslik->SetCaption(valueCaption);
    // DoPrepareDatasets throws while the query is null and builds the column names from the
    // prefixes, so both are set before it is called.
    frame->xqHesap = &query;
    frame->Columns = columns;
    frame->DoPrepareDatasets();
    return frame;
}

}  // namespace

void TFrHizmetSuresi::DoPrepareDatasets() {
    if (!xqHesap) throw Exception(u"Datasource nesnesinin dataseti null olamaz."_s);
    dsHesap->SetDataSet(xqHesap);
    // Edits and columns share the band number: in the notice frame, band 3 ties hizmet_sure_bas3
    // to HIZMET_SURE_BAS3 and edtSure3 to IHBAR_SURE3. The form needs all three edits for each
    // number from 1 to 6.
    for (int band = 1; band <= 6; ++band) {
        const auto bind = [this, number = QString::number(band)](const QString& edit, const QString& column) {
            dynamic_cast<TDBNEdit&>(*FindComponent(edit + number)).SetDataField(column + number);
        };
        bind(u"hizmet_sure_bas"_s, Columns.basSure);
        bind(u"hizmet_sure_bit"_s, Columns.bitSure);
        bind(u"edtSure"_s, Columns.sure);
    }
}

TFrHizmetSuresi* IhbarSureFrameOlustur(TXQuery& query, TComponent& owner, TWinControl& host) {
    return HizmetSuresiFrameOlustur(query, u"FrameIhbarSure"_s, owner, host,
                                    {u"HIZMET_SURE_BAS"_s, u"HIZMET_SURE_BIT"_s, u"IHBAR_SURE"_s},
                                    u"İhbara Esas Süre"_s);
}

// Here the first two prefixes end in an underscore and the third doesn't, so band 1 uses
// HIZMET_SURE_BAS_K_1 but KIDEM_SURE1.
TFrHizmetSuresi* KidemSureFrameOlustur(TXQuery& query, TComponent& owner, TWinControl& host) {
    return HizmetSuresiFrameOlustur(query, u"FrameKidemSure"_s, owner, host,
                                    {u"HIZMET_SURE_BAS_K_"_s, u"HIZMET_SURE_BIT_K_"_s, u"KIDEM_SURE"_s},
                                    u"Kıdeme Esas Süre"_s);
}

#include "moc_fr_hizmet_suresi.cpp"
