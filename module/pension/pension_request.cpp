/*
 * Builds the JSON request about the participants of one contract and stores it in AIPINSFIRMDATA.
 * The caller passes the participants to Enter one after the other, gets back a text about each,
 * and calls Store at the end. JsonData comes into being with the first participant who matters,
 * and Store relies on its absence to know that there is nothing to write. The status and the dates
 * of an entry follow from how the participation lies in the reported month.
 * AgreesToDeleteStoredRequests asks the clerk about documents stored earlier under the same name.
 */
#include "module/pension/pension_request.h"

#include "framework/data/conn_transactions.h"
#include "framework/data/connection_helpers.h"
#include "framework/data/sql.h"
#include "framework/data/statement_text.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/text_routines.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/common/questions.h"
#include "module/common/workplace_number.h"
#include "platform/controls/control.h"
#include "platform/runtime/clock.h"
#include "platform/services/json.h"

namespace {

enum Message {
    DeleteEarlier = 14414,
    NameInUse = 14415,
    DeleteEarlierOfAll = 14416,
    NoIban = 14420,
    NoIdentity = 14421,
    NoContact = 14422,
    WrittenToDocument = 14423,
    DeleteEarlierOfName = 14461,
    NamedInUse = 14462,
};

QString IsoDate(TDateTime day) { return FormatDateTime(u"yyyy-mm-dd"_s, day); }

// Enter relies on the order of these numbers: anything above RunningPolicy is an ended policy and
// gets a quit date.
constexpr int NewPolicy = 1, RunningPolicy = 2;

// A changed contribution ends a period but not the policy, so it's reported as running. An ended
// period without a known reason gives 0.
int PolicyStatus(const ReportedParticipant& participant, YearMonth period) {
    if (!participant.IsReportedAsEnded(period)) return participant.IsNew(period) ? NewPolicy : RunningPolicy;
    switch (participant.reason) {
        case ContributionChanged: return RunningPolicy;
        case Retired: return 3;
        case Suspended: return 4;
        case OptedOut: return 5;
        case LeftEmployment: return 6;
        case OtherReason: return 7;
        default: return 0;
    }
}

}  // namespace

bool ReportedParticipant::IsReportedAsEnded(YearMonth period) const {
    // A period that began in the reported month counts as ended even if its end lies later. From 5
    // March to 2 April, it's reported as ended for March and for April; from 10 January to 2
    // April, it's still running in March.
    return IsDateSet(end) && (period.Contains(start) || period.Contains(end));
}

bool ReportedParticipant::IsNew(YearMonth period) const {
    // A period that follows another one, for example after a change of contribution, isn't a new
    // policy.
    return period.Contains(start) && !IsDateSet(startOfPreviousPeriod);
}

// Defined here so that users of the header don't need the JSON library.
struct PensionRequest::Document {
    Json request;
};

PensionRequest::PensionRequest(const PensionReportOptions& options, const TDataSet& Sirket, QString contract)
    : options_(options),
      company_(Text(Sirket, u"ISYERI")),
      taxNumber_(Text(Sirket, u"V_HESAPNO").trimmed()),
      workplace_(WorkplaceNumber(Sirket).TextForBoxes(u'0')),
      contract_(std::move(contract)) {}

// Must stand below the definition of Document, because deleting JsonData needs the complete type.
PensionRequest::~PensionRequest() = default;

// Returns the text for this participant: empty if there is nothing to collect, a reason if data is
// missing, or the confirmation that he is in the document.
QString PensionRequest::Enter(const ReportedParticipant& p) {
    const bool collects = options_.RRapTipi == Collection;
    if (collects && p.amount == 0) return {};
    // Created before the checks below. If every participant is then refused, the document still
    // exists with an empty customerInfo, and Store writes it without company codes.
    if (!JsonData) {
        JsonData = std::make_unique<Document>();
        Json& request = JsonData->request;
        request = {{"listGuid", NewGuidText()},
                   {"taxNumber", taxNumber_},
                   {"requestType", int(options_.RRapTipi)},
                   {"collectionPeriod", FormatDateTime(u"yyyy-mm"_s, options_.period.FirstDay())},
                   {"groupPolicyNumber", contract_}};
        if (collects) {
            request["paymentType"] = options_.isAdditional ? "E" : "K";
            request["payDay"] = IsoDate(options_.ROdemeTar);
        }
        request["customerInfo"] = Json::array();
    }
    // The first missing item decides the message. A phone number or a mail address is needed only
    // if the request isn't a collection, and one of the two is enough.
    if (p.iban.isEmpty()) return PayrollText(NoIban);
    if (p.identity.isEmpty()) return PayrollText(NoIdentity);
    if (!collects && p.phone.isEmpty() && p.mail.isEmpty()) return PayrollText(NoContact);

    const int status = PolicyStatus(p, options_.period);
    // The fund is stored counting from 0 and reported counting from 1, so a stored 0 goes out as
    // 1.
    Json entry = {{"customerGuid", NewGuidText()},
                  {"companyRegistrationNumber", company_},
                  {"sgkRegistrationNumber", workplace_},
                  {"identityNumber", p.identity},
                  {"customerRegistrationNumber", p.employee},
                  {"name", p.name},
                  {"surname", p.surname},
                  {"birthdate", IsoDate(p.birth)},
                  {"cellPhone", p.phone},
                  {"eMail", p.mail},
                  {"fundChoice", p.fund + 1},
                  {"accountIban", p.iban},
                  {"policyStatus", status}};
    // If the contribution changed on 16 March and the earlier period began on 10 January, the
    // March request gives 10 January as the start, because the policy itself goes on.
    const bool continues = options_.period.Contains(p.start) && !IsDateSet(p.end) && IsDateSet(p.startOfPreviousPeriod);
    // Status 0 gets neither a quit date nor a start date.
    if (status > RunningPolicy)
        entry["quitDate"] = IsoDate(p.end);
    else if (status >= NewPolicy)
        entry["startDate"] = IsoDate(continues ? p.startOfPreviousPeriod : p.start);
    if (collects) {
        entry["amount"] = RoundAmount(p.amount);
        entry["amountBaseRate"] = p.baseRate;
    }
    entry["contributionRate"] = p.rate;
    JsonData->request["customerInfo"].push_back(std::move(entry));
    return PayrollText(WrittenToDocument);
}

