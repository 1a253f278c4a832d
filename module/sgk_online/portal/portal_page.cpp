#include "module/sgk_online/portal/portal_page.h"

#include "framework/foundation/folders.h"
#include "module/sgk_online/services/service_settings.h"
#include "module/shell/mir_main_form.h"
#include "platform/runtime/code_page.h"
#include "platform/services/desktop.h"
#include "platform/services/whole_file.h"
#include "platform/web/web_relay.h"

namespace {

// Returns the text as a JavaScript string. Characters that could end the string or the script, or that depend on the
// code page, are escaped by their number.
QString ToScriptLiteral(const QString& text) {
    QString literal = u"\""_s;
    for (const QChar c : text) {
        const bool isPlain = c >= u' ' && c <= u'~' && c != u'"' && c != u'\\' && c != u'<';
        literal += isPlain ? QString(c) : QString::asprintf("\\u%04x", c.unicode());
    }
    return literal + u'"';
}

QByteArray ReadPageFile(const QString& name) { return ReadWholeFile(u":/portal/"_s + name); }

// Keeps the relay running. The module's main form owns this object, so the relay ends with the module at the latest.
class PortalWindow : public TComponent {
public:
    explicit PortalWindow(std::unique_ptr<WebRelay> relay) : TComponent(MirMainForm), relay_(std::move(relay)) {}

private:
    std::unique_ptr<WebRelay> relay_;
};

}  // namespace

PortalPage::PortalPage(Portal portal, QString title, QStringList scripts, const PortalCredentials& credentials)
    : portal_(portal), title_(std::move(title)), scripts_(QStringList{u"portal.js"_s} + scripts) {
    const bool declares = portal == Portal::Declarations;
    Set(declares ? u"username" : u"j_username", credentials.userName);
    Set(u"isyeri_kod", credentials.workplaceCode);
    Set(declares ? u"password" : u"j_password", credentials.systemPassword);
    Set(u"isyeri_sifre", credentials.workplacePassword);
}

void PortalPage::Set(QStringView variable, const QString& text) {
    variables_.append(variable.toString() + u" = "_s + ToScriptLiteral(text));
}

void PortalPage::FillField(QStringView field, const QString& value) {
    fields_.append(u'[' + ToScriptLiteral(field.toString()) + u", "_s + ToScriptLiteral(value) + u']');
}

QString PortalPage::Html() const {
    QString head = u"<title>"_s + title_.toHtmlEscaped() + u"</title>\n<script>const "_s + variables_.join(u", ") +
                   u", fields = ["_s + fields_.join(u", ") + u"];</script>\n"_s;
    for (const QString& script : scripts_) head += u"<script src=\"%1\" defer></script>\n"_s.arg(script);
    return QString::fromUtf8(ReadPageFile(u"page.html"_s)).replace(u"<!-- head -->"_s, head);
}

void PortalPage::SayfayiAc() const {
    constexpr int ok = 200;
    WebRelay::Settings settings{
        .site = ServiceOrigin(portal_ == Portal::Declarations ? u"SgkEBildirgeSunucusu" : u"SgkTescilSunucusu"),
        .folder = GetTempFolder(),
        .timeLimit = ServiceTimeLimit()};
    // A browser sends a form in the encoding of the page that contains it, and the portal needs ISO-8859-9.
    settings.files[u"page"_s] = {ok, u"text/html; charset=ISO-8859-9"_s, Encode(Html(), CodePage::Iso8859_9)};
    for (const QString& script : scripts_)
        settings.files[script] = {ok, u"text/javascript; charset=utf-8"_s, ReadPageFile(script)};

    auto relay = std::make_unique<WebRelay>(std::move(settings));
    OpenWithDesktop(relay->EntranceFile());
    new PortalWindow(std::move(relay));
}
