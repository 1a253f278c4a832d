/*
 * Edits the family members of employees in ES_COCUK, where workplace, employee number and relation
 * identify a row. Entering another number or choosing another relation leads through ShowMember to
 * that member's row. Qu_Sicil is shared by all look-ups of an employee, so ReadEmployee must run
 * right before its fields are read. Storing and deleting both begin in Qu_EsCocukBeforeDelete and
 * end in Qu_EsCocukAfterChange, which can recount the employee's allowance children.
 */
#include "module/records/es_cocuk_form.h"

#include <QScopeGuard>

#include "framework/controls/control_text.h"
#include "module/records/allowance_children.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/save_transaction.h"
#include "module/shell/table_editor_parts.h"

#include "module/records/es_cocuk_form.form.inc"

namespace {

const ProgramForm<TEsCocukForm> registration;

// Relations are numbered from 1, their captions from text 450: relation 1 has text 450 and
// relation 13 has text 462.
constexpr int FirstRelationText = 450;
constexpr int RelationCount = 13;

}  // namespace

void TEsCocukForm::FormCreate(TObject*) {
    for (int i = 0; i < RelationCount; ++i) Tur->Items()->Add(GetIdText(FirstRelationText + i));
    SetItemCaptions(*Cinsiyet->Items(), {307, 308});
    EditTable({.source = EsCocuk_ds,
               .select = u"Select * from ES_COCUK Where "_s + BuildWorkplaceFilter(),
               .list = Liste,
               .newRow = {{u"ISYERI"_s, CurrentCompany()},
                          {u"TUR"_s, int(Spouse)},
                          {u"UYRUGU"_s, u"T.C."_s},
                          {u"CINSIYET"_s, u"E"_s}}});
}

QString TEsCocukForm::EmployeeNumber() const { return Text(Row(), u"SICILNO"); }

// Leaves the employee in Qu_Sicil and returns false if the current company has none with this
// number. The grid calls it for its rows too, so what an earlier call left there may belong to
// someone else.
bool TEsCocukForm::ReadEmployee(const QString& number) {
    return Qu_Sicil->RecSQL(TXQuery::SQLWithNoLock(
        Sql(u"Select SICILNO, ADI, SOYADI, CINSIYET, ADRES from sicil Where isyeri=%1 And sicilno=%2", CurrentCompany(),
            number)));
}

void TEsCocukForm::EsCocuk_dsDataChange(TObject*, TField*) {
    const bool isKnown = ReadEmployee(EmployeeNumber());
    SicilAdi->SetText(isKnown ? Text(*Qu_Sicil, u"ADI") : QString());
    SicilSoyadi->SetText(isKnown ? Text(*Qu_Sicil, u"SOYADI") : QString());
    // The list counts from 0 and TUR from 1, so relation 3 selects item 2. A TUR of 0 gives -1,
    // which selects nothing.
    Tur->SetItemIndex(Count(*Qu_EsCocuk, u"TUR") - 1);
    AsgDahil->SetEnabled(Count(*Qu_EsCocuk, u"TUR") >= FirstChild);
}

void TEsCocukForm::ListeWriteData(int Row) {
    constexpr int nameColumn = 2, relationColumn = 3;
    const TXQuery& member = *Liste->GridQuery();
    const bool isKnown = ReadEmployee(Text(member, u"SICILNO"));
    Liste->SetCells(nameColumn, Row, isKnown ? NameOf(*Qu_Sicil) : QString());
    // A number outside 1 to 13 has no caption in Tur, so its cell is not written.
    if (const int relation = Count(member, u"TUR"); relation >= 1 && relation <= RelationCount)
        Liste->SetCells(relationColumn, Row, (*Tur->Items())[relation - 1]);
}

void TEsCocukForm::ListeDblClick(TObject*) { ZelFormFocus(Tur); }

// --- Finding a family member ---

void TEsCocukForm::SicilNo_RehClick(TObject*) { PickInto(*SicilNo, EmployeeLookup()); }

