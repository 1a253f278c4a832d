/*
 * Builds the HTML mail about a step of a work path and sends it to the users concerned.
 * ApprovalMail collects the addresses, splits off the waiting users who get links of their own,
 * and lets Page compose one shared mail and one mail for each of the others. Page takes its rows
 * from the step and its sentences from OutcomeLines, which depend on the process and on whether
 * the record is completed. RecordPdfPath supplies the attachment, and a caller can also use it
 * beforehand and pass the result in the options.
 */
#include "framework/messaging/workflow/approval_mail.h"

#include <QScopeGuard>
#include <QUrl>

#include "framework/data/session_branch.h"
#include "framework/data/sql.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/calendar.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/versions.h"
#include "framework/messaging/html.h"
#include "framework/messaging/mail_list.h"
#include "framework/messaging/service_access.h"
#include "framework/messaging/workflow/invoice_library.h"
#include "platform/components/guarded.h"

namespace {

// The values are the numbers under which GetTextById finds the texts in WorkflowTexts, so they
// must stay equal to the numbers stored there.
enum Text {
    PathLabel = 3,
    Subject = 74,
    RecordLabel = 75,
    RemarkLabel = 76,
    TimeLabel = 77,
    TheRecord = 78,
    WasApproved = 79,
    AwaitsYou = 174,
    IsCompleted = 175,
    WasRejected = 184,
    WasSentBack = 203,
    WasPassedOn = 205,
};
QString TextOf(Text text) { return GetTextById(text, WorkflowTexts); }

struct TApprovalLink {
    QString ApproveLink;
    QString RedLink;
};

// The column goes into the statement as raw SQL, so pass only fixed column names. A path without a
// row in this branch gives an empty string.
QString PathColumn(const TWorkFlowTra& step, const QString& column) {
    return ReadText(Sql(u"SELECT %1 FROM TBLWORKPATH WHERE %2 AND PATHKODU=%3", Raw(column), InBranch(), step.PATHKODU))
        .value_or(QString());
}

// --- Recipients ---

std::vector<int> UsersOfSteps(const TWorkFlowTra& step, const QString& condition) {
    // The condition is raw SQL as well and must come from the code. A user with several matching
    // steps is returned several times.
    std::vector<int> users;
    for (const TXQuery& row :
         Rows(Sql(u"SELECT KULLANICINO FROM TBLWORKFLOWTRA WHERE %1 AND KULLANICINO<>%2 AND PATHKODU=%3 AND "
                  "ONAYNUMARASI=%4 AND %5 ORDER BY INCKEYNO",
                  InBranch(), step.KAPKULLANICINO, step.PATHKODU, step.ONAYNUMARASI, Raw(condition))))
        users.push_back(int(row.Field(0)->AsInteger()));
    return users;
}

// Compares a member's order with that of the closing user. If order 2 closed the step,
// wfmailPreEveryone picks order 1, and wfmailNext picks order 3 after an approval or a delay and
// order 1 after a rejection.
bool GetsMail(int order, int closingOrder, const ApprovalMailOptions& options) {
    switch (options.type) {
        case wfmailPreEveryone: return order < closingOrder;
        case wfmailFirst: return order == 1;
        case wfmailDefine: return order == options.receiver;
        case wfmailNext:
            if (options.process == wfProOnay || options.process == wfProDelayed) return order == closingOrder + 1;
            // For a process other than a rejection the left side is already true, so all members
            // get the mail.
            return options.process != wfProRed || order == closingOrder - 1;
        default: return true;
    }
}

std::vector<int> Addressees(const TWorkFlowTra& step, const ApprovalMailOptions& options) {
    // The owner's step is the one without a predecessor. UsersOfSteps leaves out the closing user,
    // so an owner who closed the step himself is not addressed.
    if (options.type == wfmailRecordOwner) return UsersOfSteps(step, u"ONCEKIINCKEYNO=0"_s);
    const WorkPath path(step.PATHKODU);
    // Stays empty if the closing user is not on the path. There is then no order to compare with,
    // and the loop takes all other members whatever the mail type.
    const std::optional<int> closingOrder = path.OrderOf(step.KAPKULLANICINO);
    std::vector<int> users;
    for (const WorkPath::Member& member : path.Members)
        if (member.user != step.KAPKULLANICINO && (!closingOrder || GetsMail(member.order, *closingOrder, options)))
            users.push_back(member.user);
    // This affects only the sequence of the addresses in the shared mail, since ApprovalMail joins
    // them as they come.
    std::ranges::reverse(users);
    return users;
}

QString AddressOf(int user) {
    TMailList list;
    GetKullaniciMailList(user, list);
    return list.ToAdr;
}

// --- Contents ---

void AddTableRow(THTML& page, const QString& label, const QString& value) {
    page.Wrt(htTRow, hoStart);
    for (const auto& [cell, text] : {std::pair(htTHead, label), std::pair(htTCol, value)}) {
        page.Wrt(cell, hoStart, uR"(Align="LEFT")"_s);
        // Values such as the remark may contain < or &, which would otherwise be read as markup.
        page.Txt(text.toHtmlEscaped());
        page.Wrt(cell, hoStop);
    }
    page.Wrt(htTRow, hoStop);
}

// The user who closed the step; empty if the creator of the path asked for no mail.
QString ClosingUserName(const TWorkFlowTra& step, TWFProcessType process) {
    const auto mail = ReadText(
        Sql(u"SELECT EMAIL FROM TBLWORKPATHOPERATOR WHERE %1 AND MASPATHCODE=%2 AND STATUS=%3 AND MASUSERCODE=%4",
            InBranch(), step.PATHKODU, process == wfProOnay ? 'O' : 'R', PathCreator));
    // The name is hidden only by a stored value other than E. Without a settings row it is shown.
    return mail && *mail != u"E" ? QString() : GetCachedUserName(nullptr, QString::number(step.KAPKULLANICINO));
}

// An approval that completes the record gives the outcome and IsCompleted; one that does not gives
// the outcome and AwaitsYou. A delayed step names no user, because nobody decided it.
QStringList OutcomeLines(const TWorkFlowTra& step, const ApprovalMailOptions& options) {
    QStringList lines;
    if (options.process == wfProOnay || options.process == wfProRed) {
        lines << TextOf(TheRecord) + u' ' + ClosingUserName(step, options.process) + u' ' +
                     TextOf(options.process == wfProOnay ? WasApproved : WasRejected);
        if (!options.isCompleted) lines << TextOf(AwaitsYou);
    } else if (options.process == wfProDelayed) {
        lines << TextOf(TheRecord) + u' ' + TextOf(WasPassedOn);
    } else if (options.process == wfProBackAssignment) {
        lines << TextOf(WasSentBack);
    }
    if (options.isCompleted) lines << TextOf(IsCompleted);
    return lines;
}

// The address is escaped for the attribute, but color and caption are written as they are and must
// be fixed texts. Both values go into a single arg call, so a percent escape within the address is
// not taken for a placeholder.
void AddButton(THTML& page, const QString& address, const QString& color, const QString& caption) {
    page.Wrt(htLine, hoStart);
    page.Wrt(htLink, hoStart,
             uR"(href="%1" style="background-color: %2; border: none; color: white; padding: 15px 32px; )"
             uR"(text-align: center; text-decoration: none; display: inline-block; font-size: 16px; )"
             uR"(margin: 4px 2px; cursor: pointer;")"_s.arg(address.toHtmlEscaped(), color));
    page.Txt(caption);
    page.Wrt(htLink, hoStop);
}

