/*
 * Edits the brackets of one tax table for the current company and year. The static functions
 * create the form and set the table's name, on which the caption, the query and the later refresh
 * depend. Only the upper ends are stored as DEGER1 to DEGER8; the lower ends are computed whenever
 * the data changes.
 */
#include "module/records/gelir_form.h"

#include "module/shell/mir_main_form.h"
#include "module/shell/table_editor_parts.h"
#include "platform/runtime/number_text.h"

#include "module/records/gelir_form.form.inc"

namespace {
const ProgramForm<TGelirForm> registration;
}

TGelirForm* TGelirForm::Open(const ProgramStart& start) {
    return Gelir_tablolari_giris(start.owner, start.table, start.program);
}

TGelirForm* TGelirForm::Gelir_tablolari_giris(TComponent* AOwner, const QString& table, int program) {
    auto form = std::make_unique<TGelirForm>(AOwner, -1, program);
    // The name must be set before AfterConstruction, because FormCreate reads it; otherwise the
    // form would use the default GELIR.
    form->tableName_ = table;
    form->AfterConstruction();
    // Until here the pointer frees the form if construction fails; afterwards the caller has it.
    return form.release();
}

void TGelirForm::FormCreate(TObject*) {
    if (tableName_ == u"GELIR") SetCaption(GetIdText(53));
    if (tableName_ == u"OZGELIR") SetCaption(GetIdText(55));
    const CompanyMonth month = CompanyMonth::Current();
    Dilimler->SetCaption(u"%1 Yılı Dilimleri"_s.arg(month.year));
    Qu_Gelir->TableName = tableName_;
    // The form edits the year's row but does not add rows.
    EditTable(
        {.source = Gelir_ds,
         .select = Sql(u"Select * from %1 Where ISYERI = %2 and yil = %3", Raw(tableName_), month.company, month.year),
         .newRow = {{u"ISYERI"_s, month.company}, {u"YIL"_s, month.year}},
         .addsRows = false});
}

// Each bracket begins one lira above the end of the one before it.
void TGelirForm::Gelir_dsDataChange(TObject*, TField*) {
    // With DEGER1 = 1000 and DEGER2 = 2500 the fields show 0, 1001 and 2501. The end of the eighth
    // bracket starts no further one.
    double lower = 0;
    int bracket = 0;
    for (TZelEdit* shown : {Aralik1, Aralik2, Aralik3, Aralik4, Aralik5, Aralik6, Aralik7, Aralik8}) {
        shown->SetText(FloatToText(lower));
        lower = Amount(*Qu_Gelir, u"DEGER%1"_s.arg(++bracket)) + 1;
    }
}

// Reads the module's copies of the table again, so that windows which are already open calculate with the new brackets
// too.
void TGelirForm::Qu_GelirAfterPost(TObject*) {
    // Only the copies whose table is the one just stored are read again.
    for (TXQuery* copy : {MirMainForm->Gelir, MirMainForm->ozgelir, MirMainForm->VergiIade})
        if (SameName(copy->TableName, tableName_)) copy->ReFresh();
}

#include "moc_gelir_form.cpp"
