#include "framework/messaging/workflow/work_flow_tra.h"

#include <QRegularExpression>

#include "framework/data/conn_transactions.h"
#include "framework/data/query_workflow.h"
#include "framework/data/record_writer.h"
#include "framework/data/sql.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/debug_output.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"
#include "framework/messaging/workflow/approval_mail.h"
#include "framework/messaging/workflow/invoice_library.h"
#include "framework/messaging/workflow/wf_obj_process.h"
#include "platform/runtime/clock.h"

namespace {

constexpr int NewRecordText = -2714;
constexpr int ChangeText = -541;
constexpr int NoEarlierStepText = 185;

Raw WaitingStepsCondition(int approvalNumber) {
    return {Sql(u"%1 AND ONAYNUMARASI=%2 AND DURUMU='B'", InBranch(), approvalNumber)};
}

QString ClosingLetter(TWFProcessType process) {
    switch (process) {
        case wfProOnay: return WFDurumLetter(wfDOnaylanmis);
        case wfProRed: return WFDurumLetter(wfDRed);
        case wfProDelayed: return WFDurumLetter(wfDDelayed);
        default: return WFDurumLetter(wfPathTreeChanged);
    }
}

bool IsChequeOrBill(const QString& table) {
    return QStringList{u"TBLMCEK"_s, u"TBLBCEK"_s, u"TBLMSEN"_s, u"TBLBSEN"_s}.contains(UpperAscii(table));
}

int StartApproval(const ApprovalRequest& request) {
    TWorkFlowTra step;
    step.ONAYNUMARASI = request.approvalNumber;
    step.PATHKODU = request.path;
    step.MODULNO = request.module;
    step.PROGRAMNO = request.program;
    step.DURUMU = wfDBeklemede;
    step.DBOPTYPE = request.change;
    step.ILKACIKLAMA = request.description;
    step.WFONTABLES = request.table;
    step.WFPROCESSTYPE = wfProInsert;
    step.ExecMainProcess(wfProNone);
    return step.INCKEYNO;
}

[[maybe_unused]] const bool registered = [] {
    Workflow() = {StartApproval, TWorkFlowTra::AddPolicy, TWorkFlowTra::DropPolicy};
    return true;
}();

}  // namespace

TWorkFlowTra::TWorkFlowTra() : GIRISZAMANI(Now()), KULLANICINO(Session().Zelvar_User()) {}

QString TWorkFlowTra::GetUpdInsValue() const {
    if (DBOPTYPE == wfOpNone) return {};
    return u'[' + GetIdText(DBOPTYPE == wfOpInsert ? NewRecordText : ChangeText) + u"] "_s;
}

bool TWorkFlowTra::ExecMainProcess(TWFProcessType mailedAs) {
    if (!OpBehavior) OpBehavior.emplace(PATHKODU, FDURUMU(), KULLANICINO);
    bool isApproved = false;
    if (WFPROCESSTYPE == wfProInsert) {
        InsertStep();
        if (mailedAs != wfProNone) MailFirstStep(mailedAs);
    } else if (WFPROCESSTYPE != wfProNone) {
        isApproved = Advance();
    }
    if (FromZelOpenX) SendInvoiceModuleMail();
    return isApproved;
}

// --- A new step ---

