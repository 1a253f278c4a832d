/*
 * Moves the chosen companies from the current month into the next and reports how it went. One
 * click runs the checks, the clerk's questions and then the transfers, company by company, while
 * the form is locked. A refused check or an answer decides whether the form stays open for another
 * try or closes. The month to close and the companies already done live in the form, so they
 * outlast a single try.
 */
#include "module/period/yeni_aya_devir_form.h"

#include <QScopeGuard>

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/common/questions.h"
#include "module/period/period_pointer.h"
#include "module/shell/batch_window.h"
#include "module/shell/company_list.h"
#include "module/shell/mir_main_form.h"
#include "module/shell/moved_period.h"
#include "platform/controls/standard.h"

#include "module/period/yeni_aya_devir_form.form.inc"

namespace {

const ProgramForm<TYeniAyaDevir_Form> registration;

constexpr int OtherUserText = 1644;
// A list line begins with the company code in 8 characters, blanks included: "12      ABC" gives
// "12".
constexpr int CodeWidth = 8;

QString CompanyOf(const QString& line) { return line.left(CodeWidth).trimmed(); }
QString MonthAndYear(YearMonth month) { return u"%1/%2"_s.arg(month.month).arg(month.year); }

}  // namespace

void TYeniAyaDevir_Form::FormCreate(TObject* Sender) {
    TPFormChild::FormCreate(Sender);
    // Read once and kept. ReloadCompanyPeriod() runs after the transfers, and a second try must
    // still close the same month.
    closed_ = MirMainForm->Month();
    Donem->SetText(closed_.Caption() + u" → "_s + closed_.Shifted(1).Caption());
    DevirSekli->SetItemIndex(0);
    if (PayrollSession().MerkezMi) ListCompanies(*SirketList, closed_);
}

void TYeniAyaDevir_Form::FormShow(TObject*) {
    SirketList->SetVisible(PayrollSession().MerkezMi);
    Panel1->SetVisible(PayrollSession().MerkezMi);
    btnDuzenle->SetVisible(false);
}

void TYeniAyaDevir_Form::FormActivate(TObject*) { PayrollSession().SetZelvar_Program(49); }
// ProcessMessages() in the transfer loop lets a click on the close button through. PanUst is
// disabled during the run, so the form refuses to close under it.
void TYeniAyaDevir_Form::FormCloseQuery(TObject*, bool& CanClose) { CanClose = PanUst->Enabled(); }
void TYeniAyaDevir_Form::iptalbnClick(TObject*) { Close(); }
void TYeniAyaDevir_Form::BitBtn1Click(TObject*) { SirketList->CheckAll(true); }
void TYeniAyaDevir_Form::BitBtn2Click(TObject*) { SirketList->CheckAll(false); }
void TYeniAyaDevir_Form::SirketListClickCheck(TObject*) { btnDuzenle->SetVisible(false); }

void TYeniAyaDevir_Form::btnDuzenleClick(TObject*) {
    TDevirIseGirisCikisForm::FormOlustur(this, FIstenCikanlar, FIseGirenler, SeciliSirketler(), closed_.Shifted(1))
        ->ShowModal();
}

QStringList TYeniAyaDevir_Form::SeciliSirketler() const {
    // Only a head office sees the list. Elsewhere the list was never filled, and the one company
    // is that of the session.
    return SirketList->Visible() ? CheckedCompanies(*SirketList) : QStringList{closed_.company};
}

void TYeniAyaDevir_Form::TamambnClick(TObject*) {
    Next next = Next::Stay;
    {
        PanUst->SetEnabled(false);
        Dugmeler->SetEnabled(false);
        // Unlocks the form however Run() ends, also when an exception leaves it. Otherwise the
        // form could no longer be closed.
        const auto idle = qScopeGuard([this] {
            ShowStatus(*this, {});
            PanUst->SetEnabled(true);
            Dugmeler->SetEnabled(true);
            DevirSekli->SetFocus();
        });
        next = Run();
    }
    // Has to come after the block: until the guard has enabled PanUst again, FormCloseQuery()
    // would refuse.
    if (next == Next::Close) Close();
}

