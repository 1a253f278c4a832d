/*
 * Edits the entries and exits of one employee, kept as rows of GIRCIK. Leaving the number box
 * chooses the employee and loads the history, and leaving the entry date box finds an employment
 * or begins a new row. Storing runs through the events of the query: BeforePost checks, asks and
 * opens the save, and AfterPost completes it together with the card and the month. The members
 * employee_, change_ and recountsDays_ carry the state between these steps, so the order of the
 * events matters. Deleting follows the same pattern, and the popup menu passes the employee on to
 * the declaration windows.
 */
#include "module/termination/istencikis.h"

#include <QScopeGuard>
#include <QScopedValueRollback>

#include "framework/controls/zel_speed_button.h"
#include "framework/data/unsaved_input.h"
#include "module/common/employee_locks.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_session.h"
#include "module/common/questions.h"
#include "module/common/workplace_number.h"
#include "module/sgk_online/employment/toplu_bildirge_form.h"
#include "module/shell/mir_main_form.h"
#include "module/shell/moved_period.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/save_transaction.h"
#include "module/shell/table_editor_parts.h"
#include "platform/controls/menu.h"

#include "module/termination/istencikis.form.inc"

namespace {

const ProgramForm<Tistencikis> registration;

enum { ProgramNumber = 192, EntryDeclarationProgram = 260, ExitDeclarationProgram = 261 };
enum { FailedText = -439, OnlyEmploymentText = 1403, OpenEmploymentText = 1506 };

// The table name goes in as raw text, so callers must pass a fixed name. An unknown code gives an
// empty name, which clears the description box.
QString NameOfCode(const QString& table, const TCustomEdit& code) {
    return ReadText(Sql(u"SELECT GRUP_ISIM FROM %1 WHERE GRUP_KOD=%2", Raw(table), code.Text().trimmed()))
        .value_or(QString());
}

// Changes the message on the caught object itself, so the plain throw passes on the same exception
// with its type intact.
void RunWithErrorPrefix(const std::function<void()>& work) {
    try {
        work();
    } catch (Exception& error) {
        error.SetMessage(GetIdText(FailedText) + u"\r\n"_s + error.Message());
        throw;
    }
}

}  // namespace

bool Tistencikis::IsNewRow() const { return gircik->State() == TDataSetState::Insert; }
QString Tistencikis::OfEmployee() const { return Sql(u"ISYERI=%1 AND SICILNO=%2", CurrentCompany(), employee_); }

void Tistencikis::FocusField(TWinControl& field) {
    // A call made while another move is running does nothing.
    if (isMoving_ || !Showing() || !field.CanFocus()) return;
    // SetFocus triggers the exit handler of the field that loses the focus. The flag makes
    // sicilnoExit and giris_tarExit return at once, and it is restored even if SetFocus throws.
    const QScopedValueRollback moving(isMoving_, true);
    (employee_.isEmpty() ? *sicilno : field).SetFocus();
}

// --- The form ---

void Tistencikis::FormCreate(TObject* Sender) {
    TPFormChild::FormCreate(Sender);
    SicilNoVar = true;
    SicilComp = sicilno;
    CompleteColumns(*gircik_grid, *gircik_ds);
    // Moving to another row of the grid first has to settle unsaved input in the current one.
    gircik_grid->OnBeforeShowRecord = [this](bool& leads) { leads = MayLeaveRecord(*gircik); };
    OpenHistory();
}

void Tistencikis::FormShow(TObject*) { FocusField(*sicilno); }

void Tistencikis::FormActivate(TObject*) {
    PayrollSession().SetZelvar_Program(ProgramNumber);
    GetMainForm()->SetDS(gircik_ds);
}

void Tistencikis::gircik_dsStateChange(TObject*) {
    // The main form's buttons may be serving another window's query, and then they are left alone.
    if (TBasGFrmDM* module = GetMainForm(); module && module->GlobInQ() == gircik) module->ZelButonSet();
}

void Tistencikis::Ayrilis_koduChange(TObject*) { CikisNedenAcik->SetText(NameOfCode(u"CIKNEDEN"_s, *Ayrilis_kodu)); }

void Tistencikis::dbnedtCalayrilKodChange(TObject*) {
    nedtCalayrilacik->SetText(NameOfCode(u"CALCIKNEDEN"_s, *dbnedtCalayrilKod));
}

void Tistencikis::gircik_gridDblClick(TObject*) { FocusField(*giris_tar); }
void Tistencikis::gircikAfterCancel(TObject*) { FocusField(*sicilno); }

// --- The employee ---

void Tistencikis::Sicil_No_RehberBtnClick(TObject*) { PickInto(*sicilno, EmployeeLookup()); }

