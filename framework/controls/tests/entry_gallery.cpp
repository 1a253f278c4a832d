/*
 * Gives the gallery's dataset its five fields and posts one record, so that the form has data to
 * show. CIKISTAR gets no value and stays null, which leaves one date without a value beside the
 * filled GIRISTAR.
 */
#include "framework/controls/tests/entry_gallery.h"

#include "framework/controls/db_date_time.h"
#include "framework/controls/db_dist_combo.h"
#include "framework/controls/db_number.h"
#include "framework/controls/dbn_edit.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_check_box.h"
#include "framework/controls/zel_edit.h"
#include "framework/controls/zel_label.h"
#include "platform/controls/standard.h"
#include "platform/data_controls/data_controls.h"
#include "framework/controls/tests/entry_gallery.form.inc"

void TEntryGalleryForm::FormCreate(TObject*) {
    Sicil->FieldDefs = {{u"UCRETI"_s, ftFloat},
                        {u"GIRISTAR"_s, ftDateTime},
                        {u"CIKISTAR"_s, ftDateTime},
                        {u"TAHSILI"_s, ftWideString, 1},
                        {u"GOREVI"_s, ftWideString, 30}};
    Sicil->Open();
    // The masks belong to the fields, not to FieldDefs, so they are set after Open, when
    // FieldByName can find the fields, and before the record is entered.
    for (const char16_t* date : {u"GIRISTAR", u"CIKISTAR"}) Sicil->FieldByName(date)->EditMask = BuildDateEditMask();
    Sicil->Append();
    Sicil->FieldByName(u"UCRETI")->SetAsFloat(42000.5);
    Sicil->FieldByName(u"GIRISTAR")->SetAsDateTime(EncodeDate(2024, 3, 15));
    Sicil->FieldByName(u"TAHSILI")->SetAsString(u"L"_s);
    Sicil->FieldByName(u"GOREVI")->SetAsString(u"MUHASEBE UZMANI"_s);
    Sicil->Post();
}

#include "moc_entry_gallery.cpp"