void TWorkFlowTra::InsertStep() {
    RecordWriter::Values values = {{u"SUBE_KODU"_s, WorkflowBranch()},
                                   {u"PATHKODU"_s, PATHKODU},
                                   {u"ONAYNUMARASI"_s, ONAYNUMARASI},
                                   {u"MODULNO"_s, MODULNO},
                                   {u"PROGRAMNO"_s, PROGRAMNO},
                                   {u"DURUMU"_s, FDURUMU()},
                                   {u"GIRISZAMANI"_s, Variant::Date(GIRISZAMANI)},
                                   {u"CIKISZAMANI"_s, CIKISZAMANI > 0 ? Variant::Date(CIKISZAMANI) : Variant::Null()},
                                   {u"ACIKLAMA"_s, ACIKLAMA},
                                   {u"KULLANICINO"_s, KULLANICINO},
                                   {u"DBOPTYPE"_s, FDBOPTYPE()},
                                   {u"ILKACIKLAMA"_s, ILKACIKLAMA},
                                   {u"ONCEKIINCKEYNO"_s, ONCEKIINCKEYNO},
                                   {u"WFONTABLES"_s, WFONTABLES},
                                   {u"S_YEDEK1"_s, S_YEDEK1},
                                   {u"S_YEDEK2"_s, S_YEDEK2},
                                   {u"RISKONAY"_s, RISKONAY ? u"E"_s : u"H"_s}};
    if (KAPKULLANICINO > 0 && !FromZelOpenX) values.emplace_back(u"KAPKULLANICINO"_s, KAPKULLANICINO);
    RecordWriter steps(u"TBLWORKFLOWTRA"_s, u"TBLWORKFLOWTRA_SEQ"_s);
    ConnTransaction transaction;
    INCKEYNO = steps.Insert(values);
    if (ONAYNUMARASI <= 0) ExecuteSql(Sql(u"UPDATE TBLWORKFLOWTRA SET ONAYNUMARASI=%1 WHERE INCKEYNO=%1", INCKEYNO));
    transaction.Commit();
}

// The links in the mail need the record's number. This object doesn't keep it, so a copy gets it.
void TWorkFlowTra::MailFirstStep(TWFProcessType mailedAs) {
    TWorkFlowTra stored = *this;
    if (stored.ONAYNUMARASI <= 0) stored.ONAYNUMARASI = INCKEYNO;
    const std::vector<WaitingStep> waiting =
        WFObjProcess::WaitingSteps(wfCallPathChange, PATHKODU, stored.ONAYNUMARASI);
    if (!waiting.empty())
        stored.OpBehavior = OpBehavior = WFObjProcess::CreateTheOpBehavior(wfCallRedelegate, waiting.front());
    if (stored.WantsMail()) stored.SendApprovalMail(mailedAs);
}

// --- Closing a step and assigning the next ---

bool TWorkFlowTra::Advance() {
    CIKISZAMANI = Now();
    TXQuery query(nullptr);
    query.OpenForTestConnection();
    ConnTransaction transaction(query.DataBase());
    CloseWaitingSteps(query);
    if (WFPROCESSTYPE == wfProRed && ONCEKIINCKEYNO == 0) ONCEKIINCKEYNO = WFObjProcess::PreviusInckeyno(INCKEYNO);
    const std::vector<int> users = NextUsers();
    if (users.empty() && WFPROCESSTYPE == wfProRed) RaiseWarning(GetTextById(NoEarlierStepText, WorkflowTexts));
    for (const int user : users) AssignTo(user);
    if (users.empty()) MarkSourceRecords();
    transaction.Commit();
    return users.empty();
}

// Finds the step under a lock. Otherwise, of two users with the same order, the slower one could close the steps that
// the faster one has just created.
void TWorkFlowTra::CloseWaitingSteps(TXQuery& query) {
    const Raw waiting = WaitingStepsCondition(ONAYNUMARASI);
    QString own = Sql(u"SELECT INCKEYNO FROM TBLWORKFLOWTRA WHERE %1 AND KULLANICINO=%2", waiting, KULLANICINO);
    if (INCKEYNO > 0) own += Sql(u" AND INCKEYNO=%1", INCKEYNO);
    if (!query.RecSQL(own, u"TBLWORKFLOWTRA"_s, waiting.text))
        RaiseWarning(u"İşlem yapılmadı, çünkü şu kayıt sizin onayınızı beklemiyor: "_s + ILKACIKLAMA);
    INCKEYNO = int(query.Field(0)->AsInteger());
    ExecuteSql(Sql(u"UPDATE TBLWORKFLOWTRA SET CIKISZAMANI=%1,DURUMU=%2,KAPKULLANICINO=%3 WHERE %4",
                   SqlDate(CIKISZAMANI, true), ClosingLetter(WFPROCESSTYPE), KULLANICINO, waiting));
}