TYeniAyaDevir_Form::Next TYeniAyaDevir_Form::Run() {
    if (MirvalenFlag("MULTIUSAGEWORK") && !BaskaKullaniciYok()) {
        ShowMessageBox(GetIdText(OtherUserText), InformationMessage);
        return Next::Stay;
    }
    // An optional, so that a refusal can be caught around the constructor alone while the run
    // lives until its notes are shown.
    std::optional<BatchRun> run;
    try {
        run.emplace(MonthTransferJob(), [this](const QString& step) { ShowStatus(*this, step); });
    } catch (const EBatchNotAllowed& refusal) {
        ShowMessageBox(refusal.Message(), NoticeMessage);
        return Next::Close;
    }
    // Asked only once the run was granted, and before anything is changed. Leaving here just ends
    // the run.
    if (const Next answer = AskClerk(); answer != Next::Go) return answer;
    if (!CloseEntryWindows(this)) return Next::Close;
    if (!TransferCompanies(*run)) return Next::Stay;

    QStringList lines = QStringList{u"İşlem Tamamlandı."_s} + run->Notes();
    // The companies are already transferred here, so a failed message must not look like a failed
    // transfer. It only adds a line to the final text.
    try {
        DevirBildirimiGonder(closed_.month, closed_.Shifted(1).month);
    } catch (const Exception& error) {
        lines.append(u"Devir yapıldı, ama bildirim e-postası gönderilemedi: "_s + error.Message());
    }
    ShowMessageBox(lines.join(u"\r\n"), InformationMessage);
    return Next::Close;
}

TYeniAyaDevir_Form::Next TYeniAyaDevir_Form::AskClerk() {
    // Refusing the new year closes the form. In the question below, No keeps it open so that the
    // clerk can choose differently, and any answer but Yes or No closes it.
    if (closed_.month == 12 && !Agrees(u"YENİ YILA DEVİR YAPILACAK !... DEVAM ?"_s)) return Next::Close;
    const QString mode = DevirSekli->ItemIndex() == 0 ? u"         PUANTAJLAR 30 GÜN ÜZERİNDEN HESAPLANACAK..."_s
                                                      : u"         PUANTAJLAR SIFIRLANACAK..."_s;
    const int answer = ShowMessageBox(
        u"DEVİR : "_s + MonthAndYear(closed_) + u" -> "_s + MonthAndYear(closed_.Shifted(1)) + mode, QuestionMessage);
    return answer == mrYes ? Next::Go : answer == mrNo ? Next::Stay : Next::Close;
}

// Returns false when no company was transferred.
bool TYeniAyaDevir_Form::TransferCompanies(BatchRun& run) {
    // Must read DevirSekli the same way as AskClerk(), or the clerk confirms one mode and gets the
    // other.
    const NewLines lines = DevirSekli->ItemIndex() == 0 ? NewLines::ThirtyDays : NewLines::Empty;
    const bool girisCikisAyri = GirisCikisAyri();
    try {
        // Runs over a copy of the selection, so MarkDone() can untick lines meanwhile without any
        // company being skipped.
        for (const QString& company : SeciliSirketler()) {
            Application().ProcessMessages();
            // A refusal (false) is noted and the next company follows, whereas an exception ends
            // the loop. If the third of three companies raises one, the warning names the first
            // two as transferred.
            if (SirketDevret(run, {closed_, company}, lines, girisCikisAyri))
                MarkDone(company);
            else
                run.Note(u"İşyeri %1: devredilmedi."_s.arg(company));
        }
    } catch (const Exception& error) {
        ReloadCompanyPeriod();
        RaiseWarning(u"İşlem Tamamlanamadı !...\r\n"_s +
                     (transferredCompanies_.isEmpty()
                          ? QString()
                          : u"Devredilen işyerleri: %1\r\n"_s.arg(transferredCompanies_.join(u", "))) +
                     error.Message());
    }
    ShowStatus(*this, {});
    ReloadCompanyPeriod();
    // When something was transferred, Run() shows the notes with its closing message instead. The
    // list also holds companies from an earlier try in this form, and they count for the result
    // too.
    if (transferredCompanies_.isEmpty()) ShowMessageBox(run.Notes().join(u"\r\n"), InformationMessage);
    return !transferredCompanies_.isEmpty();
}

void TYeniAyaDevir_Form::MarkDone(const QString& company) {
    transferredCompanies_.append(company);
    // A line that is unticked and disabled is left out of the next try. Without a head office the
    // list is empty and nothing is found.
    for (int line = 0; line < SirketList->Items()->Count(); ++line) {
        if (CompanyOf((*SirketList->Items())[line]) != company) continue;
        SirketList->SetChecked(line, false);
        SirketList->SetItemEnabled(line, false);
    }
}

#include "moc_yeni_aya_devir_form.cpp"
