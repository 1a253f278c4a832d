/*
 * Asks for a currency number and a rate, and converts the wages agreed in that currency for the
 * employees who meet the form's conditions. RaporBtn1Click checks the input, lets the inherited
 * handler run, and passes the query's text to ConvertCurrencyWages, all inside one batch run.
 */
#include "module/period/doviz_olustur_form.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/period/bulk_changes.h"
#include "module/shell/batch_window.h"
#include "module/shell/refusal.h"
#include "platform/controls/standard.h"
#include "platform/runtime/number_text.h"

#include "module/period/doviz_olustur_form.form.inc"

namespace {

const ProgramForm<TDovizOlusturForm> registration;

}  // namespace

void TDovizOlusturForm::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk2::FormCreate(Sender);
    RaporBtn1->SetCaption(u"&Tamam"_s);
}

void TDovizOlusturForm::FormActivate(TObject* Sender) {
    TZuvuOnSorguFormEk2::FormActivate(Sender);
    PayrollSession().SetZelvar_Program(130);
}

// Shows the name of the currency while its number is typed. Text that is no number, or a number
// that isn't in the table kur, empties the name.
void TDovizOlusturForm::Doviz_CinsiChange(TObject*) {
    const std::optional<qint64> currency = ParseInt(Doviz_Cinsi->Text().trimmed());
    scr_dovcins->SetText(currency ? ReadText(Sql(u"Select isim from kur where sira=%1", *currency)).value_or(QString())
                                  : QString());
}

void TDovizOlusturForm::RaporBtn1Click(TObject* Sender) {
    const BatchJob job{
        .logKind = u"PUANTAJ"_s, .startedEntry = u"İşlem başladı."_s, .doneEntry = u"İşlem tamamlandı."_s};
    RunBatch(*this, job, [&](BatchRun& run) {
        // The steps below use *currency without another check, so they rely on Refuse not
        // returning.
        if (Doviz_Cinsi->Text().trimmed().isEmpty()) Refuse(*Doviz_Cinsi, u"Döviz Cinsi Girilmeli !..."_s);
        const std::optional<qint64> currency = ParseInt(Doviz_Cinsi->Text().trimmed());
        if (!currency) Refuse(*Doviz_Cinsi, u"GEÇERSİZ DÖVİZ CİNSİ !..."_s);
        if (Kur->AsFloat() <= 0) Refuse(*Kur, u"Kur sıfırdan büyük olmalıdır."_s);

        // The inherited handler is called only after the checks: it returns to the first page, and leaving that page
        // again would delete restrictions that were entered by hand.
        TZuvuOnSorguFormEk2::RaporBtn1Click(Sender);
        // The query isn't opened here. It only holds the text to which the form's conditions and
        // order are applied, starting from the current company's employees of the current month,
        // as ConvertCurrencyWages expects.
        TXQuery stquery1(nullptr);
        stquery1.SQL()->SetText(Sql(u"SELECT * FROM SICILAYOTR WHERE %1", CompanyMonth::Current().Condition()));
        SetWhereClause_NoSheet(stquery1);
        SetOrderByClause_NoSheet(stquery1);
        ConvertCurrencyWages(run, stquery1.SQL()->Text(), int(*currency), Kur->AsFloat());
    });
}

#include "moc_doviz_olustur_form.cpp"