std::vector<int> TWorkFlowTra::NextUsers() const {
    const WorkPath path(PATHKODU);
    switch (OpBehavior->DelegationType) {
        case wfDelegateToDefine:
            // An order without users is skipped, otherwise the record would count as approved.
            if (std::vector<int> users = path.UsersAtOrder(OpBehavior->DelegatedUser); !users.empty()) return users;
            break;
        case wfDelegateToFirst: return path.UsersAtOrder(path.FirstOrder());
        case wfDelegateToLast: return path.UsersAtOrder(path.LastOrder());
        case wfDelegateToNext: break;
    }
    // Nobody follows a user who isn't on the path, so his approval would count as the last one.
    const std::optional<int> own = path.OrderOf(KULLANICINO);
    if (!own)
        RaiseWarning(
            u"İşlem yapılmadı, çünkü kullanıcı, %1 iş akış yolunda yer almıyor: %2"_s.arg(PATHKODU, ILKACIKLAMA));

    if (WFPROCESSTYPE == wfProOnay || WFPROCESSTYPE == wfProDelayed)
        return *own < AdministrativeOrder ? path.UsersAtOrder(path.OrderAfter(*own)) : std::vector<int>();
    if (WFPROCESSTYPE == wfProRed && own == path.LastOrder()) {
        const int sender =
            int(ReadNumber(Sql(u"SELECT KULLANICINO FROM TBLWORKFLOWTRA WHERE INCKEYNO=%1", ONCEKIINCKEYNO)));
        return path.OrderOf(sender) ? std::vector{sender} : std::vector<int>();
    }
    return path.FirstOrder() < own ? path.UsersAtOrder(path.FirstOrder()) : std::vector<int>();
}

void TWorkFlowTra::AssignTo(int user) const {
    TWorkFlowTra next = *this;
    next.DURUMU = wfDBeklemede;
    next.GIRISZAMANI = Now();
    next.KULLANICINO = user;
    next.KAPKULLANICINO = 0;
    next.ONCEKIINCKEYNO = INCKEYNO;
    next.RISKONAY = false;
    next.InsertStep();
}

void TWorkFlowTra::MarkSourceRecords() const {
    static const QRegularExpression identifier(uR"(^[A-Za-z_][A-Za-z0-9_$]*(\.{1,2}[A-Za-z_][A-Za-z0-9_$]*)*$)"_s);
    for (const QString& name : WFONTABLES.split(u',', Qt::SkipEmptyParts)) {
        const QString table = name.trimmed();
        if (!identifier.match(table).hasMatch())
            RaiseWarning(u"İş akışının tanımı hatalı, sistem yöneticinize başvurunuz. Geçersiz tablo adı: "_s + table);
        if (IsChequeOrBill(table))
            ExecuteSql(Sql(u"UPDATE %1 SET VONAYTIPI='A' WHERE VONAYNUM=%2", Raw(table), ONAYNUMARASI));
        ExecuteSql(Sql(u"UPDATE %1 SET ONAYTIPI='A' WHERE ONAYNUM=%2", Raw(table), ONAYNUMARASI));
    }
}

// --- Mail ---

std::optional<TOnlineApproval> TWorkFlowTra::DoOnlineApprovalSystemOperations() const {
    if (!TOnlineApproval::isEnabled() || !IsOnlineApprovalOn()) return std::nullopt;
    TOnlineApproval request;
    request.COMPANY = IsSqlServer() ? Session().DataBaseName() : Session().DB_UserName();
    request.KAYITTARIHI = Now();
    request.USERID = Session().Zelvar_User();
    request.ERPFilter = {u"TBLWORKFLOWTRA"_s, u"ONLINE_ONAY_ID"_s,
                         Sql(u"ONAYNUMARASI=%1 AND DURUMU='B'", ONAYNUMARASI)};
    std::optional<TOnlineApproval> approval = request.GenerateLink();
    if (approval) {
        TXQuery query(nullptr);
        query.SetLog(true);
        query.Execute(Sql(u"UPDATE TBLWORKFLOWTRA SET ONLINE_ONAY_ID=%1 WHERE %2", approval->ID,
                          WaitingStepsCondition(ONAYNUMARASI)));
    }
    return approval;
}

