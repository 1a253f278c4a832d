/*
 * Edits the table of unions through the common table editor, and guards two moments: a post while
 * the code is still being typed, and the deletion of a union that has members. Both handlers
 * refuse the action before the table is changed.
 */
#include "module/records/sendika_form.h"

#include "module/common/employee_list.h"
#include "module/shell/table_editor_parts.h"

#include "module/records/sendika_form.form.inc"

namespace {
const ProgramForm<TSendikaForm> registration;
}

void TSendikaForm::FormCreate(TObject*) {
    SetItemCaptions(*MatTur->Items(), {160, 161, 162});
    EditTable({.source = Sendika_ds,
               .select = u"Select * From SENDIKA"_s,
               .list = Liste,
               .newRow = {{u"MAT_TUR"_s, u"A"_s}},
               .needsRightForMonth = true});
}

// The user has to leave the code field before saving, so that its input is finished when the row
// is posted.
void TSendikaForm::Qu_SendikaBeforePost(TObject*) {
    if (ActiveControl() == SendikaKod)
        RefuseQuietly(*SendikaKod, u"Henüz kaydedilmedi: Tab'a basınız, sonra yeniden kaydediniz."_s);
}

// A union with members can't be deleted, since their dues would no longer be deducted. All companies of the database
// share the unions.
void TSendikaForm::Qu_SendikaBeforeDelete(TObject*) {
    QStringList members;
    // Each company is looked up in its own current month, so members from earlier months don't
    // block the deletion.
    for (const TXQuery& row :
         Rows(Sql(u"SELECT M.ISYERI, M.SICILNO FROM TBLSICILAY M, TBLSIRKET S WHERE S.ISYERI = M.ISYERI AND M.YIL = "
                  "S.SIMDIKIYIL AND M.AY = S.SIMDIKIAY AND M.AYICI = 0 AND M.SENDIKA = %1 ORDER BY M.ISYERI, M.SICILNO",
                  Text(*Qu_Sendika, u"SENDIKA_KOD")))) {
        // Numbers can repeat between companies, so a foreign one is shown with its company, as in
        // "1001 (işyeri 02)".
        const QString company = Text(row, u"ISYERI");
        members.append(Text(row, u"SICILNO").trimmed() +
                       (company == CurrentCompany() ? QString() : u" (işyeri %1)"_s.arg(company)));
    }
    if (!members.isEmpty())
        Refuse(*SendikaKod, u"Bu sendikanın üyeleri var; silinemez (sicil no: %1)."_s.arg(EmployeeListText(members)));
}

#include "moc_sendika_form.cpp"
