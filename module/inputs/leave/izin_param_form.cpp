/*
 * Sets up a table editor over the izintanim rows that pass the workplace filter, and points its
 * code look-up at the right table. FormCreate opens the rows, then PrepareCodeLookup reads the
 * company's IZINKOD letter. For a letter other than 1 to 5, G or H, the look-up keeps its earlier
 * setup.
 */
#include "module/inputs/leave/izin_param_form.h"

#include "module/shell/table_editor_parts.h"
#include "module/inputs/input_windows.h"

#include "module/inputs/leave/izin_param_form.form.inc"

namespace {

const ProgramForm<TIzinparfrm> registration;

}  // namespace

void TIzinparfrm::FormCreate(TObject*) {
    EditTable({.source = IzinSource,
               .select = u"Select * from izintanim where "_s + BuildWorkplaceFilter(),
               .list = IzinGrid,
               .newRow = {{u"ISYERI"_s, CurrentCompany()}}});
    PrepareCodeLookup();
}

// The company's settings say which of an employee's codes is his leave code. The look-up offers these codes.
void TIzinparfrm::PrepareCodeLookup() {
    const auto offer = [this](const QString& table, const QString& caption, const QString& title) {
        kodRehber->LUTableName = table;
        kodRehber->SetLUFormCaption(caption);
        kodRehber->LU1_FieldName = u"GRUP_KOD"_s;
        kodRehber->LU1_DisStr = title;
        kodRehber->LU2_FieldName = u"GRUP_ISIM"_s;
        kodRehber->LU2_DisStr = u"Açıklama"_s;
    };
    const char code = Letter(CurrentSirket(), u"IZINKOD", 'G');
    if (code >= '1' && code <= '5') {
        // Digit 2, for example, gives the table PERKOD2 and the column title Kod 2.
        const QLatin1Char digit(code);
        offer(u"PERKOD"_s + digit, (code == '3' ? u"Personel Kodu "_s : u"Personel Kod "_s) + digit + u" Rehberi"_s,
              u"Kod "_s + digit);
    } else if (code == 'G') {
        offer(u"PERGRUP"_s, u"Personel Grup Kodu Rehberi"_s, u"Grup Kodu"_s);
    } else if (code == 'H') {
        offer(u"HESAP"_s, u"Hesap Kodu Rehberi"_s, u"Hesap Kodu"_s);
        // Must follow offer, which would otherwise put the GRUP_ names back.
        kodRehber->LU1_FieldName = u"HESAPKODU"_s;
        kodRehber->LU2_FieldName = u"HESAPACIK"_s;
        // HESAP is kept by company and month, so codes of other months would be listed too.
        kodRehber->LURestriction = CompanyMonth::Current().Condition().text;
    }
}

#include "moc_izin_param_form.cpp"
