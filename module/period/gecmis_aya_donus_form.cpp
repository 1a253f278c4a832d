/*
 * Moves one or more companies to the month that is entered in the form. Opening the form proposes
 * the month before the company's current one and, in a head office, lists companies to tick.
 * Confirming runs a batch that reads the month, closes the entry windows, moves the chosen
 * companies one after another and then reloads the period once. A company that can't be moved gets
 * its own message, so the closing message names only those that were.
 */
#include "module/period/gecmis_aya_donus_form.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/file_text.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/period/month_move.h"
#include "module/period/period_pointer.h"
#include "module/shell/batch_window.h"
#include "module/shell/company_list.h"
#include "module/shell/entered_dates.h"
#include "module/shell/moved_period.h"
#include "platform/controls/standard.h"

#include "module/period/gecmis_aya_donus_form.form.inc"

namespace {

const ProgramForm<TGecmisAyaDonusForm> registration;

constexpr int OtherUserText = 1644;

void ShowInformation(const QString& text) { ShowMessageBox(text, InformationMessage); }

}  // namespace

void TGecmisAyaDonusForm::FormCreate(TObject* Sender) {
    TPFormChild::FormCreate(Sender);
    const CompanyMonth own = CompanyMonth::Current(CurrentCompany());
    // If the current month is January 2024, the fields show 12 and 2023.
    ShowMonth(own.Shifted(-1), *Ay, *Yil);
    const bool isHeadOffice = PayrollSession().MerkezMi;
    SirketList->SetVisible(isHeadOffice);
    PnlAlt->SetVisible(isHeadOffice);
    if (isHeadOffice) ListCompanies(*SirketList, own);
}

void TGecmisAyaDonusForm::FormActivate(TObject*) { PayrollSession().SetZelvar_Program(51); }
void TGecmisAyaDonusForm::btnHepsiClick(TObject*) { SirketList->CheckAll(true); }
void TGecmisAyaDonusForm::btnHicbiriClick(TObject*) { SirketList->CheckAll(false); }

QStringList TGecmisAyaDonusForm::ChosenCompanies() const {
    // Outside a head office the list is hidden and FormCreate doesn't fill it, so the session's
    // own company is the only choice.
    return PayrollSession().MerkezMi ? CheckedCompanies(*SirketList) : QStringList{CurrentCompany()};
}

// An error in one company doesn't keep the others from changing their month.
bool TGecmisAyaDonusForm::ReturnCompanyTo(BatchRun& run, const CompanyMonth& target) {
    const QString company = QuotedSQLStr(target.company);
    try {
        // This is checked before GecmisAyaDon, so a company without data for the target month
        // stays in the month it is in.
        if (!HasWorkedIn(target) || WasEmptied(target)) {
            ShowInformation(company + u" İŞYERİ İÇİN GEÇMİŞ AY BİLGİLERİ BULUNAMADI !..."_s);
            return false;
        }
        GecmisAyaDon(run, target);
    } catch (const Exception& error) {
        ShowInformation(GetIdText(run.Job().failedText) + u"\r\nİşyeri: "_s + target.company + u"\r\n"_s +
                        error.Message());
        return false;
    }
    // The month has already been changed here, so the notice has its own try block: if it fails,
    // that is reported, but the company still counts as moved.
    try {
        GecmisAyaDonusBildir(target);
    } catch (const Exception& error) {
        ShowInformation(company + u" işyerinde ay değiştirildi, ama bildirim e-postası gönderilemedi.\r\n"_s +
                        error.Message());
    }
    return true;
}

void TGecmisAyaDonusForm::TamamBnClick(TObject*) {
    const BatchJob job{
        .logKind = u"DEVIR"_s, .right = InsertOrEdit, .doneText = BatchJob::NoClosingMessage, .movesPeriod = true};
    RunBatch(*this, job, [this](BatchRun& run) {
        if (MirvalenFlag("MULTIUSAGEWORK") && !BaskaKullaniciYok()) return ShowInformation(GetIdText(OtherUserText));
        // The wide range of years only keeps out impossible input. Whether a company has data for
        // the month is checked for each company in ReturnCompanyTo.
        const YearMonth target = EnteredMonth(*Ay, *Yil, 1, 9999);
        if (!CloseEntryWindows(this)) return Close();
        QStringList moved;
        for (const QString& company : ChosenCompanies())
            if (ReturnCompanyTo(run, {target, company}))
                moved.append(PayrollSession().MerkezMi ? u" \""_s + company + u'"' : company);
        // The reload follows the loop because the session's own company may be among those moved.
        ReloadCompanyPeriod();
        if (!moved.isEmpty()) ShowInformation(moved.join(u',') + u" için işlem başarıyla tamamlandı."_s);
        ModalResult = mrOk;
    });
}

#include "moc_gecmis_aya_donus_form.cpp"
