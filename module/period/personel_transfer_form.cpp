/*
 * Moves an employee from one company to another: the form gathers the leaving and the joining
 * data, and FTransferObj does the work. FormCreate creates that object and shows its default
 * dates. The exit handlers keep titles, the employee's name and the starting date in line with
 * what was typed, and the lookups call them too. The confirming button checks the required edits,
 * copies the whole form into the object, runs the transfer and reports how it ended.
 */
#include "module/period/personel_transfer_form.h"

#include "framework/controls/code_name.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/controls/zel_mask_edit.h"
#include "framework/data/sql.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/engine/days/leave_days.h"
#include "module/shell/batch_window.h"
#include "module/shell/entered_dates.h"
#include "module/shell/mir_main_form.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/refusal.h"
#include "platform/controls/standard.h"
#include "platform/runtime/number_text.h"

#include "module/period/personel_transfer_form.form.inc"

namespace {

const ProgramForm<TPersonelTransferForm> registration;

// Numbers of texts for GetIdText.
enum { FailedText = 392, DoneText = 1821 };

// Empty for an unknown company, so an old title doesn't stay beside a wrong number.
QString TitleOf(const TZelEdit& company) {
    return ReadText(Sql(u"SELECT UNVAN FROM TBLSIRKET WHERE ISYERI=%1", company.Text().trimmed())).value_or(QString());
}

}  // namespace

void TPersonelTransferForm::FormCreate(TObject* Sender) {
    TPFormChild::FormCreate(Sender);
    // Needs the main form and its open parameters, and must come before the dates are read from
    // the object below.
    FTransferObj.emplace(*MirMainForm->xqPerGenel);
    // With this set, Transfer can also end with false, which tamambnClick reports as the user's
    // "no".
    FTransferObj->KullaniciOnayIste = true;
    FTransferObj->OnStatusChange = [this](const QString& stage) { ShowStatus(*this, stage); };
    cikistar->SetText(DateToText(FTransferObj->CikisTarihi));
    giristar->SetText(DateToText(FTransferObj->GirisTarihi));
    EskiIsyeri->SetText(CurrentCompany());
    // Setting the text in code doesn't leave the edit, so the handler is called to fetch the
    // title.
    EskiIsyeriExit(Sender);
    ListBusinessUnits();
    // Hidden when the human-resources module keeps the leave data.
    Izin->SetVisible(!(HasIKIZINSetting() && IsTblSicizinMissing()));
}

// IsletmelerList and both combo boxes are filled in the same order, so an item's index leads to
// its unit code.
void TPersonelTransferForm::ListBusinessUnits() {
    for (const TXQuery& unit : Rows(u"SELECT * FROM TBLISLETMELER ORDER BY ISLETME_KODU"_s)) {
        IsletmelerList.append(Count(unit, u"ISLETME_KODU"));
        // Shows the first two columns of the table, so the text depends on the order of its
        // columns.
        for (TComboBox* choice : {cbisletme, cbyeniisletme})
            choice->Items()->Add(unit.Field(0)->AsString() + u'-' + unit.Field(1)->AsString());
    }
    if (IsletmelerList.isEmpty()) return;
    // A unit that isn't in the list gives -1, which is raised to 0 and so selects the first one.
    const int own = std::max(0, int(IsletmelerList.lastIndexOf(PayrollSession().Isletme_Kodu)));
    for (TComboBox* choice : {cbisletme, cbyeniisletme}) choice->SetItemIndex(own);
}

void TPersonelTransferForm::FormActivate(TObject*) { PayrollSession().SetZelvar_Program(131); }

// Serves both lookup buttons. The old company is narrowed by cbisletme and the new one by
// cbyeniisletme.
void TPersonelTransferForm::IsyeriRehClick(TObject* Sender) {
    const bool isOld = Sender == EskiIsyeriReh;
    const int unit = (isOld ? cbisletme : cbyeniisletme)->ItemIndex();
    PickInto(isOld ? *EskiIsyeri : *yeniisyeri,
             {.table = u"TBLSIRKET"_s,
              .columns = {{u"ISYERI"_s, u"İşyeri"_s, ftString}, {u"UNVAN"_s, u"Ünvan"_s, ftString}},
              .title = u"Şirket Rehberi"_s,
              .restriction = unit < 0 ? QString() : Sql(u"isletme_kodu=%1", IsletmelerList[unit])});
    // Both handlers run whichever company was picked; the first one also reads the employee's name
    // again.
    EskiIsyeriExit(Sender);
    yeniisyeriExit(Sender);
}

