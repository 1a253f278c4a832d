#pragma once

#include "framework/forms/zel_form.h"
#include "framework/reports/navigator/web_navigtor_schedule_form.form.h"

class TRaporTaslakBilgi;
class TWebNavigatorClient;
struct TWebNavigatorReportObject;

// The window for publishing a report. When the user confirms, the report gets its name, its folder and one schedule.
class TWebNavigtorScheduleForm : public TZelForm, public TWebNavigtorScheduleFormComponents {
    Q_OBJECT

public:
    using TZelForm::TZelForm;
    // `client` must be logged in.
    static std::unique_ptr<TWebNavigtorScheduleForm> CreateNavigatorScheduleForm(TWebNavigatorClient& client,
                                                                                 TWebNavigatorReportObject& report,
                                                                                 const TRaporTaslakBilgi& taslak);

    void KlasorRehberClick(TObject* Sender);
    void SiklikChange(TObject* Sender);
    void AyinGunuExit(TObject* Sender);
    void PickWeekDays(TObject* Sender);
    void PickMonths(TObject* Sender);
    void BuildScheduleFromForm(TObject* Sender);

private:
    TWebNavigatorClient* client_ = nullptr;
    TWebNavigatorReportObject* report_ = nullptr;
    int folderId_ = -1;
    std::vector<int> weekDays_, months_;
};