void Tistencikis::sicilnoExit(TObject*) {
    const QString number = sicilno->TypedKey();
    // The second test lets an empty box through to the refusal below when no employee has been
    // chosen yet, as both numbers are then empty and equal.
    if (isMoving_ || (number == employee_ && !employee_.isEmpty())) return;
    if (number.isEmpty()) RefuseQuietly(*sicilno, u"Önce bir sicil numarası giriniz."_s);
    ChooseEmployee(number);
}

// Loads the card, settles the unsaved row and only then switches employees, so a refusal or a
// cancelled question leaves the window on the former one.
void Tistencikis::ChooseEmployee(const QString& number) {
    TXQuery card(nullptr);
    if (!card.RecSQL(TXQuery::SQLWithNoLock(
            Sql(u"SELECT SICILNO, ADI, SOYADI FROM SICIL WHERE ISYERI=%1 AND SICILNO=%2", CurrentCompany(), number))))
        RefuseQuietly(*sicilno, u"%1 sicil numaralı personel yok."_s.arg(number));
    // Must come before employee_ changes: BeforePost checks and completes a pending row with
    // employee_, and would otherwise use the new person's number for it.
    if (!MayLeaveRecord(*gircik)) Abort();
    employee_ = Text(card, u"SICILNO");
    ad->SetText(NameOf(card));
    try {
        CreateHistoryFromCard(employee_);
    } catch (const Exception& error) {
        // A failure here is only reported, and the history that exists is still shown.
        ShowMessageBox(u"GirCik Tablosuna Kayıt Yapılamadı\r\n"_s + error.Message(), InformationMessage);
    }
    OpenHistory();
    // An employee with an open employment cannot enter again. The window shows that employment, so that the clerk can
    // type its exit date.
    if (const std::optional<TDateTime> open = FindEntryWithoutExit(employee_))
        gircik->FindKey({CurrentCompany(), employee_, Variant::Date(*open)});
}

void Tistencikis::OpenHistory() {
    const QString select = u"Select * from gircik where "_s + OfEmployee();
    // The query is closed first so that Open reads the rows of the new employee.
    gircik->Close();
    gircik->SQL()->SetText(select);
    gircik_grid->SQL()->SetText(select);
    gircik->Open();
}

void Tistencikis::OncekiClick(TObject*) { MoveToNeighbourEmployee(false); }
void Tistencikis::SonrakiClick(TObject*) { MoveToNeighbourEmployee(true); }

void Tistencikis::MoveToNeighbourEmployee(bool forward) {
    // For numbers 0010, 0020 and 0030 with 0020 shown, forward finds 0030 and back finds 0010.
    // Past either end there is no neighbour, and the employee stays.
    const QString neighbour = ReadText(Sql(forward ? u"SELECT MIN(SICILNO) FROM SICIL WHERE ISYERI=%1 AND SICILNO>%2"_s
                                                   : u"SELECT MAX(SICILNO) FROM SICIL WHERE ISYERI=%1 AND SICILNO<%2"_s,
                                           CurrentCompany(), employee_))
                                  .value_or(QString());
    if (!neighbour.isEmpty()) ChooseEmployee(neighbour);
    FocusField(*sicilno);
}

// --- Finding an employment

void Tistencikis::gircikAfterInsert(TObject*) {
    // A new row needs its key columns from here; the third key part, GIRISTAR, is set by
    // ShowEmployment.
    gircik->FieldByName(u"ISYERI")->SetAsString(CurrentCompany());
    gircik->FieldByName(u"SICILNO")->SetAsString(employee_);
    gircik->FieldByName(u"KIDEME_TABI")->SetAsString(u"E"_s);
}

void Tistencikis::giris_tarExit(TObject*) {
    if (isMoving_ || employee_.isEmpty()) return;
    // An invalid date is refused only if the clerk moves on to another field of the Donem group.
    // Going elsewhere, such as back to the employee number, stays possible without a date.
    const bool goesOn = ActiveControl() && Donem->ContainsControl(ActiveControl());
    const std::optional<TDateTime> entry = ParseDate(giris_tar->TypedKey());
    if (!entry || !IsDateSet(*entry)) {
        if (goesOn)
            RefuseQuietly(
                *giris_tar,
                u"Geçerli bir giriş tarihi giriniz. Personelin kayıtlı giriş tarihleri aşağıdaki listededir."_s);
        return;
    }
    // Leaving the box with the date of the shown row changes nothing, so simply tabbing through
    // doesn't start a search.
    if (*entry != Employment::OfRow(*gircik).entry) ShowEmployment(*entry);
}

