/*
 * Sets up the dataset of the test form when the form is created, with text, date, number and memo
 * fields, and opens it without records.
 */
#include "platform/data_controls/tests/card.h"

#include "platform/controls/standard.h"
#include "platform/data_controls/data_controls.h"
#include "platform/data_controls/tests/card.form.inc"

void TCardForm::FormCreate(TObject*) {
    Sicil->FieldDefs = {{u"SICILNO"_s, ftWideString, 8}, {u"ADI"_s, ftWideString, 20},   {u"DOGUM"_s, ftDate},
                        {u"UCRET"_s, ftFloat},           {u"EMEKLI"_s, ftWideString, 1}, {u"TUR"_s, ftWideString, 1},
                        {u"NOTLAR"_s, ftWideMemo}};
    // Must be assigned before Open() below, or the date field would get no mask.
    Sicil->AfterOpen = [this](TObject*) { Sicil->FieldByName(u"DOGUM")->EditMask = u"!90/90/0000;1;_"_s; };
    Sicil->Open();
}

#include "moc_card.cpp"
