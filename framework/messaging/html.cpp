/*
 * Collects an HTML page line by line in FBuffer and joins the lines only when the page is read,
 * written or mailed. InitPage has to come first, because it replaces the buffer and loads the logo
 * that DonePage uses again for the link at the bottom. Wrt and Txt add the content in between, and
 * SendIt hands the joined text to SendEPostaMail. GetHtmlCharset and MarkLinks need no page and
 * can be used alone.
 */
#include "framework/messaging/html.h"

#include "framework/data/xquery.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/folders.h"
#include "framework/foundation/sql_text.h"
#include "framework/foundation/thread_session.h"
#include "framework/messaging/eposta.h"
#include "platform/runtime/string_list.h"
#include "platform/services/text_file.h"
#include "platform/services/whole_file.h"

namespace {

// A logo with fewer lines can still supply the heading, but DonePage writes no link for it.
constexpr qsizetype LogoLineCount = 3;

QStringList ReadStoredLogo() {
    const TBasisClass& session = Session();
    // On Oracle the company is identified by the database user, elsewhere by the name of the
    // database.
    const QString company = session.DataBaseType() == dtOracle ? session.DB_UserName() : session.DataBaseName();
    TXQuery query(nullptr);
    if (!query.RecSQL(TXQuery::SQLWithNoLock(Sql(u"Select * from EMAILBASLIK where SIRKET=%1", company)))) return {};
    const auto text = [&](QStringView column) { return query.FieldByName(column)->AsString(); };
    if (text(u"FIRMAUNVANI").trimmed().isEmpty()) return {};
    // Two entries are fewer than LogoLineCount, so ReadLogo prefers Logo.Txt if it exists.
    // Otherwise the title still becomes the heading.
    if (text(u"LINKADRESI").trimmed().isEmpty()) return {text(u"FIRMAUNVANI"), text(u"LINKBASLIGI")};
    return {text(u"FIRMAUNVANI"), text(u"LINKADRESI"), text(u"LINKBASLIGI")};
}

}  // namespace

QString GetHtmlCharset() {
    // Cultures with the same script share a code page; Azeri is treated as Cyrillic here. A
    // culture that isn't listed gets an empty name.
    switch (Session().ZelvarCulture()) {
        case ncTurkey: return u"windows-1254"_s;
        case ncEnglish: return u"windows-1252"_s;
        case ncIran:
        case ncEgypt: return u"windows-1256"_s;
        case ncRussian:
        case ncAzeri:
        case ncUkrayna: return u"windows-1251"_s;
    }
    return {};
}

QString MarkLinks(const QString& line) {
    struct Prefix {
        QStringView text, scheme;
    };
    static constexpr Prefix prefixes[] = {
        {u"HTTP://", {}}, {u"FTP://", {}}, {u"WWW.", u"http://"}, {u"FTP.", u"ftp://"}, {u"\\\\", {}}};
    // `at` indexes both strings, so the conversion must keep each character at its position.
    const QString upper = UpperAscii(line);
    QString marked;
    for (qsizetype at = 0; at < line.size();) {
        const auto* prefix = std::ranges::find_if(
            prefixes, [&](const Prefix& p) { return QStringView(upper).sliced(at).startsWith(p.text); });
        if (prefix == std::end(prefixes)) {
            marked += line[at++];
            continue;
        }
        // An address reaches to the next blank or the end of the line.
        const QString address = line.sliced(at).section(u' ', 0, 0);
        const bool isAddress = address.size() > prefix->text.size();
        marked += isAddress ? uR"(<A href="%1%2">%2</A> )"_s.arg(prefix->scheme, address) : address;
        // The address begins with the prefix found, so it is never empty and the loop always
        // advances. The blank after it is copied in the next round.
        at += address.size();
    }
    return marked;
}

