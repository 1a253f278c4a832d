/*
 * Shows pages from strings, streams, files and built-in resources, and saves the shown page.
 * Loading runs down one chain, from resource to file to stream to string, and ends in ShowPage.
 * Saving goes from SaveToString through SaveToStream to SaveToFile, which Print also uses on a web
 * desktop.
 */
#include "framework/controls/zel_web_browser.h"

#include <QRegularExpression>
#include <QBuffer>
#include <QFile>
#include <QStringEncoder>
#include <QUrl>

#include "framework/foundation/folders.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/shell.h"
#include "framework/foundation/text_routines.h"
#include "platform/runtime/exceptions.h"
#include "platform/services/whole_file.h"

namespace {
const ClassRegistration<TZelWebBrowser> registration;
}

void TZelWebBrowser::LoadFromString(const QString& html) { ShowPage(u"about:blank"_s, html); }

bool TZelWebBrowser::NavigateToLocalFile(const QString& FileName) {
    if (!QFile::exists(FileName)) return false;
    Navigate(QUrl::fromLocalFile(FileName).toString());
    return true;
}

void TZelWebBrowser::NavigateToResource(const QString& name) { LoadFromFile(u":/"_s + name); }
void TZelWebBrowser::LoadFromStream(QIODevice& stream) { LoadFromString(QString::fromUtf8(stream.readAll())); }

void TZelWebBrowser::LoadFromFile(const QString& FileName) {
    QFile file(FileName);
    if (!file.open(QIODevice::ReadOnly)) throw EStreamError(u"Sayfa açılamadı: "_s + FileName);
    LoadFromStream(file);
}

QString TZelWebBrowser::SaveToString(TZelWebBrowserSaveStyle style) const {
    // Ignores case and spans lines. A page without a body element is returned whole, even for
    // wbsBodyHTML.
    static const QRegularExpression body(u"(?is)<body[^>]*>(.*)</body>"_s);
    const TDocument page = Document().value_or(TDocument());
    if (style == wbsBodyText) return page.Text;
    const QRegularExpressionMatch found = body.match(page.Html);
    return style == wbsBodyHTML && found.hasMatch() ? found.captured(1) : page.Html;
}

void TZelWebBrowser::SaveToStream(QIODevice& stream, TZelWebBrowserSaveStyle style) const {
    QStringEncoder encoder(style == wbsAll ? QStringEncoder::Utf8 : QStringEncoder::Utf16LE);
    const QByteArray bytes = encoder.encode(SaveToString(style));
    if (stream.write(bytes) != bytes.size()) throw EStreamError(u"Sayfa kaydedilemedi."_s);
}

void TZelWebBrowser::SaveToFile(const QString& FileName, TZelWebBrowserSaveStyle style) const {
    // Collects the page in memory first, so an exception from SaveToStream comes before the file
    // is touched.
    QBuffer page;
    page.open(QIODevice::WriteOnly);
    SaveToStream(page, style);
    WriteWholeFile(FileName, page.data());
}

// On a web desktop, the page is opened in the user's own browser, because that has his printers.
void TZelWebBrowser::Print() {
    if (!IsWebDesktopStyle()) return PrintPage(true);
    const QString file = GetTempFolder() + NewGuidText() + u".html"_s;
    SaveToFile(file, wbsAll);
    OpenWebAction(TWebActionData::OpenFile, file);
}

QString TZelWebBrowser::URLEncode(const QString& S) {
    // Blanks are left out of the percent encoding and then become plus signs, while the tilde is
    // encoded: "a b~" gives "a+b%7E". A plus sign in S is already %2B by then, so the two stay
    // distinct.
    return QString::fromLatin1(QUrl::toPercentEncoding(S, " ", "~")).replace(u' ', u'+');
}

#include "moc_zel_web_browser.cpp"
