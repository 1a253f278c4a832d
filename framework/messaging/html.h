#pragma once

#include <QStringList>

#include "platform/runtime/text.h"

enum THTMLTag { htBold, htCenter, htTable, htTRow, htTCol, htTHead, htLink, htFont, htLine, htBreak, htFontColor };
enum THTMLOp { hoStart, hoStop };

// A small page under the company's header, built line by line and sent as the body of a mail.
class THTML {
public:
    bool NotForEPosta = false;  // without the company's title and link
    bool HtmlSupport = true;
    bool WriteToLog = true;

    void InitPage(const QString& Title);  // `Title` is plain text, not HTML
    void Wrt(THTMLTag HTMLTag, THTMLOp HTMLOp, const QString& Detail = {});
    // `Line` is HTML, so names and other user input must go through toHtmlEscaped() first.
    void Txt(const QString& Line, bool FindLink = false);
    void DonePage();

    QString Buffer() const;
    bool WriteToFile() const;  // writes test.html in the program's folder
    void SendIt(const QString& MailTo, const QString& MailCC, const QString& MailSubject,
                const QString& Dosyalar = {}) const;

private:
    void ReadLogo();

    QStringList FBuffer;
    QStringList FLogo;  // the company's title, the address of its link, the link's caption
};

QString GetHtmlCharset();  // of the session's culture
// Addresses of web pages, servers and shared folders become links.
QString MarkLinks(const QString& line);
