// The commands for templates in a selection form.

#include "framework/reports/templates/report_templates.h"

#include <QScopeGuard>
#include <QScopedValueRollback>

#include "framework/controls/zel_bit_button.h"
#include "framework/data/sql.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/catalogue.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/thread_session.h"
#include "framework/messaging/tasks/scheduler_task.h"
#include "framework/reports/on_sorgu_form.h"
#include "framework/reports/report_extensions.h"
#include "framework/reports/templates/form_state.h"
#include "framework/reports/templates/frm_zelvar_rapor_dinamik_tarih.h"
#include "framework/reports/templates/rap_for_data.h"
#include "framework/reports/templates/rapor_taslak_bilgi_girisi_form.h"
#include "framework/reports/templates/rapor_taslak_engine.h"
#include "framework/reports/templates/template_dates.h"
#include "framework/reports/templates/template_library.h"
#include "platform/runtime/handles.h"

namespace {

// The single instance below registers itself in ReportTemplates during static initialization, and
// the commands are then reached through the interface.
struct Templates final : IReportTemplates {
    Templates() { ReportTemplates = this; }

    QByteArray SerializeOptions(TOnSorguForm& form) override { return WriteOptions(form); }

    // The work is done by the function that WithReportExport supplies for this name. EAbort, the
    // silent exception for calling something off, becomes false; other errors go on to the caller.
    bool Save(TOnSorguForm& form) override try {
        WithReportExport<OnSorguSaklaExport>("OnSorguSakla", [&](const auto& save) { save(GetDataGlobal(), &form); });
        return true;
    } catch (const EAbort&) {
        return false;
    }

    // If the user cancels, nothing changes, not even a date that he has typed since the last template was read.
    void Read(TOnSorguForm& form) override {
        // Stays false unless the export runs and reports success, and then the form is left alone.
        bool isRead = false;
        WithReportExport<OnSorguOkuExport>("OnSorguOku",
                                           [&](const auto& read) { isRead = read(GetDataGlobal(), &form); });
        if (!isRead) return;
        form.ShowQueryState();
        // The dates that follow the calendar are adjusted only after the saved values are in the
        // form. FillFromSavedQuery leaves this step out.
        const RaporTaslak taslak = LoadRaporTaslakSecim(form.ReportIncKeyNo).RaporTaslakBilgi;
        if (taslak && taslak->DinamikTarih) UpdateDinamikTarihFields(form, *taslak->DinamikTarih);
    }

    // The handle is a number that ObjectOf turns into the template; a null result is ignored.
    // Dates are listed from the form only if the template has no list yet, so an existing one,
    // even an empty one, is kept.
    void ListDates(TOnSorguForm& form, qint32 templateHandle) override try {
        auto* const taslak = ObjectOf<TRaporTaslakBilgi>(templateHandle);
        if (taslak && !taslak->DinamikTarih) taslak->DinamikTarih = ListDateFields(form);
    } catch (const Exception& error) {
        RaiseWarning(u"TOnSorguForm.WMGETONSORGUKISITINFO "_s + error.Message());
    }

    bool HasDefault(const TOnSorguForm& form) override {
        // The default must belong to the session's user and to the report of this form, so another
        // user's default doesn't count.
        return HasRow(
            Sql(u"SELECT RT.INCKEYNO FROM RAPORTASLAK RT INNER JOIN %1 RFT ON RFT.SIRANO=RT.RAPFORDATA_SIRANO "
                "INNER JOIN RAPORTASLAKVARSAYILAN RTV ON (RT.INCKEYNO=RTV.RAPORTASLAKBILGI_ID AND RTV.KULNO=%2) "
                "WHERE RFT.RAPNO=%3",
                Raw(RapForDataTable()), Session().Zelvar_User(), form.GetData(TOnSorguForm::ReportKey).ToText()));
    }

    void ShowInformation(TOnSorguForm& form) override {
        constexpr int savedText = -4067;
        // Despite its name, ReportIncKeyNo is matched with RapForDataSirano here, not with
        // Inckeyno.
        const RaporTaslak taslak = TRaporTaslakEngine::FindTemplateForUser(form.ReportIncKeyNo);
        // Null means either deleted or not permitted, hence one text for both. RaiseWarning
        // throws, so the code below can rely on a template.
        if (!taslak) RaiseWarning(u"Rapor taslağı silinmiş ya da onu kullanma yetkiniz yok."_s);
        // Marks this form as the active one while the dialog is open. The earlier value returns on
        // each way out, exceptions included.
        const QScopedValueRollback active(OnSorguFormAktifMi, &form);
        const bool isHis = taslak->MayUserChange();
        // VarsaliyanTaslagimIsEnable keeps its default of true, so a user who doesn't own the
        // template can still open the dialog and change his own default.
        if (!ShowRaporTaslakBilgiGirisi({.AciklamaIsEnable = isHis,
                                         .TaslakBilgi = taslak.get(),
                                         .YetkilendirmeIsEnable = isHis,
                                         .ModulInfoIsEnable = isHis}))
            return;
        // A temporary engine suffices, as its list is dropped at once. Lists held by other engines
        // aren't updated.
        const TRaporTaslakBilgiKayitResult result = TRaporTaslakEngine().RaporTaslakBilgiKaydet(taslak);
        ShowMessageBox(result.IsOk() ? GetIdText(savedText) : result.MessageString, InformationMessage);
    }

    // A task refers to a template by number, so an unsaved selection is saved first by clicking
    // the form's button. The click returns nothing; a number still at 0 shows that the save was
    // cancelled or failed, and no task is made.
    void Schedule(TOnSorguForm& form) override {
        if (!form.isSchedulerForm()) return;
        if (form.ReportIncKeyNo <= 0) form.btnSakla->Click();
        if (form.ReportIncKeyNo <= 0) return;
        // The task is a temporary that is destroyed when this statement ends, so the pointer is
        // valid only during the call.
        form.GenerateSchedulerTask(
            MakeReportTask(form.ZelMdlNo(), form.ZelPrgNo(), form.ReportIncKeyNo, form.Caption()).get());
    }
} templates;

}  // namespace

void FillFromSavedQuery(TOnSorguForm& form, int sirano) {
    WithReportExport<OnSorguDoldurExport>("OnSorguDoldur",
                                          [&](const auto& fill) { fill(GetDataGlobal(), &form, sirano); });
    form.ShowQueryState();
}

std::unique_ptr<TSchedulerTask> MakeReportTask(int module, int program, int sirano, const QString& description) {
    auto task = std::make_unique<TSchedulerTask>();
    task->FTASKTYPE = sttRunReport;
    task->FSETTINGS.FCODELANGUAGE = TCodeLanguage::ReportExecute;
    // One call of Now sets both times, so they are exactly equal.
    task->FSTARTTIME = task->FENDTIME = Now();
    task->FDESCRIPTION = description;
    task->FSSOUSERID = GetUserSsoId();
    task->AddRecipient(task->FSSOUSERID, {});
    // Values travel as text with their type beside them: module 14 becomes the key ModulNo with
    // the value "14", described by the module's name.
    const auto add = [&task](const QString& key, int value, const QString& name = {}) {
        task->FSETTINGS.FPARAMS.push_back(std::make_shared<TScheduleTaskParam>(TScheduleTaskParam{
            .FKEY = key, .FVALUE = QString::number(value), .fValueType = valinteger, .FDescription = name}));
    };
    add(u"ModulNo"_s, module, GetModulName(module));
    add(u"ProgramNo"_s, program, GetProgramName(module, program));
    add(u"TaslakNo"_s, sirano);
    add(u"CiktiTipi"_s, 0);
    return task;
}
