#include "platform/web/web_browser.h"

#include <QFile>
#include <QPageSetupDialog>
#include <QPrintDialog>
#include <QPrinter>
#include <QStringDecoder>
#include <QTextBrowser>

#include "platform/components/guarded.h"
#include "platform/runtime/code_page.h"
#include "platform/web/http_client.h"

namespace {

const ClassRegistration<TWebBrowser> registration;

constexpr QSize UsualSize(480, 320);

QTextBrowser& View(const TControl& browser) { return static_cast<QTextBrowser&>(*browser.Widget()); }

QByteArray FetchPage(const QUrl& url) {
    if (url.isLocalFile()) {
        QFile file(url.toLocalFile());
        if (!file.open(QIODevice::ReadOnly)) throw EWebError(u"Sayfa açılamadı: %1"_s.arg(file.fileName()));
        return file.readAll();
    }
    const HttpResponse response = SendHttp({.Address = url.toString(QUrl::FullyEncoded)});
    if (!response.IsSuccess())
        throw EWebError(u"Sayfa açılamadı: %1 (%2)"_s.arg(url.toDisplayString(), QString::number(response.Status)));
    return response.Body;
}

// A page that isn't valid UTF-8 is read in the Turkish code page.
QString TextOf(const QByteArray& page) {
    QStringDecoder decoder(QStringDecoder::Utf8);
    const QString text = decoder(page);
    return decoder.hasError() ? Decode(page) : text;
}

}  // namespace

TWebBrowser::TWebBrowser(TComponent* owner) : TWinControl(owner, new QTextBrowser, true) {
    SetSurface(View(*this).viewport());
    View(*this).setOpenLinks(false);
    QObject::connect(&View(*this), &QTextBrowser::anchorClicked, this, [this](const QUrl& link) {
        Guarded([&] { Navigate(QUrl(address_).resolved(link).toString()); });
    });
}

void TWebBrowser::Navigate(const QString& address) {
    const QUrl url = QUrl::fromUserInput(address);
    ShowPage(url.toString(), url.scheme() == u"about" ? QString() : TextOf(FetchPage(url)));
    if (url.hasFragment()) View(*this).scrollToAnchor(url.fragment());
}

void TWebBrowser::ShowPage(const QString& address, const QString& html) {
    address_ = address;
    html_ = html;
    View(*this).setHtml(html);
}

std::optional<TWebBrowser::TDocument> TWebBrowser::Document() const {
    if (address_.isEmpty()) return std::nullopt;
    return TDocument{address_, View(*this).documentTitle(), html_, View(*this).toPlainText()};
}

QPrinter& TWebBrowser::Printer() {
    if (!printer_) printer_ = std::make_shared<QPrinter>();
    return *printer_;
}

// Without a printer the dialog opens in any case, since it can also print into a file.
void TWebBrowser::PrintPage(bool showsDialog) {
    const bool needsDialog = showsDialog || Printer().printerName().isEmpty();
    if (!needsDialog || QPrintDialog(&Printer(), Widget()).exec() == QDialog::Accepted) View(*this).print(&Printer());
}

void TWebBrowser::PageSetup() { QPageSetupDialog(&Printer(), Widget()).exec(); }

QSize TWebBrowser::PreferredSize() const { return UsualSize; }

#include "moc_web_browser.cpp"
