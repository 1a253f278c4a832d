/*
 * Sets up a general window for tables of codes and names. The table comes from the options, while
 * the caller supplies captions, field names and data source, to which the two edit fields are
 * bound before the table is opened.
 */
#include "module/records/pgrup_form.h"

#include "module/shell/table_editor_parts.h"

#include "module/records/pgrup_form.form.inc"

void TPGrupForm::ShowGrup_Form(const QString& caption, const QString& codeCaption, const QString& nameCaption,
                               const QString& codeField, const QString& nameField, TDataSource* source) {
    // Removes the mark of the shortcut key, which a window title would show: "&Kodlar" becomes
    // "Kodlar".
    const qsizetype shortCut = caption.indexOf(u'&');
    SetCaption(shortCut < 0 ? caption : QString(caption).remove(shortCut, 1));
    if (!codeCaption.isEmpty()) Kod_L->SetCaption(codeCaption);
    if (!nameCaption.isEmpty()) Isim_L->SetCaption(nameCaption);
    Kod->SetDataField(codeField);
    Kod->SetDataSource(source);
    Isim->SetDataField(nameField);
    Isim->SetDataSource(source);

    // The source must already have a TXQuery as its data set; another kind ends in std::bad_cast.
    auto& query = dynamic_cast<TXQuery&>(*source->DataSet());
    query.TableName = options_.table;
    query.MasterFields()->SetText(codeField);
    EditTable({.source = source, .select = Sql(u"Select * From %1", Raw(options_.table)), .list = Liste});
}

void TPGrupForm::ReadAgain() const {
    Row().Close();
    Row().Open();
}

#include "moc_pgrup_form.cpp"