// Links to the work list. The site also has a page that approves for whoever opens its address, so no mail links to
// that.
void AddWorkListLink(THTML& page, int approvalNumber) {
    const QString site = ReadPrgParamText(u"WORKFLOW"_s, u"URL"_s);
    if (site.isEmpty()) return;
    const SessionBranch branch = SessionBranch::Read();
    // The company name is percent-encoded so that it cannot end its parameter early: A&B becomes
    // A%26B. The single arg call leaves such escapes alone, and the finished address is escaped
    // once more for HTML below.
    const QString address = u"%1/WorkList.aspx?sirket=%2&onaynum=%3&Isl=%4&Sube=%5&"_s.arg(
        site, QString::fromLatin1(QUrl::toPercentEncoding(Session().DataBaseName())), QString::number(approvalNumber),
        QString::number(branch.BusinessUnit), QString::number(branch.Code));
    page.Txt(uR"(<B><A HRef="%1"><P ALIGN="LEFT">Detay</P></A>)"_s.arg(address.toHtmlEscaped()));
}

// A null buttons pointer means the shared page, which may be read by several users and so can
// carry only the general link.
THTML Page(const TWorkFlowTra& step, const ApprovalMailOptions& options, const TApprovalLink* buttons) {
    THTML page;
    page.InitPage(TextOf(Subject));
    page.Wrt(htBreak, hoStart);
    page.Wrt(htCenter, hoStart);
    page.Wrt(htTable, hoStart, uR"(Width="100%")"_s);
    AddTableRow(page, TextOf(PathLabel), step.PATHKODU + u'/' + PathColumn(step, u"ACIKLAMA"_s));
    AddTableRow(page, TextOf(RecordLabel), step.ILKACIKLAMA);
    if (!step.ACIKLAMA.isEmpty()) AddTableRow(page, TextOf(RemarkLabel), step.ACIKLAMA);
    // CIKISZAMANI counts only once it is set; until then GIRISZAMANI is shown.
    AddTableRow(page, TextOf(TimeLabel),
                LocalizationConvert::DateToLocalStr(step.CIKISZAMANI > 0 ? step.CIKISZAMANI : step.GIRISZAMANI));
    page.Wrt(htBreak, hoStart);
    page.Wrt(htTable, hoStop);
    page.Wrt(htLine, hoStart);
    for (const QString& line : OutcomeLines(step, options)) page.Txt(line.toHtmlEscaped());

    const bool wasDecided =
        options.process == wfProOnay || options.process == wfProRed || options.process == wfProDelayed;
    // A completed record needs no further action and so gets neither buttons nor link. Steps with
    // FromZelOpenX get them whatever the outcome.
    if ((wasDecided && !options.isCompleted) || step.FromZelOpenX) {
        if (buttons) {
            page.Wrt(htBreak, hoStart);
            AddButton(page, buttons->ApproveLink, u"#4CAF50"_s, u"Onaylamak için tıklayınız"_s);
            AddButton(page, buttons->RedLink, u"#f44336"_s, u"Reddetmek için tıklayınız"_s);
        } else {
            AddWorkListLink(page, step.ONAYNUMARASI);
        }
    }
    page.Wrt(htCenter, hoStop);
    page.Wrt(htTable, hoStop);
    page.DonePage();
    return page;
}