void PensionRequest::Store() const {
    // Without a new document there may still be an earlier one to delete, if the clerk agreed to
    // that.
    if (!JsonData && !options_.FOncekiJSONData) return;
    // At the head office the company is part of the name, so that the documents of several
    // companies can stand side by side. AgreesToDeleteStoredRequests depends on this order of the
    // parts.
    const QString name = options_.RFileName + (PayrollSession().MerkezMi ? company_ : QString()) + contract_;
    const std::unique_ptr<TADOConnection> connection = TXQuery(nullptr).CreateNewBlobConnection(false);
    // Deletion and insertion are committed together, so the earlier document isn't lost if writing
    // the new one fails.
    ConnTransaction transaction(connection.get());
    if (options_.FOncekiJSONData)
        ExecSQLOnConnection(*connection, Sql(u"DELETE FROM AIPINSFIRMDATA WHERE OFILENAME=%1", name));
    if (JsonData) {
        const Json& request = JsonData->request;
        const std::unique_ptr<TADOQuery> insert = CreateADOQuery(connection.get());
        // DATATYPE is one less than the requestType inside the document, so the two numbers must
        // not be mixed up.
        insert->SQL().SetText(PrepareSQLText(
            false, Session().DataBaseType(),
            Sql(u"INSERT INTO AIPINSFIRMDATA (DATAGUID,FIRMTAXIDNO,DATATYPE,RECDATE,OFILENAME,YEAROFPER,MONTHOFPER,"
                "CONTTYPE, LDATA,YUZOFIRMCODES) VALUES (%1,%2,%3,%4,%5,%6,%7,%8,:LDATA,%9)",
                JsonMemberText(request, "listGuid"), taxNumber_, options_.RRapTipi - 1, SqlDate(Today()), name,
                options_.period.year, options_.period.month, int(options_.isAdditional),
                request["customerInfo"].empty() ? QString() : company_)));
        // The content goes in as a parameter because it's a blob; :LDATA in the statement is its
        // placeholder.
        TParameter& content = insert->Parameters.ParamByName(u"LDATA");
        content.DataType = ftBlob;
        content.Value = JsonText({{"request", request}}).toLatin1();
        ExecADOQueryLogged(*insert);
    }
    transaction.Commit();
}

// Returns true if the earlier documents are to be replaced, and false if there are none or the
// clerk wants to keep them. Aborts if he doesn't want to go on at all.
bool AgreesToDeleteStoredRequests(const QString& name, const QString& firstCompany, const QString& lastCompany) {
    const auto beginsWith = [](const QString& text) { return Sql(u"OFILENAME LIKE %1", QString(text + u'%')); };
    const QString first = name + firstCompany, last = name + lastCompany;
    QString stored = beginsWith(name);
    QString goOn = FormatText(PayrollText(NamedInUse), {name}),
            replace = FormatText(PayrollText(DeleteEarlierOfName), {name});
    if (PayrollSession().MerkezMi) {
        const QString from = firstCompany.isEmpty() ? u"1=1"_s : Sql(u"OFILENAME >= %1", first);
        // Documents of other names are never touched, whatever the range of companies, so they are no reason to ask.
        stored += Sql(u" AND %1", Raw(from));
        // Stored names go on with the contract after the company. For the name R and the last
        // company 05, R05123 sorts after R05 and would fail the comparison, so names that begin
        // with R05 are let in separately.
        if (!lastCompany.isEmpty()) stored += Sql(u" AND (OFILENAME <= %1 OR %2)", last, Raw(beginsWith(last)));
        goOn = PayrollText(NameInUse);
        replace = PayrollText(firstCompany.isEmpty() && lastCompany.isEmpty() ? DeleteEarlierOfAll : DeleteEarlier);
        // If the range is a single company, its name goes in front of both questions, so the clerk
        // sees which documents are meant.
        if (!firstCompany.isEmpty() && CompareTextForDb(firstCompany, lastCompany) == 0)
            for (QString* question : {&goOn, &replace}) question->prepend(first + u": "_s);
    }
    if (ReadNumber(u"SELECT COUNT(*) FROM AIPINSFIRMDATA WHERE "_s + stored) == 0) return false;
    // Two separate decisions: No to the first question stops the whole run, while No to the second
    // goes on and leaves the earlier documents in place.
    if (!Agrees(goOn)) Abort();
    return Agrees(replace);
}