// A stored date shows its row. An unknown date begins a new employment, but only if none is open:
// with an entry on 01.03 and no exit, typing 01.05 is refused.
void Tistencikis::ShowEmployment(TDateTime entry) {
    if (HasRow(Sql(u"SELECT SICILNO FROM GIRCIK WHERE %1 AND GIRISTAR=%2", Raw(OfEmployee()), SqlDate(entry)))) {
        if (!MayLeaveRecord(*gircik)) Abort();
        gircik->FindKey({CurrentCompany(), employee_, Variant::Date(entry)});
        return;
    }
    if (FindEntryWithoutExit(employee_))
        Refuse(*giris_tar, u"Çıkış tarihi boş kayıt varken yeni giriş kaydı eklenemez."_s);
    // If a new row is already being filled in, it is kept and just gets the other date.
    if (!IsNewRow()) {
        if (!MayLeaveRecord(*gircik)) Abort();
        gircik->Insert();
    }
    // A typed entry date alone can be stored, so the window asks about it before it closes.
    gircik->FieldByName(u"GIRISTAR")->SetAsDateTime(entry);
}

// --- Storing ---

void Tistencikis::golgeEnter(TObject*) {
    // Runs even if Post throws, so the focus doesn't stay on golge, whose entry is what starts the
    // storing. If a refusal or AfterPost has already moved the focus, that choice stands.
    const auto leaves = qScopeGuard([this] {
        if (ActiveControl() == golge) FocusField(*giris_tar);
    });
    gircik->Post();
}

void Tistencikis::CheckEmployment(const Employment& employment) {
    // Storing can start while the cursor is still in the box, before its exit handler has taken
    // over the typed number. The row would then be stored for the former employee.
    if (employee_.isEmpty() || (ActiveControl() == sicilno && sicilno->Text().trimmed() != employee_))
        RefuseQuietly(*sicilno, u"Sicil numarasını yazıp Tab'a basınız, sonra kaydediniz."_s);
    // The same holds for a typed entry date that the row doesn't have yet.
    if (employment.entry == 0 || (ActiveControl() == giris_tar && ParseDate(giris_tar->Text()) != employment.entry))
        RefuseQuietly(*giris_tar, u"Giriş tarihini yazıp Tab'a basınız, sonra kaydediniz."_s);
    if (employment.exit == 0 && FindEntryWithoutExit(employee_)) Refuse(*cikis_tar, OpenEmploymentText);
    // Without an exit here, both companies would pay and declare the employee.
    if (const auto there = employment.exit == 0 ? FindCardAfterTransfer(employee_, employment.entry) : std::nullopt)
        Refuse(
            *cikis_tar,
            u"Çıkış tarihi silinemez: personel şimdi %1 işyerinde %2 numarasıyla çalışıyor. Yanlış transfer edildiyse "
            "önce oradaki kaydını siliniz: tek girişi varsa kartını 22, birden çok girişi varsa son girişini 192 "
            "numaralı programda."_s.arg(there->company, there->employee));
    // Entry and exit on the same day are allowed.
    if (employment.exit != 0 && employment.exit < employment.entry)
        Refuse(*cikis_tar, u"Çıkış tarihi giriş tarihinden önce olamaz."_s);
    // The cursor goes to the date that causes the overlap. For 10.03 to 20.05, another employment
    // from 01.02 points to the entry, and one from 01.05 to the exit.
    if (const std::optional<Employment> other = FindOverlappingEmployment(employee_, employment))
        Refuse(other->entry < employment.entry ? *giris_tar : *cikis_tar,
               u"Bu tarihler, personelin %1 tarihinde başlayan çalışmasıyla çakışıyor. Tarihleri düzeltiniz."_s.arg(
                   DateToText(other->entry)));
}

// Needs change_, so it can run only after gircikBeforePost has filled it.
bool Tistencikis::AgreesToRecountDays(TDateTime exit) const {
    QString question = u"Çıkış tarihine göre puantajdaki gün değerleri tekrar düzenlensin."_s;
    if (change_->DeletesTypedAmounts())
        question +=
            u"\r\n\r\n\"Evet\" derseniz personelin bu ay için girilen bilgileri de silinir. Çıkış, \"Hayır\" "
            "derseniz de kaydedilir."_s;
    // An exit before the previous month is more likely a mistyped year, so the Enter key doesn't answer yes.
    const bool isLongAgo = exit != 0 && exit < CompanyMonth::Current().Shifted(-1).FirstDay();
    // With May as the current month, an exit on 31.03 counts as long ago and one on 01.04 doesn't.
    // A missing exit takes the default yes.
    return isLongAgo ? Agrees(question) : AgreesByDefault(question);
}