// Errors are ignored, because a mail without the company's header is better than none.
void THTML::ReadLogo() {
    // Cleared first, so that a failed read doesn't leave the logo of an earlier page.
    FLogo.clear();
    try {
        FLogo = ReadStoredLogo();
    } catch (const Exception&) {
    }
    const QString file = FindFileBelow(GetProgramFolder(), u"EPosta\\Logo.Txt"_s);
    if (FLogo.size() >= LogoLineCount || file.isEmpty()) return;
    try {
        TStringList lines;
        lines.SetText(ReadTextFile(file));
        // Assigned only after the file has been read; if that fails, an incomplete logo from the
        // database remains.
        FLogo = lines.ToList();
    } catch (const Exception&) {
    }
}

void THTML::InitPage(const QString& Title) {
    ReadLogo();
    // Escaped once for both places where the title appears, the TITLE element and the heading.
    const QString title = Title.toHtmlEscaped();
    FBuffer = {
        uR"(<HTML><HEAD> <META HTTP-EQUIV="Content-Type" CONTENT="text/html;charset=%1"> )"_s.arg(GetHtmlCharset()),
        u"<TITLE>"_s + title + u"</TITLE>"_s,
        u"<STYLE>"_s,
        u"BODY {MARGIN-TOP: 5px; FONT-SIZE: 8pt; "_s,
        u"      MARGIN-LEFT: 30px; COLOR: #333399;"_s,
        u"      FONT-FAMILY: Verdana, Arial, Tahoma}"_s,
        u"TABLE {FONT-SIZE: 8pt; "_s,
        u"      FONT-FAMILY: Verdana, Arial, Tahoma}"_s,
        u"</STYLE></HEAD>"_s,
        u"<BODY bgColor=#ffffff >"_s,
        u"<Center>"_s};
    // Without any logo the heading falls back to the session's company name.
    if (!NotForEPosta) FBuffer.append(u"<H2>"_s + FLogo.value(0, Session().Sirk_Adi()) + u"</H2>"_s);
    FBuffer.append({u"<BR><h3>"_s + title + u"</h3>"_s, u"</Center><HR>"_s});
}

void THTML::Wrt(THTMLTag HTMLTag, THTMLOp HTMLOp, const QString& Detail) {
    // THTMLTag is the index, so the order must match the enum. For example, htTCol with hoStart
    // and "align=right" gives "<TD align=right>", and with hoStop "</TD>".
    static constexpr QStringView tags[] = {u"B", u"CENTER", u"TABLE", u"TR", u"TD",         u"TH",
                                           u"A", u"FONT",   u"HR",    u"BR", u"Font Color="};
    FBuffer.append(HTMLOp == hoStart ? u"<%1 %2>"_s.arg(tags[HTMLTag], Detail) : u"</%1>"_s.arg(tags[HTMLTag]));
}

void THTML::Txt(const QString& Line, bool FindLink) { FBuffer.append(FindLink ? MarkLinks(Line) : Line); }

void THTML::DonePage() {
    FBuffer.append(u"<BR><HR>"_s);
    Wrt(htCenter, hoStart);
    if (!NotForEPosta && FLogo.size() >= LogoLineCount) {
        FBuffer.append(uR"(<B><A HRef="%1">%2</A>)"_s.arg(FLogo[1], FLogo[2]));
        Wrt(htCenter, hoStop);
        FBuffer.append(u"<HR>"_s);
    }
    FBuffer.append({u"</Body>"_s, u"</HTML>"_s});
}

// Every line ends with a line break, the last one too, but a page without lines gives an empty
// text rather than a single break.
QString THTML::Buffer() const { return FBuffer.isEmpty() ? QString() : FBuffer.join(u"\r\n") + u"\r\n"_s; }

bool THTML::WriteToFile() const {
    WriteTextFile(GetProgramFolder() + u"test.html"_s, Buffer());
    return true;
}

void THTML::SendIt(const QString& MailTo, const QString& MailCC, const QString& MailSubject,
                   const QString& Dosyalar) const {
    SendEPostaMail(MailTo, MailCC, MailSubject, Dosyalar, Buffer(), WriteToLog, HtmlSupport);
}
