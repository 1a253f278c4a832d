/*
 * Looks up pension companies in BEMSIRKET and starts the external program that exchanges data with
 * them. LaunchPensionIntegration first settles the tax number with the clerk, then collects the
 * access data of every pension company, and hands both over in one JSON document together with the
 * database connection. The program finds the prepared requests through the table name
 * AIPINSFIRMDATA, where PensionRequest::Store puts them. Each failed check shows a notice and
 * aborts before anything is started.
 */
#include "module/pension/pension_companies.h"

#include <QDir>

#include "framework/data/sql.h"
#include "framework/foundation/installation_settings.h"
#include "framework/foundation/messages.h"
#include "module/common/months.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_session.h"
#include "module/common/stored_password.h"
#include "platform/controls/control.h"
#include "platform/services/child_program.h"
#include "platform/services/folders.h"
#include "platform/services/json.h"

namespace {

enum Notice {
    NoTaxNumber = 14409,
    ForAllCompanies = 14410,
    NoPensionCompany = 14411,
    LoginIncomplete = 14412,
    UnknownFirmType = 14413,
    NotOpened = -1482,
};

// Callers rely on this not returning: they go on to use the values that they have just checked.
[[noreturn]] void ShowAndAbort(const QString& notice) {
    ShowMessageBox(notice, InformationMessage);
    Abort();
}

// Returns an empty text if the head office wants to work on all companies.
QString AskForTaxNumber(const CompanyMonth& month) {
    const QString own =
        ReadText(Sql(u"SELECT V_HESAPNO FROM PERGENEL WHERE ISYERI = %1", month.company)).value_or(QString()).trimmed();
    // Only the head office is asked. Yes gives the empty number that stands for all companies, No
    // goes on with the company's own number, and any other answer aborts.
    if (PayrollSession().MerkezMi) {
        const int answer = ShowMessageBox(GetIdText(ForAllCompanies), QuestionMessage);
        if (answer == mrYes) return {};
        if (answer != mrNo) Abort();
    }
    // A missing tax number is refused at the head office, too: the program would take it for all companies.
    if (own.isEmpty()) ShowAndAbort(GetIdText(NoTaxNumber));
    return own;
}

Json PolicyParams() {
    Json policies = Json::array();
    for (const TXQuery& row : Rows(u"SELECT * FROM BEMSIRKET"_s)) {
        // A text that isn't a number becomes 0, so an empty YEDEK1 is refused like an unknown
        // type.
        const int type = Text(row, u"YEDEK1").toInt();
        if (type < 1 || type > 3) ShowAndAbort(FormatText(GetIdText(UnknownFirmType), {Text(row, u"KODU")}));
        const QString user = CredentialOf(row, u"KULISIM"), password = CredentialOf(row, u"KULSIFRE");
        // A single incomplete row stops the launch for all pension companies. Only the user, the
        // password and the service address are required; the login address, the application key
        // and the group policy number may be empty.
        if (user.isEmpty() || password.isEmpty() || Text(row, u"URLADRESI").isEmpty())
            ShowAndAbort(GetIdText(LoginIncomplete) + u"\r\n"_s + Text(row, u"KODU") + u' ' + Text(row, u"ISMI"));
        policies.push_back({{"BesFirmType", type},
                            {"BesServiceUrl", Text(row, u"URLADRESI")},
                            {"BesLoginUrl", Text(row, u"OTURUMADRESI")},
                            {"BesApiKey", CredentialOf(row, u"UYGANAHTARI")},
                            {"BesServiceUser", user},
                            {"BesServicePassword", password},
                            {"GroupPolicyNumber", Text(row, u"YEDEK9")}});
    }
    if (policies.empty()) ShowAndAbort(GetIdText(NoPensionCompany));
    return policies;
}

}  // namespace

std::optional<QString> PensionCompanyName(const QString& code) {
    // Empty if no row has the code, which is how the enrolment dialog recognises a wrong one.
    return ReadText(TXQuery::SQLWithNoLock(Sql(u"SELECT ISMI FROM BEMSIRKET WHERE KODU = %1", code)));
}

QString DefaultPensionCompany() { return ReadText(u"SELECT KODU FROM BEMSIRKET"_s).value_or(QString()); }

TLookup PensionCompanyLookup() {
    constexpr int code = 152, name = 14383, title = 14384;
    return {.table = u"BEMSIRKET"_s,
            .columns = {{u"kodu"_s, GetIdText(code)}, {u"ismi"_s, GetIdText(name)}},
            .title = GetIdText(title)};
}

QString CredentialOf(const TDataSet& BemSirket, QStringView column) {
    QString text = Text(BemSirket, column);
    // Converts the text in place, so it works on a copy and the data set keeps the stored form.
    ConvertStoredPassword(text, false);
    return text;
}

void LaunchPensionIntegration() {
    const TPG_VClass& session = PayrollSession();
    const CompanyMonth month = CompanyMonth::Current();
    // Both steps can abort, so they come before the document is built and the program is started.
    const QString taxNumber = AskForTaxNumber(month);
    const Json policies = PolicyParams();
    // The member names are the external program's interface and must not be changed on this side
    // alone. For Oracle the user name also serves as DbName, because a schema there belongs to a
    // user. An empty Vkn makes the program work on all companies.
    const Json document = {
        {"DbTableName", "AIPINSFIRMDATA"},
        {"DbServer", session.DB_HostName()},
        {"DbUserName", session.DB_UserName()},
        {"DbPassword", session.DB_PassWord()},
        {"DbName", session.DataBaseType() == dtOracle ? session.DB_UserName() : session.DataBaseName()},
        {"DbProvider", int(session.DataBaseType())},
        {"Vkn", taxNumber},
        {"CurrentYear", month.year},
        {"CurrentMonth", month.month},
        {"DbAutoIndPendTableName", "TBLBEMKATILIM"},
        {"DbPersonTableName", ""},
        {"PolicyParams", policies}};
    // A relative name in the setting is looked for in the program folder, while an absolute path
    // is used as it is.
    const QString program =
        QDir(NativePath(session.Prog_Dir())).absoluteFilePath(InstallationSetting(u"BesProgrami", u"YuzoBes.exe"_s));
    if (!StartWithInput(program, JsonText(document).toLatin1()))
        ShowAndAbort(GetIdText(NotOpened) +
                     u"\r\nSigorta şirketine hiçbir şey gönderilmedi, çünkü gönderim programı başlatılamadı. "
                     "Hazırlanan dosyalar duruyor. Sistem yöneticinize başvurunuz."_s);
}
