// Publishes templates on the report server.

#include <set>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/users.h"
#include "framework/reports/navigator/web_navigator_client.h"
#include "framework/reports/navigator/web_navigtor_schedule_form.h"
#include "framework/reports/templates/rapor_taslak_bilgi.h"
#include "platform/services/json.h"

namespace {

// Converts the cells of date columns to ISO format. A cell without a date, as in a row of totals, stays unchanged.
Json ConvertDateColumns(Json data) {
    for (const Json& column : JsonMember<Json>(data, "columns")) {
        if (JsonMemberText(column, "type") != u"DateTime") continue;
        const std::string name = JsonMemberText(column, "name").toStdString();
        // Rounding down drops the time of day: 45000.75 is written as the date of day 45000 with
        // the time 00:00:00.
        for (Json& row : data["data"])
            if (const auto date = ParseDate(JsonMemberText(row, name.c_str())))
                row[name] = DateToIso(std::floor(*date)) + u" 00:00:00"_s;
    }
    return data;
}

// Lists the users who may see the published report. One type yields just the current user, another
// takes every user of the catalogue, and the rest compare the group code or the user number with
// YetkiliKullanicilar.
std::vector<TAuthority> AuthoritiesOf(const TRaporTaslakBilgi& taslak) {
    if (taslak.YetkilendirmeTipi == tytBanaOzel) return {{GetUserSsoId()}};
    std::vector<TAuthority> authorities;
    std::set<int> taken;
    const TKullanPEngine catalogue(true, true, false, true);
    for (const auto& user : catalogue.List()) {
        const QString number =
            taslak.YetkilendirmeTipi == tytGrupBazinda ? user->GRUPKODU : QString::number(user->KULLANICI_NO);
        const bool isEntitled =
            taslak.YetkilendirmeTipi == tytTumKullanicilar || taslak.YetkiliKullanicilar.contains(number);
        // The catalogue may hold a user more than once; insert succeeds only for the first entry,
        // so that nobody is listed twice.
        if (isEntitled && taken.insert(user->KULLANICI_NO).second) authorities.push_back({user->SSOUSERID});
    }
    return authorities;
}

QString AdditionalInfoOf(const TRaporTaslakBilgi& taslak) {
    Json info = {{"ModuleNo", taslak.ModulNo},
                 {"ProgramNo", taslak.ProgramNo},
                 {"DesignNo", taslak.RapForDataSirano},
                 {"ReportResultFileType", 2}};
    // Only this product variant also sends the database name and the session's value.
    if (Session().ZelvarPrg() == npProf)
        info.update({{"Sirket", Session().DataBaseName()}, {"SubeKodu", Session().GetValue()}});
    return JsonText(info);
}

}  // namespace

void TRaporTaslakBilgi::PublisAsNavigatorReport(const Json& layout, Json data) {
    const auto client = TWebNavigatorClient::GetNewClient();
    // Reads the client's last error when it is called, so it has to be called before another
    // request replaces that text.
    const auto tellFailure = [&client] {
        ShowMessageBox(u"Rapor Navigator üzerinde yayınlarıken hata oluştu "_s + client->LastError(),
                       InformationMessage);
    };
    try {
        if (!client->Login()) return tellFailure();
        TWebNavigatorReportObject report;
        // The form receives the logged-in client and the report object, so the login comes first.
        // Cancelling ends the publication without a message, before anything is created on the
        // server.
        if (TWebNavigtorScheduleForm::CreateNavigatorScheduleForm(*client, report, *this)->ShowModal() != mrOk) return;
        report.Template = JsonText(layout);
        report.AdditionalInfo = AdditionalInfoOf(*this);
        report.Authorities = AuthoritiesOf(*this);
        int id = 0;
        if (!client->CreateWebReport(report, id)) return tellFailure();
        if (id == WebNavigatorRaportId) return;
        // The report now exists on the server, even if sending its data fails. Its number is stored first, because it
        // is needed to delete the report.
        WebNavigatorRaportId = id;
        SaveRaporTaslak();
        if (!client->SendWebReportData(id, ConvertDateColumns(std::move(data)))) return tellFailure();
        ShowMessageBox(u"Rapor Navigator üzerinde yayınlandı"_s, InformationMessage);
    } catch (Exception& error) {
        // Adds the client's last error to the message and passes the same exception on to the
        // caller.
        error.SetMessage(error.Message() + u'_' + client->LastError());
        throw;
    }
}

// Sends fresh data to the report that is already published. A missing report, a failed login, a
// failed transfer and an Exception all give false, without any message to the user.
bool TRaporTaslakBilgi::UpdateNavigatorReport(Json data) try {
    if (!WebNavigatorReport()) return false;
    const auto client = TWebNavigatorClient::GetNewClient();
    return client->Login() && client->SendWebReportData(WebNavigatorRaportId, ConvertDateColumns(std::move(data)));
} catch (const Exception&) {
    return false;
}

void TRaporTaslakBilgi::DeleteNavigatorReport(bool rewritesRow) {
    const auto client = TWebNavigatorClient::GetNewClient();
    // If the login or the deletion fails, the number is kept, so that the report can still be
    // found for another attempt.
    if (!client->Login() || !client->DeleteWebReport(WebNavigatorRaportId)) return;
    WebNavigatorRaportId = 0;
    // Without rewritesRow the number is reset in memory only, and storing the change is left to
    // the caller.
    if (rewritesRow) SaveRaporTaslak();
}