// With 'H' the printing can read a record that isn't approved yet; otherwise the database would hide it.
void SetWorkplaceFlag(const TWorkFlowTra& step, char flag) {
    // Does nothing for other steps or databases, so callers need no check of their own.
    if (step.FromZelOpenX && IsSqlServer()) ExecuteSql(Sql(u"UPDATE ZELCONTEXT SET V$WORKPLACEVARMI=%1", flag));
}

}  // namespace

QString RecordPdfPath(const TWorkFlowTra& step) {
    if (Session().ZelvarPrgId() >= 2 || !IsApprovedVersionAtLeast(7, 0, 0)) return {};
    // toInt gives 0 for empty or non-numeric text, so a missing path, an empty column and an
    // unreadable value all count as no design.
    const int design = PathColumn(step, u"DZNKOD"_s).toInt();
    if (design <= 0) return {};
    SetWorkplaceFlag(step, 'H');
    // Runs after the path has been returned and also when printing throws. Guarded is there
    // because an exception that leaves a destructor would end the program.
    const QScopeGuard hideAgain([&] { Guarded([&] { SetWorkplaceFlag(step, 'E'); }); });
    return InvoiceLibrary().PDFPath(step.MODULNO, step.PROGRAMNO, design, step.INCKEYNO);
}

void ApprovalMail(const TWorkFlowTra& step, const ApprovalMailOptions& options) {
    QStringList general;
    for (const int user : Addressees(step, options)) general.append(AddressOf(user));
    // Users without an address are dropped, and users who share one get a single mail.
    general.removeAll(QString());
    general.removeDuplicates();

    // All links are fetched before the first mail goes out, so if the service raises an error
    // here, nothing has been sent yet.
    std::vector<std::pair<QString, TApprovalLink>> personal;
    if (options.approval && TOnlineApproval::isEnabled()) {
        // The options are constant, so a copy takes the changing USERID; everything else in the
        // request is the same for each user.
        TOnlineApproval request = *options.approval;
        for (const int user : UsersOfSteps(step, u"DURUMU='B'"_s)) {
            request.USERID = user;
            const std::optional<TOnlineApproval> own = request.UpdateLink();
            // A user without two usable links stays in the general list and gets the shared mail
            // instead.
            if (!own || !IsWebAddress(own->ApproveLink) || !IsWebAddress(own->RedLink)) continue;
            // Moves the address from one list to the other: with a, b and c in general and links
            // for b, general keeps a and c. A waiting user whom the mail type does not address is
            // not in the list and gets no mail here.
            if (const QString address = AddressOf(user); general.removeOne(address))
                personal.push_back({address, {own->ApproveLink, own->RedLink}});
        }
    }
    if (general.isEmpty() && personal.empty()) return;

    // Determined only after it is clear that somebody gets mail, because it may print a PDF.
    const QString attachment = options.attachment.isEmpty() ? RecordPdfPath(step) : options.attachment;
    if (!general.isEmpty()) Page(step, options, nullptr).SendIt(general.join(u';'), {}, TextOf(Subject), attachment);
    for (const auto& [address, links] : personal)
        Page(step, options, &links).SendIt(address, {}, TextOf(Subject), attachment);
}