// Asks before the transaction begins, since other clerks would have to wait for the answer.
void Tistencikis::gircikBeforePost(TObject*) {
    const Employment employment = Employment::OfRow(*gircik);
    CheckEmployment(employment);
    DemandUnlockedCard(CurrentCompany(), employee_);
    // Replaces the change of the previous save. It stays set after this event because
    // gircikAfterPost still needs it.
    change_.emplace(employee_, employment);
    if (change_->IsReentry()) {
        gircik->FieldByName(u"ESKI_ISYERI")->SetAsString(CurrentCompany());
        gircik->FieldByName(u"ESKI_SICILNO")->SetAsString(employee_);
    }
    // By these two columns, severance finds all employments of one person.
    if (IsNewRow())
        for (const TXQuery& card : Rows(u"SELECT ILKISYERI, ILKSICILNO FROM SICIL WHERE "_s + OfEmployee()))
            for (const TField* first : card.Fields()) gircik->FieldByName(first->FieldName)->SetValue(first->Value());
    // The question appears only if the change is on the card; otherwise the days are recounted
    // without asking.
    recountsDays_ = !change_->IsOnCard() || AgreesToRecountDays(employment.exit);
    // Last, so that a refusal or a cancelled question above leaves no save open.
    BeginSave(*gircik);
}

void Tistencikis::gircikAfterPost(TObject*) {
    // The card and the month are updated within the save that BeginSave opened, so the posted row
    // isn't completed without them.
    CompleteSave(*gircik, [this] { RunWithErrorPrefix([this] { change_->UpdateCardAndMonth(recountsDays_); }); });
    QStringList lines = change_->CollectWarnings(recountsDays_);
    try {
        change_->SendNotice();
    } catch (const Exception& error) {
        // The record is already stored here, so a failed message becomes one more warning instead
        // of an error.
        lines.append(u"Kayıt yapıldı, ancak ilgililere haber veren e-posta gönderilemedi.\r\n"_s + error.Message());
    }
    if (!lines.isEmpty()) ShowMessageBox(lines.join(u"\r\n\r\n"_s), InformationMessage);
    FocusField(*giris_tar);
}

void Tistencikis::gircikBeforeDelete(TObject*) {
    // The last remaining employment can't be deleted, so the employee keeps at least one row in
    // GIRCIK.
    if (ReadNumber(u"SELECT COUNT(*) FROM GIRCIK WHERE "_s + OfEmployee()) <= 1) Refuse(*giris_tar, OnlyEmploymentText);
    DemandUnlockedCard(CurrentCompany(), employee_);
    BeginSave(*gircik);
}

void Tistencikis::gircikAfterDelete(TObject*) {
    CompleteSave(*gircik, [this] {
        // The row passed on is the one that gircik stands on once the deletion is done.
        RunWithErrorPrefix([this] { UpdateAfterDeletedEmployment(employee_, Employment::OfRow(*gircik)); });
    });
    FocusField(*giris_tar);
}

// --- Declarations to the SGK

void Tistencikis::GirCikIslemPopup(TObject*) {
    // The online declarations need both a recent enough version and stored portal credentials for
    // the company.
    const bool isOnline = IsVersionAtLeast5010() && !PortalCredentialsText(CurrentCompany()).isEmpty();
    const bool isStored = gircik->State() == TDataSetState::Browse;
    const bool hasLeft = Employment::OfRow(*gircik).exit != 0;
    OnlineSgkBildirge->SetVisible(isOnline && MirMainForm->IsOpenToUser(EntryDeclarationProgram));
    OnlineSgkCikisBildirge->SetVisible(isOnline && MirMainForm->IsOpenToUser(ExitDeclarationProgram));
    // An employment without an exit allows the entry declaration, one with an exit the exit
    // declaration. An unsaved row allows neither.
    OnlineSgkBildirge->SetEnabled(isStored && !hasLeft);
    OnlineSgkCikisBildirge->SetEnabled(isStored && hasLeft);
}

void Tistencikis::OnlineSgkBildirgeClick(TObject* Sender) {
    // The declaration window receives only the employee's number, so unsaved dates wouldn't reach
    // it.
    if (gircik->State() != TDataSetState::Browse) return;
    const ProgramRow& program =
        *FindProgram(Sender == OnlineSgkBildirge ? EntryDeclarationProgram : ExitDeclarationProgram);
    RefuseMovedPeriod();  // if the period has moved, starting the program would close and free this window
    MirMainForm->RunProgram(program);
    // Takes the window opened last to be the one just started. The cast gives null if it is of
    // another type, and then nothing is filled in.
    auto* declarations = dynamic_cast<TTopluBildirgeForm*>(MirMainForm->OpenFormList().back());
    if (!declarations) return;
    // The same number goes into both boxes, so the selection covers just this employee.
    for (TZelEdit* bound : {declarations->sicilno1, declarations->sicilno2}) bound->SetText(employee_);
    declarations->CBSgkGonder->SetChecked(true);
}

#include "moc_istencikis.cpp"
