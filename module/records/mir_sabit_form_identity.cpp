// The employee's identity number, and the personnel file from which he is hired.

#include "framework/controls/key_edit.h"
#include "module/common/identity_service.h"
#include "module/common/payroll_numbers.h"
#include "module/common/questions.h"
#include "module/records/mir_sabit_form.h"
#include "module/records/personnel_files.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/table_editor_parts.h"

namespace {

// Returns the reason of an error without the text that the identity services put before it.
QString ReasonOf(const QString& error) {
    // The marker is four characters long, and the character after it is skipped too. So "X---> Y",
    // with the marker at index 1, is read from index 6 and gives "Y". An error without the marker
    // is returned whole.
    const qsizetype arrow = error.indexOf(u"--->");
    return arrow < 0 ? error : error.mid(arrow + 5);
}

}  // namespace

// --- Identity numbers ---

void TMirSabitForm::CheckIdentity() {
    constexpr int noPersonnelFile = 14278;
    // The personnel file is required only for a new employee, and only while FReadOzlukId is set.
    // Zero and negative numbers both count as no file.
    if (FReadOzlukId && IsHiring() && Count(*MirSabitQ, u"OZLUKID") < 1) Refuse(*neOzlukId, noPersonnelFile);
    if (Text(*MirSabitQ, u"ADI").trimmed().isEmpty()) Refuse(*adi, u"Personelin adı boş geçilemez."_s);
}

void TMirSabitForm::MernisnoExit(TObject*) { AskRegistry(*Mernisno); }

void TMirSabitForm::yabanci_kimlik_noExit(TObject*) { AskRegistry(*yabanci_kimlik_no); }

// The identity numbers are entered before the birth date, but the registry needs both. So a number that was typed
// earlier is checked now.
void TMirSabitForm::dog_tarihExit(TObject*) {
    // The pointer is cleared before the call, because AskRegistry sets it again if the birth date
    // is still not set. The check then waits for the next exit from the date.
    if (TDBNEdit* const number = std::exchange(uncheckedIdentityField_, nullptr)) AskRegistry(*number);
}

// Checks the number typed in edit against the registry. An empty number, or the setting turned
// off, ends it at once, and a missing birth date postpones it to dog_tarihExit. A number refused
// last time is let through once: the remembered number is cleared by the comparison itself, so a
// third exit with the same number asks the registry again, and so does another number.
void TMirSabitForm::AskRegistry(TDBNEdit& edit) {
    constexpr int citizenDiffers = 14458, foreignerDiffers = 14464, unreachable = 14459;
    const QString number = edit.Text().trimmed();
    if (number.isEmpty() || !GetSetting_TCKIMLIKNOSERVISKONTROL()) return;
    const TDateTime birth = MirSabitQ->FieldByName(u"DOG_TARIH")->AsDateTime();
    // This also drops a check that the other identity field was still waiting for, so at most one
    // field waits for the birth date.
    uncheckedIdentityField_ = IsDateSet(birth) ? nullptr : &edit;
    if (uncheckedIdentityField_) return;
    // After a refusal the clerk may leave the field with the same number, to correct the name or the birth date.
    if (std::exchange(unconfirmedIdentity_, {}) == number) return;

    // Both fields share this method, so the field's address decides which kind of number is asked
    // about and, below, which text a mismatch gets.
    IdentityQuestion person{.isForeigner = &edit == yabanci_kimlik_no,
                            .name = UpperTurkish(Text(*MirSabitQ, u"ADI")),
                            .surname = UpperTurkish(Text(*MirSabitQ, u"SOYADI")),
                            .birth = DecodeDate(birth)};
    // This starting value stands if no IdentityService is set, so that case is refused like a
    // registry that can't be reached.
    IdentityAnswer answer = IdentityAnswer::Unreachable;
    try {
        bool isNumber = false;
        // A text such as "12A" fails the conversion and leaves 0 here. The handler below doesn't
        // remember such an entry, so it isn't let through on the next exit as a proper number is.
        person.number = number.toLongLong(&isNumber);
        if (!isNumber) RaiseWarning(u"Kimlik numarası yalnız rakamlardan oluşmalı: %1"_s.arg(number));
        if (IdentityService) answer = IdentityService(person);
    } catch (const Exception& error) {
        // The same number is accepted next time, or nobody could be hired while the registry is out of order.
        if (person.number != 0) unconfirmedIdentity_ = number;
        Refuse(edit, u"Web servisi çalışırken hata oluştu!\r\nHata Detayı \r\n"_s + ReasonOf(error.Message()));
    }
    if (answer == IdentityAnswer::Matches) return;
    // The number is remembered before the refusal, for an unreachable registry as well as for a
    // mismatch, so that the clerk can pass the field with it next time.
    unconfirmedIdentity_ = number;
    Refuse(edit, answer == IdentityAnswer::Unreachable ? unreachable
                 : person.isForeigner                  ? foreignerDiffers
                                                       : citizenDiffers);
}