void TEsCocukForm::SicilNoExit(TObject*) {
    const QString number = SicilNo->TypedKey();
    if (number.isEmpty()) Refuse(*SicilNo, EmptyFieldText);
    // Leaving the field unchanged must not move to another family member of the same employee.
    if (number == EmployeeNumber()) return;
    if (!ReadEmployee(number)) RefuseQuietly(*SicilNo, u"%1 sicil numaralı personel yok."_s.arg(number));
    // Shows the member with the lowest relation number. An employee with rows for 3 and 4 gets 3;
    // one without any rows gets the spouse.
    ShowMember(number, int(ReadNumber(Sql(u"Select TUR from ES_COCUK Where isyeri=%1 And sicilno=%2 Order By Tur",
                                          CurrentCompany(), number),
                                      Spouse)));
}

// The relation is part of the row's key. Choosing another one shows another family member, and never changes the
// current one.
void TEsCocukForm::TurChange(TObject*) {
    // Runs on every way out, also after a refusal, and sets the list to the relation of the row
    // that is really shown.
    const auto showsRow = qScopeGuard([this] { Tur->SetItemIndex(Count(Row(), u"TUR") - 1); });
    if (EmployeeNumber().isEmpty()) RefuseQuietly(*SicilNo, u"Önce bir sicil numarası giriniz."_s);
    ShowMember(EmployeeNumber(), Tur->ItemIndex() + 1);
}

void TEsCocukForm::ShowMember(const QString& employee, int relation) {
    ShowRow({{u"ISYERI"_s, CurrentCompany()}, {u"SICILNO"_s, employee}, {u"TUR"_s, relation}});
    // Only a new row gets its sex from the relation; a stored row keeps what was entered.
    if (IsNewRow() && Row().Modified()) SetSexByRelation();
}

void TEsCocukForm::Qu_EsCocukAfterInsert(TObject*) { SetSexByRelation(); }

// Mothers get K and fathers E. A spouse gets the opposite of the employee's own sex, so an
// employee with E has a spouse with K. For other relations, or an employee who is not found, the
// field stays as it is.
void TEsCocukForm::SetSexByRelation() {
    const int relation = Count(Row(), u"TUR");
    const QString own = relation == Spouse && ReadEmployee(EmployeeNumber()) ? Text(*Qu_Sicil, u"CINSIYET") : QString();
    if (relation == Mother || own == u"E") Row().FieldByName(u"CINSIYET")->SetAsString(u"K"_s);
    if (relation == Father || own == u"K") Row().FieldByName(u"CINSIYET")->SetAsString(u"E"_s);
}

void TEsCocukForm::AdresGetirClick(TObject*) {
    if (!ReadEmployee(EmployeeNumber())) return;
    Row().FieldByName(u"ADRES")->SetAsString(Text(*Qu_Sicil, u"ADRES"));
}

// --- Storing ---

void TEsCocukForm::Qu_EsCocukBeforePost(TObject* Sender) {
    // The checks come before the save begins, so that a refused row does not leave a save open.
    if (!ReadEmployee(EmployeeNumber()))
        RefuseQuietly(*SicilNo, u"%1 sicil numaralı personel yok."_s.arg(EmployeeNumber()));
    if (Text(Row(), u"ADI").trimmed().isEmpty()) RefuseQuietly(*Adi, u"Adı boş geçilemez."_s);
    Qu_EsCocukBeforeDelete(Sender);
}

void TEsCocukForm::Qu_EsCocukBeforeDelete(TObject*) {
    // Kept for Qu_EsCocukAfterChange, because after a deletion the current row may belong to
    // another employee.
    changedEmployee_ = EmployeeNumber();
    BeginSave(Row());
}

void TEsCocukForm::Qu_EsCocukAfterChange(TObject*) {
    CompleteSave(Row(), [this] {
        // The recount is passed to CompleteSave as a step of the save, and runs only if the flag
        // is set.
        if (MirvalenFlag("AGICOCUKSAYISINIKARTAGUNCELLE"))
            RecountAllowanceChildren(CompanyMonth::Current().Employee(changedEmployee_));
    });
}

#include "moc_es_cocuk_form.cpp"