std::optional<TOnlineApproval> TWorkFlowTra::CreateLinksForMail() const {
    try {
        return DoOnlineApprovalSystemOperations();
    } catch (const Exception& error) {
        WriteDebugInfo(u"Workflow"_s, error.Message());
        return std::nullopt;
    }
}

bool TWorkFlowTra::WantsMail() const {
    return Session().EPosta_Uygulamasi() == u'E' && OpBehavior && OpBehavior->Email &&
           WFObjProcess::IsCurrentUserInTheWorkPath(PATHKODU, WFPROCESSTYPE);
}

void TWorkFlowTra::SendApprovalMail(TWFProcessType process) const {
    ApprovalMail(*this, {.process = process,
                         .type = OpBehavior->EmailType,
                         .receiver = OpBehavior->EmailReceiver,
                         .approval = CreateLinksForMail()});
}

void TWorkFlowTra::ZelOpenxMailGonderimi() {
    if (WantsMail()) SendApprovalMail(WFPROCESSTYPE);
}

// An error is only logged, because the step is valid even without this mail.
void TWorkFlowTra::SendInvoiceModuleMail() const {
    constexpr int invoiceModules[] = {1, 40};
    if (std::ranges::count(invoiceModules, MODULNO) == 0) return;
    try {
        InvoiceLibrary().SendMailFromWorkFlowObject(ONAYNUMARASI);
    } catch (const Exception& error) {
        WriteDebugInfo(u"Workflow"_s, error.Message());
    }
}

// --- Policies ---

void TWorkFlowTra::AddPolicy(const QString& table, TXQuery& query, const QString& header) {
    query.Execute(
        Sql(u"BEGIN DBMS_RLS.ADD_POLICY(SYS_CONTEXT('USERENV','SESSION_USER'),%1,%2,"
            "SYS_CONTEXT('USERENV','SESSION_USER'),'WFPOLICY','SELECT'); END;",
            table, QString(header + table)));
}

void TWorkFlowTra::DropPolicy(const QString& table, TXQuery& query, const QString& header) {
    const QString policy = header + table;
    if (query.RecSQL(SQLWithNoLock(Sql(u"SELECT POLICY_NAME FROM USER_POLICIES WHERE POLICY_NAME=%1", policy))))
        query.Execute(
            Sql(u"BEGIN DBMS_RLS.DROP_POLICY(SYS_CONTEXT('USERENV','SESSION_USER'),%1,%2); END;", table, policy));
}

void TWorkFlowTra::PolicyProcess(TWFPLCProcessType kind) {
    const TZelvarProgram line = Session().ZelvarPrg();
    if (line == npMirvalen) return;
    const QString header = u"WFPLC_"_s;
    TXQuery query(nullptr);
    query.DDLStatement = true;
    const auto renew = [&](std::span<const QStringView> tables) {
        for (const QStringView table : tables) {
            DropPolicy(table.toString(), query, header);
            if (kind == wfPlcAdd) AddPolicy(table.toString(), query, header);
        }
    };
    if (line == npDemirbas) renew(WFDemirbasTableNames);
    renew(WFTableNames);
}

// --- Steps of a changed or deleted record ---

void TWorkFlowTra::DeleteCondition(int approvalNumber, const QString& numberSelect) {
    const QString why = u"Kayıt \"%1\" isimli kullanıcı tarafından silindi."_s.arg(Session().Zelvar_User_Name());
    UpdateCondition(approvalNumber, Sql(u"DURUMU=%1,ACIKLAMA=%2", WFDurumLetter(wfDSilindi), why), numberSelect);
}

void TWorkFlowTra::UpdateCondition(int approvalNumber, const QString& assignments, const QString& numberSelect) {
    ExecuteSql(Sql(u"UPDATE TBLWORKFLOWTRA SET %1 WHERE ONAYNUMARASI IN (%2) AND %3 AND DURUMU='B'", Raw(assignments),
                   Raw(numberSelect.isEmpty() ? QString::number(approvalNumber) : numberSelect), InBranch()));
}