// --- Personnel file ---

void TMirSabitForm::ShowPersonnelFile() {
    neOzlukId->SetEnabled(IsHiring());
    rbOzlukId->SetEnabled(IsHiring());
    // neOzlukIdExit skips the file it copied last. Forgetting it on a card without a file lets the
    // same file be copied again, for example when a hiring was cancelled and is begun anew.
    if (Count(*MirSabitQ, u"OZLUKID") == 0) copiedFile_ = 0;
}

void TMirSabitForm::rbOzlukIdClick(TObject*) {
    PickInto(*neOzlukId, {.table = u"OZLUK_OZETARAMA"_s,
                          .columns = {{u"OZLUKID"_s, GetIdText(14285)},
                                      {u"ADI"_s, GetIdText(164)},
                                      {u"SOYADI"_s, GetIdText(280)},
                                      {u"SSK_NO"_s, GetIdText(273)},
                                      {u"MERNISNO"_s, GetIdText(1477)}},
                          .title = GetIdText(14284),
                          .restriction = u" AKTIF = 'E'"_s});
}

void TMirSabitForm::neOzlukIdExit(TObject*) {
    const int file = Count(*MirSabitQ, u"OZLUKID");
    // A file is copied once. Leaving the field again with the same number must not overwrite what
    // the clerk has corrected on the card since then.
    if (file == 0 || file == copiedFile_ || !IsHiring()) return;
    if (!HasRow(Sql(u"SELECT OZLUKID FROM OZLUK WHERE OZLUKID=%1", file)))
        RefuseQuietly(*neOzlukId, u"Bu numarada bir özlük kaydı yok. Listeden seçiniz."_s);
    // The number goes back to 0 before the exit is stopped, so the rejected file doesn't stay on
    // the card, and the next exit with 0 ends at the first test.
    if (!MayUsePersonnelFile(file)) {
        MirSabitQ->FieldByName(u"OZLUKID")->SetAsInteger(0);
        neOzlukId->SetFocus();
        Abort();
    }
    FillFromPersonnelFile(*MirSabitQ, file);
    // Set only after the copy, so a file that was refused above is checked again when it is
    // entered again.
    copiedFile_ = file;
    sicil_aylik->FieldByName(u"MEDENIHAL")->SetAsString(Text(*MirSabitQ, u"MEDENIHAL"));
    // The two e-mail boxes don't follow the card by themselves: they are filled here, and
    // FillAuditColumns writes their text back when the card is saved.
    NEEPosta->SetText(Text(*MirSabitQ, u"EMAIL"));
    NEKisiselEPosta->SetText(Text(*MirSabitQ, u"KISISELMAIL"));
}

bool TMirSabitForm::MayUsePersonnelFile(int file) const {
    constexpr int theFile = 14279, isInUse = 14280, company = 14281, number = 14282, wasUsed = 14283, goOn = -603;
    QString users;
    for (const PersonnelFileUser& user : UsersOfPersonnelFile(file)) {
        // Only someone who still works in the current company under this file rules it out. People
        // who have left, and those in other companies, are collected below and put to the clerk in
        // one question.
        if (!user.hasLeft && CompareTextForDb(user.company, CurrentCompany()) == 0) {
            ShowMessageBox(GetIdText(theFile) + u' ' + user.employee + GetIdText(isInUse), InformationMessage);
            return false;
        }
        users += u"\r\n"_s + GetIdText(company) + u' ' + user.company + GetIdText(number) + u' ' + user.employee;
    }
    // A file that nobody has used is accepted without a question.
    return users.isEmpty() || Agrees(GetIdText(wasUsed) + users + u"\r\n"_s + GetIdText(goOn));
}
