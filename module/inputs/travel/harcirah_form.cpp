/*
 * Edits the table of exempt amounts, with one row for each country of the month and up to eight
 * wage bands in a row. Opening the form binds the table and goes to Turkey where possible.
 * Whenever the data changes, the lower limit of each band is derived from the upper limit of the
 * band before it. Before a row is saved, its highest band is opened upwards, so that no wage falls
 * outside the table.
 */
#include "module/inputs/travel/harcirah_form.h"

#include "module/shell/table_editor_parts.h"
#include "framework/data/unsaved_input.h"
#include "module/inputs/input_windows.h"

#include "module/inputs/travel/harcirah_form.form.inc"

namespace {

const ProgramForm<Tf_harc> registration;

constexpr int BandCount = 8;
// Stored as the upper limit of the highest band. A limit this high counts as open, both on the
// screen and when saving.
constexpr double NoUpperLimit = 9'999'999'999'999;

// Bands count from 1 to BandCount here. There is no column for band 0.
TField& LimitOf(const TXQuery& row, int band) { return *row.FieldByName(u"DILIM"_s + QString::number(band)); }

}  // namespace

void Tf_harc::FormCreate(TObject*) {
    const CompanyMonth month = CompanyMonth::Current();
    HarcReH->LURestriction = month.ConditionOfAllParts().text;
    const ColumnValues ofMonth = {{u"ISYERI"_s, month.company}, {u"YIL"_s, month.year}, {u"AY"_s, month.month}};
    EditTable({.source = Harc_ds,
               .select = Sql(u"Select * from HARCIRAH Where %1", month.ConditionOfAllParts()),
               .newRow = ofMonth});
    ColumnValues home = ofMonth;
    home.emplace_back(u"ULKE"_s, u"TR"_s);
    // If the month has rows for other countries but none for Turkey, the form stays on the row it
    // has opened.
    if (IsNewRow() || HasRow(Sql(u"Select ULKE from HARCIRAH Where %1 and ULKE = 'TR'", month.ConditionOfAllParts())))
        ShowRow(home);
}

void Tf_harc::Harc_dsDataChange(TObject*, TField*) {
    if (!qharc->Active()) return;
    // Currency 0 stands for liras, which get no name and no currency decimals.
    const int currency = Count(*qharc, u"DOVTIP");
    DovIsim->SetText(
        currency == 0 ? QString() : ReadText(Sql(u"Select isim from kur where sira=%1", currency)).value_or(QString()));
    for (TDBNumber* exempt : {deger1, deger2, deger3, deger4, deger5, deger6, deger7, deger8})
        SetCurrencyDecimals(*exempt, currency != 0);
    int band = 0;
    for (TZelEdit* lowerLimit : {Aralik1, Aralik2, Aralik3, Aralik4, Aralik5, Aralik6, Aralik7, Aralik8}) {
        const double limit = band == 0 ? 0 : LimitOf(*qharc, band).AsFloat();
        // The first band starts at 0. Limits of 10000, 20000 and an open third band show 0, 10000
        // and 20000, and the fourth field stays blank. The counter moves on inside this condition,
        // after the limit was read with its old value.
        const bool isUsed = band++ == 0 || (limit > 0 && limit < NoUpperLimit);
        lowerLimit->SetText(isUsed ? FloatToText(limit) : QString());
    }
}

// The band above the last limit covers all higher wages. If there is such a band already, no other is added.
void Tf_harc::qharcBeforePost(TObject*) {
    if (IsNewRow() && !::HasUnsavedInput(*qharc)) RefuseQuietly(*Dilim1, u"Önce maaş aralıklarını giriniz."_s);
    // Finds the highest band with a limit, or 0 if none has one, in which case nothing is added.
    int band = BandCount;
    while (band > 0 && LimitOf(*qharc, band).AsFloat() <= 0) --band;
    // After limits of 10000 and 20000, the third becomes the open one. With all eight in use there
    // is no ninth column, so the eighth limit itself is opened.
    if (band > 0 && LimitOf(*qharc, band).AsFloat() < NoUpperLimit)
        LimitOf(*qharc, std::min(band + 1, BandCount)).SetAsFloat(NoUpperLimit);
}

#include "moc_harcirah_form.cpp"