void TPersonelTransferForm::sicilnoRehClick(TObject* Sender) {
    PickInto(*sicilno, {.table = u"SICIL"_s,
                        .columns = {{u"SICILNO"_s, GetIdText(154), ftString},
                                    {u"ADI"_s, GetIdText(164), ftString},
                                    {u"SOYADI"_s, GetIdText(280), ftString},
                                    {u"GIRISTAR"_s, GetIdText(265), ftDate},
                                    {u"CIKISTAR"_s, GetIdText(266), ftDate}},
                        .title = GetIdText(387),
                        .restriction = BuildWorkplaceFilter(EskiIsyeri->Text().trimmed())});
    sicilnoExit(Sender);
}

// In another company the same number belongs to somebody else, so the employee's name is read again.
void TPersonelTransferForm::EskiIsyeriExit(TObject* Sender) {
    EskiIsyeriUnvan->SetText(TitleOf(*EskiIsyeri));
    sicilnoExit(Sender);
}

void TPersonelTransferForm::yeniisyeriExit(TObject*) { yeniisyeriunvan->SetText(TitleOf(*yeniisyeri)); }

void TPersonelTransferForm::sicilnoExit(TObject*) {
    TXQuery card(nullptr);
    const bool found =
        card.RecSQL(TXQuery::SQLWithNoLock(Sql(u"Select ADI, SOYADI from sicil where isyeri=%1 And sicilno=%2",
                                               EskiIsyeri->Text().trimmed(), sicilno->Text().trimmed())));
    // The name is cleared when the old company has no such employee, which tells the user at once
    // that the number doesn't fit.
    isim->SetText(found ? NameOf(card) : QString());
}

void TPersonelTransferForm::cikistarExit(TObject*) {
    // The new employment starts on the day after leaving: 31 January gives 1 February. The date
    // isn't read when the user goes to the cancel button, so an unfinished entry doesn't hold him
    // up.
    if (ActiveControl() != iptalbn) giristar->SetText(DateToText(EnteredDate(*cikistar) + 1));
}

void TPersonelTransferForm::giristarExit(TObject*) {
    // Called for its check of the entry; the date itself is read again in FillTransfer.
    if (ActiveControl() != iptalbn) EnteredDate(*giristar);
}

// Copies each input at every attempt, so nothing from an earlier attempt remains in these fields
// of the object.
void TPersonelTransferForm::FillTransfer() {
    TBordroTransferObj& transfer = *FTransferObj;
    transfer.EskiIsyeri = EskiIsyeri->Text();
    transfer.EskiSicil = sicilno->Text();
    transfer.CikisTarihi = EnteredDate(*cikistar);
    transfer.AyrilisKodu = ayriliskodu->Text();
    transfer.AyrilisNedeni = ayrilisnedeni->Text();
    transfer.CalismaBknCikisNedenKod = NECalNeden->Text();
    transfer.YeniIsyeri = yeniisyeri->Text();
    transfer.YeniSicil = ysicilno->Text();
    transfer.GirisTarihi = EnteredDate(*giristar);
    transfer.HakEdilenIzinAktar = Izin->Checked();
    transfer.IlkIsyeriOlarakBelirle = cbilkbilgi->Checked();
}

void TPersonelTransferForm::tamambnClick(TObject*) {
    // RefuseQuietly gets the empty edit itself and must not return, since the transfer follows
    // directly.
    for (TZelEdit* needed : {ysicilno, yeniisyeri})
        if (needed->Text().trimmed().isEmpty()) RefuseQuietly(*needed, GetIdText(EmptyFieldText));
    FillTransfer();
    bool done = false;
    try {
        done = FTransferObj->Transfer(true);
    } catch (Exception& error) {
        // The stage text is cleared here as well, because the exception skips the line after the
        // block.
        ShowStatus(*this, {});
        error.SetMessage(GetIdText(FailedText) + u' ' + error.Message());
        // Throws the same exception on with its type unchanged and the longer message.
        throw;
    }
    ShowStatus(*this, {});
    ShowMessageBox(
        done ? GetIdText(DoneText) : u"\"Hayır\" dediğiniz için transfer yapılmadı; hiçbir kayıt değişmedi."_s,
        InformationMessage);
    // After a "no" the inputs stay, so the user can correct them and try again.
    if (!done) return;
    // Companies, dates and check boxes stay for the next employee who makes the same move.
    for (TZelEdit* edit : {sicilno, isim, ysicilno, ayriliskodu, ayrilisnedeni, NECalNeden}) edit->SetText({});
    sicilno->SetFocus();
}

#include "moc_personel_transfer_form.cpp"
